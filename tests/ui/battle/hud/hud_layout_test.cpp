#include <algorithm>
#include <utility>
#include <vector>

#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"

namespace game {
namespace {

using engine::Rect;
using engine::SceneObject;

// The hud of each mode, over the last moment of a battle.
class HudLayoutTest : public HudTest, public testing::WithParamInterface<const char*> {
  protected:
    HudLayoutTest() : HudTest(Recorded(GetParam()), Recorded(GetParam()).frames - 1) {}
    ~HudLayoutTest() override { Resize(1280, 720); }

    // As a window is by its owner.
    static void Resize(int width, int height) {
        struct Window : engine::Host {
            using Host::Resize;
        };
        (Screen().*&Window::Resize)(width, height);
    }

    // All that is seen of one block.
    struct Seen {
        std::vector<Rect> panels;
        std::vector<std::pair<const SceneObject*, Rect>> buttons;
        std::vector<const engine::Text*> texts;
    };
    static void Look(const SceneObject& object, Seen& seen) {
        if (!object.Active()) return;
        if (const auto* button = object.Get<engine::Button>(); button && button->Visible())
            seen.buttons.emplace_back(&object, engine::Area::Of(object)->ScreenRect());
        if (const auto* panel = object.Get<engine::look::Panel>(); panel && panel->Visible())
            seen.panels.push_back(engine::Area::Of(object)->ScreenRect());
        if (const auto* text = object.Get<engine::Text>(); text && text->Visible())
            seen.texts.push_back(text);
        for (const SceneObject* child : object.Children()) Look(*child, seen);
    }
};

bool Encloses(const Rect& a, const Rect& b) {
    return a.x <= b.x && a.y <= b.y && a.x + a.width >= b.x + b.width && a.y + a.height >= b.y + b.height;
}
bool Overlap(const Rect& a, const Rect& b) {
    constexpr float touching = 1;  // pixels
    return a.x + touching < b.x + b.width && b.x + touching < a.x + a.width &&
           a.y + touching < b.y + b.height && b.y + touching < a.y + a.height;
}

TEST_P(HudLayoutTest, HasRoomForAllOnEveryScreen) {
    for (const auto& [width, height] : {std::pair(1280, 720), {1920, 1080}, {2400, 1080}}) {
        SCOPED_TRACE(engine::Concat(width, 'x', height));
        Resize(width, height);
        GoOn(2);
        std::vector<Seen> blocks;
        for (const SceneObject* block : BattleHud::Current()->Object().Children())
            Look(*block, blocks.emplace_back());
        for (size_t i = 0; i < blocks.size(); ++i) {
            // Nobody sees what lies below an open window.
            for (size_t k = i + 1; k < blocks.size(); ++k) {
                std::erase_if(blocks[i].buttons, [&](const auto& button) {
                    return std::ranges::any_of(
                        blocks[k].panels, [&](const Rect& panel) { return Encloses(panel, button.second); });
                });
            }
            for (const engine::Text* text : blocks[i].texts) {
                EXPECT_EQ(text->FittingBytes(), text->Value().size())
                    << text->Object().Path() << " has no room for " << text->Value();
            }
            for (const auto& [button, area] : blocks[i].buttons) {
                EXPECT_TRUE(area.x >= 0 && area.y >= 0 && area.x + area.width <= width &&
                            area.y + area.height <= height)
                    << button->Path() << " leaves the screen";
                for (size_t k = i + 1; k < blocks.size(); ++k) {
                    for (const auto& [other, its_area] : blocks[k].buttons)
                        EXPECT_FALSE(Overlap(area, its_area)) << button->Path() << " and " << other->Path();
                }
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Modes, HudLayoutTest,
                         testing::Values("single_prologue", "workshop", "tower_busy", "stone_won", "pve_won",
                                         "story_won", "gve_won", "mgve_won", "endless_won", "pvp_won",
                                         "angels_won", "bsyz_won", "jskp_won", "raid_1_1_won", "raid_1_2_won",
                                         "raid_2_1_won", "raid_3_1_won", "raid_4_2_won"),
                         [](const auto& mode) { return std::string(mode.param); });

}  // namespace
}  // namespace game
