#pragma once

#include <array>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The vote of a player in a room, as one of several marks.
class VoteSelectUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows the mark of this state; none for a state without one.
    void SetState(int state);

    std::array<Widget<SceneObject>, 2> voteSelect;  // agrees, refuses
};

// A vote in a room. No mode calls one yet, so its buttons do nothing.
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
