#include <gmock/gmock.h>

#include "base/utils.h"
#include "net/messages/endless.h"
#include "net/messages/items_records.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/homes/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

enum Kind : int32_t { hero = 1, trophy = 2, title = 3, badge = 4, wing = 6 };
constexpr int32_t nothing = -1, new_title = 401101, firefly = 400401, eagle = 2400001;

struct HomesTest : Together {
    S2C_GetOthersHomeShowInfo SeenByBen(int32_t owner) {
        return ben.Ask(ask::HOME_GET_SHOW_INFO, answer::HOME_GET_SHOW_INFO, {.int_value = owner});
    }
    S2C_GetOthersHomeShowInfo SeenByBen() { return SeenByBen(anna.id); }
    void Put(int32_t kind, int32_t slot, int32_t id, int32_t level = 0) {
        anna.Ask(ask::HOME_SET_SHOW_INFO, {.type = kind, .index = slot, .value = id, .level = level});
    }
    int32_t WhyNot(int32_t kind, int32_t slot, int32_t id, int32_t level = 0) {
        Put(kind, slot, id, level);
        return anna.Told(answer::HOME_SET_SHOW_INFO_ERROR).error_code;
    }
};

TEST_F(HomesTest, WhatIsPutThereIsSeenByVisitors) {
    const auto usual = SeenByBen().hero_info_map;
    ASSERT_FALSE(usual.Empty()) << "his best heroes stand there from the beginning";
    const int32_t best = usual.At(0).hero_info.hero_id;

    Put(hero, 0, nothing);
    EXPECT_EQ(anna.Told(answer::HOME_SET_SHOW_INFO_HERO).hero_info.hero_info.hero_id, 0);
    Put(hero, 7, best);
    EXPECT_EQ(anna.Told(answer::HOME_SET_SHOW_INFO_HERO).index, 7);
    Put(title, 0, nothing);  // he wears it
    Put(title, 1, new_title);
    Put(badge, 1, firefly);
    EXPECT_THAT(anna.Told(answer::HOME_SET_SHOW_INFO_BADGE).value_map.Keys(), testing::ElementsAre(1));
    Put(wing, 2, eagle);
    players.Change(anna.id, [](Player& player) { player.character.level = 6; });
    Put(trophy, 5, 2, 1);  // for level 5

    const S2C_GetOthersHomeShowInfo home = SeenByBen();
    EXPECT_FALSE(home.hero_info_map.Has(0));
    EXPECT_EQ(home.hero_info_map.At(7).hero_info.hero_id, best);
    EXPECT_EQ(home.hero_info_map.Count(), usual.Count()) << "the others stay";
    EXPECT_EQ(home.title_map.At(1), new_title);
    EXPECT_EQ(home.badge_map.At(1), firefly);
    EXPECT_EQ(home.wing_map.At(2).quality, 1);
    EXPECT_EQ(home.honor_map.At(5).honor_id, 2);
    EXPECT_EQ(home.honor_map.At(5).level, 1);
    players.Change(anna.id, [](Player& player) { player.character.level = 40; });
    EXPECT_GT(SeenByBen().honor_map.At(5).level, 1) << "how far he is by now";
}

TEST_F(HomesTest, OnlyWhatIsHisOwnStandsThereAndOnlyOnce) {
    const auto own = SeenByBen().hero_info_map;
    const int32_t shown = own.At(0).hero_info.hero_id;
    const struct {
        int32_t kind, slot, id, level;
        Refused why;
    } wrong[] = {{5, 0, eagle, 0, refused::NoSuchShelf},
                 {hero, -1, shown, 0, refused::NoSuchShelf},
                 {hero, 8, shown, 0, refused::NoSuchShelf},
                 {hero, 1, shown, 0, refused::ShownAlready},
                 {hero, 1, 601100, 0, refused::NotHisToShow},
                 {hero, 1, 0, 0, refused::NotHisToShow},
                 {trophy, 0, 7, 1, refused::NotHisToShow},
                 {title, 0, firefly, 0, refused::NotHisToShow},
                 {wing, 0, 2'147'483'647, 0, refused::NotHisToShow}};
    for (const auto& one : wrong)
        EXPECT_EQ(WhyNot(one.kind, one.slot, one.id, one.level), static_cast<int32_t>(one.why))
            << one.kind << ' ' << one.slot << ' ' << one.id;
    EXPECT_EQ(SeenByBen().hero_info_map.Keys(), own.Keys());
}

TEST_F(HomesTest, VisitorsSeeWhichPagesOfHisHeroesAreOpen) {
    const auto has_runes = [&] { return SeenByBen().unlock_info.rune_unlock_flag.at(0).value; };
    EXPECT_FALSE(has_runes());
    players.Change(anna.id, [](Player& player) { player.character.level = 2; });
    EXPECT_TRUE(has_runes());
    EXPECT_TRUE(SeenByBen().unlock_info.accessory_unlock_flag.at(0).value) << "from the beginning";
}

TEST_F(HomesTest, FriendsOfAGodHaveMoreRoomForBadges) {
    constexpr int32_t behind_the_usual = 3;
    EXPECT_EQ(WhyNot(badge, behind_the_usual, firefly), static_cast<int32_t>(refused::NoSuchShelf));
    players.Change(anna.id, [](Player& player) { player.character.peerage_info.peerage_exp = 1'000'000; });
    Put(badge, behind_the_usual, firefly);
    EXPECT_TRUE(SeenByBen().badge_map.Has(behind_the_usual));
    EXPECT_EQ(WhyNot(badge, behind_the_usual + 1, firefly), static_cast<int32_t>(refused::NoSuchShelf));
    EXPECT_EQ(WhyNot(title, behind_the_usual, new_title), static_cast<int32_t>(refused::NoSuchShelf));
}

TEST_F(HomesTest, WhatHasLapsedIsNoLongerSeen) {
    Put(badge, 0, firefly);
    ASSERT_FALSE(SeenByBen().badge_map.Empty());
    players.Change(anna.id, [](Player& player) {
        for (S2C_AccompanyOrnament& one : player.ornaments.ornaments) {
            if (one.id == firefly) one.expire_time = tolvi::Utils::GetCurrentMillisecond() - 1;
        }
    });
    EXPECT_TRUE(SeenByBen().badge_map.Empty());
}

TEST_F(HomesTest, BadgesOnShelvesHelpInBattles) {
    constexpr int32_t petals = 400402;
    for (const Guest* guest : {&anna, &ben}) {
        players.Change(guest->id, [](Player& player) {
            player.ornaments.ornaments.push_back({.id = petals, .type = badge, .expire_time = -1});
        });
    }
    Put(badge, 1, petals);
    Meet();
    Begin();
    const auto fighters = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).players;
    EXPECT_THAT(fighters.at(0).player.triggers, testing::SizeIs(2)) << "petals, and everybody's firefly";
    EXPECT_THAT(fighters.at(1).player.triggers, testing::SizeIs(1));
    const auto practice = anna.Ask(ask::ENDLESS_START_MQ_CHECK, answer::ENDLESS_START_MQ_CHECK, {1});
    EXPECT_THAT(practice.triggers, testing::SizeIs(2));
}

TEST_F(HomesTest, EverybodyHasAHome) {
    constexpr int32_t sample = 90001;
    EXPECT_EQ(SeenByBen(sample).hero_info_map.Count(), 6u);
    EXPECT_FALSE(SeenByBen(sample).title_map.Empty());
    const S2C_OthersHomeHeroInfo dressed = SeenByBen(sample).hero_info_map.At(0);
    EXPECT_EQ(dressed.hero_equip_map.Count(), 4u);
    EXPECT_EQ(dressed.accessory_infos.size(), 2u);
    EXPECT_EQ(dressed.rune_infos.size(), 2u);
    ben.Ask(ask::HOME_GET_SHOW_INFO, {.int_value = 4711});
    EXPECT_THAT(ben.Listen(), testing::Contains(answer::HOME_GET_SHOW_INFO_ERROR.id));
}

}  // namespace
}  // namespace game
