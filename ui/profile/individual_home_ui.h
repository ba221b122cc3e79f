#pragma once

#include <string>

#include "app/stores/question.h"
#include "net/messages/profile_records.h"
#include "ui/cosmetics/card_item_ui.h"
#include "ui/players/player_info.h"
#include "ui/profile/badge_ui.h"
#include "ui/profile/battle_summary_ui.h"
#include "ui/profile/faces_ui.h"
#include "ui/profile/game_user_achieve_ui.h"
#include "ui/profile/profile_hero_ui.h"
#include "ui/profile/profile_page.h"
#include "ui/profile/sound_recording_ui.h"

namespace game {

enum class Relation : int32_t;

// The first page of a profile: what a player shows of himself, and what others think of him. On another
// player's page there are buttons for what can be done about him, on the own one for what can be changed.
class IndividualHomeUI : public ProfilePageOn<PlayerInfo> {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // Asks the server for the player's data. Until the answer is there, the old data stays.
    void GetUserInfo();
    // The player's data, as the server has told it.
    const S2C_SimplePannel& Panel() const { return simple_pannel_; }
    void UpdateLoaction(const std::string& address);

    bool open_visitor = false;  // with its list, the next time that it asks
    bool comes_from_home = false;
    Callback<void()> open_games;  // the page about his battles

    Widget<SceneObject> allbg;  // hidden until the server has told of him
    Widget<Picture> bgk;        // background that the player wears
    Widget<CardItemUI> cardUI;  // and around what is told of him
    Widget<ProfileHeroUI> heroUI;
    Widget<Text> location_text, follow_text, fans_text;
    Widget<Button> btn_follow, btn_fans, btn_copy_session;
    Widget<LikeListUI> likeListUI;
    Widget<FacesUI> visitorsUI;
    Widget<BattleSummaryUI> battlesUI;
    Widget<BadgeListUI> badgeListUI;
    Widget<SoundRecordingPlayUI> ownSoundPlayUI;  // plays the player's spoken introduction
    Widget<Button> btn_open_soundRecordingUI1;    // in its place, as long as the player has said nothing

    Widget<SceneObject> own_gob;  // seen only on the own page
    Widget<Button> btn_change_hero, btn_reward, btn_personalise, btn_setting, btn_open_messageBoardUI,
        btn_open_locationUI;
    Widget<SceneObject> panel_setting;
    Widget<Button> btn_setting_bg;  // all around it
    Widget<Button> btn_open_soundRecordingUI2;
    Widget<Button> btn_setting_updateUserInfo, btn_setting_local, btn_setting_update_message;
    Widget<Button> btn_information;  // opens the player's number, and what he can still earn this week

    Widget<SceneObject> other_gob;  // and on another one's
    Widget<Button> open_button_list;
    Widget<SceneObject> button_list_gob;  // buttons that are seldom needed
    Widget<Button> close_button_list;     // all around it
    Widget<Button> btn_report, btn_reported;

  protected:
    void Ask() override;
    void Fill(const S2C_SimplePannel& panel) override;
    void ShowButtons() override;
    void AddFriend() override;
    void Chat() override;

  private:
    bool IsOwn() const;
    void CloseButtonList() { button_list_gob.SetActive(false); }
    bool TellsOfBlock();  // and closes the list, if the player has blocked him
    void FitName();
    void AskForTrophies();
    void Take(const S2C_Pannel& panel);
    void TakeVisitors(const S2C_UserVisitorsInfo& visitors);
    void TakeReport(const D2D_SessionIdHolder& reported);
    void ShowBackground(const Ornaments& ornaments);
    void ShowOwnChange();
    void ShowNews();
    void OpenVisitors();
    void OpenLikes();
    void OpenFollowAndFansUI(Relation kind);
    void EditMessage();
    void RecordIntroduction();
    void EditLocation();
    void CopySession();

    int32_t follow_count_ = 0, fans_count_ = 0;
    Question visitors_, battles_, trophies_;
};

}  // namespace game
