#include "ui/gve/room_vote_ui.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(VoteSelectUI, voteSelect);
FIELDS(RoomVoteUI, votes, voteButton_yes, voteButton_no);

void VoteSelectUI::SetState(int state) {
    for (size_t mark = 0; mark < voteSelect.size(); ++mark)
        voteSelect[mark].SetActive(static_cast<int>(mark) == state);
}

}  // namespace game
