#pragma once

#include "base/event.h"
#include "engine/core/ref.h"

namespace game {

class AnyListAdapter;
class PageRequests;

namespace EVENT_DEFINE {
// The player has pulled a list: 1 beyond its start, -1 beyond its end.
EVENT(MESSAGE_BOARD_CURRENT_DRAG_SIGN, int32_t)
}  // namespace EVENT_DEFINE

// Asks for the next page when the player pulls the list at its end, in case an answer was lost.
void PullForMore(const engine::Ref<AnyListAdapter>& list, PageRequests& pages);

}  // namespace game
