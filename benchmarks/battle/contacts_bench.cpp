// Who has entered or left which area, for a crowd on the march: one tick.
#include <box2d/box2d.h>
#include <vector>

#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "benchmarks/pairs.h"
#include "engine/core/world.h"

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec2;

// Two benchmarks play the same march, one through MutltPhyicsManager and one through a plain Box2D
// world, and BENCHMARK_PAIR sets them side by side. Each puts its movers and a fixed grid of areas
// in place before the clock runs; then each iteration counts one tick on, moves the whole crowd to
// where StepOf says, and has the contacts found. Radii, positions and the choice of who meets whom
// have to stay alike on both sides, or the two times no longer compare.
constexpr int movers = 5000;
constexpr int areas = 100;
constexpr int lanes = 50;  // a map unit apart, and so are those who walk behind one another

// Back and forth between 0 and 100.
int StepOf(int tick) {
    // The parity of tick / 3000 gives the direction: ticks 2999, 3000 and 3001 give 2999, 3000 and
    // 2999, so the crowd turns without a jump. Callers divide by 30, which makes a tick a
    // thirtieth of a map unit.
    return tick / 3000 % 2 == 0 ? tick % 3000 : 3000 - tick % 3000;
}

void OurContacts(benchmark::State& state) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    MutltPhyicsManager& physics = MutltPhyicsManager::Instance();
    physics.Init();
    for (int i = 0; i < movers; ++i) {
        physics.CreatorCircleBody(Fixed::Of("0.75"), {}, {i, CustomUserData::TYPE_ENEMY_GROUP, true}, true);
    }
    for (int i = 0; i < areas; ++i) {
        // Ten areas to a row: area 37 stands at (140, 15). Ids go on from movers, so that no area
        // shares one with a walker.
        physics.CreatorCircleBody(3, {i % 10 * 20, i / 10 * 5},
                                  {movers + i, CustomUserData::TYPE_HERO_ATTACK_RANG, true}, false);
    }
    int tick = 0;
    for (auto _ : state) {
        physics.FrameUpdate();
        // Made Fixed before the division; whole numbers would move the crowd only once in 30
        // ticks.
        const Fixed walked = Fixed(StepOf(++tick)) / 30;
        for (int i = 0; i < movers; ++i) {
            physics.MoveAndCheck(i, true, FixedVec2{i / lanes + walked, i % lanes});
        }
    }
}

void Box2dContacts(benchmark::State& state) {
    struct Listener : b2ContactListener {
        int64_t heard = 0;
        void BeginContact(b2Contact*) override { ++heard; }
        void EndContact(b2Contact*) override { ++heard; }
    } listener;
    b2World world({0, 0});
    world.SetContactListener(&listener);
    const auto add = [&](b2BodyType type, b2Vec2 at, float radius, uint16_t group, uint16_t others) {
        b2BodyDef body;
        body.type = type;
        body.position = at;
        // SetTransform gives a body no speed, so Box2D would put the crowd to sleep and stop
        // updating its contacts.
        body.allowSleep = false;
        b2CircleShape circle;
        circle.m_radius = radius;
        b2FixtureDef fixture;
        fixture.shape = &circle;
        // Sensors report contacts but push nobody aside, so the crowd keeps its places.
        fixture.isSensor = true;
        // Movers are group 1 and look for 2, areas the reverse. Without this filter the movers,
        // who all start at one point, would also make contacts with one another.
        fixture.filter.categoryBits = group;
        fixture.filter.maskBits = others;
        b2Body* made = world.CreateBody(&body);
        made->CreateFixture(&fixture);
        return made;
    };
    std::vector<b2Body*> crowd;
    for (int i = 0; i < movers; ++i) crowd.push_back(add(b2_dynamicBody, {0, 0}, 0.75F, 1, 2));
    for (int i = 0; i < areas; ++i) {
        add(b2_staticBody, {static_cast<float>(i % 10 * 20), static_cast<float>(i / 10 * 5)}, 3, 2, 1);
    }
    int tick = 0;
    for (auto _ : state) {
        const float walked = static_cast<float>(StepOf(++tick)) / 30;
        for (int i = 0; i < movers; ++i) {
            crowd[i]->SetTransform({static_cast<float>(i / lanes) + walked, static_cast<float>(i % lanes)},
                                   0);
        }
        world.Step(1 / 30.0F, 1, 1);
    }
    benchmark::DoNotOptimize(listener.heard);
}

BENCHMARK_PAIR(contacts, OurContacts, Box2dContacts);

}  // namespace
}  // namespace game
