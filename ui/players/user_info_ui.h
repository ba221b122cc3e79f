#pragma once

#include <cstdint>
#include <map>

#include "config/constants/chat_from_ui.h"
#include "net/messages/profile.h"
#include "ui/players/player_icon_item.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

// Another player, as everybody sees him, and what can be done about him.
class UserInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Filled when the server has told of him. Nothing opens for somebody whom there can't be. From a room he
    // can be asked to come.
    void ChatOpen(int32_t session_id, ChatFromUI from);
    void Open(int32_t session_id) { ChatOpen(session_id, ChatFromUI::Null); }
    void Close() { Object().SetActive(false); }
    void Show(const S2C_SimplePannel& panel);

    Widget<Button> btn_bg_close;  // all around it
    Widget<Button> btn_close;
    Widget<PlayerIconItem> playerIconItem;
    Widget<Text> player_name, level_text, player_guild_name, age_text, message_text, like_text,
        achievement_text;
    Widget<Picture> cover_image, player_guild_icon;
    Widget<PvpRankIconItem> rank_icon_item;
    Widget<Toggle> follow_toggle;
    Widget<Button> btn_like, btn_add_friend, btn_remove_friend, btn_add_blacklist, btn_remove_blacklist;
    Widget<Button> btn_gve_invite;  // into the room, of whatever mode

  private:
    void ShowButtons();
    void Like();
    void Follow(bool on);
    void AddFriend();
    void Invite();

    int32_t session_id_ = PlayerCard::nobody;
    ChatFromUI from_ = ChatFromUI::Null;
    S2C_SimplePannel simple_pannel_;
    std::map<int32_t, int64_t> friends_invite_time_;  // ms, of the last one, by player
};

}  // namespace game
