#include "ui/players/user_info_ui.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "app/rooms/room_invites.h"
#include "app/rooms/rooms.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/asset_paths.h"
#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "net/messages/shared.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(UserInfoUI, btn_bg_close, cover_image, btn_close, playerIconItem, player_name, level_text,
       player_guild_icon, player_guild_name, age_text, message_text, like_text, achievement_text,
       rank_icon_item, follow_toggle, btn_like, btn_add_friend, btn_remove_friend, btn_add_blacklist,
       btn_remove_blacklist, Hidden(btn_gve_invite));

namespace {

std::string TextOf(std::string_view key, const std::vector<std::string>& values = {}) {
    return tolvi::StringData::Instance().GetString(key, values);
}

bool IsTold(const std::string& text) {
    return !text.empty() && text != "empty";
}

std::string AgeText(int32_t age) {
    constexpr int32_t adult = 18;
    if (age == -1) return TextOf("AGE_TIPS_02");
    return age >= adult ? std::to_string(age) + TextOf("AGE_TIPS_01") : TextOf("AGE_TIPS_04");
}

}  // namespace

void UserInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {btn_bg_close, btn_close})
        Listen(button, Bind<&UserInfoUI::Close>(this));
    Listen(btn_like, Bind<&UserInfoUI::Like>(this));
    Listen(follow_toggle, Bind<&UserInfoUI::Follow>(this));
    Listen(btn_add_friend, Bind<&UserInfoUI::AddFriend>(this));
    Listen(btn_gve_invite, [this] {
        if (RoomInvites::Instance().Invite(session_id_)) UIUtils::ShowTip("SYSTEM_TIPS_39");
    });
    const auto tell = [this](auto request, std::string_view tip) {
        return [this, request, tip] {
            Close();
            Server::Send(request, {.session_id = session_id_});
            if (!tip.empty()) UIUtils::ShowTip(tip);
        };
    };
    Listen(btn_remove_friend, tell(C2S_MESSAGE_TYPE::DELETE_FRIEND, "SYSTEM_TIPS_532"));
    Listen(btn_add_blacklist, tell(C2S_MESSAGE_TYPE::BAN_USER_FRIEND, ""));
    Listen(btn_remove_blacklist, tell(C2S_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND, ""));
    Listen(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, Bind<&UserInfoUI::Show>(this));
    Listen(S2C_MESSAGE_TYPE::USER_LIKE,
           [this](const S2C_NumHolder& likes) { like_text->SetValue(std::to_string(likes.num)); });
    for (const auto& refusal :
         {S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL_ERROR, S2C_MESSAGE_TYPE::USER_LIKE_ERROR})
        Listen(refusal, [this](const S2C_Lobby_Error& error) {
            ShowButtons();
            UIUtils::ShowRefusal(error);
        });
    Listen(S2C_MESSAGE_TYPE::FOLLOW_ERROR, [this](const S2C_Lobby_Error& error) {
        follow_toggle->SetOnSilently(false);
        UIUtils::ShowRefusal(error);
    });
}

void UserInfoUI::Open(int32_t session_id) {
    if (session_id < 1) return;
    session_id_ = session_id;
    Object().SetActive(true);
    Show({.session_id = session_id, .age = -1});
    Server::Send(C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL, {.session_id = session_id});
}

void UserInfoUI::Show(const S2C_SimplePannel& panel) {
    if (panel.session_id != session_id_) return;  // of somebody who was looked at before
    simple_pannel_ = panel;
    playerIconItem->SetUserPanelInfo(panel);
    ShowPlayerName(player_name, panel.name);
    level_text.SetActive(panel.level > 0);
    level_text->SetValue(TextOf("LEVEL_SHORT", {std::to_string(panel.level)}));
    const bool has_guild = IsTold(panel.guild_name);
    player_guild_name->SetValue(has_guild ? panel.guild_name : TextOf("PLAYER_WITHOUT_GUILD"));
    player_guild_icon.SetActive(has_guild && IsTold(panel.guild_icon));
    if (player_guild_icon.Active())
        SetAddressableRawImage(player_guild_icon, AssetPaths::GetGuildIcon(panel.guild_icon));
    cover_image.SetActive(IsTold(panel.cover));  // over the one that all have
    if (cover_image.Active()) SetUrlRawImage(cover_image, UserDBManager::Instance().domain + panel.cover);
    age_text->SetValue(AgeText(panel.age));
    message_text->SetValue(IsTold(panel.introduction) ? panel.introduction : TextOf("AGE_TIPS_03"));
    like_text->SetValue(std::to_string(panel.like_count));
    achievement_text->SetValue(std::to_string(panel.achievement));
    rank_icon_item->SetRankData(panel.rank_level_info, false);
    rank_icon_item->high_rank_gob.SetActive(false);  // there's only room for its name
    follow_toggle->SetOnSilently(panel.followed);
    ShowButtons();
}

void UserInfoUI::ShowButtons() {
    const Friends& people = Store<Friends>();
    const bool is_friend = people.IsHasFriend(session_id_);
    const bool is_blocked = people.IsHasBlackPlayer(session_id_);
    btn_add_friend.SetActive(!is_friend && !is_blocked);
    btn_remove_friend.SetActive(is_friend && !is_blocked);
    btn_add_blacklist.SetActive(!is_blocked);
    btn_remove_blacklist.SetActive(is_blocked);
    const bool is_other = session_id_ != Store<UserCurrentDBVO>().session_id;
    for (const Widget<Button>& button : {btn_add_friend, btn_add_blacklist})
        button->SetInteractable(is_other);
    const std::vector<int32_t>& liked = Store<UserCurrentDBVO>().liked_session_ids;
    const bool is_here = Rooms::Present().Find(session_id_);
    btn_gve_invite.SetActive(is_other && !is_here && RoomInvites::CanInvite());
    btn_gve_invite->SetInteractable(RoomInvites::HasRoomForMore());
    btn_like->SetInteractable(std::find(liked.begin(), liked.end(), session_id_) == liked.end());
}

void UserInfoUI::Like() {
    Server::Send(C2S_MESSAGE_TYPE::USER_LIKE, {.session_id = session_id_});
    btn_like->SetInteractable(false);  // once for each player
}

void UserInfoUI::Follow(bool on) {
    Server::Send(on ? C2S_MESSAGE_TYPE::FOLLOW : C2S_MESSAGE_TYPE::UNFOLLOW, {.session_id = session_id_});
}

void UserInfoUI::AddFriend() {
    if (simple_pannel_.suspended) return UIUtils::ShowTip("SYSTEM_TIPS_567");
    Close();
    Server::Send(C2S_MESSAGE_TYPE::ADD_FRIEND, {.session_id = session_id_});
    UIUtils::ShowTip("SYSTEM_TIPS_37");
}

}  // namespace game
