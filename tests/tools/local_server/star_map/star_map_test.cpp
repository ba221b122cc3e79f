#include "tools/local_server/star_map/star_map.h"

#include <gmock/gmock.h>

#include "config/managers/levels/talent_effects.h"
#include "net/messages/account.h"
#include "net/messages/endless.h"
#include "net/messages/gve_records.h"
#include "net/messages/items_records.h"
#include "tests/support/guest.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/star_map/refusals.h"

namespace game {
namespace {

using testing::Pair;

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Stars: the root of how heroes fight and one behind it, and what makes their levels cheaper.
constexpr int32_t root = 501, behind = 502, cheaper_level = 401;

class StarMapTest : public ServerTest {
  protected:
    StarMapTest() {
        players.Change(anna, [](Player& player) {
            player.character.level = 10;
            player.character.peerage_info.peerage_level = 1;  // has two pages
        });
    }

    // What is refused; 0 when it's lit.
    int32_t Light(int32_t star, int32_t page = 0) {
        const S2C_MessageVO reply =
            AskAll(ask::ENDLESS_ESOTERICA_TALENT_UPLEVEL, C2S_EndlessEsotericaTalentUplevel{star, page})
                .back();
        return reply.type == answer::ENDLESS_ESOTERICA_TALENT_UPLEVEL
                   ? 0
                   : reply.GetData<S2C_Lobby_Error>().error_code;
    }
    S2C_EndlessEsotericaInfo Page(size_t page = 0) {
        return Ask<S2C_UserKnowledgeInfo>(ask::GET_ENDLESS_ESOTERICA_INFO).knowledge_info_array.at(page);
    }
    void Use(int32_t page) {
        AskAll(ask::ENDLESS_ESOTERICA_RENAME,
               C2S_SetAncientKnowledge{.current_knowledge_index = page, .set_type = 1});
    }
    tolvi::OrderedMap<int32_t, int32_t> InBattle() {
        return Ask<S2C_EndlessCarryDataInfo>(ask::ENDLESS_START_MQ_CHECK, C2S_IntHolder{1})
            .endless_talent_skill;
    }
};

TEST_F(StarMapTest, EachPointLightsOneStarOnce) {
    const int64_t points = Page().talent_skill_point;
    ASSERT_GE(points, 3) << "whom the star map opens for can do something there";
    EXPECT_EQ(Light(behind), static_cast<int32_t>(refused::TalentIsClosed));
    EXPECT_EQ(Light(root), 0);
    EXPECT_EQ(Light(root), static_cast<int32_t>(refused::TalentIsLit)) << "a second press";
    EXPECT_EQ(Page().talent_skill_point, points - 1);
    EXPECT_THAT(Page().talent_info_map.Find(behind), testing::Pointee(0)) << "open now";
    EXPECT_EQ(Light(9999), static_cast<int32_t>(refused::NoSuchTalent));
    EXPECT_EQ(Light(root, 2), static_cast<int32_t>(refused::StarPageIsClosed));
    EXPECT_EQ(Light(root, -1), static_cast<int32_t>(refused::StarPageIsClosed));

    for (const int32_t star : {behind, 503, 504, 101, 103, 105, 107, 109}) Light(star);
    EXPECT_EQ(Page().talent_skill_point, 0);
    EXPECT_EQ(Light(111), static_cast<int32_t>(refused::NoStarlight));
    constexpr S2C_ItemReward starlight{.id = 100425, .count = 1};  // from a shop
    players.Change(anna, [&](Player& player) { Players::Give(player, {}, {&starlight, 1}); });
    EXPECT_EQ(Light(111), 0);
}

TEST_F(StarMapTest, AMarkLeadsThereAsLongAsAStarCanBeLit) {
    constexpr int32_t mark = 25;  // a red dot
    Guest ben(service, players, "ben");
    const auto light = [&](std::initializer_list<int32_t> stars) {
        for (const int32_t star : stars)
            ben.Ask(ask::ENDLESS_ESOTERICA_TALENT_UPLEVEL, {.skill_id = star, .current_knowledge_index = 0});
        service.Tick(service.Now() + std::chrono::seconds(3));
        return ben.Told(answer::RED_DOT_PUSH).operate_reddot_map.At(mark).has_red;
    };
    players.Change(ben.id, [](Player& player) { player.character.level = 10; });
    EXPECT_EQ(light({}), 1);
    EXPECT_EQ(light({root}), 1);
    EXPECT_EQ(light({behind, 503, 504, 101, 103, 105, 107, 109}), 0) << "no point is left";
}

TEST_F(StarMapTest, ThePageInUseGoesIntoBattlesAndGrowsHeroes) {
    ASSERT_EQ(Light(root), 0);
    ASSERT_EQ(Light(cheaper_level, 1), 0);
    EXPECT_THAT(InBattle().Find(root), testing::Pointee(1));
    EXPECT_TRUE(Ask<S2C_MapHolder>(ask::STAR_MAP_ACTIVATE_LIST).map.Empty());

    Use(1);
    EXPECT_EQ(Ask<S2C_UserKnowledgeInfo>(ask::GET_ENDLESS_ESOTERICA_INFO).used_knowledge_index, 1);
    EXPECT_FALSE(InBattle().Has(root));
    const auto effects = Ask<S2C_MapHolder>(ask::STAR_MAP_ACTIVATE_LIST).map;
    EXPECT_THAT(effects.Find(TalentEffects::cheaper_level), testing::Pointee(1));
    Use(2);
    EXPECT_EQ(Ask<S2C_UserKnowledgeInfo>(ask::GET_ENDLESS_ESOTERICA_INFO).used_knowledge_index, 1)
        << "he hasn't the third one yet";
}

TEST_F(StarMapTest, AResetTakesItsPriceAndGivesThePointsBack) {
    const auto crystals = [&] {
        for (const S2C_Item& item : Anna().items.item_package)
            if (item.pid == 100419) return item.num;
        return 0;
    };
    const auto reset = [&] {
        return AskAll(ask::ENDLESS_ESOTERICA_TALENT_RESET, C2S_IntHolder{0}).back().type;
    };
    const int64_t points = Page().talent_skill_point;
    const int32_t before = crystals();
    EXPECT_EQ(reset(), answer::ENDLESS_ESOTERICA_TALENT_RESET);
    EXPECT_EQ(crystals(), before) << "of an empty page";
    ASSERT_EQ(Light(root), 0);
    EXPECT_EQ(reset(), answer::ENDLESS_ESOTERICA_TALENT_RESET);
    EXPECT_EQ(crystals(), before - 10);
    EXPECT_EQ(Page().talent_skill_point, points);
    EXPECT_FALSE(Page().talent_info_map.Has(behind));

    ASSERT_EQ(Light(root), 0);
    players.Change(anna, [](Player& player) { player.items.item_package = {}; });
    EXPECT_EQ(reset(), answer::ENDLESS_ESOTERICA_TALENT_RESET_ERROR);
    EXPECT_THAT(Page().talent_info_map.Find(root), testing::Pointee(1));
}

}  // namespace
}  // namespace game
