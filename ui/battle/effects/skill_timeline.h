#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/skills.h"
#include "engine/math/fixed.h"
#include "engine/math/vector.h"

namespace game {

// An event that the author of a skill puts on its timeline, and how it is written into the table of skills.
// Its type is that of the track on which it lies.
class FJsonEvent {
  public:
    virtual ~FJsonEvent() = default;

    virtual int32_t GetEventType() const = 0;
    // Appends the event to the others of its type.
    virtual void Export(SkillConfigVO& skills) const = 0;
};

struct FMakeDamage final : FJsonEvent {
    int32_t select_range_id = 0;
    int32_t skill_damage_id = 0;

    int32_t GetEventType() const override { return 0; }
    void Export(SkillConfigVO& skills) const override;
};

struct FSelectedRangeEvent final : FJsonEvent {
    // The ids of the event, of its track, and of the timeline.
    int32_t id = 0;
    int32_t track_id = 0;
    int32_t timeline_id = 0;
    bool fellow_target = false;
    int32_t range_type = 0;
    std::vector<float> args = {0, 0};
    engine::Vec3 offset;

    int32_t SelectRangeID() const { return id + 100 * track_id + 1000 * timeline_id; }
    int32_t GetEventType() const override { return 1; }
    void Export(SkillConfigVO& skills) const override;
};

struct FSkillPlayAnimation final : FJsonEvent {
    std::string animationName;

    int32_t GetEventType() const override { return 2; }
    void Export(SkillConfigVO& skills) const override;
};

struct FMakeBulletEvent final : FJsonEvent {
    int32_t skill_damage_id = 0;
    float eject_range = 0;
    int32_t eject_count = 0;
    std::string bullet_id;

    int32_t GetEventType() const override { return 6; }
    void Export(SkillConfigVO& skills) const override;
};

struct FMakePlayerDamage final : FJsonEvent {
    int32_t select_range_id = 0;
    int32_t damage_type = 0;
    int32_t damage_value = 0;

    int32_t GetEventType() const override { return 8; }
    void Export(SkillConfigVO& skills) const override;
};

struct FSkillDoActionEvent final : FJsonEvent {
    int32_t action_type = 0;
    std::vector<int32_t> action_args;

    int32_t GetEventType() const override { return 12; }
    void Export(SkillConfigVO& skills) const override;
};

struct FUseTriggerEvent final : FJsonEvent {
    int32_t trigger_id = 0;

    int32_t GetEventType() const override { return 13; }
    void Export(SkillConfigVO& skills) const override;
};

}  // namespace game
