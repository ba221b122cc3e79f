#pragma once

#include <cstdint>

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

    // Filled when the server has told of him. Nothing opens for somebody whom there can't be. Who is in a
    // room can ask him to come.
    void Open(int32_t session_id);
    void ChatOpen(int32_t session_id, ChatFromUI) { Open(session_id); }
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

    int32_t session_id_ = PlayerCard::nobody;
    S2C_SimplePannel simple_pannel_;
};

}  // namespace game
