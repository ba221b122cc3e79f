#include <algorithm>
#include <utility>

#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/pvp_data.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/wearing.h"
#include "battle/units/ecs_data_manager.h"
#include "net/messages/battle_records.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/chat/automatic_emojis.h"
#include "ui/battle/effects/crystal_fall.h"
#include "ui/battle/effects/effect_places.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/versus/duel_sides_ui.h"
#include "ui/battle/versus/soul_boss_ui.h"

namespace game {
namespace {

template <class View>
const View& Part() {
    return *BattleHud::Current()->Object().GetBelow<View>();
}

// Two on the field for teams, without partners.
struct LoneDuelTest : HudTest {
    LoneDuelTest() : HudTest(OnTheFieldForTeams(), 30) {}

    static RecordedBattle OnTheFieldForTeams() {
        RecordedBattle duel = Recorded("pvp_won");
        duel.mode = static_cast<int32_t>(GameMode::pvp_fair);
        auto start = duel.start.Get<S2C_ReadyFinishData>();
        start.battle_level = 21;
        start.sites = {1, 0, 2, 0};
        duel.start = start;
        return duel;
    }
};

TEST_F(LoneDuelTest, GatesFromWhichNobodyComesAreClosed) {
    EXPECT_EQ(BattleField::Instance().Gates().size(), 2u) << "one for each";
}

struct LastWaveTest : HudTest {
    LastWaveTest() : HudTest(Recorded("pvp_team_won"), 5980) {}
};

TEST_F(LastWaveTest, SaysThatItsBossDecidesTheDuel) {
    GoOn(180);
    EXPECT_EQ(BattleHud::Current()->enemyIconUI->boss_text->Value(), TextOf("DUEL_FINAL_BOSS"));
}

TEST_F(DuelTest, BothCrystalsAreSeenWhoeverIsBlue) {
    const DuelSidesUI& sides = Part<DuelSidesUI>();
    auto& duel = PVPGameDataInBattleManager::Instance();
    duel.current_blue_hp = 7;
    duel.current_red_hp = -2;
    GoOn(30);
    const DuelSide& blue = Me().is_blue_team ? *sides.own_side : *sides.other_side;
    const DuelSide& red = Me().is_blue_team ? *sides.other_side : *sides.own_side;
    EXPECT_EQ(blue.enemy_limit_text->Value(), "7/20");
    EXPECT_EQ(red.enemy_limit_text->Value(), "0/20");
    EXPECT_NEAR(blue.enemy_limit_bar->Value(), 7.0f / 20, 0.01f);
    EXPECT_FALSE(Seen("hp_gob")) << "told twice";
}

TEST_F(DuelTest, PanelsLeaveTheSidesFree) {
    const BattleHud& hud = *BattleHud::Current();
    hud.OpenEquipment(Wearing::Sort::usual);
    GoOn();
    ASSERT_TRUE(hud.equipment_big_bp_ui.Active());
    const auto place = [](const SceneObject& object) { return engine::Area::Of(object)->ScreenRect(); };
    EXPECT_FALSE(
        place(*hud.equipment_big_bp_ui->window_gob).Overlaps(place(Part<DuelSidesUI>().own_side->Object())));
}

TEST_F(DuelTest, WarnsOnceWhenTheOwnCrystalIsNearlyBroken) {
    const DuelSidesUI& sides = Part<DuelSidesUI>();
    const auto strike = [&](int32_t left) {
        auto& duel = PVPGameDataInBattleManager::Instance();
        (Me().is_blue_team ? duel.current_blue_hp : duel.current_red_hp) = left;
        EVENT_DEFINE::PVP_HP_CHANGE_UI.Raise();
        return sides.red_tip.Active();
    };
    EXPECT_FALSE(strike(6));
    EXPECT_TRUE(strike(5));
    GoOn(240);
    EXPECT_FALSE(strike(4));
}

TEST_F(DuelTest, CallsEnemiesWhoCarryGold) {
    const ChallengeButtonUI& challenge = *BattleHud::Current()->challengesUI->gold_challenge;
    PlayerInGameManager::GetPlayer(Me().session_id)->SetGold(100);
    GoOn();
    EXPECT_TRUE(challenge.IsChanllenge());
    Press(challenge.challenge_button);
    GoOn(70);
    EXPECT_TRUE(std::ranges::any_of(BattleUnits::Instance().All(),
                                    [](const Unit& unit) { return unit.type == EnemyType::GOLD_ENEMY; }));
}

TEST_F(DuelTest, TheEyeGoesWhereACrystalFalls) {
    const auto castles = BattleField::Instance().Castles();
    const auto other = std::ranges::find_if(castles, [](const BattleField::Gate& castle) {
        return IsOfBlueTeam(castle.place) != Me().is_blue_team;
    });
    ASSERT_NE(other, castles.end());
    const engine::Vec3 crystal = other->place + BattleField::castle_crystal;
    const engine::Vec2 middle = {640, 360};
    const auto distance = [&] { return Distance(engine::Camera::Main()->ToScreen(crystal).XY(), middle); };
    const float before = distance();
    BreakCrystal(!Me().is_blue_team);
    GoOn(60);
    EXPECT_LT(distance(), std::min(before / 2, 200.0f));
}

// The souls that have been charged go to the other side in frame 3,931.
struct SentSoulTest : HudTest {
    SentSoulTest() : HudTest(Recorded("pvp_team_won"), 3920) {}

    // Of the soul that is on the way of this player; null without one.
    static HpComponentData* HealthOfSoul(EnemyType::TYPE type, int32_t session_id) {
        const ECSDataManager& units = ECSDataManager::Instance();
        for (const int32_t smid : PVPSoldierSystem::Instance().GetAllSoilder()) {
            const EnemyConfigComponent* unit = units.soliderConfigDataDict.TryGetRefValue(smid);
            if (unit && unit->enemy_type() == type && unit->owner_smid == session_id)
                return units.soliderHpDataDict.TryGetRefValue(smid);
        }
        return nullptr;
    }
};

TEST_F(SentSoulTest, IsToldOfUntilItFalls) {
    const SoulBossUI& screen = Part<SoulBossUI>();
    const PvpBossHpCom& health = *screen.soul_boss_hp_bar;
    const Widget<SceneObject>& time_left = screen.battleStateBar->time_skill_boss_root;
    EXPECT_FALSE(health.Object().Active() || time_left.Active());

    const int32_t opponent = PVPMakeEnemyManager::Instance().GetEnemyPlayerSessionID(Me().session_id);
    HealthOfSoul(EnemyType::PVP_CHARGE_BOSS_BASE, opponent)->hp = 900'000;  // of a million
    GoOn(30);
    HpComponentData* soul = HealthOfSoul(EnemyType::PVP_CHARGE_BOSS_ATTAKC, Me().session_id);
    ASSERT_TRUE(soul);
    EXPECT_TRUE(health.Object().Active());
    EXPECT_TRUE(time_left.Active());
    soul->hp = soul->total_hp.Get() / 4;
    GoOn(30);
    EXPECT_NEAR(health.bar->Value(), 0.25f, 0.05f);

    soul->hp = 0;
    GoOn();
    EXPECT_FALSE(health.Object().Active());
    EXPECT_FALSE(time_left.Active()) << "though others are still there";
}

TEST_F(DuelTest, AdviceThatEverybodyKnowsIsNotRepeated) {
    const PvpChargeUITips& advice = *Part<SoulBossUI>().chargeUITips;
    const auto tell = [&](int32_t type, int32_t frames = 5) {
        EVENT_DEFINE::UI_PVP_CHARGE_UI_TIP.Raise(type, TimeUtils::GetCurrentTimeIndex() + frames);
        const bool is_told = advice.tips[0].Active() || advice.tips[1].Active();
        GoOn(15);
        EXPECT_FALSE(advice.tips[0].Active() || advice.tips[1].Active());
        return is_told;
    };
    for (int time = 0; time < PvpChargeUITips::pvp_show_type_max; ++time) EXPECT_TRUE(tell(0));
    EXPECT_FALSE(tell(0));
    EXPECT_TRUE(tell(1));
    EXPECT_FALSE(tell(2)) << "there is none";
    EXPECT_FALSE(tell(-1));
    EXPECT_FALSE(tell(1, -100)) << "told to who was away";

    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    EVENT_DEFINE::UI_PVP_CHARGE_UI_TIP.Raise(1, now + 5);
    EVENT_DEFINE::UI_PVP_CHARGE_UI_TIP.Raise(1, now + 3000);
    GoOn(15);
    EXPECT_TRUE(advice.tips[1].Active()) << "it began anew";
}

// The player has chosen one for a hero with all his stars.
TEST_F(DuelTest, ChosenEmojisAreSentByThemselves) {
    constexpr int32_t crown = 1'400'022;
    Store<Offers>().pvp_emoji_config_auto_list = {0, 0, 0, 0, crown, 0};
    std::vector<int32_t> said;
    const engine::Callback<void(int32_t, int32_t, int32_t)> hear = [&](int32_t, int32_t emoji, int32_t) {
        said.push_back(emoji);
    };
    EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID.Listen(hear);
    const auto happens = [](int32_t moment) {
        EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Me().session_id).Raise(moment);
    };
    happens(AutomaticEmojis::bond);
    happens(AutomaticEmojis::all_stars);
    happens(AutomaticEmojis::all_stars);
    GoOn(10);
    EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID.Ignore(hear);
    EXPECT_EQ(said, std::vector{crown}) << "one after the other";
}

}  // namespace
}  // namespace game
