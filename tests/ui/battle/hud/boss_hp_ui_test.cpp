#include "ui/battle/hud/boss_hp_ui.h"

#include "app/text/text_of.h"
#include "battle/combat/unit_events.h"
#include "battle/modes/wave_events.h"
#include "battle/units/ecs_data_manager.h"
#include "battle/units/unit_records.h"
#include "engine/templates/view_template.h"
#include "net/messages/battle_records.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/units/battle_units.h"

namespace game {
namespace {

using engine::BigInt;

class BossHpTest : public ScreenTest {
  protected:
    BossHpTest() { bar.Object().SetActive(false); }

    BossHpUI& bar = engine::MakeView<BossHpUI>(SceneObject::Make("bar", root));
    void Hit(int32_t type, int32_t smid, const BigInt& hp, const BigInt& shield = 0) {
        EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(type).Raise(smid, hp, shield * 2, shield, true, 1);
    }
};

TEST_F(BossHpTest, LayersAreWorthFiveMillion) {
    bar.Open(12'000'000, 1);
    constexpr struct {
        int64_t hp;
        int64_t layers;
        float amount;
    } cases[] = {{12'000'000, 3, 0.4f}, {10'000'000, 2, 1}, {9'999'999, 2, 1}, {5'000'000, 1, 1}, {0, 1, 0}};
    for (const auto& [hp, layers, amount] : cases) {
        for (int frame = 0; frame < 40; ++frame) {
            Hit(EnemyType::FINAL_BOSS_1, 7, hp);  // told again and again: he drains all the same
            runtime.Frame(1.0 / 60);
        }
        EXPECT_EQ(bar.hp_bar->Layers(), layers) << hp;
        EXPECT_NEAR(bar.hp_bar->Amount(), amount, 1e-5) << hp;
        EXPECT_EQ(bar.bar_count_text.Active(), layers > 1) << hp;
    }
}

TEST_F(BossHpTest, CountsAllOfItsKind) {
    bar.Open(1000, 2);
    Hit(EnemyType::LIMITED_TIME_BOSS, 5, 1);
    EXPECT_EQ(bar.hp_text->Value(), "1000/1000") << "another bar counts him";
    Hit(EnemyType::FINAL_BOSS_1, 7, 200);
    EXPECT_EQ(bar.hp_text->Value(), "700/1000") << "the other one has his full share";
    Hit(EnemyType::FINAL_BOSS_2, 8, -3, 50);
    EXPECT_EQ(bar.shield_text->Value(), "50/100");
    EXPECT_FALSE(bar.hp_text.Active());
    EVENT_DEFINE::HIDE_FINAL_BOSS_HP.Raise();
    runtime.Frame();
    EXPECT_FALSE(bar.Object().Active());
}

TEST_F(BossHpTest, TimeRunsForThoseWhoHaveToFallInTime) {
    bar.Open(1000, 1, 900);
    runtime.Frame();
    EXPECT_EQ(bar.txt_limited_enemy_countdown->Value(), "00:30");
    bar.CloseInTime();
    runtime.Frame();
    EXPECT_TRUE(bar.Object().Active()) << "the battle may still be lost by them";
    EVENT_DEFINE::HIDE_LIMITET_TIME_BOSS_HP.Raise(7);
    EXPECT_FALSE(bar.Object().Active());
}

// Two players, to each of whom a raider comes.
class RaidersTest : public HudTest {
  protected:
    RaidersTest() : HudTest(ForTwo(Recorded("mgve_won")), 2280) {}

    static RecordedBattle ForTwo(RecordedBattle battle) {
        S2C_ReadyFinishData start = battle.start.Get<S2C_ReadyFinishData>();
        start.players.push_back(start.players.front());
        start.players.back().player.session_id = 2;
        start.sites = {1, 2};
        battle.start = start;
        return battle;
    }
    static int64_t HealthOfRaiders() {
        BigInt health;
        for (const Unit& unit : BattleUnits::Instance().All()) {
            const auto* entry = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(unit.smid);
            if (entry && unit.type == EnemyType::LIMITED_TIME_BOSS) health += entry->total_hp;
        }
        return health.ToLong();
    }
};

TEST_F(RaidersTest, TheirBarShowsAllOfThemAndGoesWithTheLast) {
    const BossHpUI& bar = *BattleHud::Current()->limitetTimeBossHpUI;
    const auto go_on_until = [&](const auto& is_so) {
        for (int frame = 0; frame < 600 && !is_so(); ++frame) GoOn(1);
        return is_so();
    };
    ASSERT_TRUE(go_on_until([] { return HealthOfRaiders() > 0; }));
    GoOn(4);
    EXPECT_EQ(bar.hp_text->Value(), BossHpUI::Share(HealthOfRaiders(), HealthOfRaiders()));
    const EnemyIconUI& waves = *BattleHud::Current()->enemyIconUI;
    EXPECT_EQ(waves.boss_text->Value(), TextOf("BOSS_IS_HERE"));
    EXPECT_TRUE(go_on_until([&] { return !bar.Object().Active(); }));
    EXPECT_EQ(HealthOfRaiders(), 0);
    GoOn();
    EXPECT_NE(waves.boss_text->Value(), TextOf("BOSS_IS_HERE")) << "the next wave is still to come";
}

class BossesInTurnTest : public HudTest {
  protected:
    BossesInTurnTest() : HudTest(Recorded("stone_won"), 500) {}
};

TEST_F(BossesInTurnTest, TheNextOneIsToldThoughTheOneBeforeFellAfterHisWaveBegan) {
    const EnemyIconUI& waves = *BattleHud::Current()->enemyIconUI;
    ASSERT_EQ(waves.boss_text->Value(), TextOf("BOSS_IS_HERE"));
    for (int frame = 0; frame < 160; ++frame) run->PlayOn();  // he falls, and the last wave begins
    GoOn();
    EXPECT_TRUE(waves.boss_gob.Active());
    EXPECT_EQ(waves.boss_text->Value(), TextOf("BOSS_IS_HERE"));
}

}  // namespace
}  // namespace game
