#pragma once

#include "ui/rooms/basic_room_ui.h"

namespace game {

// The screen of a mode's room. Each mode has a class of its own, and with it a layout:
//
//     class RoomPlayerUI final : public RoomScreen {
//         void ListFields(engine::FieldList& list) override;  // behind those of RoomScreen
//         void Refresh(const RoomView& room) override;        // what only this mode shows
//     };
class RoomScreen : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Open(const RoomRules& rules);
    void Close() { Object().SetActive(false); }
    // With each record of the server; `delay` for the first one.
    void UpdatePlayerUI(const RoomView& room, bool delay);

    Widget<BasicRoomUI> roomUI;

  protected:
    virtual void Refresh(const RoomView&) {}
};

}  // namespace game
