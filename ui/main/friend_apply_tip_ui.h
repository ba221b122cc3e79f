#pragma once

#include <cstdint>

#include "net/messages/friends_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A player who wants to be a friend, with a button to accept.
class FriendApplyTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_NewFriendApply& apply);
    void OnAgree();
    // Puts this request aside without telling the server, so that the next one can be shown.
    void OnClose();
    void Close();

    Widget<SceneObject> card;
    Widget<PlayerIconItem> iconItem;
    Widget<Text> name_text;
    Widget<Button> btn_agree, btn_close;

  private:
    int32_t session_id_ = PlayerCard::nobody;
};

}  // namespace game
