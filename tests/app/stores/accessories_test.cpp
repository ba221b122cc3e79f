#include "app/stores/belongings/accessories.h"

#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class AccessoriesTest : public StoreTest {
  protected:
    Accessories& store = Store<Accessories>();
};

TEST_F(AccessoriesTest, CountsWhatLiesFree) {
    const S2C_HeroAccessoryPackage package{
        .accessorys = {{.uid = 1, .config_id = 7, .star = 1, .cur_num = 3},
                       {.uid = 2, .config_id = 7, .star = 1, .cur_num = 5},
                       {.uid = 3, .config_id = 7, .star = 2, .cur_num = 9},
                       {.uid = 4, .config_id = 8, .star = 1, .cur_num = 2},
                       {.uid = 5, .config_id = 9, .star = 1, .cur_num = 2}},
        .wear_infos = {{.hero_id = 30, .site_wear_infos = {{.site = 1, .accessory_uid = 4}}}},
    };
    store.UpdateHeroAccesory(package);
    EXPECT_EQ(store.heroAccessory.free_config_num, (tolvi::OrderedMap<int32_t, int32_t>{{7, 5}, {9, 2}}));
    EXPECT_EQ(store.heroAccessory.GetHeroAccessoryWearInfo(4)->hero_id, 30);
    EXPECT_EQ(store.heroAccessory.GetHeroAccessoryWearInfo(1), nullptr);
    EXPECT_TRUE(store.IsHaveNoWearAccessory());

    // Cards carry some, whichever package comes first.
    const S2C_ElementCardPackage cards{
        .card_infos = {{50, {.level = 1}}},
        .hero_id_to_wear_info = {
            {31, {.site_to_wear_info = {{1, {.uid = 50, .site_to_accessory_id = {{1, 2}, {2, 5}}}}}}}}};
    store.UpdateElementCard(cards);
    EXPECT_EQ(store.heroAccessory.free_config_num, (tolvi::OrderedMap<int32_t, int32_t>{{7, 3}}));
    store.UpdateHeroAccesory(package);
    EXPECT_EQ(store.heroAccessory.free_config_num, (tolvi::OrderedMap<int32_t, int32_t>{{7, 3}}));
    EXPECT_EQ(store.heroElementCard.TryGetWearElementCardHeroId(50), 31);
    EXPECT_EQ(store.heroElementCard.TryGetWearAccessoryHeroId(5), 31);
    EXPECT_EQ(store.heroElementCard.TryGetUnWearElementCartCost(31), 0);
}

TEST_F(AccessoriesTest, KnowsWhoWearsWingsAndJade) {
    store.UpdateWing({.wing_stamp_map = {{4, {.stamp_config_id = 40, .level = 2, .quality = 3}}},
                      .wing_inlay_map = {{1, {.wing_id = 11, .inlay_hero_id = 0}},
                                         {2, {.wing_id = 12, .inlay_hero_id = 30}},
                                         {3, {.wing_id = 13, .inlay_hero_id = 30}}}});
    EXPECT_EQ(store.GetWing(1)->wingId, 11);
    EXPECT_EQ(store.GetHeroWing(30), 13);
    EXPECT_EQ(store.GetHeroWing(31), -1);
    EXPECT_EQ(store.GetPlumage(4)->quality, 3);

    store.UpdateJadePackage({.uid_to_jade_info = {{1, {.slot_index_to_info = {{2, {.buff_id = 9}}}}}},
                             .hero_id_to_wear_infos = {{30, {.wear_infos = {{.uid = 1, .pos = {4, 5}}}}},
                                                       {31, {.wear_infos = {{.uid = 1, .pos = {6}}}}}}});
    EXPECT_EQ(store.jadePackage.wear_jade_list, (std::vector{1, 1}));
    EXPECT_EQ(store.jadePackage.wear_jade_to_hero_dict.At(1), 31);
    EXPECT_EQ(store.jadePackage.TryGetWearJadeInfoByHeroId(30)->wear_map.At(1).y, 5);
    EXPECT_EQ(store.jadePackage.TryGetWearJadeInfoByHeroId(31)->wear_map.At(1).y, 0);
    EXPECT_EQ(store.jadePackage.TryGetJadeInfo(1)->slot_index_to_buff_id.At(2), 9);
}

}  // namespace
}  // namespace game
