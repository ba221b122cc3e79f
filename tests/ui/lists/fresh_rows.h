#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"

namespace game {

// For tests of what stands on rows, which are used again and again.
class RowTest : public ScreenTest {
  protected:
    RowTest() : ScreenTest(Pixels::Drawn) {}

    // Draws each item on a row that has held another one before, and on a new one: both must look the same.
    //
    //     ExpectNothingLeft<RewardItem>(std::vector{gold, tea, hero});
    template <class Row, class Item>
    void ExpectNothingLeft(
        const std::vector<Item>& items, const std::function<void(Row&, const Item&)>& draw =
                                            [](Row& row, const Item& item) { row.SetData(item); }) {
        EXPECT_EQ(Leftovers(items, draw), "");
    }

    // What such a row keeps: "item 2 after item 0, at 31, 42". Pictures may take so many seconds to come.
    template <class Row, class Item>
    std::string Leftovers(const std::vector<Item>& items, const std::function<void(Row&, const Item&)>& draw,
                          double seconds = 60) {
        Row& used = Make<Row>(0);
        for (size_t before = 0; before < items.size(); ++before) {
            for (size_t now = 0; now < items.size(); ++now) {
                if (now == before) continue;
                draw(used, items[before]);
                for (int frame = 0; frame < 5; ++frame) runtime.Frame();
                Row& fresh = Make<Row>(half);
                draw(used, items[now]);
                draw(fresh, items[now]);
                std::string difference;
                Await([&] { return (difference = Difference(Shot())).empty(); }, seconds);
                fresh.Object().Parent()->DestroyNow();
                if (!difference.empty())
                    return engine::Concat("item ", now, " after item ", before, difference);
            }
        }
        return "";
    }

  private:
    static constexpr int half = 640;  // of the screen, for each of the two

    template <class Row>
    Row& Make(int left) {
        // The pointer rests in the lower left corner, where it would light a row up.
        const engine::Rect area = {static_cast<float>(left), 8, half, 712};
        SceneObject& place = Put<engine::Area>(root, "place", area).Object();
        engine::Area::Of(place)->SetClips(true);
        SceneObject& object = SceneObject::Make("row", place);
        if constexpr (std::derived_from<Row, engine::View>) {
            engine::MakeView(object, engine::WidgetClass::Of<Row>());
            object.SetActive(true);
            return *object.Get<Row>();
        } else {
            object.Add<engine::Area>(engine::AreaLayout::Fill());
            return object.Add<Row>();
        }
    }

    // As far as an eye can tell.
    static bool Alike(engine::Pixel a, engine::Pixel b) {
        return std::abs(a.r - b.r) <= 3 && std::abs(a.g - b.g) <= 3 && std::abs(a.b - b.b) <= 3;
    }
    static std::string Difference(const engine::Image& image) {
        for (int y = 0; y < image.height; ++y) {
            for (int x = 0; x < half; ++x) {
                if (!Alike(image.At(x, y), image.At(x + half, y))) return engine::Concat(", at ", x, ", ", y);
            }
        }
        return "";
    }
};

}  // namespace game
