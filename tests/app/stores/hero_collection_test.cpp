/*
 * Checks what HeroCollection works out about the player's heroes: who is owned or on trial, which
 * skin is worn, the sums of the season, scores, and which upgrade can be paid for. Heroes enter
 * through Own, which puts one into the fixture's package and sends the whole package to
 * UpdateGvePackageHero. Accessories, pets, items and tables are filled only where a test needs
 * them. Many of the questions are asked with a skin id, which has to lead back to its hero through
 * the skin table.
 */
#include "app/stores/belongings/hero_collection.h"

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

// Heroes 101 to 105 of colour 4, 201 to 203 of colour 3; each has a second skin: 1101 and so on.
class HeroCollectionTest : public StoreTest {
  protected:
    HeroCollectionTest() {
        HeroConfigVO heroes;
        for (const int32_t id : {101, 102, 103, 104, 105, 201, 202, 203}) {
            // The colour follows from the id, and below only the heroes of colour 3 get an
            // entrance film.
            heroes.hero.Add(id).colour = id > 200 ? 3 : 4;
            for (const int32_t skin_id : {id, id + 1000}) {
                SkinDataVO& skin = heroes.skin_list.Add();
                skin.skin_id = skin_id;
                skin.hero_config_id = skin.hero_original_id = id;
            }
            if (id > 200) heroes.skin_video.Add(id);
        }
        Load<HeroConfigManager>(heroes);
    }

    // Replaces one hero and sends the earlier ones along again. A count left at 0 becomes -1,
    // which marks a hero who is owned; a positive count marks one on trial.
    void Own(int32_t id, S2C_GveHeroInfo hero) {
        if (hero.count == 0) hero.count = -1;
        package.gve_card_package[id] = hero;
        store.UpdateGvePackageHero(package);
    }

    // Grows with each call of Own during a test; a test may also write to it directly before the
    // next call.
    S2C_GveHeroesPackage package;

    HeroCollection& store = Store<HeroCollection>();
};

TEST_F(HeroCollectionTest, TellsOwnedHeroesFromThoseOnTrial) {
    // On trial the hero and the skin in have_skin_map don't count as owned, and no upgrade is
    // offered, but the worn skin is still reported.
    Own(101, {.level = 5, .count = 3, .wear_skin_id = 1101, .have_skin_map = {{1101, 1}}});
    EXPECT_FALSE(store.HasGveHero(1101));
    EXPECT_TRUE(store.IsUseExpericeHeroCard(101));
    EXPECT_EQ(store.GetState(101), 0);
    EXPECT_FALSE(store.HasSkin(1101));
    EXPECT_TRUE(store.SkinIsUsed(1101));
    EXPECT_EQ(store.WornSkin(101), 1101);
    EXPECT_EQ(store.WornSkin(102), 102) << "nobody has that hero";

    Own(101, {.level = 6,
              .is_entity = true,
              .wear_skin_id = 101,
              .have_skin_map = {{1101, 1}},
              .hero_card_num = 8});
    EXPECT_TRUE(store.HasGveHero(1101));
    EXPECT_TRUE(store.HasSkin(1101));
    EXPECT_FALSE(store.SkinIsUsed(1101));
    EXPECT_EQ(store.GetGveHeroCardLevel(1101), 6);
    EXPECT_EQ(store.GetGveHeroCardNum(1101), 8);
    // The flag came in as true and isn't kept with the hero.
    EXPECT_FALSE(store.gve_card_package.At(101).is_entity);
    // Skin 1102 belongs to hero 102, whom the player lacks. This gives -1, whereas WornSkin falls
    // back to the hero's own id.
    EXPECT_EQ(store.GetHeroCurrentSkin(1102), -1);
}

TEST_F(HeroCollectionTest, ShowsTheEntranceOfTheBestAfterTheLogin) {
    struct Film {
        void Show(int32_t id) { shown.push_back(id); }
        std::vector<int32_t> shown;
    } film;
    // The film is a local and the event outlives it, so the same binding is removed at the end;
    // otherwise a later event would call into a destroyed object.
    EVENT_DEFINE::SHOW_HERO_VIDEO_TIPS.Listen(engine::Bind<&Film::Show>(&film));
    package.gve_card_package[201] = {};
    // The first package, with 201 and 202, is what the player had already, so nothing is shown.
    Own(202, {});
    EXPECT_TRUE(film.shown.empty());
    // Hero 101 is new but has no film. 203 is shown when he arrives and not again when his level
    // changes.
    Own(101, {});
    Own(203, {});
    Own(203, {.level = 2});
    EXPECT_EQ(film.shown, (std::vector{203}));
    EVENT_DEFINE::SHOW_HERO_VIDEO_TIPS.Ignore(engine::Bind<&Film::Show>(&film));
}

TEST_F(HeroCollectionTest, AddsUpTheSeason) {
    // Hero 101 is named twice and kept once, at his first place.
    store.UpdateSeasonHeroes({.heroes = {101, 201, 101, 102}});
    EXPECT_EQ(store.all_hero_list, (std::vector{101, 201, 102}));
    Own(101, {.level = 10, .quality = 2});
    Own(201, {.level = 4, .quality = 5});
    Own(102, {.level = 9, .count = 1, .quality = 7});  // on trial
    Own(103, {.level = 9, .quality = 7});              // not of this season
    // Counts the heroes of the season, whether owned or not.
    EXPECT_EQ(store.GetGveHeroNum(), 3);
    // Levels start at 0, so each hero adds one more: (10 + 1) + (4 + 1) = 16. GetHeroNumByLevel
    // below compares the level as it stands, so 201 counts for 4 but not for 5.
    EXPECT_EQ(store.GetTotalHeroLevel(), 16);
    EXPECT_EQ(store.GetTotalHeroQuality(), 7);
    EXPECT_EQ(store.GetTotalHeroQualityByColour(4), 2);
    EXPECT_EQ(store.GetHeroNumByLevel(3, 4), 1);
    EXPECT_EQ(store.GetHeroNumByLevel(3, 5), 0);
}

TEST_F(HeroCollectionTest, ScoresWhatHeroesCarry) {
    // Site 3 names card 9, which isn't among the cards; the score has to pass over it.
    Store<Accessories>().UpdateElementCard(
        {.card_infos = {{1, {.level = 10, .color = 3}}, {2, {.level = 4, .color = 1}}},
         .hero_id_to_wear_info = {
             {101, {.site_to_wear_info = {{1, {.uid = 1}}, {2, {.uid = 2}}, {3, {.uid = 9}}}}}}});
    EXPECT_EQ(store.GetElementCardScore(1101), 124);

    GvePetConfigVO pets;
    GveNewEquipVO& plain = pets.gve_new_equip.Add(5);
    plain.suit_id = -1;
    plain.quality = 2;
    plain.group_id = 100;
    GveNewEquipVO& of_suit = pets.gve_new_equip.Add(6);
    of_suit.suit_id = 5;
    of_suit.quality = 2;
    of_suit.group_id = 7;
    of_suit.obtain = 1;
    Load<PetConfigManager>(pets);
    Store<PetCollection>().UpdatePetEquip(
        {.hero_to_equip_map = {{101, {.hero_to_equip_one = {{1, 70}, {2, 71}, {3, 72}}}}},
         .new_equip_map = {{70, {.id = 5}}, {71, {.id = 6}}}});
    // One part for each of the two pieces that exist; 72 has no entry in new_equip_map.
    EXPECT_EQ(store.GetHeroEquipScore(101), 40 + 57);

    store.UpdateHeroSoulByHeroId({.hero_id = 101, .slot = 2, .pos = {.buffs = {{.score = 3}, {.score = 4}}}});
    EXPECT_EQ(store.GetHeroSoulScore(101), 7);
    EXPECT_EQ(store.GetHeroScore(101), 124 + 97 + 7);
    EXPECT_EQ(store.GetHeroScore(102), 0);
}

TEST_F(HeroCollectionTest, ChangesSoulsInTheirSlots) {
    store.UpdateHeroSoul({.soul_map = {{101, {.pos_map = {{1, {.unlock = 1}}}, .slot_unlock = 1}}}});
    // Hero 101 has only slot 1, and this update changes existing slots without creating one. The
    // update by hero id further down does create both the hero's entry and the slot.
    store.UpdateHeroSoulItem(101, 2, {.unlock = 5});
    EXPECT_EQ(store.GetHeroSoulInfo(101, 2), nullptr);
    store.UpdateHeroSoulItem(101, 1, {.unlock = 5});
    EXPECT_EQ(store.GetHeroSoulInfo(101, 1)->unlock, 5);
    store.UpdateHeroSoulByHeroId({.hero_id = 102, .slot = 3, .pos = {.unlock = 6}});
    EXPECT_EQ(store.GetHeroSoulInfo(102, 3)->unlock, 6);
    EXPECT_EQ(store.GetHeroSoulInfo(102)->slot_unlock, 0);
}

TEST_F(HeroCollectionTest, HoldsBackBreaksUntilOthersCatchUp) {
    // The outcomes agree with breaks from level 60 in steps of 10, passed once three heroes of the
    // colour are within 5 levels. At 70 that means 65: with 102 at 65 and 103 at 64 the hero is
    // held, and with 103 at 65 he is let go. 75 and 50 are no such steps.
    Settings({{SYSTEMCONFIG_ID::HERO_LEVEL_BREAK_CONDITION, 4, {60, 10, 3, 5}}});
    store.UpdateSeasonHeroes({.heroes = {101, 102, 103}});
    Own(102, {.level = 65});
    const auto is_held_at = [&](int32_t level) {
        Own(101, {.level = level});
        return store.LvBreakConfine(101);
    };
    EXPECT_TRUE(is_held_at(70));
    EXPECT_FALSE(is_held_at(75));
    EXPECT_FALSE(is_held_at(50));
    Own(103, {.level = 64});
    EXPECT_TRUE(is_held_at(70));
    Own(103, {.level = 65});
    EXPECT_FALSE(is_held_at(70));
    Own(201, {.level = 70});
    EXPECT_FALSE(store.LvBreakConfine(201));  // of another colour
}

// One level, one break and one quality, as the player can pay for them.
TEST_F(HeroCollectionTest, KnowsWhatThePlayerCanPayFor) {
    CardConfigVO cards;
    for (const int32_t level : {0, 1, 2}) {
        HeroLevelUpVO& step = cards.hero_level_up.Add();
        step.level = level;
        step.colour = 4;
        step.need_exp = 1000;
        // Level 1 is the break, the only step that costs a resource and an item besides
        // experience.
        step.is_break = level == 1;
        if (level == 1) {
            step.cost_resource.Add() = {.type = 0, .count = 50};
            step.cost_item.Add() = {.id = 9, .count = 1};
        }
    }
    for (const int32_t quality : {0, 1}) {
        HeroQualityUpVO& step = cards.hero_quality_up.Add();
        step.quality = quality;
        step.colour = 4;
        step.level_limit = 3;  // levels 0 to 2
        step.cost_card_num = 2;
    }
    Load<CardConfigManager>(cards);
    LevelCampaignConfigVO campaign;
    // The talent is activated at 2 later on, which makes 2 * 20 = 40 % off.
    campaign.talent_effect.Add(10).value = 20;
    Load<LevelCampaignConfigManager>(campaign);
    // The position is the type of the resource, so this is 50 of type 0, just enough for the
    // break.
    Store<UserCurrentDBVO>().resources = {50};

    // The answers are 0 for nothing, 1 for a level, 2 for a break and 3 for a quality, which wins
    // when a break can be paid for too.
    const auto state = [&](S2C_GveHeroInfo hero, int64_t pool) {
        package.exp_pool = pool;
        Own(101, hero);
        return store.GetState(1101);
    };
    // The hero's own 100 counts towards the 1000, so the pool has to add 900, and 899 is one
    // short.
    EXPECT_EQ(state({.exp = 100}, 899), 0);
    EXPECT_EQ(state({.exp = 100}, 900), 1);
    store.UpdateStarMapActivateList({{10, 2}});
    EXPECT_EQ(state({}, 599), 0);
    EXPECT_EQ(state({}, 600), 1);             // 40 % less
    EXPECT_EQ(state({.level = 2}, 5000), 0);  // the last level
    EXPECT_EQ(state({.level = 1}, 5000), 0);  // the break costs an item
    Store<Backpack>().UpdatePackageBase({.item_package = {{.pid = 9, .num = 1}}});
    // The talent lowers ordinary levels to 600 but leaves the break at 1000.
    EXPECT_EQ(state({.level = 1}, 999), 0);  // not made cheaper
    EXPECT_EQ(state({.level = 1}, 1000), 2);
    EXPECT_EQ(HeroStep::ToLevel(1101).experience, 1000) << "the hero's page tells the same";
    EXPECT_EQ(state({.level = 1, .hero_card_num = 2}, 1000), 3);
    EXPECT_EQ(state({.level = 1, .quality = 1, .hero_card_num = 2}, 1000), 2);  // the best quality
    Store<UserCurrentDBVO>().resources = {49};
    EXPECT_EQ(state({.level = 1}, 1000), 0);
}

TEST_F(HeroCollectionTest, KnowsWhichHeroesAreShown) {
    Settings({{SYSTEMCONFIG_ID::HERO_JUMP_NEW_PLAYER, 0, {7}}});
    // Hero 7 stands in the settings but isn't shown before the server's state has arrived. After
    // that the coming heroes, the shop's and those of the settings all count.
    EXPECT_FALSE(store.heroStateInfo.IsShowHero(7));
    store.heroStateInfo.UpdateNewHeroStateInfo(
        {.next_heroes = {{.hero_id = 3, .time = 9}}, .shop_heroes = {4}});
    for (const int32_t id : {3, 4, 7}) EXPECT_TRUE(store.heroStateInfo.IsShowHero(id)) << id;
    EXPECT_FALSE(store.heroStateInfo.IsShowHero(5));
}

}  // namespace
}  // namespace game
