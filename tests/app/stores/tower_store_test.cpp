#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "app/stores/tower/tower_db_manager.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/tower_actions.h"

namespace game {
namespace {

// ---- what is asked for

// Each id carries the record that is packed for it, with the argument and the climb that it's meant for, and
// is answered with the record that screens hear.
template <class Argument, class Record>
void Check(const tower::Action<Argument, Record>& action, const Argument& argument, const std::string& said) {
    constexpr int32_t climb = 7071;
    const tower::Form<Argument>* forms[] = {&action.alone, &action.team, &action.activity};
    for (const tower::Form<Argument>* form : forms) {
        if (form->id == 0) continue;
        SCOPED_TRACE(form->id);
        const Payload payload = form->pack(argument, climb);
        const std::string text = payload.ForLog();
        EXPECT_TRUE(MessageCatalogue::requests.Carries(form->id, payload)) << text;
        EXPECT_NE(text.find(said), std::string::npos) << text;
        EXPECT_EQ(text.find(std::to_string(climb)) != std::string::npos, form != &action.alone) << text;
    }
    action.ForEachAnswer([](int32_t id) {
        const MessageType* reply = MessageCatalogue::replies.Find(id);
        ASSERT_TRUE(reply) << id;
        if constexpr (std::is_same_v<Record, tower::Nothing>) {
            EXPECT_FALSE(reply->payloads[0]) << id;
        } else {
            EXPECT_EQ(reply->payloads[0], &Record::Type) << id;
        }
    });
}

TEST(TowerActions, SayWhatTheyMeanInEveryKindOfClimb) {
    const std::string number = "9091";
    for (const auto* action : {&tower::choose_path}) Check(*action, 9091, number);
    Check(tower::choose_start_buff, 9091, number);
    Check(tower::select_option, 9091, number);
    Check(tower::buy, 9091, number);
    Check(tower::ask_for_rewards, 9091, number);
    Check(tower::choose_reward, 9091, number);
    Check(tower::substitution, {.hero_id = 1, .substitution_hero_id = 9091}, number);
    Check(tower::recruit, {.tag = 1, .hero_id = 9091}, number);
    Check(tower::wear, {.position = 1, .equip_id = 9091, .hero_id = 2}, number);
    Check(tower::take_off, {.position = 1, .hero_id = 9091}, number);
    Check(tower::move_piece, {.from_hero = 9091, .from_position = 1, .to_hero = 2, .to_position = 3}, number);
    Check(tower::synthesis, {.tower_wears = {}, .equip_ids = {9091}}, number);
    Check(tower::set_line_up, {.battle_array = {9091}}, number);
    for (const auto* action : {&tower::leave, &tower::give_up_recruit}) Check(*action, {}, "");
    Check(tower::start, {}, "");
    Check(tower::gamble, {}, "");
    Check(tower::enter_battle, {}, "");
}

// ---- what is known of a climb

struct TowerStore : testing::Test {
    TowerStore() {
        EVENT_DEFINE::TOWER_ITEM_CHANGE_TIP.Listen(engine::Bind<&TowerStore::Hear>(this));
        EVENT_DEFINE::TOWER_COLLECT_REWARD_TIP.Listen(engine::Bind<&TowerStore::Hear>(this));
    }
    ~TowerStore() override {
        EVENT_DEFINE::TOWER_ITEM_CHANGE_TIP.Ignore(engine::Bind<&TowerStore::Hear>(this));
        EVENT_DEFINE::TOWER_COLLECT_REWARD_TIP.Ignore(engine::Bind<&TowerStore::Hear>(this));
    }
    void Hear(const TowerItemInfo& info) { tips.push_back(info); }

    std::vector<TowerItemInfo> tips;
    TowerInfo climb;
};

TEST_F(TowerStore, TellsWhatHasChanged) {
    climb.UpdateInfo({.gold = 50, .soul = 2, .hp = 20, .level = 2, .equips = {{1, 1}, {2, 3}}}, false);
    const S2C_TowerResources now{.gold = 30,
                                 .soul = 2,
                                 .hp = 15,
                                 .level = 3,
                                 .collections = {{.collection_id = 4}},
                                 .equips = {{1, 3}, {2, 1}}};
    climb.CheckResourceChange(now);
    climb.UpdateTowerResource(now);
    const std::vector<TowerItemInfo> expected = {
        {TowerItemType::resource, 1, -20}, {TowerItemType::resource, 3, -5}, {TowerItemType::equip, 1, 0},
        {TowerItemType::equip, 1, 0},      {TowerItemType::collect, 4, 0},
    };
    EXPECT_EQ(tips, expected);
    EXPECT_EQ(climb.equipment_backpack, (std::vector<int32_t>{1, 1, 1, 2}));
    tips.clear();
    climb.CheckResourceChange(now);
    climb.UpdateTowerResource(now);
    EXPECT_TRUE(tips.empty());
}

TEST_F(TowerStore, BelievesNoServerThatTellsOfBillions) {
    const tolvi::OrderedMap<int32_t, int32_t> counts = {{1, 2147483647}, {2, -5}};
    climb.UpdateTowerResource({.equips = counts});
    climb.UpdateEquipWear({.equips = counts});
    EXPECT_LE(tips.size(), 1000u);
    EXPECT_LE(climb.equipment_backpack.size(), 1000u);
    tips.clear();
    climb.UpdateTowerResource({.equips = counts});
    EXPECT_TRUE(tips.empty());
}

TEST_F(TowerStore, KeepsWhatAnEventDoesNotTell) {
    climb.current_event.UpdateEvent({.event_type = 5, .shop_event = {.goods_ids = {1, 2}}});
    climb.current_event.UpdateEvent({.event_type = 6, .gamble_event = {.gamble_id = 3}});
    EXPECT_EQ(climb.current_event.shop_event.goods_ids.size(), 2u);
    EXPECT_EQ(climb.current_event.gamble_event.gamble_id, 3);
    EXPECT_FALSE(climb.current_event.Battle());
    // An option without a battle never waits for one.
    climb.current_event.UpdateEvent(
        {.event_type = 4, .options_event = {.battle_event = {.is_fighting_end = true}}});
    EXPECT_FALSE(climb.current_event.Battle());
    climb.current_event.UpdateEvent({.event_type = 1, .battle_event = {.battle_id = 5}});
    EXPECT_TRUE(climb.current_event.Battle());
    climb.current_event.UpdateEvent({.event_type = 1, .passed = true});
    EXPECT_FALSE(climb.current_event.Battle());
}

TEST_F(TowerStore, KnowsHeroesWhomItHasNeverSeen) {
    climb.UpdateInfo({.owned_heroes = {{600100, {.id = 600100, .max_level = 8}}}}, false);
    EXPECT_EQ(climb.GetOwnedHeroInfo(600100).level, 8);
    EXPECT_EQ(climb.GetOwnedHeroInfo(600200).skin_id, 600200);
    EXPECT_EQ(climb.GetOwnedHeroInfo(600200).star, 4);
    EXPECT_FALSE(climb.owned_heroes.Has(600200));
}

}  // namespace
}  // namespace game
