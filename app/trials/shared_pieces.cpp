#include "app/trials/shared_pieces.h"

#include "app/feature.h"
#include "engine/templates/view_template.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"

namespace game {

using namespace engine;

void SharedPiecesUI::OnCreate() {
    constexpr Vec2 section = {300, 208};
    auto& scroll = AddWidget<ScrollView>(Object(), "scroll", AreaLayout::Fill());
    SceneObject& content = SceneObject::Make("content", scroll.Object());
    content.Add<Area>(AreaLayout{.anchor_min = {0, 1}, .anchor_max = {1, 1}, .pivot = {0.5f, 1}, .size = {}})
        .SetFit(Area::Fit::Height);
    auto& grid = content.Add<Grid>(section);
    grid.columns = 4;
    grid.spacing = 12;
    grid.padding = {22, 36, 22, 36};
    for (const Feature* feature : Features()) {
        for (const TrialRow& row : feature->trials) {
            if (!row.address.starts_with("test/shared/")) continue;
            auto& frame = AddWidget<look::Panel>(content, "frame", AreaLayout());
            SceneObject& object = SceneObject::Make(std::string(row.address), frame.Object());
            View& view = MakeView(object, row.view());
            if (row.fill) row.fill(view);
        }
    }
}

}  // namespace game
