#include "ui/battle/units/figure_shapes.h"

#include <gtest/gtest.h>
#include <map>

#include "engine/core/text.h"

namespace game {
namespace {

// All that can be seen of a figure.
std::string LookOf(std::string_view key) {
    std::string look;
    const auto mesh = MakeFigure(ShapeOf(key), FigureDetail::Full);
    for (const engine::Vertex& vertex : mesh->Vertices()) {
        look += engine::Concat(static_cast<int>(vertex.position.x * 100), ' ',
                               static_cast<int>(vertex.position.y * 100), ' ',
                               static_cast<int64_t>(vertex.color), ' ');
    }
    return look;
}

TEST(FigureShapes, NobodyLooksLikeSomebodyElse) {
    std::map<std::string, std::string_view> looks;
    std::vector<std::string_view> keys = KnownFigures();
    keys.insert(keys.end(), {"enemy/never_heard_of", "e_01", "e_02", "hero/999900", "wing/feathers"});
    for (const std::string_view key : keys) {
        const auto [twin, is_new] = looks.try_emplace(LookOf(key), key);
        EXPECT_TRUE(is_new) << key << " looks like " << twin->second;
        EXPECT_EQ(LookOf(key), twin->first) << "each time the same";
    }
}

TEST(FigureShapes, ThousandsCanBeDrawn) {
    for (const std::string_view key : KnownFigures()) {
        const FigureShape shape = ShapeOf(key);
        if (shape.body >= FigureShape::Body::Nobody) continue;  // few at a time
        EXPECT_LT(MakeFigure(shape, FigureDetail::Full)->Vertices().size(), 600u) << key;
        EXPECT_LT(MakeFigure(shape, FigureDetail::Plain)->Vertices().size(), 50u) << key;
        EXPECT_LT(MakeFigure(shape, FigureDetail::Least)->Vertices().size(), 17u) << key;
    }
}

}  // namespace
}  // namespace game
