#include "app/stores/belongings/backpack.h"

#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class BackpackTest : public StoreTest {
  protected:
    Backpack& store = Store<Backpack>();
};

TEST_F(BackpackTest, WearsOrnamentsThatHaveNotExpired) {
    Store<Guild>().guild_info.members.resize(1);
    Store<Guild>().guild_info.members[0].session_id = 812;
    S2C_OrnamentPackage package;
    package.ornaments = {{.id = 1, .type = 3, .expire_time = -2},
                         {.id = 1, .type = 3, .expire_time = now},
                         {.id = 1, .type = 3, .num = 7},
                         {.id = 2, .type = 5, .expire_time = 1},
                         {.id = 4, .type = 1, .expire_time = now + 1},
                         {.id = 5, .type = 2, .expire_time = -1}};
    package.ornament_map = {{3, 1}, {5, 2}, {1, 4}, {2, 5}};
    store.UpdatePackageOrnament(package);

    EXPECT_EQ(store.GetUseOrnament().At(3).num, 7);
    EXPECT_EQ(store.GetUseOrnament().At(5), S2C_AccompanyOrnament());
    EXPECT_EQ(store.GetUseOrnament().At(1).id, 4);
    EXPECT_EQ(store.GetUseOrnament().At(2).id, 5);
    EXPECT_TRUE(store.HasOrnament(2));  // expired ones, too
    EXPECT_EQ(Store<Guild>().guild_info.members[0].ornament_map, store.GetUseOrnament());
}

TEST_F(BackpackTest, CountsMapSkinsByTheirUses) {
    store.UpdatePackageSkin(
        {.map_skin = {{.skin_id = 1, .times = 0}, {.skin_id = 2, .times = 3}, {.skin_id = 3, .times = -1}},
         .gve_map_skin = 2,
         .pvp_map_skin = 3});
    EXPECT_FALSE(store.HasMapSkin(1));
    EXPECT_TRUE(store.HasMapSkin(2));
    EXPECT_TRUE(store.HasMapSkin(3));
    EXPECT_FALSE(store.HasMapSkin(4));
    EXPECT_TRUE(store.IsUsingMapSkin(3, 4));
    EXPECT_TRUE(store.IsUsingMapSkin(2, 1));
}

TEST_F(BackpackTest, PaysWithItemsAndResources) {
    store.UpdatePackageBase({.item_package = {{.id = "a", .pid = 7, .num = 3}}, .app_times = {{1, 4}}});
    Store<UserCurrentDBVO>().resources = {10, 20, 30};

    tolvi::Rows<ItemRewardConfigVO> items;
    EXPECT_TRUE(store.ItemIsEnough(items));
    items.Add() = {.id = 7, .count = 3};
    EXPECT_TRUE(store.ItemIsEnough(items));
    items.Add() = {.id = 8, .count = 1};
    EXPECT_FALSE(store.ItemIsEnough(items));
    store.UseItem(7);
    store.UseItem(8);
    EXPECT_FALSE(store.ItemIsEnough(7, 3));

    EXPECT_EQ(store.GetResourceNum(4), 20);  // types go round
    EXPECT_TRUE(store.CurrentResIsEnough(2, 30));
    EXPECT_FALSE(store.CurrentResIsEnough(2, 31));
    EXPECT_EQ(store.GetMoneyCardResidueNum(), 4);
    store.UpdatePackageBase({});
    EXPECT_EQ(store.GetMoneyCardResidueNum(), 0);
    Store<UserCurrentDBVO>().resources.clear();
    EXPECT_EQ(store.GetResourceNum(0), 0);
}

TEST_F(BackpackTest, KeepsTheHalfOfTheRunesThatIsNotSent) {
    store.UpdatePackageHeroRune(
        {.rune_map = {{5, {.level = 2}}}, .hero_rune_map = {{1, {.site_map = {{1, 5}}}}}});
    store.UpdatePackageHeroRune({.hero_rune_map = {{2, {.site_map = {{2, 5}, {3, 6}}}}}});
    EXPECT_EQ(store.GetHeroRuneInfo(5)->level, 2);
    EXPECT_EQ(store.GetHeroRuneInfo(5)->id, 5);
    EXPECT_FALSE(store.IsHeroWearingRune(1, 5));
    EXPECT_TRUE(store.IsHeroWearingRune(2, 5));
    EXPECT_FALSE(store.IsHeroWearingRune(2, 6));  // worn, but at another site
}

TEST_F(BackpackTest, TellsOfNewFormationsAfterTheLogin) {
    using News = std::vector<ItemAnyInfo>;
    const auto update = [&](std::vector<S2C_FormationEquipCombineInfo> formations) {
        return store.UpdateFormationPackage({.formation_info = std::move(formations)});
    };
    EXPECT_EQ(update({{.id = 1, .level = 1}}), News());
    EXPECT_EQ(update({{.id = 1, .level = 1, .activated_formation_info = {4}}}), News());
    EXPECT_EQ(store.formation_package_dict.At(1).activate_formation_info, std::vector{4});
    EXPECT_EQ(update({{.id = 1, .level = 3}, {.id = 2, .level = 0}}),
              (News{{1, ITEM_TYPE::magic_formation, 1, {3, 1}}, {2, ITEM_TYPE::magic_formation, 1, {0, 0}}}));
    EXPECT_EQ(update({{.id = 1, .level = 2}}), News());
    EXPECT_EQ(store.formation_package_dict.At(1).level, 3);
}

}  // namespace
}  // namespace game
