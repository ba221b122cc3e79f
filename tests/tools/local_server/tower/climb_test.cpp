#include "tools/local_server/tower/climb.h"

#include <gmock/gmock.h>
#include <set>

#include "config/records/tower.h"
#include "net/messages/tower.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/tower/team_climbs.h"

namespace game {
namespace {

class ClimbTest : public ServerTest {
  protected:
    // The first floor is passed, and all relics but one are found.
    ClimbTest() {
        Ask<S2C_TowerInfo>(C2S_MESSAGE_TYPE::TOWER_CREATE_SINGLE_ROOM, C2S_IntHolder{.int_value = 1});
        for (int32_t relic = 1; relic < last_relic; ++relic) found.push_back({.collection_id = relic});
    }
    template <class Act>
    auto Play(int32_t luck, const Act& act) {
        decltype(act(std::declval<Climb&>(), std::declval<S2C_TowerInfo&>())) result;
        players.Change(anna, own_climb, [&](TowerRecord& record, Player& player) {
            record.luck = luck;
            record.climb.start_sign = true;
            record.climb.collections = found;
            record.climb.hp = 20;
            Climb climb(record, player, service.tables);
            result = act(climb, record.climb);
        });
        return result;
    }

    static constexpr int32_t last_relic = 7;
    std::vector<S2C_TowerCollectionInfo> found;
};

// Nor for notes at the highest level, or for a ticket where all heroes of its colour have joined.
TEST_F(ClimbTest, NobodyPaysForARelicThatHeHas) {
    constexpr int32_t altar = 8, option = 3101, shop = 5, way = 112, node = 123;
    constexpr int32_t highest = 6, ticket = 9, notes = 14;
    for (int32_t luck = 1; luck <= 20; ++luck) {
        const size_t relics = Play(luck, [&](Climb& climb, S2C_TowerInfo& info) {
            info.current_event = {.event_type = altar, .options_event = {.option_ids = {option}}};
            climb.SelectOption({option});
            return info.collections.size();
        });
        EXPECT_EQ(relics, found.size() + 1);
        const std::vector<int32_t> goods = Play(luck, [&](Climb& climb, S2C_TowerInfo& info) {
            info.current_event = {.passed = true};
            info.level = highest;
            for (const int32_t hero : info.owned_heroes.Keys()) info.choosed_heroes[hero] = {};
            info.chapter_level = 1;
            info.step_choose_history[1].int_arr = {way};
            info.all_step_events[1].chapter_all_step_events[node] = shop;
            climb.ChoosePath({node});
            return info.current_event.shop_event.goods_ids;
        });
        EXPECT_THAT(goods, testing::SizeIs(6));
        for (const int32_t useless : {12, 13, ticket, notes})
            EXPECT_THAT(goods, testing::Not(testing::Contains(useless)));
    }
}

TEST_F(ClimbTest, NoEventComesTwiceWhileThereAreOthers) {
    constexpr int32_t event = 4, way = 111, node = 121, pool = 1;
    const size_t all = service.tables.Get<TowerConfigVO>().event_pool.Find(pool)->event_id.size();
    std::set<int32_t> met;
    for (size_t visit = 0; visit < all; ++visit) {
        met.insert(Play(7, [&](Climb& climb, S2C_TowerInfo& info) {
            info.current_event = {.passed = true};
            info.chapter_level = 1;
            info.step_choose_history[1].int_arr = {way};
            info.all_step_events[1].chapter_all_step_events[node] = event;
            climb.ChoosePath({node});
            return info.current_event.options_event.option_ids.at(0);
        }));
    }
    EXPECT_EQ(met.size(), all);
}

TEST_F(ClimbTest, ASkinHelpsWhoWearsIt) {
    constexpr int32_t hero = 602900, skin = 602901;
    const std::vector<int32_t> gains = Play(1, [&](Climb& climb, S2C_TowerInfo& info) {
        info.owned_heroes[hero] = {.id = skin};
        info.choosed_heroes[hero] = {};
        info.battle_array = {hero};
        return climb.Party().battle_array.At(0).element_card_triggers;
    });
    EXPECT_THAT(gains, testing::SizeIs(1));
}

// Also when the next thing on the way is no battle, and has nothing to choose from itself.
TEST_F(ClimbTest, WhatABattleOffersIsTakenOnce) {
    constexpr int32_t resource = 1, gold = 1, battle = 1, shop = 5;
    players.Change(anna, own_climb, [&](TowerRecord& record, Player&) {
        record.is_fought = true;
        record.rewards.rewards = {{.rewards = {{resource, gold, 50}}}};
    });
    const auto take = [&](const S2C_TowerCurrentEvent& event, int times) {
        return Play(1, [&](Climb& climb, S2C_TowerInfo& info) {
            info.current_event = event;
            const int32_t before = info.gold;
            while (times-- > 0) climb.ChooseReward({0});
            return info.gold - before;
        });
    };
    EXPECT_EQ(take({.event_type = battle, .battle_event = {.battle_id = 1}}, 2), 50);
    EXPECT_EQ(take({.event_type = shop}, 1), 0);
}

// Whoever has no lives to spare takes the ticket, also when he can't pay for the hero.
TEST_F(ClimbTest, WhatIsFreeIsNeverRefused) {
    constexpr int32_t event = 4, costs_lives = 1601, free = 1602;
    const auto choose = [&](int32_t option) {
        return Play(1, [&](Climb& climb, S2C_TowerInfo& info) {
            info.gold = 9;
            info.hp = 2;
            info.current_event = {.event_type = event, .options_event = {.option_ids = {costs_lives, free}}};
            return !std::holds_alternative<TowerRefusal>(climb.SelectOption({option}));
        });
    };
    EXPECT_FALSE(choose(costs_lives));
    EXPECT_TRUE(choose(free));
}

// The altar takes two souls and the merchant ten gold, and the hero costs more gold.
TEST_F(ClimbTest, NobodyPaysForAHeroWhomHeCannotRecruitThen) {
    constexpr int32_t altar = 8, option = 3102, shop = 5, ticket = 10;
    found.clear();  // one makes the merchant cheaper
    struct Case {
        const char* name;
        S2C_TowerCurrentEvent event;
        int32_t enough;
    };
    const Case cases[] = {
        {"altar", {.event_type = altar, .options_event = {.option_ids = {option}}}, 40},
        {"merchant", {.event_type = shop, .shop_event = {.goods_ids = {ticket}}}, 30},
    };
    for (const Case& at : cases) {
        SCOPED_TRACE(at.name);
        const auto recruits_with = [&](int32_t gold) {
            return Play(1, [&](Climb& climb, S2C_TowerInfo& info) {
                info.current_event = at.event;
                info.recruit_label_to_times.Clear();
                info.gold = gold;
                info.soul = 2;
                at.event.event_type == shop ? void(climb.Buy({ticket})) : void(climb.SelectOption({option}));
                const bool is_paid = info.gold < gold || info.soul < 2;
                EXPECT_EQ(is_paid, !info.recruit_label_to_times.Empty());
                return is_paid;
            });
        };
        EXPECT_FALSE(recruits_with(at.enough - 1));
        EXPECT_TRUE(recruits_with(at.enough));
    }
}

// The hero would wait at a node that he has left, and close all ways on.
TEST_F(ClimbTest, WhoHasLeftTheMerchantBuysNothingMore) {
    constexpr int32_t shop = 5, ticket = 10;
    EXPECT_TRUE(Play(1, [&](Climb& climb, S2C_TowerInfo& info) {
        info.current_event = {.event_type = shop, .shop_event = {.goods_ids = {ticket}}};
        info.gold = 1000;
        climb.Leave();
        climb.Buy({ticket});
        return info.gold == 1000 && info.recruit_label_to_times.Empty();
    }));
}

}  // namespace
}  // namespace game
