#include "tools/local_server/heroes/souls.h"

#include <gmock/gmock.h>

#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/messages/wearing.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/heroes/refusals.h"
#include "tools/local_server/tower/climb.h"
#include "tools/local_server/tower/team_climbs.h"

namespace game {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

constexpr int32_t archer = 602800, stranger = 600300;
constexpr int32_t crystal = 100419, lock_stone = 100420, incense = 100422;

class SoulsOnServer : public ServerTest {
  protected:
    SoulsOnServer() {
        players.Change(anna, [](Player& player) {
            player.heroes.gve_card_package[archer].level = 4;  // the fifth, which opens the first soul
            player.items.item_package = {{.id = "1", .pid = crystal, .num = 5000},
                                         {.id = "2", .pid = lock_stone, .num = 50},
                                         {.id = "3", .pid = incense, .num = 2}};
        });
    }
    int64_t Has(int32_t item) {
        for (const S2C_Item& owned : Anna().items.item_package) {
            if (owned.pid == item) return owned.num;
        }
        return 0;
    }
    Refused WhyNot(int32_t request, const Payload& data) {
        const S2C_MessageVO last = AskAll(request, data).back();
        if (last.type < 1'000'000) return Refused::No;
        return static_cast<Refused>(last.GetData<S2C_Lobby_Error>().error_code);
    }
    S2C_HeroSoulRefine Refine(const std::vector<int32_t>& kept = {}, int32_t prop = 0) {
        return Ask<S2C_HeroSoulRefine>(
            C2S_MESSAGE_TYPE::HERO_SOUL_REFINE,
            C2S_HeroSoulRefine{.hero_id = archer, .slot = 0, .locks = kept, .pro_item_id = prop});
    }
};

TEST_F(SoulsOnServer, ARefinementChangesWhatIsNotKept) {
    const S2C_HeroSoulRefine first = Refine();
    ASSERT_THAT(first.pos.buffs, SizeIs(1)) << "the others open by its score";
    EXPECT_EQ(first.pro_pos, -1) << "nothing flashes";
    EXPECT_EQ(Has(crystal), 4995);
    for (int turn = 0; turn < 40; ++turn) Refine();
    const S2C_HeroSoulRefine before = Refine();
    ASSERT_GT(before.pos.buffs.size(), 1u);

    const int64_t stones = Has(lock_stone);
    const S2C_HeroSoulRefine after = Refine({0}, incense);
    EXPECT_EQ(after.pos.buffs[0], before.pos.buffs[0]);
    EXPECT_EQ(after.pos.lock_info, 1);
    EXPECT_GT(after.pro_pos, 0);
    EXPECT_EQ(Has(lock_stone), stones - 1);
    EXPECT_EQ(Has(incense), 1);
}

TEST_F(SoulsOnServer, NothingIsTakenForWhatIsRefused) {
    Refine();
    const auto refine = [&](const C2S_HeroSoulRefine& wanted) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_SOUL_REFINE, wanted);
    };
    const int64_t crystals = Has(crystal);
    EXPECT_EQ(refine({.hero_id = archer, .slot = 1}), refused::SoulIsClosed);
    EXPECT_EQ(refine({.hero_id = archer, .slot = -1}), refused::NoSuchHero);
    EXPECT_EQ(refine({.hero_id = archer, .slot = 99}), refused::NoSuchHero);
    EXPECT_EQ(refine({.hero_id = stranger, .slot = 0}), refused::NoSuchHero);
    EXPECT_EQ(refine({.hero_id = archer, .slot = 0, .locks = {}, .pro_item_id = crystal}),
              refused::NoSuchItem);
    const auto open = [&](int32_t slot) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_SOUL_SLOT_UNLOCK,
                      C2S_HeroSoulUnLock{.hero_id = archer, .slot = slot});
    };
    EXPECT_EQ(open(2), refused::SoulIsClosed) << "they open in order";
    EXPECT_EQ(Has(crystal), crystals);
    EXPECT_EQ(open(1), Refused::No);
    EXPECT_EQ(open(2), Refused::No);
    EXPECT_EQ(refine({.hero_id = archer, .slot = 1}), Refused::No);
}

TEST_F(SoulsOnServer, PlacesAreOpenedInOrderAndBuffsMadeBetter) {
    Refine();
    const auto ask = [&](int32_t place) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_SOUL_UNLOCK,
                      C2S_HeroSoulUnLock{.hero_id = archer, .slot = 0, .pos = place});
    };
    for (const int32_t place : {0, 2, 3, 4, -1, 40}) EXPECT_EQ(ask(place), refused::PlaceIsClosed) << place;
    EXPECT_EQ(ask(1), Refused::No);
    EXPECT_EQ(ask(1), refused::PlaceIsClosed) << "it's open";

    players.Change(anna, souls_of_heroes, [](S2C_HeroSoul& all, Player&) {
        all.soul_map[archer].pos_map[0].buffs = {{.id = 105, .val = 59'000, .score = 990}, {.id = 101}};
    });
    const auto purify = [&](int32_t place) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY,
                      C2S_HeroSoulPurify{.hero_id = archer, .slot = 0, .lock_pos = place});
    };
    EXPECT_EQ(purify(1), refused::NothingToRefine) << "green";
    EXPECT_EQ(purify(-1), refused::NothingToRefine);
    while (purify(0) == Refused::No) continue;
    const S2C_HeroSoulBuff best =
        players.Find(anna, souls_of_heroes).soul_map.At(archer).pos_map.At(0).buffs[0];
    EXPECT_EQ(best.score, 1000);
    EXPECT_EQ(best.val, 60'000) << "the most of its kind";
}

TEST_F(SoulsOnServer, SoulsCountInTheNextBattle) {
    const auto told = [&] { return Ask<S2C_StoryStartMqCheck>(C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK); };
    EXPECT_TRUE(told().hero_soul_unlock);
    EXPECT_THAT(told().hero_soul_battle_attributes_map.Keys(), IsEmpty());
    const S2C_HeroSoulBuff buff = Refine().pos.buffs[0];
    const S2C_HeroSoulBattleItem soul = told().hero_soul_battle_attributes_map.At(archer);
    ASSERT_THAT(soul.buffs, SizeIs(1));
    EXPECT_EQ(soul.buffs[0].id, buff.id);
    EXPECT_EQ(soul.buffs[0].val, buff.val);
}

TEST_F(SoulsOnServer, HeroesBringThemIntoTheTowerAndToTheirStones) {
    constexpr int32_t skin = 602801;
    const S2C_HeroSoulBuff buff = Refine().pos.buffs[0];
    players.Change(anna, [](Player& player) { player.heroes.gve_card_package[archer].wear_skin_id = skin; });
    const auto check = [&](const S2C_TowerEnterBattleNode& battle) {
        EXPECT_TRUE(battle.hero_soul_unlock);
        EXPECT_THAT(battle.season_heroes, SizeIs(battle.battle_array.Count())) << "whose bonds count";
        const auto heroes = battle.battle_array.Values();
        const auto own = std::ranges::find(heroes, skin, &S2C_TowerBattleHeroInfo::id);
        ASSERT_NE(own, heroes.end());
        ASSERT_THAT(own->soul_info.buffs, SizeIs(1));
        EXPECT_EQ(own->soul_info.buffs[0].val, buff.val);
    };
    check(Ask<S2C_TowerEnterBattleNode>(C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO,
                                        C2S_IntHolder{.int_value = archer}));

    const auto climb =
        Ask<S2C_TowerInfo>(C2S_MESSAGE_TYPE::TOWER_CREATE_SINGLE_ROOM, C2S_IntHolder{.int_value = 1});
    const S2C_TowerOwnedHeroInfo& known = climb.owned_heroes.At(archer);
    EXPECT_EQ(known.id, skin);
    EXPECT_EQ(known.soul_info.pos_map.At(0).buffs.at(0), buff);
    S2C_TowerEnterBattleNode party;
    players.Change(anna, own_climb, [&](TowerRecord& record, Player& player) {
        record.climb.choosed_heroes[archer] = {};
        record.climb.battle_array = {archer};
        party = Climb(record, player, service.tables).Party();
    });
    check(party);
}

TEST_F(SoulsOnServer, RanksHaveWhoeverHasSouls) {
    const auto ranks = [&] {
        return Ask<S2C_HeroSoulRankListInfo>(C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY_RANK,
                                             C2S_HeroSoulRankListInfo{.hero_id = archer});
    };
    EXPECT_EQ(ranks().self_ranking, 0);
    Refine();
    const S2C_HeroSoulRankListInfo list = ranks();
    EXPECT_EQ(list.self_ranking, std::ssize(list.rank_list)) << "hers is a beginning";
    const auto best = Ask<S2C_GetPlayerSoulRankInfo>(
        C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY_DETAIL,
        C2S_HeroSoulDetailInfo{.session_id = list.rank_list[0].session_id, .hero_id = archer});
    EXPECT_EQ(Souls::ScoreOf(best.hero_soul), list.rank_list[0].score);
    EXPECT_GT(best.hero_info.level, 0) << "only who has the hero is ranked";
    EXPECT_EQ(best.hero_info.quality, (best.hero_info.level - 1) / 10) << "which his level takes";
}

TEST_F(SoulsOnServer, OthersSeeTheWingOfAHero) {
    constexpr int32_t wing = 2400001;
    const int32_t bella = *players.Register("bella", "secret");
    service.Answer(RequestOf(C2S_MESSAGE_TYPE::HERO_WING_WEAR, C2S_HeroWear{.hero_id = archer, .thing = wing},
                             players.PassFor(bella), 2));
    const auto hers =
        Ask<S2C_GetPlayerSoulRankInfo>(C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY_DETAIL,
                                       C2S_HeroSoulDetailInfo{.session_id = bella, .hero_id = archer});
    EXPECT_EQ(hers.hero_wing_info.wing_id, wing);
}

TEST_F(SoulsOnServer, WhatIsMissingIsBoughtForWhatThePlayerHas) {
    const auto buy = [&](int32_t offer, int32_t count) {
        return WhyNot(C2S_MESSAGE_TYPE::BUY_ITEM, C2S_BuyItmes{.conf_id = offer, .buy_count = count});
    };
    players.Change(anna, [](Player& player) { player.character.resources[0] = 500; });
    EXPECT_EQ(buy(15, 2), Refused::No);
    EXPECT_EQ(Has(crystal), 5010);
    EXPECT_EQ(Anna().character.resources[0], 100);
    EXPECT_EQ(buy(15, 1), refused::TooDear);
    for (const int32_t count : {0, -5, 2'000'000'000}) EXPECT_EQ(buy(15, count), refused::NoSuchItem);
    EXPECT_EQ(buy(99, 1), refused::NoSuchItem);
}

}  // namespace
}  // namespace game
