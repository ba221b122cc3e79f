/*
 * Checks how heroes are found through their own ids and through the ids of their skins, and how
 * HeroUtils compares them. Heroes() supplies the table for the tests on a manager of their own,
 * whereas HeroUtils works on the shared instance, which its test fills first. Unknown ids and a
 * refused reload are covered too.
 */
#include "config/managers/heroes/hero_config_manager.h"

#include <gtest/gtest.h>

#include "config/managers/heroes/hero_utils.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

// Hero 1201 has three skins out of numerical order and is shown; hero 1300 has one skin and is
// not. The two bonds share index 4, so that the test can tell which of them wins.
HeroConfigVO Heroes() {
    HeroConfigVO table;
    table.hero.Add(1201).is_show_card = 1;
    table.hero.Add(1300);
    for (const auto& [skin, hero] : {std::pair{1201, 1201}, {1205, 1201}, {1203, 1201}, {1300, 1300}}) {
        SkinDataVO& row = table.skin_list.Add();
        row.skin_id = skin;
        row.hero_config_id = hero;
    }
    for (const std::string id : {"first", "second"}) {
        FettersDataVO& bond = table.fetters.Add(id);
        bond.id = id;
        bond.index = 4;
    }
    AllianceMessage& message = table.alliance_message.Add("hello");
    message.id = "hello";
    message.hero_alliance = {7, 9};
    return table;
}

TEST(HeroConfigManager, FindsHeroesByTheirIds) {
    HeroConfigManager heroes;
    ASSERT_TRUE(heroes.Read(FileOf(Heroes())));
    // A skin id is accepted where a hero id is expected: 1205 leads to hero 1201 and from there to
    // all its skins.
    EXPECT_EQ(heroes.GetSkinsByHeroID(1205), (std::vector{1201, 1205, 1203}));  // as in the table
    EXPECT_EQ(heroes.GetShowSkins(1201).size(), 3u);
    EXPECT_TRUE(heroes.GetShowSkins(1300).empty());
    // Compares addresses, not contents: asking by skin has to reach the very row in the hero
    // table.
    EXPECT_EQ(heroes.GetHeroData(1203), heroes.GetHeroDict().Find(1201));
    // Both bonds have index 4 and the later one replaces the earlier.
    EXPECT_EQ(heroes.GetFettersDataVOByIndex(4)->id, "second");
    // The table lists alliances per message, and this lookup goes the other way, from alliance 9
    // to the ids of its messages.
    EXPECT_EQ(heroes.GetHeroAllianceById(9)->message_list, std::vector<std::string>{"hello"});
    // An id without a special entry comes back unchanged.
    EXPECT_EQ(heroes.GetSpecialHeroBattleId(5), 5);
    EXPECT_EQ(heroes.GetUnlockTaskVOBySkinId(1201), nullptr);

    const engine::LogCapture log;
    EXPECT_EQ(heroes.GetHeroData(77), nullptr);
    // The second call is there for the log: the missing id is reported once and not on each
    // request.
    EXPECT_EQ(heroes.GetHeroData(77), nullptr);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "77"), 1);
}

TEST(HeroConfigManager, RefusesASkinThatIsThereTwice) {
    HeroConfigManager heroes;
    HeroConfigVO table = Heroes();
    ASSERT_TRUE(heroes.Read(FileOf(table)));
    // Kept from before the reload. The refused table must leave the old one in place, so the same
    // address has to come back afterwards; callers that hold such pointers depend on it.
    const SkinDataVO* skin = heroes.GetSkinData(1205);
    table.skin_list.Add().skin_id = 1205;

    const engine::LogCapture log;
    EXPECT_FALSE(heroes.Read(FileOf(table)));
    EXPECT_EQ(heroes.GetSkinData(1205), skin);
}

TEST(HeroUtils, TellsHeroesApart) {
    HeroConfigVO table;
    table.hero.Add(1201).index = 12;
    for (const int32_t skin : {1201, 1205}) {
        SkinDataVO& row = table.skin_list.Add();
        row.skin_id = skin;
        row.hero_config_id = 1201;
        row.hero_original_id = 120;
    }
    // HeroUtils has no manager passed to it and looks heroes up in the shared instance, so this
    // has to come before the checks.
    ASSERT_TRUE(HeroConfigManager::Instance().Read(FileOf(table)));
    // The checks go through different ids of one hero: both skins belong to 1201, 120 is their
    // original id, and 12 is the index of the hero row. A skin hero is one whose skin id differs
    // from its hero id, so 1201 itself is none.
    EXPECT_TRUE(HeroUtils::IsSameHero(1201, 1205));
    EXPECT_TRUE(HeroUtils::HasSameHeroInBattle(120, 1205));
    EXPECT_TRUE(HeroUtils::HeroCanLevelUp(12, 1205));
    EXPECT_TRUE(HeroUtils::IsSkinHero(1205));
    EXPECT_FALSE(HeroUtils::IsSkinHero(1201));

    const int32_t unknown = 77;
    // Even equal ids do not match if nobody knows them. The calls with 0 and -1 guard against a
    // missing row being compared as if its fields held such a value.
    EXPECT_FALSE(HeroUtils::IsSameHero(unknown, unknown));
    EXPECT_FALSE(HeroUtils::HasSameHeroInBattle(0, unknown));
    EXPECT_FALSE(HeroUtils::HeroCanLevelUp(0, unknown));
    EXPECT_FALSE(HeroUtils::HeroCanLevelUp(0, -1));
    EXPECT_FALSE(HeroUtils::IsSkinHero(unknown));
}

}  // namespace
}  // namespace game
