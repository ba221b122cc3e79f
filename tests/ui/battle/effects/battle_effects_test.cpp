#include "ui/battle/effects/battle_effects.h"

#include <array>
#include <gmock/gmock.h>

#include "app/services/setting_manager.h"
#include "base/serialization/byte_buf.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/play_effect.h"
#include "battle/modes/bsyz/bsyz_data.h"
#include "battle/modes/pvp_data.h"
#include "battle/modes/wave_events.h"
#include "battle/players/formation_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/recordings/battle_replay.h"
#include "config/constants/two_int.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/records/heroes.h"
#include "config/records/skills.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/draw_queue.h"
#include "tests/support/allocations.h"
#include "tests/ui/screen_test.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/effects/crystals.h"
#include "ui/battle/effects/damage_tips_system.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/effects/hp_bar_layer.h"
#include "ui/battle/effects/pad_countdowns.h"
#include "ui/battle/effects/portals.h"
#include "ui/battle/effects/unit_marks.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/units/battle_units.h"

namespace game {
namespace {

using engine::FixedVec3;
using engine::Vec3;

// What is played on the field of a recorded battle. The test looks at each part alone.
class BattleEffectsTest : public ScreenTest {
  protected:
    ~BattleEffectsTest() override { BattleStage::Instance().Clear(); }

    void Begin(int32_t missed_frames = 0, const std::string& battle = "tower_busy") {
        const std::string file = engine::Concat(ContentFolder(), "/battles/", battle, ".json");
        run = ReplayRun::Begin(RecordedBattle::Read(engine::ReadTextFile(file).value()),
                               [](std::string_view path) { return SampleContent().Resource(path); },
                               {.missed_frames = missed_frames});
        BattleStage::Instance().Enter({.battle = run->Start(), .cameras = nullptr});
        camera = engine::Camera::Main();
        // The test draws what it looks at, and without pictures.
        camera->SetEnabled(false);
    }
    void Watch(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            run->Step();
            BattleStage::Instance().Update();
            runtime.Frame(1.0 / 30);
            for (StagePart* part : parts) Draw(*part, 1.0f / 30);
        }
    }
    // How much a part draws, seen by the camera of the battle: in the world, and above it.
    struct Drawn {
        size_t sprites = 0;
        size_t above = 0;
    };
    Drawn Draw(StagePart& part, float seconds = 0.001f) {
        engine::DrawQueue world;
        engine::PaintList above;
        StageTexts texts;
        part.Draw(StageFrame(world, above, texts, camera->Sight(), seconds));
        Drawn drawn{.sprites = world.Sprites().size()};
        for (const auto& part_above : above.Runs()) drawn.above += part_above.count;
        return drawn;
    }

    static inline BattleEffects& effects = BattleEffects::Instance();
    static inline Flights& flights = Flights::Instance();
    const std::array<StagePart*, 7> parts = {&flights,
                                             &effects,
                                             &UnitMarks::Instance(),
                                             &RangeMarkers::Instance(),
                                             &HpBarLayer::Instance(),
                                             &Drops::Instance(),
                                             &DamageTipsSystem::Instance()};
    std::unique_ptr<ReplayRun> run;
    engine::Ref<engine::Camera> camera;
};

TEST_F(BattleEffectsTest, AShotFollowsItsTargetAndHitsItThere) {
    Begin();
    Watch(300);
    ASSERT_FALSE(BattleUnits::Instance().All().empty());
    const int32_t target = BattleUnits::Instance().All().back().smid;  // has just come
    for (const std::optional<Vec3> above_foot : {std::optional<Vec3>(), std::optional(Vec3(0, 20, 0))}) {
        flights.Clear();
        Vec3 hit;
        flights.Launch({.from = {},
                        .to = {100, 0, 100},
                        .follows = target,
                        .above_foot = above_foot,
                        .seconds = 0.5f,
                        .arrived = [&](Vec3 end) { hit = end; }});
        Watch(20);
        const std::optional<Vec3> place = BattleUnits::Instance().GetSoldierGraphPos(target);
        ASSERT_TRUE(place);
        EXPECT_LT(Distance(hit, *place + above_foot.value_or(Vec3())), 2.5f);
    }
}

TEST_F(BattleEffectsTest, AShotThatSpringsOnLeavesFromWhereItHit) {
    Begin();
    Watch(300);
    constexpr int32_t nobody = -1;
    const int32_t hero = BasicHeroManager::Instance().GetHeroes()[0];
    const FixedVec3 out_of_sight = {1000, 0, -1000}, farther = {2000, 0, -2000};
    const BulletConfigVO& spark = *HeroConfigManager::Instance().GetBulletDataByID("spark");
    for (const bool is_first : {true, false}) {
        flights.Clear();
        EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT.Raise(is_first, out_of_sight, farther,
                                                     TableRow<BulletConfigVO>{&spark}, hero, nobody);
        EXPECT_EQ(Draw(flights).sprites > 0, is_first);
    }
}

TEST_F(BattleEffectsTest, AShotOfASkillKeepsToItsCurveAndItsTarget) {
    constexpr int32_t nobody = 987654;
    const Flight slow_at_first = {
        .to = {10, 0, 0}, .bend = {0, 4, 0}, .ease = tolvi::MathEaseType::easeInQuad};
    EXPECT_EQ(slow_at_first.At(0.5f), Vec3(2.5f, 1.5f, 0));
    const Flight swings = {.to = {10, 0, 0}, .ease = tolvi::MathEaseType::easeOutBack};
    EXPECT_EQ(swings.At(0.8f).x, 10) << "a straight one never flies too far";

    Begin();
    const Vec3 middle = BattleField::Instance().Middle();
    for (const bool ends_with_target : {false, true}) {
        flights.Clear();
        flights.Launch(
            {.from = middle, .to = middle, .follows = nobody, .ends_with_target = ends_with_target});
        EXPECT_EQ(Draw(flights).sprites == 0, ends_with_target);
    }
}

TEST_F(BattleEffectsTest, WhoStrikesAgainIsSeenToStrikeAgain) {
    Begin();
    Watch(300);
    BattleUnits& units = BattleUnits::Instance();
    ASSERT_FALSE(units.All().empty());
    const int32_t enemy = units.All().back().smid;
    // Answers how much of the blow is over.
    const auto strike = [&] {
        EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION.Raise(
            enemy, static_cast<int32_t>(SoliderData::Animation::ATTACK), 1.0f);
        Watch(1);
        return units.Find(enemy)->clip_seconds;
    };
    EXPECT_EQ(strike(), 0);
    Draw(units, 0.3f);
    EXPECT_EQ(strike(), 0.3f) << "it goes on";
    Draw(units, 0.7f);
    EXPECT_EQ(strike(), 0);
}

TEST_F(BattleEffectsTest, AnAuraWaitsForTheBossWhoTakesItOver) {
    constexpr int32_t player = 7, fallen = 987654, boss = 987655;
    Begin();
    effects.Play({.address = "fx/buff/ring.prefab",
                  .place = BattleField::Instance().Middle(),
                  .seconds = BattleEffects::for_ever,
                  .follows = fallen,
                  .lasts = true,
                  .waits_for = player});
    Draw(effects, 0.4f);
    EXPECT_GT(Draw(effects).sprites, 0u);
    effects.PassOn(player + 1, boss);
    EXPECT_GT(Draw(effects).sprites, 0u);
    effects.PassOn(player, boss);
    EXPECT_EQ(Draw(effects).sprites, 0u) << "who isn't there either";
}

TEST_F(BattleEffectsTest, AGateStaysOpenForTheLongestOfItsWaves) {
    Begin();
    Portals& portals = Portals::Instance();
    const size_t gates = BattleField::Instance().Gates().size();
    ASSERT_GT(gates, 0u);
    EVENT_DEFINE::GVE_DOOR_EFFECT_SHOW(0).Raise(120);
    Draw(portals, 1);
    EVENT_DEFINE::GVE_DOOR_EFFECT_SHOW(0).Raise(60);
    Draw(portals, 2.4f);
    EXPECT_EQ(portals.OpenCount(), gates);
    Draw(portals, 0.2f);
    EXPECT_EQ(portals.OpenCount(), 0u);
}

TEST_F(BattleEffectsTest, NoGateOpensThroughWhichNobodyComes) {
    Begin(0, "gve_won");  // alone on a field for four
    ASSERT_EQ(BattleField::Instance().Gates().size(), 4u);
    EVENT_DEFINE::GVE_DOOR_EFFECT_SHOW(0).Raise(120);
    EXPECT_EQ(Portals::Instance().OpenCount(), 1u);
}

TEST_F(BattleEffectsTest, TheCrystalStrikesInDuelsOfTwoAndInTheAbyss) {
    for (const auto& [battle, strikes] :
         {std::pair("pvp_won", true), {"pvp_team_won", false}, {"endless_won", true}, {"gve_won", false}}) {
        SCOPED_TRACE(battle);
        Begin(0, battle);
        EVENT_DEFINE::PVP_SOLDIER_ATTACK_CRYSTAL.Raise(1, {});
        EXPECT_EQ(Draw(flights, 0.1f).sprites > 0, strikes);
    }
}

TEST_F(BattleEffectsTest, TheScreenTurnsRedWhenTheOwnCrystalIsAlmostBroken) {
    Begin(0, "pvp_won");
    Watch(60);
    DuelData& duel = PVPGameDataInBattleManager::Instance();
    Crystals& crystals = Crystals::Instance();
    const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
    const auto lose = [&](bool is_blue_team, int32_t left) {
        crystals.Clear();
        *duel.SideHp(is_blue_team) = duel.BaseOf(is_blue_team).total;
        crystals.Follow(0);
        *duel.SideHp(is_blue_team) = left;
        crystals.Follow(0);
        Draw(crystals, 0.1f);
        return Draw(crystals).above > 0;
    };
    int32_t warnings = 0;
    Hear(EVENT_DEFINE::PVP_CRYSTAL_ON_HURT, engine::Callback<void()>([&] { ++warnings; }));
    SettingManager::Instance().Change(Option::is_has_mp_bar, 1);
    EXPECT_TRUE(lose(!is_blue, 1)) << "the bars of both";
    SettingManager::Instance().Change(Option::is_has_mp_bar, 0);
    EXPECT_TRUE(lose(is_blue, 1));
    EXPECT_FALSE(lose(is_blue, duel.BaseOf(is_blue).total / 2));
    EXPECT_FALSE(lose(!is_blue, 1));
    EXPECT_EQ(warnings, 1);
    SettingManager::Instance().Change(Option::is_has_mp_bar, 1);
}

TEST_F(BattleEffectsTest, WhatACastleLosesIsSeenThere) {
    Begin(0, "bsyz_lost");
    Watch(60);
    const BaseGameDataInBattleManager& siege = BSYZGameDataInBattleManager::Instance();
    DamageTipsSystem& numbers = DamageTipsSystem::Instance();
    const auto lose = [&](int32_t health) {
        effects.Clear();
        numbers.Clear();
        EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(false, health);
        Crystals::Instance().Follow(0);
        return std::pair(Draw(numbers).above > 0, Draw(effects).sprites > 0);
    };
    EXPECT_EQ(lose(1), std::pair(true, false));
    EXPECT_EQ(lose(siege.BaseOf(true).total / 3), std::pair(true, true)) << "it cracks";
}

TEST_F(BattleEffectsTest, WhatTheCrystalOfARaidLosesIsHeard) {
    Begin(0, "raid_lost");
    Watch(60);
    int32_t sounds = 0;
    Hear(EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND, engine::Callback<void(int32_t)>([&](int32_t) { ++sounds; }));
    Crystals::Instance().Follow(0);
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(false, 1);
    Crystals::Instance().Follow(0);
    EXPECT_EQ(sounds, 1);
}

TEST_F(BattleEffectsTest, APadTellsHowManyFormationsWorkThere) {
    Begin(30, "workshop");
    Watch(60);
    PadCountdowns& numbers = PadCountdowns::Instance();
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id);
    const int32_t pad = BattleField::Instance().Pads()[0].index;
    const auto light = [&](int32_t hero) { me.AddMagicFormationDiTaiBuff(pad, 591, 2300001, hero); };
    light(1);
    EXPECT_GT(Draw(numbers).above, 0u);
    light(2);
    EXPECT_GT(Draw(numbers).above, 0u);
}

TEST_F(BattleEffectsTest, WhatNobodySeesBeginIsNotBegun) {
    Begin();
    effects.Clear();
    effects.Play({.address = "fx/hit/arrow.prefab", .place = {5000, 0, 0}});
    Draw(effects);
    effects.Play({.address = "empty", .place = BattleField::Instance().Middle()});
    EXPECT_EQ(Draw(effects).sprites, 0u);
    effects.Play({.address = "fx/hit/arrow.prefab", .place = BattleField::Instance().Middle()});
    EXPECT_GT(Draw(effects).sprites, 3u);
    Draw(effects, 2);
    EXPECT_EQ(Draw(effects).sprites, 0u) << "it is over";
}

TEST_F(BattleEffectsTest, WhatTellsSomethingIsSeenWithEffectsOff) {
    Begin();
    effects.Clear();
    SettingManager::Instance().Change(Option::effect_level, 0);
    const BattleField& field = BattleField::Instance();
    const FixedVec3 middle = field.ToBattle(field.Middle());
    EVENT_DEFINE::BATTLE_PLAY_FETTER_EFFECT.Raise(1, middle);
    EXPECT_EQ(Draw(effects).sprites, 0u);
    EVENT_DEFINE::TUTORIAL_SHOW_EFFECT.Raise(middle, "fx/hit/arrow.prefab", false);
    EXPECT_GT(Draw(effects).sprites, 0u);
    SettingManager::Instance().Change(Option::effect_level, 2);
}

TEST_F(BattleEffectsTest, AFewHitsOnOneTargetAreEnough) {
    Begin();
    const Vec3 middle = BattleField::Instance().Middle();
    const auto sprites_of = [&](int hits, int32_t targets) {
        effects.Clear();
        for (int i = 0; i < hits; ++i) effects.PlayHit("fx/hit/arrow.prefab", middle, i % targets);
        return Draw(effects).sprites;
    };
    EXPECT_EQ(sprites_of(50, 1), sprites_of(5, 1));
    EXPECT_EQ(sprites_of(50, 2), 2 * sprites_of(5, 1));
}

TEST_F(BattleEffectsTest, HitsOfOneKindAddUpWithinAFrame) {
    Begin();
    DamageTipsSystem& tips = DamageTipsSystem::Instance();
    const Vec3 middle = BattleField::Instance().Middle();
    const auto drawn = [&](std::initializer_list<std::pair<int, int32_t>> hits) {
        tips.Clear();
        for (const auto& [damage, type] : hits) {
            const FixedVec3 place = BattleField::Instance().ToBattle(middle);
            EVENT_DEFINE::DAMAGE_TIPS.Raise(DamageTips{
                .x = place.x.ToFloat(), .z = place.z.ToFloat(), .damage = damage, .damage_type = type});
        }
        return Draw(tips).above;
    };
    constexpr int32_t weapon = 2, critical = 3;
    const size_t one = drawn({{175, weapon}});
    ASSERT_GT(one, 0u);
    EXPECT_EQ(drawn({{100, weapon}, {50, weapon}, {25, weapon}}), one);
    EXPECT_EQ(drawn({{175, weapon}, {175, critical}}), one + drawn({{175, critical}}));
    Draw(tips, 5);
    EXPECT_EQ(Draw(tips).above, 0u);
}

TEST_F(BattleEffectsTest, NumbersThatNobodyCouldReadAreLeftOut) {
    Begin();
    DamageTipsSystem& tips = DamageTipsSystem::Instance();
    const auto drawn = [&](int losses, Vec3 place) {
        tips.Clear();
        for (int i = 0; i < losses; ++i) {
            const auto column = static_cast<float>(i % 10), row = static_cast<float>(i / 10 % 5);
            tips.ShowDamageTipLabel(5, place + Vec3(1.2f * column - 5.4f, 0, 1.5f * row - 3));
        }
        return Draw(tips).above;
    };
    const Vec3 middle = BattleField::Instance().Middle();
    const size_t one = drawn(1, middle);
    ASSERT_GT(one, 0u);
    BattleSettingManager::Instance().is_has_damage_tips = 1;
    EXPECT_EQ(drawn(150, middle), 30 * one);
    BattleSettingManager::Instance().is_has_damage_tips = 2;
    EXPECT_EQ(drawn(150, middle), 100 * one);
    BattleSettingManager::Instance().is_has_damage_tips = 1;
    EXPECT_EQ(drawn(1, middle + Vec3(500, 0, 0)), 0u);
}

// Towers, stones and the story count no gold, as it buys nothing there.
TEST_F(BattleEffectsTest, GoldIsSeenWhereTheScreenCountsIt) {
    Begin();
    DamageTipsSystem& tips = DamageTipsSystem::Instance();
    const auto drawn = [&](std::optional<engine::Vec2> counter) {
        tips.Clear();
        Drops::Instance().SetGoal(Drops::Kind::Coin, counter);
        EVENT_DEFINE::RESOURCE_TIPS.Raise({.num = 5, .position = BattleField::Instance().Middle()});
        return Draw(tips).above;
    };
    EXPECT_EQ(drawn({}), 0u);
    EXPECT_GT(drawn(engine::Vec2()), 0u);
}

// After a while a busy battle asks the system for nothing more.
TEST_F(BattleEffectsTest, HitsAskForNoMemory) {
    if (!test::counts_allocations) GTEST_SKIP();
    Begin();
    Watch(300);
    engine::DrawQueue world;
    engine::PaintList above;
    StageTexts texts;
    const std::span<const Unit> units = BattleUnits::Instance().All();
    ASSERT_FALSE(units.empty());
    const BulletConfigVO& arrow = *HeroConfigManager::Instance().GetBulletDataByID("arrow");
    const auto fight = [&] {
        for (int frame = 0; frame < 60; ++frame) {
            for (int i = 0; i < 20; ++i) {
                const int32_t target = units[static_cast<size_t>(i) % units.size()].smid;
                flights.ECSInstantiateBullet(arrow, {}, {}, 4, -1, target);
                EVENT_DEFINE::DAMAGE_TIPS.Raise(
                    DamageTips{.target_smid = target, .damage = 1234 + i, .damage_type = 2 + i % 2});
            }
            world.Clear();
            above.Clear();
            const StageFrame picture(world, above, texts, camera->Sight(), 1.0f / 30);
            for (StagePart* part : parts) {
                part->Draw(picture);
            }
        }
    };
    fight();
    fight();
    const int before = test::Allocations();
    fight();
    EXPECT_LT(test::Allocations() - before, 12) << "for 1200 hits";
}

// Who comes back after minutes sees no shot of that time and no soul, and hears no hero who came meanwhile.
TEST_F(BattleEffectsTest, NothingIsShownOfWhatWasMissed) {
    static int shots, souls, arrivals;
    shots = souls = arrivals = 0;
    Hear(EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT,
         engine::Callback<void(bool, FixedVec3, FixedVec3, TableRow<BulletConfigVO>, int32_t, int32_t)>(
             [](bool, FixedVec3, FixedVec3, TableRow<BulletConfigVO>, int32_t, int32_t) { ++shots; }));
    Hear(EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL,
         engine::Callback<void(PVP_ENEMY_DEAD_SOULVO)>([](const PVP_ENEMY_DEAD_SOULVO&) { ++souls; }));
    Hear(EVENT_DEFINE::HERO_MODE_ADD, engine::Callback<void(int32_t)>([](int32_t) { ++arrivals; }));
    Begin(3000, "pvp_won");
    const int32_t pad = BattleField::Instance().Pads().front().index;
    EVENT_DEFINE::BATTLE_PLAY_DITAI_EFFECT.Raise(pad, "fx/zhen_fa/quan_02.prefab", 3);
    runtime.Frame();
    EXPECT_EQ(shots, 0);
    EXPECT_EQ(souls, 0);
    EXPECT_EQ(arrivals, 0);
    Watch(150);
    EXPECT_GT(shots, 0);
    EXPECT_GT(souls, 0);
    EXPECT_TRUE(effects.IsOnPad(pad)) << "nobody asks for that again";
    BattleStage::Instance().Clear();
    EXPECT_FALSE(effects.IsOnPad(pad));
}

// His ice came in frame 6,457 and stays for eight seconds.
TEST_F(BattleEffectsTest, AHeroIsSeenInTheIceByWhoComesLater) {
    Begin(6500, "gve_won");
    const size_t before = Draw(effects).sprites;
    Watch(4);
    EXPECT_GT(Draw(effects).sprites, before);
    Watch(2);
    EXPECT_GT(Draw(effects).sprites, before) << "it stays";
}

// The sign lies above the world, where names are: in the world they would hide it.
TEST_F(BattleEffectsTest, AHeroHasASignWhileHeIsSilenced) {
    constexpr int32_t frames = 10;
    Begin();
    Watch(300);
    UnitMarks& marks = UnitMarks::Instance();
    EXPECT_EQ(Draw(marks).above, 0u);
    BasicHeroManager::Instance().GetHero(BasicHeroManager::Instance().GetHeroes()[0])->HeroBeSilence(frames);
    EXPECT_GT(Draw(marks).above, 0u);
    Watch(frames);
    EXPECT_EQ(Draw(marks).above, 0u);
}

// Nobody checks what is raised for the eye alone.
TEST_F(BattleEffectsTest, GoesOnWhateverIsAskedFor) {
    const engine::LogCapture log;
    Begin();
    Watch(30);
    const FixedVec3 far = {100'000, 0, -100'000};
    const BulletConfigVO bare{.speed = 0};
    const FSkillPlayEffectEventVO skill{};
    const FPlayDPEffectEventVO part{};
    const FSkillBulletEffectEventVO shot{.effect_prefab_path = "unknown"};
    for (const int32_t nobody : {-1, 0, 987654}) {
        for (const int32_t type : {-1, 0, 1, 2, 3, 4, 5, 6}) {
            static std::vector<BulletConfigVO> bullets(16);
            BulletConfigVO& bullet = bullets[static_cast<size_t>(type + 1)];
            bullet.trajectory_type = type;
            bullet.bullet_fx = {"unknown", "unknown"};
            EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT.Raise(true, far, far, TableRow<BulletConfigVO>{&bullet},
                                                         nobody, nobody);
        }
        EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT.Raise(true, far, far, TableRow<BulletConfigVO>{&bare}, nobody,
                                                     nobody);
        EVENT_DEFINE::EFFECT_SOLDIER_SELF.Raise("fx/battle/coin.prefab", nobody, engine::Fixed(2));
        EVENT_DEFINE::EFFECT_SOLDIER_ACTION_PLAY.Raise(PlayEffectStruct{
            .effect_prefab_path = "", .effect_duration = -1, .target_smid = nobody, .follow = true});
        EVENT_DEFINE::EFFECT_FREEZE_TARGET_VIRTUAL_ENEMY.Raise(nobody, "ice", "ice", far);
        EVENT_DEFINE::BATTLE_PLAY_FETTER_EFFECT.Raise(nobody, far);
        EVENT_DEFINE::BATTLE_PLAY_DITAI_EFFECT.Raise(nobody, "unknown", 0);
        EVENT_DEFINE::MAGIC_FORMATION_DITAI_EFFECT.Raise(nobody, true);
        EVENT_DEFINE::MAGIC_FORMATION_PLAY_EFFECT.Raise(MagicFormation());
        EVENT_DEFINE::SHOW_DROP_EQUIP.Raise(nobody, DropEquipVO{.max_level = nobody}, far);
        EVENT_DEFINE::RAID_SHOW_ATTACK_HERO.Raise(nobody, nobody, true);
        EVENT_DEFINE::PVP_SOLDIER_ATTACK_CRYSTAL.Raise(nobody, far);
        EVENT_DEFINE::REMOVE_ENEMY_HP.Raise(nobody);
        EVENT_DEFINE::EFFECT_SOLDIER_CHONGNENG_ACTION_PLAY.Raise(PlayChongnengEffect{.target_smid = nobody});
        EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL.Raise(PVP_ENEMY_DEAD_SOULVO{.start_pos = far});
        EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL_BOSS.Raise(12, PVP_ENEMY_DEAD_SOULVO{.end_pos = far});
        EVENT_DEFINE::SHOW_PET_CHARGE.Raise(nobody, far);
        EVENT_DEFINE::SKILL_SHOW_RANGE.Raise(3.0f, nobody);
        EVENT_DEFINE::EVENT_SKILL_PLAY_SKILL_EFFECT.Raise(SkillConfigActionVO(),
                                                          TableRow<FSkillPlayEffectEventVO>{&skill}, far, far,
                                                          0, TwoInt{nobody, nobody});
        EVENT_DEFINE::EVENT_SKILL_PLAY_DP_EFFECT.Raise(SkillConfigActionVO(),
                                                       TableRow<FPlayDPEffectEventVO>{&part}, 0, nobody);
        EVENT_DEFINE::EVENT_SKILL_PLAY_BULLET_EFFECT.Raise(
            SkillConfigActionVO(), TableRow<FSkillBulletEffectEventVO>{&shot}, nobody, far, far, 0);
        Watch(3);
    }
    // The battle ends while shots fly; its last picture goes on.
    BattleStage::Instance().Exit();
    for (int frame = 0; frame < 60; ++frame) Draw(flights, 1.0f / 30);
    EXPECT_EQ(Draw(flights).sprites, 0u);
    for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.message;
}

TEST_F(BattleEffectsTest, NoPadTouchesAWayAndNoCastleStandsAtARing) {
    const auto map = [](std::string_view key) {
        const engine::Bytes file = SampleContent().Resource(engine::Concat("map/", key, ".bytes"));
        tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
        MapDataConfigVO data;
        data.read(bytes);
        return std::make_shared<const BattleMap>(data);
    };
    for (const auto& [key, castles] : {std::pair("m1", 1u), std::pair("m2", 1u), std::pair("m3", 0u),
                                       std::pair("m4", 0u), std::pair("m5", 2u)}) {
        BattleStage::Instance().Enter({.battle = {.map = map(key)}});
        const BattleField& field = BattleField::Instance();
        EXPECT_EQ(field.Castles().size(), castles) << key;
        for (const BattleField::Pad& pad : field.Pads()) {
            EXPECT_GT(field.DistanceToWays(pad.place), 2.2f) << key << ", pad " << pad.index;
        }
    }
}

}  // namespace
}  // namespace game
