#include "net/messages/line_ups.h"

#include <gmock/gmock.h>

#include "net/messages/pvp.h"
#include "net/messages/pvp_records.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/line_ups/line_ups.h"
#include "tools/local_server/line_ups/refusals.h"
#include "tools/local_server/rooms/room_answers.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t blue = 603600, purple = 602800, orange = 601900, red = 600300, unknown = 699900;

class LineUpsTest : public ServerTest {
  protected:
    BattleSetup SetupFor(GameMode mode, int32_t level = 0) {
        return BattleSetup::Of(service.For(anna), mode, level);
    }
    void Win(std::initializer_list<int32_t> heroes) {
        players.Change(anna, [&](Player& player) {
            for (const int32_t hero : heroes) player.heroes.gve_card_package[hero].count = -1;
        });
    }
    // What is refused; 0 when it's done.
    int32_t Ban(std::vector<int32_t> heroes, int32_t slot = 0) {
        const std::vector<S2C_MessageVO> told =
            AskAll(ask::GVE_SET_BAN_POOL, C2S_SetBanCardInfo{.card_pool_name = "清场",
                                                             .pool_index = slot,
                                                             .ban_card_config_ids = std::move(heroes)});
        if (told.back().type == answer::GVE_SET_CARD_POOL_SUCCESS.id) return 0;
        return told.back().GetData<S2C_Lobby_Error>().error_code;
    }
    void SavePlaces(tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> heroes, int32_t chapter = 1) {
        AskAll(ask::GVE_SET_BATTLE_ARRAY_POSITION,
               C2S_SetUpGveRecommondBattleArray{.chapter = chapter,
                                                .index = 0,
                                                .lineup_hero_info_map = std::move(heroes),
                                                .battle_type = LineUps::coop});
    }
};

TEST_F(LineUpsTest, AsManyHeroesStayAsABeginnerHas) {
    constexpr auto too_many = static_cast<int32_t>(refused::TooManyLeftOut);
    EXPECT_EQ(Ban({blue}), too_many);
    Win({red, 600400, 600500});
    EXPECT_EQ(Ban({blue, unknown, blue}), 0);
    EXPECT_EQ(Ban({red, 600400, 600500, blue}), too_many);
    EXPECT_EQ(Ban({red, 600400, 600500}), 0) << "the rarest have no limit of their own";
    EXPECT_EQ(Ban({orange, 602000}), too_many) << "none of this colour would stay";
    EXPECT_EQ(Ban({blue}, 3), static_cast<int32_t>(refused::NoSuchLineUp));

    const auto pools = Ask<S2C_BanCardPoolList>(ask::GVE_BAN_POOL_INFO, C2S_GetBanCardPoolInfo{});
    ASSERT_THAT(pools.pool_info, SizeIs(3));
    EXPECT_EQ(pools.pool_info[0].pool_name, "清场");
    EXPECT_THAT(pools.pool_info[0].ban_card_config_ids, ElementsAre(red, 600400, 600500));
    EXPECT_EQ(pools.pool_info[1].pool_name, "empty");

    EXPECT_THAT(SetupFor(GameMode::gve).bans, ElementsAre(red, 600400, 600500));
    EXPECT_THAT(SetupFor(GameMode::pvp_1v1).bans, IsEmpty()) << "duels have pools of their own";
}

TEST_F(LineUpsTest, TheBestFightUntilThePlayerChooses) {
    Win({red});
    EXPECT_EQ(SetupFor(GameMode::stone).Fighters(6).front().id, red);
    const auto first = Ask<S2C_RecommondBattleArrays>(ask::GVE_RECOMMOND_BATTLE_ARRAY,
                                                      C2S_IntHolder{.int_value = LineUps::coop});
    EXPECT_EQ(first.recommond_battle_arrays[0].hero_ids.front(), red);
    EXPECT_EQ(first.recommond_battle_arrays[0].hero_ids.back(), blue) << "who comes in the first wave";

    SavePlaces({{blue, {.position = 4}}, {purple, {.position = -1}}, {unknown, {.position = 5}}});
    const std::vector<BattleSetup::Hero> fighters = SetupFor(GameMode::stone).Fighters(3);
    ASSERT_THAT(fighters, SizeIs(3));
    EXPECT_EQ(fighters[0].id, purple);
    EXPECT_EQ(fighters[1].id, blue);
    EXPECT_EQ(fighters[2].id, red) << "the places that are left";
}

TEST_F(LineUpsTest, EachChapterHasItsPlaces) {
    SavePlaces({{blue, {.position = 4, .equip_ids = {7}, .equip_alchemy_ids = {9001}}},
                {purple, {.position = -1}},
                {orange, {.position = 4}}});
    const auto places = [&](int32_t chapter) {
        return Ask<S2C_GveRecommondBattleArrays>(
                   ask::GVE_BATTLE_ARRAY_POSITION,
                   C2S_GetGveBattleArray{.chapter = chapter, .index = 0, .battle_type = LineUps::coop})
            .lineup_hero_info_map;
    };
    EXPECT_THAT(places(1).Keys(), ElementsAre(blue)) << "without those who have no pad of their own";
    EXPECT_THAT(places(1).At(blue).equip_alchemy_ids, ElementsAre(9001));
    EXPECT_THAT(places(2).Keys(), IsEmpty());
    const auto heroes = Anna().heroes.gve_card_package;
    EXPECT_EQ(heroes.At(purple).use_times, 1) << "the hall marks whom she uses";

    constexpr int32_t level_of_chapter_1 = 3;
    const auto team = SetupFor(GameMode::gve, level_of_chapter_1).line_up;
    EXPECT_THAT(team.Keys(), ElementsAre(blue, purple, orange));
    EXPECT_EQ(team.At(blue).position, 4);
    EXPECT_EQ(team.At(orange).position, -1);

    SavePlaces({{purple, {.position = 2}}});
    EXPECT_THAT(SetupFor(GameMode::gve, level_of_chapter_1).line_up.Keys(), ElementsAre(purple));

    SavePlaces({{blue, {.position = 1}}}, 2);
    EXPECT_THAT(places(1).Keys(), IsEmpty()) << "she has left the team";
    SavePlaces({{blue, {.position = 1}}, {purple, {.position = -1}}}, 2);
    EXPECT_EQ(places(1).At(purple).position, 2) << "and comes back";
}

TEST_F(LineUpsTest, DuelsHaveTeamsOfTheirOwn) {
    const auto teams = Ask<S2C_RecommondBattleArrays>(
        ask::SET_UP_RECOMMOND_BATTLE_ARRAY,
        C2S_SetUpRecommondBattleArray{.index = 0,
                                      .battle_array = {.name = " 速攻", .hero_ids = {red, unknown}}});
    EXPECT_EQ(teams.recommond_battle_arrays[0].name, "速攻");
    EXPECT_THAT(SetupFor(GameMode::pvp_1v1_rank).line_up.Keys(), ElementsAre(red));
    EXPECT_THAT(SetupFor(GameMode::pvp_fair).line_up.Keys(), SizeIs(6));
}

TEST_F(LineUpsTest, ARunOfDuelsShowsAllWhoCanFight) {
    Win({red});
    AskAll(ask::PVP_SET_BAN_POOL,
           C2S_SetBanCardInfo{.card_pool_name = "清场", .ban_card_config_ids = {blue}});
    const std::vector<int32_t> heroes = Ask<S2C_PVP2V2Info>(ask::PVP_2V2_INFO).selected_heroes;
    EXPECT_THAT(heroes, SizeIs(9));
    EXPECT_THAT(heroes, testing::Not(testing::Contains(blue)));
}

TEST_F(Together, EachBringsHisOwnIntoABattle) {
    players.Change(anna.id, [&](Player& player) { player.heroes.gve_card_package[red].count = -1; });
    anna.Ask(ask::GVE_SET_BAN_POOL, {.card_pool_name = "empty", .ban_card_config_ids = {blue}});
    ben.Ask(
        ask::GVE_SET_BATTLE_ARRAY_POSITION,
        {.chapter = 1, .lineup_hero_info_map = {{orange, {.position = 2}}}, .battle_type = LineUps::coop});
    Meet();
    Begin();
    const auto all = PlayersOf(service, *service.rooms.Of(anna.id), Fill::Nobody).players;
    ASSERT_GE(all.size(), 2);
    EXPECT_THAT(all[0].player.ban_pool_card_list, ElementsAre(blue));
    EXPECT_THAT(all[0].player.lineup_hero_info_map.Keys(), SizeIs(6)) << "her best";
    EXPECT_THAT(all[1].player.ban_pool_card_list, IsEmpty());
    EXPECT_EQ(all[1].player.lineup_hero_info_map.At(orange).position, 2);
}

}  // namespace
}  // namespace game
