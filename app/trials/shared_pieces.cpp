/*
 * Collects the trial rows of all features under "test/shared/" and builds each one's view in a
 * frame of a scrolling grid.
 */
#include "app/trials/shared_pieces.h"

#include "app/feature.h"
#include "engine/templates/view_template.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"

namespace game {

namespace look = engine::look;
using engine::AreaLayout;
using engine::SceneObject;

void SharedPiecesUI::OnCreate() {
    constexpr engine::Vec2 section = {300, 208};
    auto& scroll = engine::AddWidget<engine::ScrollView>(Object(), "scroll", AreaLayout::Fill());
    SceneObject& content = SceneObject::Make("content", scroll.Object());
    // Anchored to the top edge over the full width, with a height that follows the grid, so more
    // sections make the content longer downwards.
    content
        .Add<engine::Area>(
            AreaLayout{.anchor_min = {0, 1}, .anchor_max = {1, 1}, .pivot = {0.5f, 1}, .size = {}})
        .SetFit(engine::Area::Fit::Height);
    // Four sections of 300 and three gaps of 12 take 1236 across, before the padding.
    auto& grid = content.Add<engine::Grid>(section);
    grid.columns = 4;
    grid.spacing = 12;
    grid.padding = {22, 36, 22, 36};
    for (const Feature* feature : Features()) {
        for (const TrialRow& row : feature->trials) {
            if (!row.address.starts_with("test/shared/")) continue;
            auto& frame = engine::AddWidget<look::Panel>(content, "frame", AreaLayout());
            SceneObject& object = SceneObject::Make(std::string(row.address), frame.Object());
            // The view is made before fill runs, because fill writes sample data into it.
            engine::View& view = engine::MakeView(object, row.view());
            if (row.fill) row.fill(view);
        }
    }
}

}  // namespace game
