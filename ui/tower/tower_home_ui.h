#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/row_pool.h"
#include "ui/tower/tower_award_ui.h"
#include "ui/tower/tower_collect_ui.h"
#include "ui/tower/tower_exchange_ui.h"
#include "ui/tower/tower_rank_ui.h"
#include "ui/tower/tower_screen.h"

namespace game {

using TowerHomeContinueUI = MainConfirmUI;
using TowerHomeDeleteUI = MainConfirmUI;

// How hard a new climb is to be.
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

class TowerHomeSelectDifficultyUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Alone, or for a team's climb in one of the archives.
    void Open(bool is_only_self, int32_t archive_index);
    void Close() { Object().SetActive(false); }

    engine::Template<TowerDifficultyItem> difficulty_template;
    Widget<Button> close_btn;

  private:
    void Choose(int32_t difficulty);

    RowPool<TowerDifficultyItem> items_;
    bool is_only_self_ = true;
    int32_t archive_index_ = 0;
};

// The foot of the tower: how far one has come, and the way into a new climb or back into the last one.
class TowerHomeUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> right_gob;
    Widget<Text> score_text, coin_text, time_txt;
    Widget<Text> progress_text, single_challenge_times_text;
    std::array<Widget<Button>, 3> skill_btn_icons;
    Widget<Text> skill_text;  // what the touched one means
    Widget<Button> single_new_challenge_button, single_continue_challenge_button;
    Widget<Button> award_btn, collect_btn, shop_btn, rank_btn, help_btn;
    Widget<TowerHomeAwardPageUI> awardPageUI;
    Widget<TowerHomeCollectPageUI> collectPageUI;
    Widget<TowerHomeShopUI> shopUI;
    Widget<TowerHomeRankUI> rankUI;
    Widget<TowerHomeSelectDifficultyUI> selectDifficultyUI;
    Widget<TowerHomeContinueUI> continueUI;
    Widget<TowerHomeDeleteUI> deleteUI;

  private:
    static void AskHowThingsStand();
    void TakeSummary(const S2C_TowerChallengeInfo& info);
    void ShowProgress();
    void ShowWeek();
    void ShowAwardDot();
    void NewClimb();
    void ContinueClimb();
    void TellHelp();

    S2C_TowerChallengeInfo towerChallengeInfo_;
};

}  // namespace game
