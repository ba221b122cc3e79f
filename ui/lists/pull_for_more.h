#pragma once

#include "base/event.h"
#include "engine/core/ref.h"

namespace game {

class AnyListAdapter;
class PageRequests;

namespace EVENT_DEFINE {
// The player has pulled a list, whichever it is: 1 beyond its start, -1 beyond its end.
EVENT(MESSAGE_BOARD_CURRENT_DRAG_SIGN, int32_t)
}  // namespace EVENT_DEFINE

// Lets the player pull the list at its end for its next page, if the one before has never come.
void PullForMore(const engine::Ref<AnyListAdapter>& list, PageRequests& pages);

}  // namespace game
