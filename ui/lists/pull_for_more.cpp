#include "ui/lists/pull_for_more.h"

#include "engine/ui/pull_to_refresh.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"

namespace game {

void PullForMore(const engine::Ref<AnyListAdapter>& list, PageRequests& pages) {
    if (!list) return;
    engine::SceneObject& object = list->Object().GetBelow<engine::ListView>(true)->Object();
    object.GetOrAdd<engine::PullToRefresh>().pulled.Add([pages = engine::Ref(pages)](Edge edge) {
        EVENT_DEFINE::MESSAGE_BOARD_CURRENT_DRAG_SIGN.Raise(edge == Edge::Start ? 1 : -1);
        if (edge == Edge::End && pages) pages->More();
    });
}

}  // namespace game
