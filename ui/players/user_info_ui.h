#pragma once

#include <cstdint>

#include "config/constants/chat_from_ui.h"
#include "ui/cosmetics/card_item_ui.h"
#include "ui/players/player_info.h"

namespace game {

// The window about another player, in front of any screen. A player who is in a room can invite him from
// here.
class UserInfoUI : public PlayerInfo {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ChatOpen(int32_t session_id, ChatFromUI) { Open(session_id); }
    void Close() override { Object().SetActive(false); }

    Widget<Button> btn_bg_close;  // all around it
    Widget<Button> btn_close;
    Widget<Button> btn_gve_invite;  // into the room

    Widget<CardItemUI> cardUI;  // around it, as he has chosen

  protected:
    void Fill(const S2C_SimplePannel& panel) override;
    void ShowButtons() override;
};

}  // namespace game
