// A small battle that uses what a real one does: shared tables, lists, ids, draws, states and events.
#include <atomic>
#include <gmock/gmock.h>
#include <thread>

#include "base/async_action_manager.h"
#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/fake_random.h"
#include "base/game_event_manager.h"
#include "base/lazy_state_machine.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "base/make.h"
#include "base/thread_worker.h"
#include "engine/core/log.h"
#include "engine/math/fixed_vector.h"
#include "engine/scene/runtime.h"

namespace tolvi {
namespace {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec3;

// Tick checks this cap before it draws, so with 500 living units the spawn loop takes no draw.
constexpr int most_units = 500;

// CreateUnit puts x at the id and Move only adds along z, so x stays equal to the id. Screen
// checks exactly that while another thread moves the units.
struct UnitTransform {
    Cell<FixedVec3> position;
    Cell<FixedVec3> forward;
};
// hp falls from total_hp, which keeps its first value. Screen reads both during the battle, hence
// the cells.
struct Health {
    Cell<BigInt> hp;
    Cell<BigInt> total_hp;
    Cell<Fixed> armor;
};
// Carries its own values, because the unit's table entries are gone by the time the event is
// heard.
struct UnitDeath {
    int id = 0;
    BigInt total_hp;
    std::string cause;
};

// Each Update takes one draw with a chance of 20 in 100. The 3 travels as state data to
// BossRages::InitWith.
struct BossRests : LazyBasicState {
    using LazyBasicState::LazyBasicState;
    void Update() override {
        if (FakeRandom::IsInRandom0_100(20)) self.SetState("BOSS_RAGES", 3);
    }
};
struct BossRages : LazyBasicState {
    using LazyBasicState::LazyBasicState;
    void InitWith(const StateData& data) override { ticks_left = data.Get<int>(0); }
    void Update() override {
        // Counts down before it compares: from 3 it goes to 2, 1 and 0, so the third Update sends
        // the boss back to rest.
        if (--ticks_left == 0) self.ForceSetState("BOSS_RESTS");
    }
    int ticks_left = 0;
};
struct Boss : LazyStateMachine {
    // Both states have to be registered before the first one is entered by name.
    void OnRegister() override {
        RegisterState(std::make_unique<BossRests>("BOSS_RESTS", *this, 100));
        RegisterState(std::make_unique<BossRages>("BOSS_RAGES", *this, 999));
        SetState("BOSS_RESTS");
    }
};

// One battle for each world. Start must come before Tick, which uses boss unchecked. One thread
// ticks, while others may read the public tables.
class Battle : public WorldSingleton<Battle> {
  public:
    ConcurrentRefDictionary<int, UnitTransform> transforms;
    ConcurrentRefDictionary<int, Health> healths;
    ConcurrentList<int> units;
    engine::Shared<Boss> boss;
    // Goes up as the last step of Tick, so a tick is counted only once its changes and its record
    // are complete.
    std::atomic<int> ticks{0};

    // Seed and ids are reset before the boss takes its id. Units get theirs afterwards, so the
    // order of these lines is part of what the digest covers.
    void Start(int seed) {
        FakeRandom::SetRandomSeed(seed);
        LazyStateMachineGuidUtils::Clear();
        const int id = LazyStateMachineGuidUtils::GetGUID(0);
        boss = Make<Boss>(id);
    }

    // Runs in a fixed order: spawn, boss, move, hurt, record. The steps share one row of draws, so
    // swapping two of them or adding a draw changes the digest. Spawning goes on until the first
    // miss of a 97 in 100 chance or until the cap.
    void Tick() {
        while (units.Count() < most_units && FakeRandom::IsInRandom0_100(97)) CreateUnit();
        boss->Update();
        for (const int id : units.GetReadOnlyArray()) Move(id);
        const int damage = boss->IsState("BOSS_RAGES") ? 60 : 20;
        // Taken once for all hits, so the range of the draws stays the same while units die. A hit
        // on a unit that is already dead still costs its draw, and Hurt then ignores it.
        const FixedArray<int> targets = units.GetReadOnlyArray();
        for (int hits = 0; hits < 100 && targets.Count() > 0; ++hits) {
            const int target = FakeRandom::Range(0, targets.Count());
            Hurt(targets[target], damage);
        }
        Record();
        ++ticks;
    }

    // What clients compare to tell whether they play the same battle, and the state behind it.
    uint64_t Digest() const {
        // Works on a copy, so asking for the digest doesn't change the battle and can be repeated.
        uint64_t digest = digest_;
        const auto add = [&](int64_t value) {
            digest = (digest ^ static_cast<uint64_t>(value)) * 0x100000001B3u;
        };
        // The order of the list counts as well as its content. The entries are used without a null
        // check, so no other thread may be ticking meanwhile.
        for (const int id : units.GetReadOnlyArray()) {
            add(id);
            add(healths.TryGetRefValue(id)->hp.Get().ToLong());
            add(transforms.TryGetRefValue(id)->position->x.Raw());
        }
        return digest;
    }

  private:
    void CreateUnit() {
        const int id = LazyStateMachineGuidUtils::GetGUID(GUID_TYPE_DEFINE::GUID_TYPE_INSTANTIATE_ENEMY);
        // The upper end is excluded: units start with 50 to 199 hp.
        const int hp = FakeRandom::Range(50, 200);
        transforms.TryAdd(id, {.position = FixedVec3{id, 0, 0}, .forward = FixedVec3{0, 0, 1}});
        healths.TryAdd(id, {.hp = hp, .total_hp = hp, .armor = Fixed::Of("0.5")});
        // Listed only after both tables have the id, so that a reader who finds a new id here
        // finds its entries too.
        units.Add(id);
        // Only queued here; the handlers run later, in the thread that calls MainThreadUpdate.
        GameEventManager::Instance().DispatchEventASync("UNIT_CREATED", id);
    }

    void Move(int id) {
        // Needs no null check: the ids come from the list, and the ticking thread itself adds and
        // removes list and table entries together.
        UnitTransform* transform = transforms.TryGetRefValue(id);
        transform->position += transform->forward * Fixed::Of("0.0334");
    }

    void Hurt(int id, int damage) {
        Health* health = healths.TryGetRefValue(id);
        if (!health) return;  // it died in this tick
        // With armor 0.5 a damage of 20 takes 10 hp and one of 60 takes 30. A unit with 50 hp
        // falls to five hits at rest, or to two in a rage (50, 20, -10).
        health->hp -= (damage * health->armor).ToInt();
        if (health->hp > 0) return;
        // Has to be filled before the removals below, since health points into the table.
        const UnitDeath death{id, health->total_hp, "hurt by the boss, who was in a bad mood"};
        transforms.TryRemove(id);
        healths.TryRemove(id);
        units.Remove(id);
        // The queue keeps its own copy of the value, so death may go out of scope here.
        GameEventManager::Instance().DispatchEventASync("UNIT_DEAD", In(death));
    }

    // Folds the counters of draws and ids into the running digest after each tick. One draw too
    // many shows up even if the units look the same.
    void Record() {
        const auto add = [&](int32_t value) {
            digest_ = (digest_ ^ static_cast<uint32_t>(value)) * 0x100000001B3u;
        };
        add(FakeRandom::index());
        add(LazyStateMachineGuidUtils::CurrentGuid());
        for (const int32_t count : LazyStateMachineGuidUtils::CurrentTypeSave()) add(count);
    }

    // Runs on from tick to tick and isn't reset by Start, so a new battle needs a new world.
    uint64_t digest_ = 0xCBF29CE484222325u;
};

// Plays a whole battle in a world of its own, also when the caller is already inside another one.
// The former world is back when this returns.
uint64_t DigestAfter(int ticks, int seed) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    Battle::Instance().Start(seed);
    for (int i = 0; i < ticks; ++i) Battle::Instance().Tick();
    return Battle::Instance().Digest();
}

TEST(Battle, IsTheSameEachTimeAndOnEveryMachine) {
    // Changes only with the rules of the battle above.
    EXPECT_EQ(DigestAfter(300, 7), 16546618482110025541u);
    EXPECT_NE(DigestAfter(300, 8), DigestAfter(300, 7));

    // Side by side, step by step.
    const std::shared_ptr<engine::World> worlds[] = {std::make_shared<engine::World>(),
                                                     std::make_shared<engine::World>()};
    // Round 0 starts both battles and rounds 1 to 300 tick them in turn. Anything the two worlds
    // shared by mistake would mix their draws or ids and change a digest.
    for (int i = 0; i <= 300; ++i) {
        for (const auto& world : worlds) {
            const engine::WorldScope scope(world);
            if (i == 0) {
                Battle::Instance().Start(7);
            } else {
                Battle::Instance().Tick();
            }
        }
    }
    for (const auto& world : worlds) {
        const engine::WorldScope scope(world);
        EXPECT_EQ(Battle::Instance().Digest(), DigestAfter(300, 7));
    }
}

// The main thread's side: it draws every unit in each frame, and hears what happened.
class Screen {
  public:
    Screen() {
        GameEventManager& events = GameEventManager::Instance();
        events.RegisterEvent("UNIT_CREATED", engine::Bind<&Screen::OnCreated>(this));
        events.RegisterEvent("UNIT_DEAD", engine::Bind<&Screen::OnDead>(this));
    }

    // Runs while the battle ticks, so the ids may be older than the tables. Each entry is fetched
    // once and checked before use.
    void Draw() {
        const Battle& battle = Battle::Instance();
        for (const int id : battle.units.GetReadOnlyArray()) {
            const UnitTransform* transform = battle.transforms.TryGetRefValue(id);
            const Health* health = battle.healths.TryGetRefValue(id);
            if (!transform || !health) continue;  // it died meanwhile
            EXPECT_EQ(transform->position->x, id);
            EXPECT_LE(health->hp, health->total_hp);
            ++drawn;
        }
        raging += battle.boss->IsState("BOSS_RAGES");
    }

    void OnCreated(int id) {
        // Ids rise and the queue keeps its order, so each new unit has a larger id than the one
        // before.
        EXPECT_GT(id, last_created);
        last_created = id;
        living.push_back(id);
    }
    void OnDead(In<UnitDeath> death) {
        EXPECT_EQ(death->cause, "hurt by the boss, who was in a bad mood");
        // Exactly one erased entry means that the creation was heard first and the death only
        // once.
        EXPECT_EQ(std::erase(living, death->id), 1u) << "it died before it was created";
    }

    std::vector<int> living;
    int last_created = 0;
    int64_t drawn = 0;
    int raging = 0;
};

TEST(BattleThreads, RunsBesideTheScreensThatReadIt) {
    constexpr int ticks = 400;
    const engine::LogCapture log;
    const engine::WorldScope world(std::make_shared<engine::World>());
    engine::Runtime runtime;
    Screen screen;
    Battle& battle = Battle::Instance();
    battle.Start(7);

    // Halfway the battle waits for a screen that begins to draw then: it may be faster than the first one.
    std::atomic<bool> is_halfway = false, is_seen = false;
    const auto worker = ThreadPoolUtils::AddThread(
        [&](ThreadWorker& self) {
            // At tick 200 the worker gives up its turns without ticking until is_seen is set, then
            // goes on to 400.
            is_halfway = battle.ticks == ticks / 2;
            if (is_halfway && !is_seen) return std::this_thread::yield();
            battle.Tick();
            if (battle.ticks == ticks) self.RequestStop();
        },
        "Battle", ThreadPoolUtils::Ground::Foreground);
    while (worker->is_runing()) {
        // Read before Draw, so is_seen is set only after a whole Draw that began at the halfway
        // point. Read afterwards, it could count a Draw that began before there were units.
        const bool sees_it = is_halfway;
        screen.Draw();
        if (sees_it) is_seen = true;
        GameEventManager::Instance().MainThreadUpdate();
        runtime.Frame();
    }
    worker->WaitForEnd();
    // Brings the events that were queued after the last pump in the loop; without them living
    // could lag behind the battle.
    GameEventManager::Instance().MainThreadUpdate();

    // The same digest as a battle without a screen: reading and pumping must not draw or change
    // anything.
    EXPECT_EQ(battle.Digest(), DigestAfter(ticks, 7));
    // Compares order too. Creations are appended on both sides, and removals leave the order of
    // the rest alone.
    EXPECT_THAT(screen.living, ::testing::ElementsAreArray(battle.units.GetReadOnlyArray()));
    EXPECT_EQ(battle.transforms.Count(), battle.units.Count());
    EXPECT_GT(battle.units.Count(), 400);
    EXPECT_GT(screen.drawn, 0);
    // The pump logs what a handler throws instead of passing it on, so it would be seen here.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

}  // namespace
}  // namespace tolvi

INSTANCE(tolvi::Battle)
