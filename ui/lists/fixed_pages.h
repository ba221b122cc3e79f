#pragma once

#include <limits>

#include "engine/core/callback.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Pages that stand ready in the layout (engine::ListView::UsePage). They are only moved, never copied or
// drawn, so that each keeps what it shows.
//
//     struct MainUIPageViewAdapter : FixedPages { MainUIPageViewAdapter() : FixedPages(7) {} };
class FixedPages : public AnyListAdapter {
  public:
    static constexpr int all = std::numeric_limits<int>::max();
    using EntryViews = std::tuple<>;  // pages are no templates

    explicit FixedPages(int most = all) : most_(most) {}

    // Called with the page at which ScrollToPage has arrived.
    void SetUpdateCellCallBack(engine::Callback<void(int)> callback) { OnPageChanged = std::move(callback); }
    // Scrolls to a page within half a second, or at once. A new call replaces a scroll that is going on.
    // Returns whether the scroll has begun.
    bool ScrollToPage(int index, bool isDuration);

    bool pageTo(int index, bool is_lerp) { return ScrollToPage(index, is_lerp); }

    void OnStart() override;

    engine::Callback<void(int)> OnPageChanged;

  private:
    int most_;
};
using PageView = FixedPages;

}  // namespace game
