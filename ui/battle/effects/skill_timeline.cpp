#include "ui/battle/effects/skill_timeline.h"

#include "ui/battle/to_fixed.h"

namespace game {

namespace {

// Appends a row whose index is its place in the table.
template <class Row>
Row& AddTo(tolvi::Rows<Row>& list) {
    const auto place = static_cast<int32_t>(list.Count());
    Row& row = list.Add();
    row.array_index = place;
    return row;
}

}  // namespace

void FMakeDamage::Export(SkillConfigVO& skills) const {
    FSkillMakeDamageEventVO& row = AddTo(skills.make_damage_list);
    row.select_range_id = select_range_id;
    row.skill_damage_id = skill_damage_id;
}

void FSelectedRangeEvent::Export(SkillConfigVO& skills) const {
    FSelectRangeEventVO& row = AddTo(skills.select_range_list);
    row.range_id = SelectRangeID();
    row.fellow_target = fellow_target;
    row.range_type = range_type;
    for (const float number : args) row.args.push_back(ToFixed(number));
    row.offset_x = ToFixed(offset.x);
    row.offset_y = ToFixed(offset.y);
    row.offset_z = ToFixed(offset.z);
}

void FSkillPlayAnimation::Export(SkillConfigVO& skills) const {
    AddTo(skills.play_animation_list).animation_name = animationName;
}

void FMakeBulletEvent::Export(SkillConfigVO& skills) const {
    FSkillMakeBulletEventVO& row = AddTo(skills.make_bullet_list);
    row.skill_damage_id = skill_damage_id;
    row.eject_range = ToFixed(eject_range);
    row.eject_count = eject_count;
    row.bullet_id = bullet_id;
}

void FMakePlayerDamage::Export(SkillConfigVO& skills) const {
    FSkillMakePlayerDamageEventVO& row = AddTo(skills.make_player_damage_list);
    row.select_range_id = select_range_id;
    row.damage_type = damage_type;
    row.damage_value = damage_value;
}

void FSkillDoActionEvent::Export(SkillConfigVO& skills) const {
    FSkillDoActionVO& row = AddTo(skills.do_action_list);
    row.action_type = action_type;
    row.action_args = action_args;
}

void FUseTriggerEvent::Export(SkillConfigVO& skills) const {
    AddTo(skills.use_trigger_list).trigger_id = trigger_id;
}

}  // namespace game
