// Whom the player chooses is whom he sees in the hall, and with whom he fights.
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "net/messages/gve_records.h"
#include "net/messages/tower.h"
#include "tests/app/road/troubled_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/editors.h"

namespace game {
namespace {

struct LineUpRoadTest : TroubledTest, Listener {
    ~LineUpRoadTest() override { EndListening(); }
};

TEST_F(LineUpRoadTest, TheChosenTeamFightsFirst) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    EVENT_DEFINE::EDIT_BATTLE_ARRAY.Raise(0, 0, BattleArrayEditUI::gve);
    ASSERT_TRUE(Await([] {
        const auto editor = HallScreens::Held<BattleArrayEditUI>();
        return editor && editor->hero_list.size() == 6 && editor->field->PadCount() == 12;
    })) << "his best heroes, on the map of the first chapter";
    BattleArrayEditUI& editor = *HallScreens::Held<BattleArrayEditUI>();
    const int32_t last = editor.hero_list.back();
    for (const int32_t other : std::vector(editor.hero_list.begin(), editor.hero_list.end() - 1))
        editor.CancelBanPool(other);
    for (int frame = 0; frame < 2; ++frame) runtime.Frame();

    const auto* card = editor.cards_gob->GetBelow<BattleArrayEditItem>();
    const engine::Vec2 from = engine::Area::Of(card->hero_item_button->Object())->ScreenRect().Center();
    const engine::Rect pad = engine::Area::Of(editor.field->Pad(4)->Object())->ScreenRect();
    const engine::Vec2 to = {pad.Center().x, pad.y + pad.width * 0.3f};
    Hold(from);
    for (const float share : {0.3f, 0.7f, 1.0f}) Hold(from + (to - from) * share);
    Hover(to);
    ASSERT_TRUE(editor.IsBattleArry(last));
    Touch(editor.close_button);
    Touch(editor.poolSavePopUI->btn_confirm);
    ASSERT_TRUE(Await([&] { return !editor.Visible(); })) << "as soon as it's saved";

    int32_t fights_first = -1;
    Listen(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO,
           [&](const S2C_TowerEnterBattleNode& floor) { fights_first = floor.battle_array.At(0).id; });
    Server::Send(C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, {.int_value = last});
    EXPECT_TRUE(Await([&] { return fights_first == last; }));
    EXPECT_EQ(Store<HeroCollection>().BestHeroes().front(), last) << "and stands first in the hall";
}

}  // namespace
}  // namespace game
