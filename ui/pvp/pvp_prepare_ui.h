#pragma once

#include "ui/rooms/room_screen.h"

namespace game {

// A room for two, as a team that looks for another one.
class PvpPrepareUI : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<SceneObject> matching_gob;  // while it looks
    Widget<Text> matching_text;
    Widget<Button> cancel_match_button;
    Widget<Button> cannot_match_button;  // in place of the way on, when one is too good for the other

  protected:
    void Refresh(const RoomView& room) override;

  private:
    bool was_match_ = false;
};

// A room for two friends who fight each other.
class PvpPrepare1v1UI final : public PvpPrepareUI {};

}  // namespace game
