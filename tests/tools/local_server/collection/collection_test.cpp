#include <gmock/gmock.h>

#include "net/messages/battle_records.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/collection/refusals.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace ask = C2S_MESSAGE_TYPE;

constexpr int32_t sorceress = 601900, stranger = 600300;  // the first one is orange, and Anna's
constexpr int32_t ribbon = 1800001, claws = 1800004;      // of pets; the second one is Anna's

class CollectionOnServer : public ServerTest {
  protected:
    S2C_Illustrated Book() { return Ask<S2C_Illustrated>(ask::ILLUSTRATED_INFO); }
    // Whether it was entered.
    bool Draw(int32_t entry) {
        const S2C_MessageVO last = AskAll(ask::ILLUSTRATED_DRAW, C2S_IntHolder{entry}).back();
        if (last.type == S2C_MESSAGE_TYPE::ILLUSTRATED_INFO) return true;
        EXPECT_EQ(last.GetData<S2C_Lobby_Error>().error_code, static_cast<int32_t>(refused::NothingToEnter));
        return false;
    }
    S2C_Illustrated Claim(int32_t reward) {
        return Ask<S2C_Illustrated>(ask::ILLUSTRATED_DRAW_BOX, C2S_IntHolder{reward});
    }
};

TEST_F(CollectionOnServer, AHeroIsEnteredOnceWithEachQuality) {
    EXPECT_TRUE(Draw(sorceress));
    EXPECT_EQ(Book().exp, 40);
    EXPECT_FALSE(Draw(sorceress));
    players.Change(anna, [](Player& player) { player.heroes.gve_card_package[sorceress].quality = 1; });
    EXPECT_TRUE(Draw(sorceress));
    EXPECT_FALSE(Draw(sorceress));
    EXPECT_EQ(Book().draw_map[sorceress], 2);
    for (const int32_t nothing : {stranger, ribbon, 0, -1, 2147483647})
        EXPECT_FALSE(Draw(nothing)) << nothing;
    EXPECT_EQ(Book().exp, 80);
}

TEST_F(CollectionOnServer, GiftsAreTakenInTheirOrder) {
    EXPECT_EQ(Claim(1).dawn_exp, 0) << "too early";
    const S2C_GveHeroesPackage heroes = Anna().heroes;
    for (const int32_t hero : heroes.gve_card_package.Keys()) EXPECT_TRUE(Draw(hero));
    EXPECT_TRUE(Draw(claws));
    ASSERT_GE(Book().exp, 200) << "a new player's heroes lead to the second gift";

    const int64_t diamonds = Anna().character.resources[1];
    EXPECT_EQ(Claim(2).dawn_exp, 0) << "the first one comes first";
    EXPECT_EQ(Claim(1).dawn_exp, 1);
    EXPECT_EQ(Claim(1).dawn_exp, 1) << "told again";
    EXPECT_EQ(Anna().character.resources[1], diamonds + 50);

    EXPECT_FALSE(Draw(ribbon));
    EXPECT_EQ(Claim(2).dawn_exp, 2);
    EXPECT_TRUE(Draw(ribbon)) << "what is in a gift can be entered, too";
    EXPECT_FALSE(Draw(ribbon));

    for (const Said& said : service.Welcome(service.For(anna))) {
        const S2C_MessageVO told = ReplyOf(said);
        if (told.type != S2C_MESSAGE_TYPE::PET_ACCESSORY_PUSH.id) continue;
        EXPECT_TRUE(told.GetData<S2C_PetAccessory>().bag_map.Has(ribbon)) << "it's still hers tomorrow";
    }
}

TEST_F(CollectionOnServer, WhoeverCameInABattleIsKnownAfterwards) {
    const auto met = [&] { return Ask<S2C_StringArrayHolder>(ask::ENEMY_HAND_BOOK).strs; };
    EXPECT_THAT(met(), IsEmpty());
    const auto fight = [&](int32_t level, bool is_won, int32_t wave) {
        const std::string battle = Ask<S2C_StrHolder>(ask::SINGLE_PROLOGUE_START_CHALLENGE,
                                                      C2S_PrologueStartChallenge{.level = level})
                                       .value;
        AskAll(ask::SINGLE_PROLOGUE_CHALLENGE_RESULT,
               C2S_PrologueChallengeResult{.battle_uid = battle,
                                           .result = {.is_win = is_won, .wave_index = wave}});
    };
    fight(2, false, 0);
    const std::vector<std::string> first = met();
    EXPECT_THAT(first, Contains("enemy/moss"));
    EXPECT_THAT(first, Not(Contains("enemy/colossus"))) << "he comes with the last wave";
    fight(2, true, 100);
    EXPECT_THAT(met(), Contains("enemy/colossus"));
}

TEST_F(CollectionOnServer, OthersCanBeLookedAt) {
    constexpr int32_t best_player = 90001;
    const auto heroes = Ask<S2C_GveHeroesInfo>(ask::GVE_HERO_INFO, C2S_IntHolder{best_player}).heroes;
    EXPECT_FALSE(heroes.gve_card_package.Keys().empty());
    EXPECT_THAT(
        Ask<S2C_GetTargetEquipPokedex>(ask::GET_EQUIP_FETTER, D2D_SessionIdHolder{anna}).equip_id_list,
        testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
    EXPECT_THAT(Ask<S2C_PetEquipIllustrated>(ask::GVE_EQUIP_PICTORIALS_HOT, D2D_SessionIdHolder{anna}).equips,
                ElementsAre(2000001, 2000002));
    for (const int32_t nobody : {0, -5, 2147483647}) {
        EXPECT_THAT(
            Ask<S2C_GveHeroesInfo>(ask::GVE_HERO_INFO, C2S_IntHolder{nobody}).heroes.gve_card_package.Keys(),
            IsEmpty());
    }
}

}  // namespace
}  // namespace game
