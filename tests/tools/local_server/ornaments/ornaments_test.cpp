#include "tools/local_server/ornaments/ornaments.h"

#include <gmock/gmock.h>
#include <utility>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "config/records/play_with.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/companion.h"
#include "net/messages/gve_records.h"
#include "net/messages/items.h"
#include "net/messages/line_ups.h"
#include "net/messages/mail.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/line_ups/line_ups.h"
#include "tools/local_server/ornaments/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::ElementsAre;

constexpr int32_t frame = 5, card = 3, frame_dot = 100005;
constexpr int32_t usual_frame = 400507, sprout = 400505, for_a_day = 400504, of_higher_levels = 400508;

struct OrnamentsTest : Together {
    S2C_OrnamentPackage Wear(int32_t id, int32_t kind = frame, bool is_cancel = false) {
        anna.Ask(ask::USE_ORNAMENT, {.id = id, .type = kind, .is_cancel = is_cancel});
        return anna.Told(answer::PACKAGE_ORNAMENT_SYNC);
    }
    int32_t SeenByBen(int32_t kind) {
        const S2C_SimplePannel page = ben.Ask(ask::USER_SIMPLE_PANNEL, answer::USER_SIMPLE_PANNEL, {anna.id});
        const S2C_AccompanyOrnament* worn = page.ornament_map.Find(kind);
        return worn ? worn->id : 0;
    }
};

TEST_F(OrnamentsTest, WhatIsWornIsSeenByOthers) {
    EXPECT_EQ(SeenByBen(frame), usual_frame);
    EXPECT_EQ(Wear(sprout).ornament_map.At(frame), sprout);
    EXPECT_EQ(SeenByBen(frame), sprout);
    Wear(sprout, frame, true);
    EXPECT_EQ(SeenByBen(frame), 0);

    // Whoever has chosen no card shows his best hero.
    const int32_t usual_card = SeenByBen(card);
    int32_t chosen = usual_card;
    const Player self = *players.Find(anna.id);
    for (const int32_t hero : self.heroes.gve_card_package.Keys())
        chosen = std::max(chosen, 400301 + (hero - 600100) / 100);
    ASSERT_NE(usual_card, chosen);
    Wear(chosen, card);
    EXPECT_EQ(SeenByBen(card), chosen);
}

TEST_F(OrnamentsTest, EachHeroIsSeenOnHisOwnCard) {
    const Player self = *players.Find(anna.id);
    const auto& cards = service.tables.Get<PlayWithConfigVO>().play_with_ornament;
    for (const auto& [hero, data] : service.tables.Get<HeroConfigVO>().hero) {
        if (data.is_show_card != 1) continue;
        const PlayWithOrnament* seen = cards.Find(WornWithCard(self, hero)[card].id);
        EXPECT_EQ(FieldOf(seen, &PlayWithOrnament::card_name), engine::Concat("HERO_", hero, "_NAME"));
    }
}

// Wherever he changes it from, without leaving his seat.
TEST_F(OrnamentsTest, ARoomSeesHowItsMembersChange) {
    Meet();
    const auto seen = [&] { return ben.Told(answer::ROOM_INFO).player_state_list.at(0); };
    const auto card_of = [](int32_t hero) { return 400301 + (hero - 600100) / 100; };
    int32_t other = 0, third = 0;
    const Player self = *players.Find(anna.id);
    for (const int32_t hero : self.heroes.gve_card_package.Keys()) {
        if (card_of(hero) != seen().ornament_map.At(card).id) third = std::exchange(other, hero);
    }
    ASSERT_NE(third, 0);
    anna.Ask(
        ask::GVE_SET_BATTLE_ARRAY_POSITION,
        {.chapter = 1, .lineup_hero_info_map = {{other, {.position = 2}}}, .battle_type = LineUps::coop});
    EXPECT_EQ(seen().ornament_map.At(card).id, card_of(other)) << "the best one of her team";
    anna.Ask(ask::UPDATE_SHOW_SKIN, {.hero_id = third, .skin_id = third});
    EXPECT_EQ(seen().ornament_map.At(card).id, card_of(third));
    players.Change(anna.id, [](Player& player) { player.character.resources[1] = 1000; });
    anna.Ask(ask::UPDATE_USER_NAME, {.name = "雾中灯"});
    EXPECT_EQ(seen().name, "雾中灯");
}

TEST_F(OrnamentsTest, OnlyOnesOwnAreWorn) {
    const struct {
        int32_t id, kind;
    } wrong[] = {{of_higher_levels, frame}, {sprout, 11},  {0, 0}, {-1, card},
                 {2'147'483'647, card},     {400348, card}};
    for (const auto& one : wrong) {
        anna.Ask(ask::USE_ORNAMENT, {.id = one.id, .type = one.kind});
        EXPECT_EQ(anna.Told(answer::USE_ORNAMENT_ERROR).error_code,
                  static_cast<int32_t>(refused::NoSuchOrnament))
            << one.id;
    }
    EXPECT_EQ(SeenByBen(frame), usual_frame);
}

// However he has come by it: it's marked until he has looked, and its time begins with the day.
TEST_F(OrnamentsTest, AGiftIsNewAndLapses) {
    players.Change(anna.id, [](Player& player) {
        const S2C_ItemReward gift{.id = of_higher_levels, .count = 1};
        Players::Give(player, {}, {&gift, 1});
    });
    Pass(std::chrono::seconds(2));
    const S2C_OrnamentPackage package = anna.Told(answer::PACKAGE_ORNAMENT_SYNC);
    EXPECT_EQ(std::ranges::count(package.ornaments, of_higher_levels, &S2C_AccompanyOrnament::id), 1);
    EXPECT_THAT(anna.Told(answer::RED_DOT_PUSH).operate_reddot_map.At(frame_dot).lower_dot_info,
                testing::Contains(of_higher_levels));
    anna.Ask(ask::REM_ITEM_RED_DOT, {.red_dot_id = frame_dot, .rem_item_id = {-1}});
    EXPECT_EQ(anna.Told(answer::RED_DOT_PUSH).operate_reddot_map.At(frame_dot).has_red, 0);

    EXPECT_EQ(Wear(for_a_day).ornament_map.At(frame), for_a_day);
    players.Change(anna.id, [](Player& player) {
        for (S2C_AccompanyOrnament& one : player.ornaments.ornaments) {
            if (one.id == for_a_day) one.expire_time = tolvi::Utils::GetCurrentMillisecond() - 1;
        }
    });
    EXPECT_EQ(SeenByBen(frame), 0);
    Pass(std::chrono::seconds(2));
    EXPECT_FALSE(anna.Told(answer::PACKAGE_ORNAMENT_SYNC).ornament_map.Has(frame)) << "it was taken off";
    const auto letters = anna.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails;
    EXPECT_EQ(std::ranges::count(letters, "ORNAMENT_LAPSED_MAIL", &S2C_MailVO::content), 1);
}

}  // namespace
}  // namespace game
