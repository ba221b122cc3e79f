#include "net/messages/wearing.h"

#include <gmock/gmock.h>

#include "net/messages/gve_records.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/heroes/refusals.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr int32_t wearer = 602800, mage = 602900, not_hers = 600300;
constexpr int32_t amulet = 1900002, feather = 1900003;

class Wearing : public ServerTest {
  protected:
    Wearing() {
        players.Change(anna, [](Player& player) {
            player.accessories = {};
            player.runes = {
                .rune_map = {{1, {.level = 2, .buffs = {2101}}}, {2, {.level = 1, .buffs = {2102}}}}};
            player.character.level = 2;  // which opens the first place
            Players::Give(
                player, {},
                std::vector<S2C_ItemReward>{{.id = amulet, .count = 3}, {.id = feather, .count = 1}});
        });
    }
    Refused WhyNot(int32_t request, const Payload& data) {
        const S2C_MessageVO last = AskAll(request, data).back();
        if (last.type != S2C_MESSAGE_TYPE::HERO_WEAR_ERROR) return Refused::No;
        return static_cast<Refused>(last.GetData<S2C_Lobby_Error>().error_code);
    }
    Refused Wear(int32_t hero, int32_t site, int32_t uid) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_ACCESSORY_WEAR, C2S_HeroWear{hero, site, uid});
    }
    Refused WearRune(int32_t hero, int32_t site, int32_t rune) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_RUNE_WEAR, C2S_HeroWear{hero, site, rune});
    }
    S2C_BattleHeroInfo InBattle(int32_t hero) {
        return Ask<S2C_StoryStartMqCheck>(C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK).hero_infos.At(hero);
    }
    // What he gets from accessories or runes there.
    static std::vector<int32_t> ValuesOf(const std::vector<S2C_GveEquipBattle>& pieces) {
        std::vector<int32_t> values;
        for (const S2C_GveEquipBattle& piece : pieces) {
            for (const S2C_GveEquipBuff& buff : piece.buffs) values.push_back(buff.val);
        }
        return values;
    }
};

TEST_F(Wearing, WhatAHeroPutsOnHelpsHimInTheNextBattle) {
    EXPECT_EQ(Wear(wearer, 0, 1), Refused::No);
    EXPECT_THAT(ValuesOf(InBattle(wearer).property_additions), ElementsAre(40'000)) << "4%";
    EXPECT_EQ(Wear(mage, 0, 1), Refused::No);
    EXPECT_THAT(InBattle(wearer).property_additions, IsEmpty()) << "she has it now";
    EXPECT_EQ(Wear(mage, 0, 4), Refused::No);
    EXPECT_THAT(ValuesOf(InBattle(mage).property_additions), ElementsAre(100'000)) << "in its place";
    EXPECT_EQ(Wear(mage, 0, 0), Refused::No);
    EXPECT_THAT(InBattle(mage).property_additions, IsEmpty());

    EXPECT_EQ(Wear(wearer, 1, 1), refused::PlaceIsClosed) << "the first level isn't passed";
    EXPECT_EQ(Wear(wearer, -1, 1), refused::PlaceIsClosed);
    EXPECT_EQ(Wear(wearer, 0, 99), refused::NoSuchItem);
    EXPECT_EQ(Wear(not_hers, 0, 1), refused::NoSuchHero);
}

TEST_F(Wearing, CopiesThatNobodyWearsRaiseAnAccessory) {
    const auto raise = [&](int32_t uid) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_ACCESSORY_RAISE, C2S_IntHolder{.int_value = uid});
    };
    ASSERT_EQ(Wear(wearer, 0, 1), Refused::No);
    ASSERT_EQ(Wear(mage, 0, 2), Refused::No);
    EXPECT_EQ(raise(1), Refused::No);
    EXPECT_THAT(ValuesOf(InBattle(wearer).property_additions), ElementsAre(60'000));
    EXPECT_EQ(Anna().accessories.accessorys.size(), 3) << "the third one is gone";
    EXPECT_EQ(raise(1), refused::TooDear) << "the mage needs hers";
    EXPECT_EQ(raise(4), refused::TooDear) << "not for itself";
    EXPECT_EQ(raise(99), refused::NoSuchItem);
}

TEST_F(Wearing, RunesCountToo) {
    EXPECT_EQ(WearRune(wearer, 1, 1), Refused::No);
    EXPECT_THAT(ValuesOf(InBattle(wearer).rune_property_additions), ElementsAre(60));
    EXPECT_EQ(WearRune(wearer, 2, 2), refused::PlaceIsClosed);
    EXPECT_EQ(WearRune(wearer, 1, 7), refused::NoSuchItem);
    EXPECT_EQ(WearRune(wearer, 1, 0), Refused::No);
    EXPECT_THAT(InBattle(wearer).rune_property_additions, IsEmpty());
    EXPECT_TRUE(Anna().runes.hero_rune_map.Has(wearer)) << "so that the client hears of it";
}

TEST_F(Wearing, WingsAreWornByOneHeroAndSeenInBattle) {
    constexpr int32_t eagle = 2400001, butterfly = 2400002;
    const auto wear = [&](int32_t hero, int32_t wing) {
        return WhyNot(C2S_MESSAGE_TYPE::HERO_WING_WEAR, C2S_HeroWear{.hero_id = hero, .thing = wing});
    };
    const auto worn = [&](int32_t hero) { return InBattle(hero).hero_wing_info.wing_id; };
    EXPECT_EQ(wear(wearer, eagle), Refused::No);
    EXPECT_EQ(worn(wearer), eagle);
    EXPECT_EQ(wear(wearer, butterfly), Refused::No);
    EXPECT_EQ(wear(mage, eagle), Refused::No);
    EXPECT_EQ(worn(wearer), butterfly);
    EXPECT_EQ(worn(mage), eagle);
    EXPECT_EQ(wear(mage, 0), Refused::No);
    EXPECT_EQ(worn(mage), 0);
    EXPECT_EQ(wear(not_hers, eagle), refused::NoSuchHero);
    EXPECT_EQ(wear(wearer, 77), refused::NoSuchItem);
}

TEST_F(Wearing, HeroesFightInTheSkinThatTheyWear) {
    EXPECT_EQ(InBattle(mage).id, mage);
    EXPECT_THAT(InBattle(mage).triggers, IsEmpty());
    AskAll(C2S_MESSAGE_TYPE::SKIN_WEAR, C2S_SkinIdHolder{.skin_id = mage + 1});
    EXPECT_EQ(InBattle(mage).id, mage + 1);
    EXPECT_THAT(InBattle(mage).triggers, SizeIs(1)) << "what the skin gives her";
    AskAll(C2S_MESSAGE_TYPE::SKIN_WEAR, C2S_SkinIdHolder{.skin_id = wearer + 1});
    EXPECT_EQ(InBattle(wearer).id, wearer) << "not his yet";
}

}  // namespace
}  // namespace game
