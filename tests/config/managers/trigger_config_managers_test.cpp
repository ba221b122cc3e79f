/*
 * Checks lookups in trigger and skill tables, and conversions that need no table: from waiting
 * nodes to events, from events to trigger types, and the types of properties. A failed lookup
 * gives null, none or COUNT. The log captures show which failures are also reported as errors and
 * which pass quietly.
 */
#include <gtest/gtest.h>

#include "config/constants/value_type.h"
#include "config/managers/battles/buff_config_manager.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "config/managers/heroes/skill_config_manager.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

using engine::LogLevel;

TEST(TriggerConfigManagerV2, FindsTriggersAndTheirPipelines) {
    TriggerConfigV2VO table;
    // The table does hold a trigger with the id -1, yet looking for -1 finds nothing.
    table.triggers.Add(-1);
    table.triggers.Add(5).pipelines.Add("p").duration = 3;
    TriggerConfigManagerV2 triggers;
    ASSERT_TRUE(triggers.Read(FileOf(table)));
    EXPECT_EQ(triggers.GetTriggerPipelineConfigVO(5, "p")->duration, 3);
    EXPECT_EQ(triggers.GetTriggerConfigVO(-1), nullptr);

    const engine::LogCapture log;
    // An unknown trigger is passed over quietly. A known trigger without the wanted pipeline is an
    // error, and the message names both.
    EXPECT_EQ(triggers.GetTriggerPipelineConfigVO(6, "p"), nullptr);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    EXPECT_EQ(triggers.GetTriggerPipelineConfigVO(5, "q"), nullptr);
    EXPECT_EQ(log.Count(LogLevel::Error, "id5|q"), 1);
}

// The numbers are those that the table holds.
TEST(TriggerConfigManagerV2, TellsTheEventOfANode) {
    struct Case {
        int32_t wait;
        int32_t begin;
        int32_t type;
    };
    // Each row is followed in two steps: node 45 becomes the event 87, and 87 becomes the trigger
    // type 4.
    for (const Case& c : {Case{45, 87, 4}, {59, 100, 16}, {126, 125, 20}, {154, 153, 23}, {170, 169, 25}}) {
        const NodeID begin = TriggerConfigManagerV2::ConvertTriggerEventType(NodeID{c.wait});
        EXPECT_EQ(begin, NodeID{c.begin});
        EXPECT_EQ(TriggerConfigManagerV2::ConvertEventTypeToTriggerType(begin), c.type);
    }
    // A node without an event gives none, and none stays none, so the result can be passed on
    // unchecked.
    EXPECT_EQ(TriggerConfigManagerV2::ConvertTriggerEventType(NodeID{168}), NodeID::none);
    EXPECT_EQ(TriggerConfigManagerV2::ConvertTriggerEventType(NodeID::none), NodeID::none);

    const engine::LogCapture log;
    // Both numbers end in COUNT, but the messages differ: 103 is a known node and is logged by
    // name, 7000 has no name and is logged as a number.
    EXPECT_EQ(TriggerConfigManagerV2::ConvertEventTypeToTriggerType(NodeID{103}), TriggerType::COUNT);
    EXPECT_EQ(TriggerConfigManagerV2::ConvertEventTypeToTriggerType(NodeID{7000}), TriggerType::COUNT);
    EXPECT_EQ(log.Count(LogLevel::Error, "Node_ID:EnemyListGetElementNodeViewModel"), 1);
    EXPECT_EQ(log.Count(LogLevel::Error, "Node_ID:7000"), 1);
}

TEST(SkillConfigManager, FindsSkillsByTheirNumbers) {
    SkillConfigVO table;
    // -1 stands for a skill without a number. Several skills may share it, and none is found by
    // it.
    table.skill_map.Add("plain").int_id = -1;
    table.skill_map.Add("other").int_id = -1;
    table.skill_map.Add("numbered").int_id = 7;
    SkillConfigManager skills;
    ASSERT_TRUE(skills.Read(FileOf(table)));
    EXPECT_EQ(*skills.GetSkillStringIDByIntId(7), "numbered");
    EXPECT_EQ(skills.GetSkillStringIDByIntId(-1), nullptr);
    EXPECT_EQ(skills.GetMakeDamageVO(-1), nullptr);

    const engine::LogCapture log;
    // A real number has to be unique: a second skill with 7 makes the read fail.
    table.skill_map.Add("twin").int_id = 7;
    EXPECT_FALSE(skills.Read(FileOf(table)));
}

TEST(ValueType, KnowsTheTypesOfProperties) {
    using namespace ValueType;
    const auto type_of = [](Type owner, auto property) {
        // The rows start with the owner whose value is 1, hence the minus one. An owner of 0 would
        // wrap round to a huge index. Properties count from 0 and are used as they are.
        return types[static_cast<size_t>(owner) - 1][static_cast<size_t>(property)];
    };
    EXPECT_EQ(type_of(Type::HERO, HERO::CURRENT_TARGET_ENEMY), Type::ENEMY);
    EXPECT_EQ(type_of(Type::HERO_ARRAY, HERO_ARRAY::MAIN_SKILL_ID), Type::STRING);
    EXPECT_EQ(type_of(Type::PLAYER, PLAYER::IN_BATTLE_THREE_KINGDOMS_HEROS), Type::HERO_ARRAY);
}

TEST(BuffConfigManager, TellsNumbersFromFractions) {
    // The first number is 5 throughout, so the second one decides: 2 and 34 give 1, and 1 gives 0.
    EXPECT_EQ(BuffConfigManager::GetIsNumber(5, 2), 1);
    EXPECT_EQ(BuffConfigManager::GetIsNumber(5, 1), 0);
    EXPECT_EQ(BuffConfigManager::GetIsNumber(5, 34), 1);
}

}  // namespace
}  // namespace game
