#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/row_pool.h"
#include "ui/base/tab_pages.h"
#include "ui/tower/home/tower_archive_ui.h"
#include "ui/tower/home/tower_award_ui.h"
#include "ui/tower/home/tower_exchange_ui.h"
#include "ui/tower/home/tower_rank_ui.h"
#include "ui/tower/run/tower_collect_ui.h"
#include "ui/tower/tower_screen.h"

namespace game {

using TowerHomeDeleteUI = MainConfirmUI;

// Asks whether to continue the saved climb or to begin anew. Its layout names the answers.
class TowerHomeContinueUI : public MainConfirmUI {};

// A difficulty for a new climb.
class TowerDifficultyItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t difficulty, const engine::Callback<void(int32_t)>& chosen);

    Widget<Text> name_text, score_text, desc_text;
    std::array<Widget<Picture>, 3> skulls;
    Widget<SceneObject> lock_gob;
    Widget<Button> choose_button;

  private:
    void Choose();

    int32_t difficulty_ = 0;
    engine::Callback<void(int32_t)> chosen_;
};

// How hard a new climb is. The choice begins it.
class TowerHomeSelectDifficultyUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // For a climb alone, or for one of two players that is saved under this index. The button that has opened
    // the window is locked until the climb is there.
    void Open(bool is_only_self, int32_t archive_index, const Widget<Button>& opened_by = {});
    void Close() { Object().SetActive(false); }

    engine::Template<TowerDifficultyItem> difficulty_template;
    Widget<Button> close_btn;

  private:
    void Choose(int32_t difficulty);

    RowPool<TowerDifficultyItem> items_;
    Widget<Button> opened_by_;
    bool is_only_self_ = true;
    int32_t archive_index_ = 0;
};

// The first screen of the tower: the player's progress, and buttons for a new climb and for the saved one.
class TowerHomeUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page) { TabPages::On(this)->Select(page); }  // alone, or in a team
    void TakeSummary(const S2C_TowerChallengeInfo& info);
    void OpenArchives() { archivedUI->Open(towerChallengeInfo_.team_infos); }

    Widget<SceneObject> right_gob;
    Widget<Text> score_text, coin_text, time_txt;
    Widget<Text> progress_text;
    std::array<Widget<Button>, 3> skill_btn_icons;
    Widget<Text> skill_text;  // explains the one that was touched
    Widget<Button> single_challenge_button, team_challenge_button;
    Widget<SceneObject> single_gob, team_gob;
    Widget<TowerNextAwardUI> nextAwardUI;
    Widget<Text> single_challenge_times_text, team_challenge_times_text;
    Widget<Button> single_new_challenge_button, single_continue_challenge_button;
    Widget<Button> team_check_button;
    Widget<Button> award_btn, collect_btn, shop_btn, rank_btn, help_btn;
    Widget<TowerHomeAwardPageUI> awardPageUI;
    Widget<TowerHomeCollectPageUI> collectPageUI;
    Widget<TowerHomeShopUI> shopUI;
    Widget<TowerHomeRankUI> rankUI;
    Widget<TowerHomeSelectDifficultyUI> selectDifficultyUI;
    Widget<TowerHomeArchivedUI> archivedUI;
    Widget<TowerHomeContinueUI> continueUI;
    Widget<TowerHomeDeleteUI> deleteUI;

  private:
    static void AskHowThingsStand();
    void ShowProgress();
    // The attempts that are left on a page, which counts from 0. Empty if there's no limit.
    std::string TimesLeft(int32_t page) const;
    void ShowWeek();
    void ShowCoins();
    void ShowAwardDot();
    void NewClimb();
    void ContinueClimb();

    void ContinueArchive(int32_t index);
    void CreateArchive(int32_t index);
    void AskToDeleteArchive(int32_t index);
    void ForgetArchive(int32_t index);

    S2C_TowerChallengeInfo towerChallengeInfo_;
};

}  // namespace game
