#include "app/stores/player/pop_up_queue.h"

#include <algorithm>

namespace game {

void PopUpQueue::AddAnyPop(AnyUpPopData pop_up) {
    const auto place = std::lower_bound(
        anyUp_PopList.begin(), anyUp_PopList.end(), pop_up.pop_type,
        [](const AnyUpPopData& queued, AnyUpPop_Type type) { return queued.pop_type < type; });
    if (place != anyUp_PopList.end() && place->pop_type == pop_up.pop_type) return;
    anyUp_PopList.insert(place, std::move(pop_up));
}

}  // namespace game
