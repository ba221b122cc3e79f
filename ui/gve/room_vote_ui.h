#pragma once

#include <array>

#include "ui/base/basic_ui_screen.h"

namespace game {

// What somebody in a room has voted: one of its marks is seen.
class VoteSelectUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // None for a state that has no mark.
    void SetState(int state);

    std::array<Widget<SceneObject>, 2> voteSelect;  // agrees, refuses
};

// A vote in a room. Nobody calls one yet, so that its buttons have nothing to tell.
class RoomVoteUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> voteButton_yes, voteButton_no;
    std::array<Widget<VoteSelectUI>, 4> votes;  // by seats
};

}  // namespace game
