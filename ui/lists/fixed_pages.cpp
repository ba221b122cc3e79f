#include "ui/lists/fixed_pages.h"

#include <algorithm>

namespace game {

void FixedPages::OnStart() {
    AnyListAdapter::OnStart();
    if (List()) TellChanged(std::min(most_, List()->PageCount()), Edge::Start);
}

bool FixedPages::ScrollToPage(int index, bool isDuration) {
    const auto arrived = [self = engine::Ref<FixedPages>(this), index] {
        if (self && self->OnPageChanged) self->OnPageChanged(index);
    };
    return SmoothScrollTo(index, isDuration ? 0.5f : 0, isDuration ? engine::centred : engine::at_start,
                          arrived);
}

}  // namespace game
