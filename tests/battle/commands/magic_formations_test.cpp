#include "battle/commands/equipment/magic_formations.h"

#include <gmock/gmock.h>

#include "config/managers/heroes/magic_formation_config_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// Two kinds of stones in three qualities, 10 and 20 being the lowest, and a formation with a place for each:
// its centre, and the pad to the right.
class MagicFormations : public ::testing::Test {
  protected:
    static constexpr int32_t formation = 5;

    int32_t Give(int32_t config_id) const {
        const Anima anima = Shop::CreatAnima(config_id);
        player.anima_backpack.Add(anima);
        return anima->sm_id;
    }
    std::vector<int32_t> Stones() const {
        std::vector<int32_t> ids;
        for (const Anima& anima : player.anima_backpack.GetReadOnlyArray()) ids.push_back(anima->config_id);
        return ids;
    }
    const PlayerInBattleMagicFormationVO& Formation() const {
        return **player.magic_formation_backpack.TryGetRefValue(formation);
    }

    const PrologueTables tables{};
    const TestTable<MagicFormationConfigManager, MagicFormationConfigVO> table{"magic_formation", R"({
        "formation": {"5": {"id": 5, "shape": [[0, 0], [1, 0]], "battle_site": [[0], [1]], "anima_index": [1, 2],
                            "center": 0, "trigger_id": [-1, 501, 502]}},
        "anima": [{"id": 10, "lv": 0, "index": 1, "type": [0], "value": 20000},
                  {"id": 11, "lv": 1, "index": 1, "type": [0], "value": 20000},
                  {"id": 12, "lv": 2, "index": 1, "type": [0], "value": 20000},
                  {"id": 21, "lv": 1, "index": 2, "type": [0], "value": 3, "val_type": 1}]})"};
    const PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
};

TEST_F(MagicFormations, TwoStonesBecomeOne) {
    const struct {
        std::vector<int32_t> stones, left;
    } cases[] = {{{10, 10, 10}, {10, 11}}, {{12, 12}, {12}}, {{11, 21}, {12}}, {{10, 21}, {10, 21}}};
    for (const auto& one : cases) {
        player.anima_backpack.Clear();
        battle.Do([&] {
            std::vector<int32_t> ids;
            for (const int32_t stone : one.stones) ids.push_back(Give(stone));
            Shop::AutoSynthesisAnima(1, ids);
        });
        EXPECT_EQ(Stones(), one.left);
    }
}

TEST_F(MagicFormations, HelpTheHeroesAroundTheOneWhoWearsThem) {
    battle.Do([&] {
        player.magic_formation_backpack.TrySet(
            formation,
            engine::MakeShared<const PlayerInBattleMagicFormationVO>(PlayerInBattleMagicFormationVO{
                .sm_id = 900,
                .config_id = formation,
                .level = 2,
                .animas = {nullptr, nullptr},
                .magic_formation_vo = MagicFormationConfigManager::Instance().TryGetFormationVO(formation)}));
        const int32_t hero = Shop::DoMakeHero(1, 600100, 0, 0, 0, 0);
        const int32_t first = Give(12), second = Give(21), third = Give(10);
        EXPECT_EQ(Shop::PutAnimaIntoMagicFormation(1, first, formation, 0), Refusal::none);
        EXPECT_EQ(Shop::LoadMagicFormationToHero(1, hero, formation), Refusal::not_on_offer);
        for (const int32_t place : {-1, 2, 1 << 30}) {
            EXPECT_EQ(Shop::PutAnimaIntoMagicFormation(1, second, formation, place), Refusal::no_such_thing);
        }
        EXPECT_EQ(Shop::PutAnimaIntoMagicFormation(1, second, formation, 0), Refusal::already_there);
        EXPECT_EQ(Shop::PutAnimaIntoMagicFormation(1, second, formation, 1), Refusal::none);
        EXPECT_EQ(Shop::PutAnimaIntoMagicFormation(1, third, formation, 1), Refusal::already_there);
        EXPECT_EQ(Formation().level, 1);  // that of the weakest stone
        EXPECT_EQ(Formation().trigger_id, 501);

        EXPECT_EQ(Shop::LoadMagicFormationToHero(1, hero, formation), Refusal::none);
        EXPECT_EQ(Shop::LoadMagicFormationToHero(1, hero, formation), Refusal::already_there);
        EXPECT_THAT(player.GetDiTaiAnimaList(0), ElementsAre(first));
        EXPECT_THAT(player.GetDiTaiAnimaList(1), ElementsAre(second));
        EXPECT_THAT(player.GetDiTaiFormationList(1), ElementsAre(formation));
        // Without its hero it does nothing, and can be worn again.
        Shop::DeleteHero(1, hero);
        EXPECT_THAT(player.GetDiTaiAnimaList(1), IsEmpty());
        EXPECT_THAT(player.GetDiTaiFormationList(1), IsEmpty());
        EXPECT_EQ(Shop::LoadMagicFormationToHero(1, Shop::DoMakeHero(1, 600100, 0, 0, 0, 1), formation),
                  Refusal::none);
    });
}

}  // namespace
}  // namespace game
