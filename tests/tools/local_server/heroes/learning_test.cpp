#include <algorithm>
#include <chrono>
#include <cstdint>
#include <gmock/gmock.h>
#include <numeric>
#include <vector>

#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""s;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t blue = 603600, orange = 601900, whose_skin = 602900, skin = 602901;
constexpr int32_t of_nobody = 600300, on_trial = 600100;
constexpr int32_t turned = 603200, dragon = 610200;

D2D_BattleEndUsingHeroes Fighters(const std::vector<int32_t>& heroes) {
    D2D_BattleEndUsingHeroes fighters;
    for (const int32_t hero : heroes) fighters.heroes.push_back({.hero_id = hero});
    return fighters;
}

// What an answer says to its reader.
struct Lessons {
    template <class Result>
    explicit Lessons(const Result& result) : heroes(result.hero_level_up_info) {
        for (const S2C_HeroLevelUpInfo& hero : heroes) gained.push_back(hero.use_exp);
        for (const S2C_ItemReward& item : result.users_reward.at(0).items)
            pool += item.id == Players::hero_experience ? item.count : 0;
    }

    std::vector<S2C_HeroLevelUpInfo> heroes;
    std::vector<int64_t> gained;
    int64_t pool = 0;
};

struct HeroLessons : Together {
    static constexpr int64_t victory = 100;  // experience that the level brings

    HeroLessons() {
        // What comes once, for the first waves, isn't divided.
        players.Change(anna.id, [](Player& player) { player.heroes.exp_pool = 0; });
        Meet();
        Begin();
    }

    S2C_GveHeroInfo HeroOf(const Guest& guest, int32_t id = blue) const {
        return players.Find(guest.id)->heroes.gve_card_package.At(id);
    }
    Lessons Read(Guest& guest) {
        return Lessons(guest.Ask(ask::GET_BATTLE_RESULT, answer::GET_BATTLE_RESULT));
    }
    void Win(Guest& guest, const std::vector<int32_t>& of_anna, const std::vector<int32_t>& of_ben = {}) {
        guest.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true,
                                                                  .heroes = {{anna.id, Fighters(of_anna)},
                                                                             {ben.id, Fighters(of_ben)}}});
    }
};

// They say so however often they're asked, and nobody is given what he has told of others.
TEST_F(HeroLessons, ComeOutOfWhatTheBattleBringsForAll) {
    players.Change(anna.id, [](Player& player) {
        player.heroes.gve_card_package.Add(on_trial, {.count = 3, .wear_skin_id = on_trial});
        player.heroes.gve_card_package[whose_skin].wear_skin_id = skin;
        player.heroes.gve_card_package.Add(turned, {.count = -1});
    });
    Win(anna, {skin, blue, blue, dragon, of_nobody, on_trial}, {orange});
    for (int times = 0; times < 2; ++times) {
        const Lessons told = Read(anna);
        ASSERT_THAT(told.gained, ElementsAre(8, 8, 8));
        std::vector<int32_t> who;
        for (const S2C_HeroLevelUpInfo& hero : told.heroes) who.push_back(hero.hero_id);
        EXPECT_THAT(who, testing::UnorderedElementsAre(blue, skin, turned));
        EXPECT_EQ(told.pool, victory - 24);
        EXPECT_EQ(players.Find(anna.id)->heroes.exp_pool, told.pool);
        EXPECT_EQ(HeroOf(anna).exp, 8);
    }
    EXPECT_EQ(HeroOf(anna, on_trial).exp, 0);
    EXPECT_EQ(HeroOf(ben, orange).exp, 0) << "his own client hasn't told the end yet";
    Win(ben, {}, {orange});
    EXPECT_THAT(Read(ben).gained, ElementsAre(8));
}

TEST_F(HeroLessons, AreNoMoreThanHalfOfThat) {
    const std::vector<int32_t> all = players.Find(anna.id)->heroes.gve_card_package.Keys();
    ASSERT_EQ(all.size(), 9u);
    Win(anna, all);
    const Lessons told = Read(anna);
    EXPECT_THAT(told.gained, testing::AllOf(testing::SizeIs(9), testing::Each(5)));
    EXPECT_EQ(told.pool, victory - 45);
}

// What he has no use for stays with the others, and nothing is lost.
TEST_F(HeroLessons, RaiseAHeroUpToHisNextBreak) {
    constexpr int32_t best = 5, last = 60;
    const struct {
        const char* who;
        int32_t quality, level;
        int64_t exp;
        int32_t new_level;
        int64_t new_exp, gained, pool;
    } cases[] = {
        {"begins", 0, 0, 0, 0, 8, 8, 92},
        {"rises", 0, 0, 55, 1, 3, 8, 92},
        {"comes to a break", 0, 3, 145, 4, 0, 5, 95},
        {"stands before a break", 0, 4, 0, 4, 0, 0, 100},
        {"comes to the limit of his quality", 0, 9, 325, 10, 0, 5, 95},
        {"has reached it", 0, 10, 0, 10, 0, 0, 100},
        {"comes to his last level", best, last - 1, 1825, last, 0, 5, 95},
        {"stays there", best, last, 0, last, 0, 0, 100},
        {"has learned more than a level costs since", 0, 0, 70, 1, 7, 8, 92 + 11},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.who);
        players.Change(anna.id, [&](Player& player) {
            player.heroes.exp_pool = 0;
            S2C_GveHeroInfo& hero = player.heroes.gve_card_package[blue];
            hero.quality = one.quality;
            hero.level = one.level;
            hero.exp = one.exp;
        });
        Win(anna, {blue});
        EXPECT_EQ(HeroOf(anna).level, one.new_level);
        EXPECT_EQ(HeroOf(anna).exp, one.new_exp);
        EXPECT_EQ(players.Find(anna.id)->heroes.exp_pool, one.pool);
        const Lessons told = Read(anna);
        if (one.gained == 0) {
            EXPECT_THAT(told.gained, IsEmpty());
        } else {
            ASSERT_THAT(told.gained, ElementsAre(one.gained));
            EXPECT_EQ(told.heroes[0].hero_level, one.new_level);
            EXPECT_EQ(told.heroes[0].hero_exp, one.new_exp);
        }
        for (Guest* guest : {&anna, &ben}) {
            guest->Reconnect();
            guest->Ask(ask::QUIT_ROOM);
        }
        Meet();
        Begin();
    }
}

TEST_F(HeroLessons, AreForThoseOfWhoHasLostHisConnection) {
    const auto play = [&](std::chrono::seconds time, const std::vector<Guest*>& there) {
        for (; time > 0s; time -= 1s) {
            Pass(1s);
            for (Guest* guest : there) guest->Ask(ask::FRAME_VERIFY);
        }
    };
    play(30s, {&anna, &ben});
    ben.Part();
    play(20s, {&anna});
    Win(anna, {blue}, {orange});
    EXPECT_EQ(HeroOf(ben, orange).exp, 8);
    EXPECT_EQ(HeroOf(ben, blue).exp, 0) << "that was hers";
    ben.Reconnect();
    ben.Ask(ask::READY_FINISH);
    Win(ben, {}, {orange});
    EXPECT_EQ(HeroOf(ben, orange).exp, 8) << "once";
    EXPECT_THAT(Read(ben).gained, ElementsAre(8));
}

TEST_F(HeroLessons, AreThereInTheAbyssForEachNewWave) {
    const std::vector<int32_t> all = players.Find(anna.id)->heroes.gve_card_package.Keys();
    const auto fight = [&] {
        anna.Reconnect();
        anna.Ask(ask::QUIT_ROOM);
        anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
        anna.Ask(ask::ENDLESS_START_BATTLE);
        anna.Ask(ask::ENDLESS_READY_FINISH);
        anna.AskById(ask::ENDLESS_GVE_BATTLE_RESULT,
                     C2S_SendEndlessGVEBattleResult{.wave_index = 30, .heroes = {{anna.id, Fighters(all)}}});
        return Lessons(anna.Ask(ask::ENDLESS_GVE_BATTLE_REPORT, answer::ENDLESS_GVE_BATTLE_REPORT));
    };
    const Lessons told = fight();
    EXPECT_THAT(told.gained, testing::AllOf(testing::SizeIs(9), testing::Each(10)));
    EXPECT_EQ(told.pool, 45 + 60 + 75 - 90);
    EXPECT_EQ(players.Find(anna.id)->heroes.exp_pool, told.pool);
    EXPECT_THAT(fight().gained, IsEmpty()) << "that day it has been paid";
}

}  // namespace
}  // namespace game
