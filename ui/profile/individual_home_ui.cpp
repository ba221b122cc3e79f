#include "ui/profile/individual_home_ui.h"

#include <algorithm>

#include "app/chat/chat_sender.h"
#include "app/platform/sdk_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/constants/adorn_type.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "net/messages/honours.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/cosmetics/user_icon_ui.h"
#include "ui/friends/follow_and_fans_ui.h"
#include "ui/friends/location_ui.h"
#include "ui/main/level_up_reward_ui.h"
#include "ui/main/user_information_ui.h"
#include "ui/players/like_button.h"
#include "ui/profile/choose_hero_show_ui.h"
#include "ui/profile/game_user_record_info_ui.h"
#include "ui/profile/like_rank_ui.h"
#include "ui/profile/message_board_update_ui.h"
#include "ui/profile/profile_events.h"
#include "ui/profile/set_individual_user_info_ui.h"
#include "ui/profile/visitor_ui.h"

namespace game {

void IndividualHomeUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(allbg, Hidden(bgk), heroUI, cardUI));
    PlayerInfo::ListFields(list);
    list.Add(NAMED_FIELDS(location_text, follow_text, fans_text, btn_follow, btn_fans, btn_copy_session,
                          btn_open_messageBoardUI, btn_open_locationUI, likeListUI, visitorsUI, battlesUI,
                          badgeListUI, ownSoundPlayUI, btn_open_soundRecordingUI1));
    list.Add(NAMED_FIELDS(own_gob, btn_change_hero, btn_reward, btn_personalise, btn_setting));
    list.Add(NAMED_FIELDS(
        other_gob, open_button_list, btn_report, btn_reported, Hidden(In(button_list_gob, close_button_list)),
        Hidden(In(panel_setting, btn_setting_bg, btn_setting_updateUserInfo, btn_setting_local,
                  btn_setting_update_message, btn_open_soundRecordingUI2, btn_information))));
}

namespace {

// Closes windows that lie over the page.
template <class... Windows>
void CloseAll() {
    (HallScreens::Close<Windows>(), ...);
}
void CloseWindows() {
    CloseAll<GameUserAchieveUI, BadgeUI, LikeRankUI, VisitorUI, FollowAndFansUI, GameUserRecordInfoUI,
             LocationUI, MessageBoardUpdateUI, SetIndividualUserInfoUI, ChooseHeroShowUI, SoundRecordingUI,
             UserIconUI>();
}

template <class Window, class... Args>
void OpenWindow(Args... args) {
    HallScreens::Open<Window>([=](Window& window) { window.Open(args...); });
}

}  // namespace

bool IndividualHomeUI::IsOwn() const {
    return session_id == Store<UserCurrentDBVO>().session_id;
}

void IndividualHomeUI::OnCreate() {
    ProfilePageOn::OnCreate();
    // The width follows the text, as other widgets stand at its end.
    for (const Widget<Text>& text : {level_text, player_guild_name, location_text, player_name})
        if (text) engine::Area::Of(text->Object())->SetFit(engine::Area::Fit::Width);
}

void IndividualHomeUI::OnShow() {
    ProfilePageOn::OnShow();
    Listen(S2C_MESSAGE_TYPE::USER_PANNEL, Bind<&IndividualHomeUI::Take>(this));
    Listen(S2C_MESSAGE_TYPE::SETTING_DECORATION, Bind<&IndividualHomeUI::GetUserInfo>(this));
    Listen(S2C_MESSAGE_TYPE::REPORT_PANEL, Bind<&IndividualHomeUI::TakeReport>(this));
    for (const auto changed : {S2C_MESSAGE_TYPE::FOLLOW, S2C_MESSAGE_TYPE::UNFOLLOW})
        Listen(changed, Bind<&IndividualHomeUI::GetUserInfo>(this));
    Listen(S2C_MESSAGE_TYPE::USER_LIKE, Bind<&IndividualHomeUI::GetUserInfo>(this));
    // Only on his own page: asking for another's is a visit, and two who look at each other would ask for
    // ever.
    Listen(S2C_MESSAGE_TYPE::PUSH_NEW_VISITOR, Bind<&IndividualHomeUI::ShowOwnChange>(this));
    Listen(S2C_MESSAGE_TYPE::PUSH_NEW_FANS, Bind<&IndividualHomeUI::ShowOwnChange>(this));
    Listen(S2C_MESSAGE_TYPE::RECEIVE_ACHIEVEMENT_HONOR_REWARDS,
           Bind<&IndividualHomeUI::AskForTrophies>(this));
    Listen(S2C_MESSAGE_TYPE::HONOR_LEVEL_UP_SYNC, Bind<&IndividualHomeUI::AskForTrophies>(this));
    for (const tolvi::Event<>& changed :
         {EVENT_DEFINE::REFRESH_USER_INFO, EVENT_DEFINE::REFRESH_USER_CARDBACKPACK,
          EVENT_DEFINE::INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW_END, EVENT_DEFINE::INDIVIDUA_CLOSE_USERICONUI})
        Listen(changed, Bind<&IndividualHomeUI::ShowOwnChange>(this));

    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&IndividualHomeUI::GetUserInfo>(this));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&IndividualHomeUI::ShowNews>(this));

    Listen(likeListUI->open_button, Bind<&IndividualHomeUI::OpenLikes>(this));
    Listen(visitorsUI->open_button, Bind<&IndividualHomeUI::OpenVisitors>(this));
    Listen(battlesUI->open_button, [this] {
        if (open_games) open_games();
    });
    Listen(badgeListUI->open_button, [this] { OpenWindow<GameUserAchieveUI>(session_id); });
    Listen(btn_copy_session, Bind<&IndividualHomeUI::CopySession>(this));

    Listen(btn_follow, [this] { OpenFollowAndFansUI(Relation::Follows); });
    Listen(btn_fans, [this] { OpenFollowAndFansUI(Relation::Fans); });

    Listen(btn_change_hero, [] { OpenWindow<ChooseHeroShowUI>(); });
    Listen(btn_reward, [] { OpenWindow<LevelUpRewardUI>(); });
    Listen(btn_personalise, [] { OpenWindow<UserIconUI>(); });
    Listen(btn_open_messageBoardUI, Bind<&IndividualHomeUI::EditMessage>(this));
    Listen(btn_open_locationUI, Bind<&IndividualHomeUI::EditLocation>(this));
    Listen(btn_setting, [this] { panel_setting.SetActive(!panel_setting.Active()); });
    Listen(btn_setting_bg, [this] { panel_setting.SetActive(false); });
    const auto choose = [this](const Widget<Button>& button, const Callback<void()>& action) {
        Listen(button, [this, action] {
            panel_setting.SetActive(false);
            action();
        });
    };
    choose(btn_setting_updateUserInfo, [] { OpenWindow<SetIndividualUserInfoUI>(); });
    choose(btn_setting_local, Bind<&IndividualHomeUI::EditLocation>(this));
    choose(btn_setting_update_message, Bind<&IndividualHomeUI::EditMessage>(this));
    Listen(btn_open_soundRecordingUI1, Bind<&IndividualHomeUI::RecordIntroduction>(this));
    choose(btn_open_soundRecordingUI2, Bind<&IndividualHomeUI::RecordIntroduction>(this));
    choose(btn_information, [] { OpenWindow<UserInformationUI>(); });

    Listen(open_button_list, [this] { button_list_gob.SetActive(true); });
    Listen(close_button_list, Bind<&IndividualHomeUI::CloseButtonList>(this));
    Listen(btn_report, [this] {
        CloseButtonList();
        EVENT_DEFINE::REPORT_PLAYER.Raise(simple_pannel_);
    });
}

void IndividualHomeUI::OnHide() {
    ProfilePageOn::OnHide();
    CloseWindows();
}

// ---- what the server tells

void IndividualHomeUI::Ask() {
    CloseWindows();
    panel_setting.SetActive(false);
    CloseButtonList();
    allbg.SetActive(session_id_ == session_id);
    session_id_ = session_id;
    own_gob.SetActive(IsOwn());
    for (const Widget<Button>& button : {btn_setting, btn_open_messageBoardUI, btn_open_locationUI})
        button.SetActive(IsOwn());
    btn_open_home_ui.SetActive(IsOwn() && !comes_from_home);
    other_gob.SetActive(!IsOwn());
    ShowNews();
    GetUserInfo();
    visitors_.Ask(*this, C2S_MESSAGE_TYPE::USER_VISITORS, {.session_id = session_id},
                  S2C_MESSAGE_TYPE::USER_VISITORS, Bind<&IndividualHomeUI::TakeVisitors>(this));
    battles_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_STATISTICS_SUMMARY, {.session_id = session_id},
                 S2C_MESSAGE_TYPE::BATTLE_STATISTICS_SUMMARY,
                 Bind<&BattleSummaryUI::SetData>(battlesUI.Get()));
    AskForTrophies();
    if (Store<Backpack>().ornaments.empty()) Server::Send(C2S_MESSAGE_TYPE::PACKAGE_ORNAMENT_SYNC);
    // Which buttons are shown depends on whether this player is a friend.
    Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
    if (std::exchange(open_visitor, false)) OpenVisitors();
}

void IndividualHomeUI::AskForTrophies() {
    trophies_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_HONOR, {.session_id = session_id},
                  S2C_MESSAGE_TYPE::BATTLE_HONOR,
                  [this](const S2C_HonorInfos& honours) { badgeListUI->SetData(honours, session_id); });
}

void IndividualHomeUI::GetUserInfo() {
    if (session_id > 0) Server::Send(C2S_MESSAGE_TYPE::USER_PANNEL, {.session_id = session_id});
}

void IndividualHomeUI::ShowNews() {
    constexpr auto message = static_cast<int32_t>(RedDotType::MESSAGE);
    if (btn_personalise)
        RedDotManager::ShowRedDot(btn_personalise->Object(),
                                  IsOwn() && RedDotManager::Instance().CheckRedDotByType(message), {-8, -4});
}

void IndividualHomeUI::ShowOwnChange() {
    if (IsOwn()) GetUserInfo();
}

void IndividualHomeUI::Take(const S2C_Pannel& panel) {
    if (panel.simple_pannel.session_id != session_id) return;
    allbg.SetActive(true);
    Show(panel.simple_pannel);
    follow_count_ = panel.follow_count;
    fans_count_ = panel.fans_count;
    ShowNumber(follow_text, follow_count_);
    ShowNumber(fans_text, fans_count_);
    likeListUI->ShowFaces(panel.top_like_users);
    badgeListUI->InitData(session_id, panel.decorations);
    btn_report.SetActive(!panel.reported && EVENT_DEFINE::REPORT_PLAYER.IsHeard());
    btn_reported.SetActive(panel.reported);
    EVENT_DEFINE::INDIVIDUA_SUSPENDED.Raise(panel.simple_pannel.suspended);
}

void IndividualHomeUI::Fill(const S2C_SimplePannel& panel) {
    PlayerInfo::Fill(panel);
    FitName();
    LikeButton::On(likeListUI->btn_like)->SetData(panel.session_id, panel.like_count, likeListUI->count_text);
    ownSoundPlayUI->InitData(panel);
    btn_open_soundRecordingUI1.SetActive(IsOwn() && panel.sound.seconds == 0);
    UpdateLoaction(panel.address);
    heroUI->Show(panel.show_skin_id > 0 ? panel.show_skin_id : panel.show_hero_id, IsOwn());
    ShowBackground(panel.ornament_map);
    cardUI->SetData(panel.ornament_map, SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD), false);
}

// Makes a long name smaller, so that it fits beside the title.
void IndividualHomeUI::FitName() {
    constexpr float usual = 28, room = 236;  // points
    if (!player_name) return;
    engine::Text::Style style = player_name->CurrentStyle();
    style.size = usual;
    player_name->SetStyle(style);
    style.size *= std::min(1.0f, room / std::max(player_name->PreferredWidth(), 1.0f));
    player_name->SetStyle(style);
}

void IndividualHomeUI::ShowButtons() {
    PlayerInfo::ShowButtons();
    btn_add_friend.SetActive(!IsFriend());
    FitChat(256, 408);
}

bool IndividualHomeUI::TellsOfBlock() {
    if (!Store<Friends>().IsHasBlackPlayer(session_id)) return false;
    UIUtils::ShowTip("SYSTEM_TIPS_196");
    CloseButtonList();
    return true;
}
void IndividualHomeUI::AddFriend() {
    if (!TellsOfBlock()) PlayerInfo::AddFriend();
}
// Not only from the level on at which others are written to elsewhere.
void IndividualHomeUI::Chat() {
    if (TellsOfBlock()) return;
    CloseButtonList();
    AskToChat(CardOf(simple_pannel_));
}

void IndividualHomeUI::UpdateLoaction(const std::string& address) {
    simple_pannel_.address = address;
    ShowPlayerName(location_text, PlayerTexts::IsTold(address) ? address : "AGE_TIPS_05");
}

// Backgrounds that everybody has aren't shown.
void IndividualHomeUI::ShowBackground(const Ornaments& ornaments) {
    const S2C_AccompanyOrnament* worn = ornaments.Find(static_cast<int32_t>(ADORN_TYPE::INDIVIDUALBG));
    const std::vector<int32_t>& usual = SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD);
    const PlayWithOrnament* picture = worn && std::ranges::find(usual, worn->id) == usual.end()
                                          ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn->id)
                                          : nullptr;
    bgk.SetActive(picture != nullptr);
    if (picture) SetAddressableRawImage(bgk, GameUtils::GetInsertPath(picture->icon, "_back"));
}

void IndividualHomeUI::TakeVisitors(const S2C_UserVisitorsInfo& visitors) {
    visitorsUI->ShowFaces(visitors.visitors);
    visitorsUI->count_text->SetValue(
        TextOf("PROFILE_VISITORS", {GameUtils::GetFullValue(visitors.total_count)}));
    visitorsUI->today_text->SetValue(TextOf("PROFILE_TODAY", {GameUtils::GetFullValue(visitors.day_count)}));
}

void IndividualHomeUI::TakeReport(const D2D_SessionIdHolder& reported) {
    if (reported.session_id != session_id) return;
    btn_report.SetActive(false);
    btn_reported.SetActive(true);
}

// ---- what the player does

void IndividualHomeUI::OpenFollowAndFansUI(Relation kind) {
    HallScreens::Open<FollowAndFansUI>(
        [kind, player = session_id, follows = follow_count_, fans = fans_count_](FollowAndFansUI& window) {
            window.Open(kind, player);
            window.ShowCount(Relation::Follows, follows);
            window.ShowCount(Relation::Fans, fans);
        });
}

void IndividualHomeUI::OpenLikes() {
    HallScreens::Open<LikeRankUI>(
        [player = session_id, likes = simple_pannel_.like_count](LikeRankUI& window) {
            window.Open(player);
            ShowNumber(window.like_num, likes);
        });
}
void IndividualHomeUI::OpenVisitors() {
    OpenWindow<VisitorUI>(session_id);
}
void IndividualHomeUI::EditMessage() {
    if (IsOwn()) OpenWindow<MessageBoardUpdateUI>(Store<UserCurrentDBVO>().introduction);
}

void IndividualHomeUI::RecordIntroduction() {
    if (!IsOwn()) return;
    HallScreens::Open<SoundRecordingUI>([this](SoundRecordingUI& recorder) {
        recorder.OpenIntroduction(simple_pannel_.sound.seconds > 0,
                                  Bind<&IndividualHomeUI::GetUserInfo>(this));
    });
}

void IndividualHomeUI::EditLocation() {
    if (IsOwn())
        OpenWindow<LocationUI>(simple_pannel_.address, Bind<&IndividualHomeUI::UpdateLoaction>(this));
}

void IndividualHomeUI::CopySession() {
    if (session_id < 1) return;
    SDKManager::Share(std::to_string(session_id));
    UIUtils::ShowTip("SYSTEM_TIPS_659");
}

}  // namespace game
