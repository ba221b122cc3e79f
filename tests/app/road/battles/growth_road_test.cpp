// What a battle brings makes somebody stronger, and with the right ones beside him he wins what was lost.
#include <chrono>
#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/story_db_manager.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/editors.h"

namespace game {
namespace {

constexpr int32_t mage = 601900;

struct GrowthRoadTest : BattleRoadTest {
    static const HeroCollection& Heroes() { return Store<HeroCollection>(); }

    // For the mage's stone, which is among the hardest: a victory brings cards of hers.
    bool WinsStone() {
        const int32_t cards = Heroes().GetGveHeroCardNum(mage);
        BattleReadyManager::Instance().stone_hero_id = mage;
        constexpr int32_t as_the_stone_says = 0;
        EXPECT_TRUE(PlayBattle("stone", as_the_stone_says));
        EXPECT_TRUE(Settle());
        return Heroes().GetGveHeroCardNum(mage) > cards;
    }

    // Touches them among all heroes, as they have to join or to leave.
    void ChooseTeam(const std::vector<int32_t>& team) {
        EVENT_DEFINE::EDIT_BATTLE_ARRAY.Raise(0, 0, BattleArrayEditUI::gve);
        ASSERT_TRUE(Await([] {
            const auto editor = HallScreens::Held<BattleArrayEditUI>();
            return editor && editor->Visible() && editor->hero_list.size() == 6;
        }));
        BattleArrayEditUI& editor = *HallScreens::Held<BattleArrayEditUI>();
        Touch(editor.open_hero_list_button);
        const auto card_of = [&](int32_t hero) {
            return RowIn<TeamHeroCard>(editor.cardPoolUI->Object(),
                                       [&](const TeamHeroCard& card) { return card.Skin() == hero; });
        };
        for (const int32_t hero : Heroes().GetGve_Card_PackageList()) {
            if (editor.IsInBanPool(hero) == Has(team, hero)) continue;
            ASSERT_TRUE(Await([&] { return card_of(hero) && IsReached(card_of(hero)->Object()); })) << hero;
            WaitForNextTap();
            TapOn(*card_of(hero)->hero_item_button);
            EXPECT_EQ(editor.IsInBanPool(hero), Has(team, hero)) << hero;
        }
        Touch(editor.cardPoolUI->close_button);
        Touch(editor.close_button);
        Touch(editor.poolSavePopUI->btn_confirm);
        ASSERT_TRUE(Await([&] { return !editor.Visible(); })) << "as soon as it's saved";
    }

    // Holds the gold button for whoever the handbook offers first.
    int32_t RaiseTheFirst(int32_t level) {
        TapOn(*MainSceneCanvasUI::Instance()->mainUI->ButtonNamed("hero_button"));
        EXPECT_TRUE(Await([] {
            const auto handbook = HallScreens::Held<HeroHandbookUI>();
            return handbook && handbook->Visible() && !handbook->choose_card_list.empty();
        }));
        HeroHandbookUI& handbook = *HallScreens::Held<HeroHandbookUI>();
        const int32_t hero = handbook.choose_card_list.front();
        runtime.Frame();
        const auto button =
            engine::Area::Of(handbook.growthButton->btn_levelUp->Object())->ScreenRect().Center();
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (Heroes().GetGveHeroCardLevel(hero) < level && std::chrono::steady_clock::now() < end)
            Hold(button);
        EXPECT_EQ(Heroes().GetGveHeroCardLevel(hero), level);
        Hover(button);
        TapOn(*handbook.btn_close);
        EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
        return hero;
    }
};

TEST_F(GrowthRoadTest, WhoHasGrownAndIsWellAccompaniedWinsWhatWasLost) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_NO_FATAL_FAILURE(ChooseTeam({mage, 602900, 603500, 603600, 604000, 604100}));
    EXPECT_FALSE(WinsStone());

    const int64_t experience = Heroes().GetHeroExpPool();
    ASSERT_TRUE(PlayBattle("story"));
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Await([&] { return Heroes().GetHeroExpPool() > experience; })) << "what heroes grow by";

    ASSERT_NO_FATAL_FAILURE(ChooseTeam({mage, 602000, 602900, 603500, 603600, 604000}));
    EXPECT_FALSE(WinsStone()) << "they are still beginners";
    constexpr int32_t before_the_break = 4;
    EXPECT_EQ(RaiseTheFirst(before_the_break), mage);
    EXPECT_TRUE(WinsStone());
}

}  // namespace
}  // namespace game
