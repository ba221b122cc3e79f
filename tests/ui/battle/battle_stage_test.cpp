#include "ui/battle/battle_stage.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "base/make.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/recordings/battle_replay.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"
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

using engine::Vec3;

// A recorded battle with its view beside it, stepped by hand.
class BattleStageTest : public ScreenTest {
  protected:
    ~BattleStageTest() override { BattleStage::Instance().Clear(); }

    void Begin() {
        const std::string file = ContentFolder() + "/battles/tower_busy.json";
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
    static tolvi::FixedArray<int32_t> Enemies() { return GVESoldierSystem::Instance().GetAllSoilder(); }
    // Of the one that is farthest from where the battle has it; metres.
    static float LargestGap() {
        float gap = 0;
        for (const int32_t smid : Enemies()) {
            engine::FixedVec3 place;
            if (!ECSDataManager::Instance().GetEcsDataPos(smid, place)) continue;
            const std::optional<Vec3> seen = units.PlaceOf(smid);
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

TEST_F(BattleStageTest, HeroesGreetEachOther) {
    Begin();
    std::vector<std::string> said;
    for (int second = 0; second < 20; ++second) {
        Watch(30);
        const std::string& line = DialogManager::Instance().Speaking().content;
        if (!line.empty() && (said.empty() || said.back() != line)) said.push_back(line);
    }
    EXPECT_EQ(said, (std::vector<std::string>{"TALK_GUARDS_1", "TALK_GUARDS_2"}));
}

TEST_F(BattleStageTest, FootprintsShowAWayOnce) {
    Begin();
    const std::string way = BattleField::Instance().Map().door_group.Find(0)->doors.Find(0)->oncePath_name;
    const PathEffect& prints = PathEffect::Instance();
    EVENT_DEFINE::ENMEY_PATH_EFFECT.Raise("m1", way);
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
    BattleStage::Instance().Exit();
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
    watched.Do([] { BattleStage::Instance().Enter({.battle = {.map = TestBattle::SampleMap()}}); });
    size_t most_seen = 0;
    watched.Play(600, [&] {
        BattleStage::Instance().Update();
        runtime.Frame();
        const StageFrame frame(world, above, *engine::Camera::Main(), 1.0f / 60);
        HpBarLayer::Instance().Draw(frame);
        above.Clear();
        most_seen = std::max(most_seen, BattleUnits::Instance().All().size());
    });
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
