#include "ui/players/player_info.h"

#include <string>

#include "app/chat/chat_sender.h"
#include "app/rooms/room_events.h"
#include "app/services/player_actions.h"
#include "app/states/private_chats_here.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "config/constants/game_function.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "ui/base/number_text.h"
#include "ui/base/ui_utils.h"
#include "ui/players/follow_toggle.h"
#include "ui/players/guild_mark.h"
#include "ui/players/like_button.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(PlayerInfo, cover_image, boardImage, playerIconItem, player_name, level_text, title_item,
       player_guild_icon, player_guild_name, age_text, message_text, like_text, achievement_text,
       rank_icon_item, btn_open_home_ui, follow_toggle, btn_like, btn_chat, btn_add_friend, btn_remove_friend,
       btn_add_blacklist, btn_remove_blacklist);

void PlayerInfo::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open_home_ui, Bind<&PlayerInfo::GoHome>(this));
    Listen(btn_add_friend, Bind<&PlayerInfo::AddFriend>(this));
    Listen(btn_chat, Bind<&PlayerInfo::Chat>(this));
    // Reads the player's id when the button is pressed, as the screen may have changed to another player.
    const auto act = [this](const Widget<Button>& button, void (*action)(int32_t player)) {
        Listen(button, [this, action] {
            const int32_t player = session_id_;
            Close();
            action(player);
        });
    };
    act(btn_remove_friend, [](int32_t player) { PlayerActions::Instance().Unfriend(player); });
    act(btn_add_blacklist, [](int32_t player) { PlayerActions::Instance().Block(player, true); });
    act(btn_remove_blacklist, [](int32_t player) { PlayerActions::Instance().Block(player, false); });

    Listen(EVENT_DEFINE::UPDATE_RRIEND, Bind<&PlayerInfo::ShowButtons>(this));
    for (const auto& changed : {S2C_MESSAGE_TYPE::BAN_USER_FRIEND, S2C_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND})
        Listen(changed, Bind<&PlayerInfo::ShowButtons>(this));
}

void PlayerInfo::Open(int32_t session_id) {
    if (session_id < 1) return;
    session_id_ = session_id;
    Object().SetActive(true);
    Show({.session_id = session_id, .age = -1});
    btn_open_home_ui->SetInteractable(false);
    // Until the answer nothing is said: he would have no guild, no likes and the lowest rank.
    rank_icon_item.SetActive(false);
    playerIconItem->SetSex(PlayerCard::unknown);
    for (const Widget<Text>& fact : {player_guild_name, age_text, message_text, like_text, achievement_text})
        fact->SetValue("");
    player_.Ask(*this, C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL, {.session_id = session_id},
                S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, Bind<&PlayerInfo::Show>(this),
                {S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL_ERROR, &UIUtils::ShowRefusal});
}

void PlayerInfo::Show(const S2C_SimplePannel& panel) {
    if (panel.session_id != session_id_) return;
    simple_pannel_ = panel;
    Fill(panel);
    ShowButtons();
}

void PlayerInfo::Fill(const S2C_SimplePannel& panel) {
    const PlayerCard card = CardOf(panel);
    playerIconItem->SetUserPanelInfo(panel);
    ShowPlayerName(player_name, panel.name, panel.ornament_map);
    level_text->SetValue(panel.level > 0 ? PlayerTexts::Level(panel.level) : "");
    title_item->SetData(panel.ornament_map, true);
    ShowGuild(player_guild_icon, player_guild_name, card);
    age_text->SetValue(PlayerTexts::Age(panel.age));
    ShowPlayerName(message_text,
                   PlayerTexts::IsTold(panel.introduction) ? panel.introduction : "AGE_TIPS_03");
    ShowNumber(achievement_text, panel.achievement);
    rank_icon_item.SetActive(true);
    rank_icon_item->SetRankLine(panel.rank_level_info);
    LikeButton::On(btn_like)->SetData(panel.session_id, panel.like_count, like_text);
    FollowToggle::On(follow_toggle)->SetData(panel.session_id, panel.followed);
    ShowPictures(panel);
}

void PlayerInfo::ShowPictures(const S2C_SimplePannel& panel) {
    constexpr int32_t board = 7;  // a kind of ornament
    if (PlayerTexts::IsTold(panel.cover)) {
        SetUrlRawImage(cover_image, UserDBManager::Instance().domain + panel.cover);
    } else {
        SetAddressableRawImage(cover_image, PlayerConfigManager::Instance().UsualCover());
    }
    const S2C_AccompanyOrnament* worn = panel.ornament_map.Find(board);
    const PlayWithOrnament* picture =
        worn ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn->id) : nullptr;
    boardImage.SetActive(picture != nullptr);
    if (picture) SetAddressableRawImage(boardImage, picture->icon);
}

bool PlayerInfo::IsFriend() const {
    return Store<Friends>().IsHasFriend(session_id_);
}

void PlayerInfo::ShowButtons() {
    const bool is_friend = IsFriend();
    const bool is_blocked = Store<Friends>().IsHasBlackPlayer(session_id_);
    btn_add_friend.SetActive(!is_friend && !is_blocked);
    btn_remove_friend.SetActive(is_friend && !is_blocked);
    btn_add_blacklist.SetActive(!is_blocked);
    btn_remove_blacklist.SetActive(is_blocked);
    const bool is_other = session_id_ != Store<UserCurrentDBVO>().session_id;
    for (const Widget<Button>& button : {btn_add_friend, btn_add_blacklist, follow_toggle})
        button->SetInteractable(is_other);
    const bool is_known = simple_pannel_.level > 0;  // the player's data is there
    btn_chat->SetInteractable(is_other && is_known && WantsChatsWith(session_id_) && CanBeginChats());
    btn_open_home_ui->SetInteractable(is_known);
}

void PlayerInfo::FitChat(float beside_another, float alone) {
    engine::Area& chat = *engine::Area::Of(btn_chat->Object());
    chat.SetSize({btn_add_friend.Active() ? beside_another : alone, chat.Size().y});
}

void PlayerInfo::AddFriend() {
    if (PlayerActions::Instance().Befriend(CardOf(simple_pannel_))) Close();
}

void PlayerInfo::Chat() {
    if (Store<Friends>().IsHasBlackPlayer(session_id_)) return UIUtils::ShowTip("SYSTEM_TIPS_192");
    if (std::string tip; !IsFriend() && !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::chat, tip))
        return UIUtils::ShowTip(tip);
    const PlayerCard player = CardOf(simple_pannel_);
    Close();
    AskToChat(player);
}

void PlayerInfo::GoHome() {
    const int32_t player = session_id_;
    EVENT_DEFINE::CHAT_UI_CLOSE.Raise();
    Close();
    EVENT_DEFINE::INDIVIDUA_GOTO_HOME.Raise(player, -1);
    EVENT_DEFINE::HERO_DISPATCH_CLOSE.Raise();
}

}  // namespace game
