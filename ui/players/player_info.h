#pragma once

#include <cstdint>

#include "app/stores/question.h"
#include "base/event.h"
#include "net/messages/profile_records.h"
#include "ui/players/player_icon_item.h"
#include "ui/players/title_icon_item.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(INDIVIDUA_GOTO_HOME, int32_t, int32_t)  // whose, and what is to open there; -1: nothing
EVENT(HERO_DISPATCH_CLOSE)
}  // namespace EVENT_DEFINE

// Another player as everybody sees him, with buttons for what can be done about him. Screens derive from
// this; their layouts decide which of the fields there are.
class PlayerInfo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Asks the server about a player, and shows the answer. Does nothing for an impossible id.
    void Open(int32_t session_id);
    // Shows an answer; ignores one about another player than the screen was opened for.
    void Show(const S2C_SimplePannel& panel);

    Widget<PlayerIconItem> playerIconItem;
    Widget<Text> player_name, level_text, player_guild_name, age_text, message_text, like_text,
        achievement_text;
    Widget<TitleIconItem> title_item;
    Widget<Picture> cover_image, boardImage, player_guild_icon;
    Widget<PvpRankIconItem> rank_icon_item;
    Widget<Button> follow_toggle, btn_like, btn_chat, btn_open_home_ui;
    Widget<Button> btn_add_friend, btn_remove_friend, btn_add_blacklist, btn_remove_blacklist;

  protected:
    virtual void Fill(const S2C_SimplePannel& panel);
    virtual void ShowButtons();
    bool IsFriend() const;
    void GoHome();  // to the player's
    // Makes the chat button wider when the button beside it is missing.
    void FitChat(float beside_another, float alone);
    virtual void AddFriend();
    virtual void Chat();
    // Called when the player has pressed a button that leads elsewhere.
    virtual void Close() {}

    int32_t session_id_ = PlayerCard::nobody;
    S2C_SimplePannel simple_pannel_;

  private:
    void ShowPictures(const S2C_SimplePannel& panel);

    Question player_;
};
using OtherOperationUI = PlayerInfo;

}  // namespace game
