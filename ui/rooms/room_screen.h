#pragma once

#include "ui/rooms/basic_room_ui.h"

namespace game {

// Base of the screens of rooms. Each mode has a class of its own, with its own layout:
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
    // Called with each record of the room; `delay` for the first one.
    void UpdatePlayerUI(const RoomView& room, bool delay);

    Widget<BasicRoomUI> roomUI;

  protected:
    virtual void Refresh(const RoomView&) {}
};

}  // namespace game
