#include "ui/battle/battle_stage.h"

#include <algorithm>
#include <array>
#include <gmock/gmock.h>
#include <map>

#include "app/tutorials/tutorial_events.h"
#include "base/make.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_game_event_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/recordings/battle_replay.h"
#include "battle/units/ecs_data_manager.h"
#include "battle/units/unit_records.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/world/camera.h"
#include "tests/battle/test_battle.h"
#include "tests/ui/screen_test.h"
#include "ui/battle/effects/hp_bar_layer.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/path_effect.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/dialog_manager.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/pet_model_manager.h"

namespace game {
namespace {

using engine::Fixed;
using engine::Vec3;

// A recorded battle with its view beside it, stepped by hand.
class BattleStageTest : public ScreenTest {
  protected:
    ~BattleStageTest() override { BattleStage::Instance().Clear(); }

    void Begin(std::string_view name = "tower_busy") {
        const std::string file = engine::Concat(ContentFolder(), "/battles/", name, ".json");
        run = ReplayRun::Begin(RecordedBattle::Read(engine::ReadTextFile(file).value()),
                               [](std::string_view path) { return SampleContent().Resource(path); });
        BattleStage::Instance().Enter({.battle = run->Start(), .cameras = nullptr});
        // Where everybody is can be told without pictures.
        engine::Camera::Main()->SetEnabled(false);
    }
    // Each with a frame of the screen.
    void Watch(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            run->Step();
            BattleStage::Instance().Update();
            runtime.Frame(1.0 / 30);
        }
    }
    static SoldierSystem& Soldiers() {
        return *SoldierSystem::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    }
    static tolvi::FixedArray<int32_t> Enemies() { return Soldiers().GetAllSoilder(); }
    // Of the one that is farthest from where the battle has it; metres.
    static float LargestGap() {
        float gap = 0;
        for (const int32_t smid : Enemies()) {
            engine::FixedVec3 place;
            if (!ECSDataManager::Instance().GetEcsDataPos(smid, place)) continue;
            const std::optional<Vec3> seen = units.GetSoldierGraphPos(smid);
            if (!seen) return 1000;
            gap = std::max(gap, Distance(*seen, BattleField::Instance().ToWorld(place)));
        }
        return gap;
    }

    static inline BattleUnits& units = BattleUnits::Instance();
    std::unique_ptr<ReplayRun> run;
};

TEST_F(BattleStageTest, ShowsEverybodyWhereTheBattleHasHim) {
    const engine::LogCapture log;
    Begin();
    for (int second = 0; second < 20; ++second) {
        Watch(30);
        EXPECT_LT(LargestGap(), 1) << "in second " << second;
    }
    EXPECT_GT(Enemies().Count(), 5);
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
        const HeroModel* hero = HeroModeManager::Instance().GetModel(smid);
        ASSERT_TRUE(hero);
        EXPECT_TRUE(std::ranges::any_of(BattleField::Instance().Pads(), [&](const auto& pad) {
            return Distance(pad.place, hero->Place()) < 0.01f;
        })) << smid;
    }
    for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.message;
}

TEST_F(BattleStageTest, ThingsStandWhereTheyAreUntilTheyBreak) {
    Begin("gve_won");
    Watch(600);
    constexpr std::array events = {1, 2, 4, 6};  // ice, a door, a spring, a burrow
    for (const int32_t event : events) BattleGameEventManager::Instance().StartEvent(event, 1);
    const auto things = [] {
        std::map<int32_t, Vec3> places;
        for (const Unit& unit : units.All()) {
            if (unit.is_thing) places[unit.smid] = unit.place;
        }
        return places;
    };
    Watch(2);
    const std::map<int32_t, Vec3> at_first = things();
    ASSERT_EQ(at_first.size(), events.size());
    Watch(20);
    for (const auto& [smid, place] : things()) {
        EXPECT_LT(Distance(place, at_first.at(smid)), 0.01f);
        ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid)->hp = 0;
    }
    Watch(70);
    EXPECT_TRUE(things().empty());
}

TEST_F(BattleStageTest, EnemiesWalkOnBothSides) {
    Begin("pvp_won");
    Watch(1500);
    EXPECT_LT(LargestGap(), 1);
    for (const uint8_t side : {EnemyConfigComponent::BLUE_GROUP, EnemyConfigComponent::RED_GROUP}) {
        EXPECT_TRUE(std::ranges::any_of(units.All(), [&](const Unit& unit) {
            const EnemyConfigComponent* enemy =
                ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(unit.smid);
            return enemy && enemy->group == side;
        })) << int{side};
    }
}

TEST_F(BattleStageTest, EachSideHasACrystalToLose) {
    Begin("pvp_won");
    const auto nearest_is_blue = [](Vec3 crystal) {
        return std::ranges::min_element(BattleField::Instance().Pads(), {},
                                        [&](const auto& pad) { return Distance(pad.place, crystal); })
            ->is_blue_team;
    };
    for (const bool is_blue : {true, false}) {
        const std::optional<Vec3> crystal = BattleField::Instance().TakeCrystal(is_blue);
        ASSERT_TRUE(crystal);
        EXPECT_EQ(nearest_is_blue(*crystal), is_blue);
    }
}

// While the battle stands still, so that it changes nothing of it.
TEST_F(BattleStageTest, FightersJumpFallGrowAndCross) {
    Begin("pvp_won");
    while (Enemies().Count() == 0) Watch(10);
    const int32_t smid = Enemies()[0];
    PVPSoliderData& soldier = *PVPSoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid);
    const auto wait = [&](double seconds) {
        for (double passed = 0; passed < seconds - 1e-6; passed += 0.05) {
            runtime.Frame(0.05);
            BattleStage::Instance().Update();
        }
    };
    const engine::FixedVec3 start = {4, 0, 2}, end = {8, 0, 2};
    const Vec3 from = BattleField::Instance().ToWorld(start), to = BattleField::Instance().ToWorld(end);
    soldier.jump_start = start;
    soldier.jump_end = end;
    soldier.drop_dir = {0, 0, 1};
    soldier.jump_time = 1;
    const auto begin = [&](int32_t state) {
        soldier.graph_state = ECSDataManager::SOLIDER_GRAPH_STATE_MOVE;
        wait(0.05);
        soldier.graph_state = state;
    };

    begin(ECSDataManager::SOLIDER_GRAPH_STATE_START_TO_END);
    wait(0.5);
    EXPECT_LT(Distance(*units.GetSoldierGraphPos(smid), Lerp(from, to, 0.5f)), 0.01f);
    EXPECT_GT(units.Find(smid)->forward.x, 0.99f);
    wait(1);
    EXPECT_LT(Distance(*units.GetSoldierGraphPos(smid), to), 0.01f);

    begin(ECSDataManager::SOLIDER_GRAPH_STATE_DROP);
    wait(0.15);
    EXPECT_LT(Distance(*units.GetSoldierGraphPos(smid), to), 0.01f) << "it falls nine times as fast";
    EXPECT_GT(units.Find(smid)->forward.z, 0.99f);

    begin(ECSDataManager::SOLIDER_GRAPH_STATE_JUMP);
    wait(2);
    EXPECT_LT(Distance(*units.GetSoldierGraphPos(smid), to), 0.01f);

    const float size = units.Find(smid)->size;
    const Fixed scale = ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid)->Scale->x;
    soldier.jump_end = {scale * 2, scale * 2, scale * 2};
    begin(ECSDataManager::SOLIDER_GRAPH_STATE_MONDLE);
    wait(1);
    EXPECT_NEAR(units.Find(smid)->size, 2 * size, 0.01f);
}

TEST_F(BattleStageTest, WhoHasDiedFallsAndIsGone) {
    Begin();
    int32_t dead = 0;
    for (int second = 0; second < 60 && dead == 0; ++second) {
        Watch(15);
        for (const Unit& unit : units.All()) {
            if (!Enemies().Contains(unit.smid)) dead = unit.smid;
        }
    }
    ASSERT_NE(dead, 0);
    EXPECT_EQ(units.Find(dead)->clip, Clip::Death);
    Watch(61);
    EXPECT_FALSE(units.Find(dead));
}

TEST_F(BattleStageTest, AfterATimeUnseenEverybodyIsInPlace) {
    Begin();
    Watch(200);
    BattleUserDBManager::Instance().game_speed = BattleUserDBManager::skipping_speed;
    Watch(1000);
    BattleUserDBManager::Instance().game_speed = 1;
    Watch(1);
    EXPECT_GT(Enemies().Count(), 0);
    EXPECT_EQ(static_cast<int>(units.All().size()), Enemies().Count());
    EXPECT_LT(LargestGap(), 0.2f);
}

// Records of one unit leave their tables one after the other, while the screen draws.
TEST_F(BattleStageTest, AUnitMayLackAnyOfItsRecords) {
    const engine::LogCapture log;
    Begin();
    Watch(300);
    const tolvi::FixedArray<int32_t> enemies = Enemies();
    ASSERT_GT(enemies.Count(), 3);
    ECSDataManager& tables = ECSDataManager::Instance();
    tables.soliderHpDataDict.TryRemove(enemies[0]);
    tables.unitTransformDataDict.TryRemove(enemies[1]);
    tables.soliderConfigDataDict.TryRemove(enemies[2]);
    for (const bool has_seen_them : {true, false}) {
        if (!has_seen_them) units.Clear();
        BattleStage::Instance().Update();
        runtime.Frame(1.0 / 30);
        EXPECT_TRUE(units.Find(enemies[0]));
        EXPECT_TRUE(units.Find(enemies[3]));
    }
    EXPECT_FALSE(units.Find(enemies[1])) << "nobody knows where it is";
    for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.message;
}

// Twenty minutes, of which nobody sees anything.
TEST_F(BattleStageTest, ALongCatchUpEndsWithEverybodyInPlace) {
    Begin();
    Watch(30);
    BattleUserDBManager::Instance().game_speed = BattleUserDBManager::skipping_speed;
    for (int frame = 0; frame < 20 * 60 * 30; ++frame) {
        run->PlayOn();
        if (frame % 300 == 0) BattleStage::Instance().Update();
    }
    BattleUserDBManager::Instance().game_speed = 1;
    Watch(1);
    EXPECT_EQ(static_cast<int>(units.All().size()), Enemies().Count());
    EXPECT_LT(LargestGap(), 0.2f);
}

TEST_F(BattleStageTest, HeroesGreetEachOther) {
    Begin();
    std::vector<std::string> said;
    for (int second = 0; second < 20; ++second) {
        Watch(30);
        const std::string& line = DialogManager::Instance().Speaking().content;
        if (!line.empty() && (said.empty() || said.back() != line)) said.push_back(line);
    }
    EXPECT_EQ(said, (std::vector<std::string>{"TALK_GUARDS_1", "TALK_GUARDS_2"}));

    BattleUserDBManager::Instance().game_speed = BattleUserDBManager::skipping_speed;
    Watch(1);
    BattleUserDBManager::Instance().game_speed = 1;
    Watch(1);
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes())
        EVENT_DEFINE::HERO_ALLIANCE_MESSAGE.Raise(smid, static_cast<int32_t>(DIALOG_TYPE::PUT_HERO));
    Watch(1);
    EXPECT_EQ(DialogManager::Instance().Speaking().content, "") << "they have met";
}

TEST_F(BattleStageTest, FootprintsShowAWayOnce) {
    Begin();
    const std::string way = BattleField::Instance().Map().door_group.Find(0)->doors.Find(0)->oncePath_name;
    const PathEffect& prints = PathEffect::Instance();
    EVENT_DEFINE::SINGLE_PROLOGUE_ENMEY_PATH_EFFECT.Raise(1);  // as a lesson does
    Watch(150);
    // Nobody draws them here, so that they stay: about one a metre, in two passes.
    const float metres = BattleField::Instance().ToWorld(BattleField::Instance().Map().paths.GetWalkLength(
        BattleField::Instance().Map().paths.GetCustomPathKey(way)));
    const size_t count = prints.PrintCount();
    EXPECT_GT(static_cast<float>(count), metres);
    EXPECT_LT(static_cast<float>(count), metres * 2);
    EVENT_DEFINE::ENMEY_PATH_EFFECT.Raise("m1", way);
    Watch(60);
    EXPECT_EQ(prints.PrintCount(), count);
}

TEST_F(BattleStageTest, PetsFollowAndGrow) {
    Begin();
    PetManager::Instance().Init();
    const auto pet = tolvi::Make<BasicPet>(1, 900001, true);
    pet->pet_pos2d = {2, 1};
    PetManager::Instance().RegisterSM(pet);
    PetModelManager& pets = PetModelManager::Instance();
    Watch(1);
    EXPECT_FALSE(pets.GetModel(1)) << "only those who fight each other see them";

    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::pvp_1v1;
    Watch(1);
    ASSERT_TRUE(pets.GetModel(1));
    const Vec3 first = pets.GetModel(1)->place;
    pet->pet_pos2d = {4, 1};
    Watch(2);
    EXPECT_TRUE(pets.GetModel(1)->is_walking);
    EXPECT_GT(pets.GetModel(1)->forward.x, 0.9f);
    for (int orb = 0; orb < 4; ++orb) pets.AddScale(1);
    Watch(90);
    EXPECT_FALSE(pets.GetModel(1)->is_walking);
    EXPECT_NEAR(pets.GetModel(1)->place.x, first.x * 2, 0.01f);
    EXPECT_NEAR(pets.GetModel(1)->size, 1.1f, 0.01f);
    for (int orb = 0; orb < 60; ++orb) pets.AddScale(1);
    Watch(90);
    EXPECT_NEAR(pets.GetModel(1)->size, 2, 0.01f);
}

TEST_F(BattleStageTest, LeavesNothingBehind) {
    Begin();
    Watch(200);
    EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION.Raise(units.All().back().smid,
                                                   static_cast<int32_t>(SoliderData::Animation::DEAD), 1.0f);
    BattleStage::Instance().Exit();
    EXPECT_EQ(units.All().back().clip, Clip::Death) << "in the last frame";
    EXPECT_FALSE(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION.IsHeard());
    EXPECT_FALSE(units.All().empty()) << "the last picture stays";
    BattleStage::Instance().Clear();
    runtime.Frame();
    EXPECT_TRUE(units.All().empty());
    EXPECT_FALSE(runtime.ActiveScene().Find("battle stage"));
}

// It reads what its thread is changing, and nothing there depends on it.
TEST(BattleStageThreads, ABattleGoesTheSameWayWhoeverWatches) {
    constexpr std::string_view commands = "1 1 4 600100 0\n1 1 4 600200 1\n5 1 309";
    TestBattle quiet, watched({.has_thread = true});
    quiet.Script(commands);
    watched.Script(commands);
    quiet.Play(600);

    engine::Runtime runtime;
    engine::DrawQueue world;
    engine::PaintList above;
    StageTexts texts;
    watched.Do([] { BattleStage::Instance().Enter({.battle = {.map = TestBattle::SampleMap()}}); });
    size_t most_seen = 0;
    const auto watch = [&] {
        BattleStage::Instance().Update();
        runtime.Frame();
        const StageFrame frame(world, above, texts, engine::Camera::Main()->Sight(), 1.0f / 60);
        HpBarLayer::Instance().Draw(frame);
        above.Clear();
        most_seen = std::max(most_seen, BattleUnits::Instance().All().size());
    };
    // In short parts: a battle that is faster than who watches would be over at his first look.
    for (int part = 0; part < 30; ++part) watched.Play(20, watch);
    watched.Do([] { BattleStage::Instance().Clear(); });
    EXPECT_GT(most_seen, 0u);
    EXPECT_EQ(watched.Digest(), quiet.Digest());
}

// Maps are downloaded.
TEST_F(BattleStageTest, AMapWithoutAnythingIsAMeadow) {
    const engine::LogCapture log;
    BattleStage::Instance().Enter({});
    BattleStage::Instance().Update();
    runtime.Frame();
    EXPECT_FALSE(BattleField::Instance().FindPad(0));
    EXPECT_FALSE(BattleField::Instance().FindGate(0, 0));
    EXPECT_FALSE(BattleField::Instance().FindGate(-1, 7));
    for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.message;
}

TEST_F(BattleStageTest, ThePlayerPointsAtPlacesOfTheBattle) {
    Begin();
    engine::SceneObject* eye = runtime.ActiveScene().Find("battle stage")->Find("battle camera");
    eye->Get<engine::Camera>()->SetEnabled(true);
    const BattleField& field = BattleField::Instance();
    const auto& pads = field.Pads();
    ASSERT_EQ(pads.size(), 4u);
    EXPECT_NEAR(Distance(pads[0].place, pads[2].place), 4, 0.01) << "stretched until heroes have room";
    for (const BattleField::Pad& pad : pads) {
        const Vec3 pixel = engine::Camera::Main()->ToScreen(pad.place);
        const std::optional<Vec3> ground = field.Ground(pixel.XY());
        ASSERT_TRUE(ground);
        EXPECT_LT(Distance(*ground, pad.place), 0.05f);
        EXPECT_LT(Distance(field.ToWorld(field.ToBattle(*ground)), *ground), 0.001f);
    }
}

}  // namespace
}  // namespace game
