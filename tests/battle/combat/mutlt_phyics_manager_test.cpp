#include "battle/combat/physics/mutlt_phyics_manager.h"

#include <gmock/gmock.h>
#include <string>

#include "battle/combat/unit_events.h"
#include "engine/core/text.h"
#include "engine/core/world.h"

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec2;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

class PhysicsTest : public ::testing::Test {
  protected:
    PhysicsTest() { physics.Init(); }

    // Writes down what is told of an area, as "+enemy" and "-enemy".
    using Event = tolvi::EventFamily<int32_t>;
    void Listen(const Event& collision, const Event& separation, int32_t area) {
        const auto note = [&](const char* sign) {
            return engine::Callback<void(int32_t)>(
                [this, sign, area](int32_t enemy) { heard.push_back(engine::Concat(area, sign, enemy)); });
        };
        collision(area).Listen(note("+"));
        separation(area).Listen(note("-"));
    }
    static constexpr Fixed enemy_radius = Fixed::Of("0.75");
    void AddEnemy(int32_t smid, FixedVec2 at, bool is_blue = true, Fixed radius = enemy_radius) {
        physics.CreatorCircleBody(radius, at, {smid, CustomUserData::TYPE_ENEMY_GROUP, is_blue}, true);
    }
    void AddRange(int32_t smid, FixedVec2 at, Fixed radius, bool is_blue = true) {
        physics.CreatorCircleBody(radius, at, {smid, CustomUserData::TYPE_HERO_ATTACK_RANG, is_blue}, false);
    }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    const engine::WorldScope world{std::make_shared<engine::World>()};
    MutltPhyicsManager& physics = MutltPhyicsManager::Instance();
    std::vector<std::string> heard;
};

TEST_F(PhysicsTest, TellsOfAnEnemyInTheTickAfterItWasFound) {
    Listen(EVENT_DEFINE::ON_COLLISION_ATTACK_RANGE, EVENT_DEFINE::ON_SEPARATION_ATTACK_RANGE, 9);
    AddEnemy(1, {0, 0}, true, 1);
    AddRange(9, {3, 0}, 2);
    physics.MoveAndCheck(1, true, {0, 0});  // neither is there yet
    physics.FrameUpdate();
    for (int i = 0; i < 2; ++i) physics.MoveAndCheck(1, true, {0, 0});  // the circles just touch
    EXPECT_THAT(Heard(), IsEmpty());
    physics.FrameUpdate();
    EXPECT_THAT(Heard(), ElementsAre("9+1"));
    physics.MoveAndCheck(1, true, {Fixed::Of("-0.05"), 0});
    physics.FrameUpdate();
    EXPECT_THAT(Heard(), ElementsAre("9-1"));
    // The other side has ranges of its own.
    AddRange(9, {0, 0}, 2, false);
    physics.FrameUpdate();
    physics.MoveAndCheck(1, true, {Fixed::Of("-0.05"), 0});
    physics.FrameUpdate();
    EXPECT_THAT(Heard(), IsEmpty());
}

// As fast as nearly all enemies, in all directions: each is noticed when it comes and when it goes.
TEST_F(PhysicsTest, NoEnemyLeavesUnnoticed) {
    constexpr int headings = 64;
    Listen(EVENT_DEFINE::ON_COLLISION_ATTACK_RANGE, EVENT_DEFINE::ON_SEPARATION_ATTACK_RANGE, 1000);
    AddRange(1000, {20, -7}, 3);
    for (int i = 0; i < headings; ++i) AddEnemy(i, {0, 0});
    physics.FrameUpdate();
    const Fixed step = Fixed::Of("0.0334");  // a map unit a second
    for (int i = 0; i < headings; ++i) {
        const Fixed angle = Fixed::pi * 2 * i / headings;
        const FixedVec2 direction{engine::Cos(angle), engine::Sin(angle)};
        for (int frame = -150; frame < 150; ++frame) {
            physics.MoveAndCheck(i, true, FixedVec2{20, -7} + direction * (step * frame));
        }
    }
    physics.FrameUpdate();
    std::vector<std::string> wanted;
    for (int i = 0; i < headings; ++i) {
        wanted.push_back(engine::Concat("1000+", i));
        wanted.push_back(engine::Concat("1000-", i));
    }
    EXPECT_EQ(Heard(), wanted);
}

TEST_F(PhysicsTest, SectorsAndRectanglesLieAlongTheirDirection) {
    Listen(EVENT_DEFINE::ON_COLLISION_SKILL, EVENT_DEFINE::ON_SEPARATION_SKILL, 5);
    Listen(EVENT_DEFINE::ON_COLLISION_BUFF, EVENT_DEFINE::ON_SEPARATION_BUFF, 6);
    physics.CreatorRectBody(4, 2, {0, 0}, {0, 1}, {5, CustomUserData::TYPE_SKILL_MANAGER, true});
    physics.CreatorSectorBody(5, 90, {100, 0}, {1, 0}, {6, CustomUserData::TYPE_BUFF_MANAGER, true});
    const Fixed tiny = Fixed::Of("0.01");
    struct {
        int32_t enemy;
        FixedVec2 at;
        bool is_inside;
    } const cases[] = {
        {1, {Fixed::Of("0.95"), Fixed::Of("1.95")}, true},
        {2, {Fixed::Of("1.1"), 0}, false},
        {3, {0, Fixed::Of("2.1")}, false},
        {4, {0, 0}, true},
        {5, {Fixed::Of("103.5"), 3}, true},
        {6, {Fixed::Of("103.5"), Fixed::Of("3.6")}, false},
        {7, {104, 0}, false},
        {8, {99, 0}, false},
        {9, {101, Fixed::Of("-0.95")}, true},
    };
    for (const auto& one : cases) AddEnemy(one.enemy, one.at, true, tiny);
    physics.FrameUpdate();
    std::vector<std::string> wanted;
    for (const auto& one : cases) {
        physics.MoveAndCheck(one.enemy, true, one.at);
        if (one.is_inside) wanted.push_back(engine::Concat(one.at.x < 50 ? 5 : 6, "+", one.enemy));
    }
    physics.FrameUpdate();
    EXPECT_EQ(Heard(), wanted);
}

TEST_F(PhysicsTest, BodiesComeAndGo) {
    for (const int32_t area : {3, 7, 8, 900})
        Listen(EVENT_DEFINE::ON_COLLISION_ATTACK_RANGE, EVENT_DEFINE::ON_SEPARATION_ATTACK_RANGE, area);
    AddEnemy(1, {0, 0});
    AddRange(7, {0, 0}, 2);
    AddRange(900, {0, 0}, 500);  // wider than the grid takes
    AddRange(3, {1, 0}, 2);
    AddRange(8, {0, 0}, 2);
    physics.RemoveBody(8, true);  // made and removed between two ticks
    physics.FrameUpdate();
    EXPECT_FALSE(physics.HasBody(8));
    physics.MoveAndCheck(1, true, {0, 0});
    physics.FrameUpdate();
    EXPECT_THAT(Heard(), ElementsAre("7+1", "900+1", "3+1"));  // in the order of their creation

    // An area that is made anew goes on with those inside.
    physics.RemoveBody(7, true);
    AddRange(7, {0, 0}, 1);
    physics.FrameUpdate();
    physics.MoveAndCheck(1, true, {0, 0});
    physics.FrameUpdate();
    EXPECT_THAT(Heard(), IsEmpty());

    physics.RemoveBody(1, true);
    physics.FrameUpdate();
    EXPECT_THAT(Heard(), ElementsAre("3-1", "7-1", "900-1"));
    EXPECT_FALSE(physics.HasBody(1));
    physics.Clear();
    AddEnemy(1, {0, 0});
    physics.FrameUpdate();
    EXPECT_FALSE(physics.HasBody(1));
}

}  // namespace
}  // namespace game
