#include "ui/team_preparation/skills/battle_skill.h"

#include <algorithm>
#include <tuple>

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/mode_family.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/item_config_manager.h"

namespace game {

BattleSkill::BattleSkill(int32_t id)
    : id_(id),
      config_(HeroConfigManager::Instance().GetPlayerSkillVOByID(id)),
      learned_(IsCard() ? nullptr : Store<PetCollection>().GetPetSkill(id)) {
    constexpr int32_t card = 22, for_ever = 50;  // uses of items
    item_ = ItemConfigManager::Instance().GetItemInfoByUse(IsCard() ? card : for_ever, id);
}

int32_t BattleSkill::GetPlayerSkillID(GameMode mode) {
    const PetCollection& pets = Store<PetCollection>();
    // Outside of rooms, and in those that have no battles, it's the skill for the most common modes.
    const bool is_most_common = IsMode(mode, ModeFamily::gve | ModeFamily::prologue);
    if (mode == GameMode::no_in_game || mode == GameMode::ylqy || is_most_common)
        return pets.gve_player_skill_id;
    if (IsMode(mode, ModeFamily::pvp)) return pets.pvp_player_skill_id;
    if (IsMode(mode, ModeFamily::mgve)) return pets.mgve_player_skill_id;
    if (IsMode(mode, ModeFamily::endless)) return pets.endless_player_skill_id;
    return -1;
}

std::vector<int32_t> BattleSkill::GetSkillList(GameMode mode) {
    std::vector<int32_t> skills;
    for (const auto& [id, skill] : HeroConfigManager::Instance().GetPlayerSkillVOS()) {
        if (skill.use_condition == 0) skills.push_back(id);
    }
    std::ranges::stable_sort(skills, {}, [used = GetPlayerSkillID(mode)](int32_t id) {
        return std::tuple(id != used, -BattleSkill(id).Rank());
    });
    return skills;
}

bool BattleSkill::IsCard() const {
    return FieldOf(config_, &PlayerSkillConfigVO::skill_use_type) == 0;
}
int32_t BattleSkill::Cards() const {
    return IsCard() ? Store<PetCollection>().GetPetSkillCardNum(id_) : 0;
}
bool BattleSkill::IsOwned() const {
    return learned_ || Cards() > 0;
}
// A learned skill is used in all modes; one that costs cards is chosen for each.
bool BattleSkill::IsUsedIn(GameMode mode) const {
    return IsOwned() &&
           id_ == (IsCard() ? GetPlayerSkillID(mode) : Store<PetCollection>().gve_player_skill_id);
}
int32_t BattleSkill::Level() const {
    return learned_ ? learned_->level : 1;
}
bool BattleSkill::IsOfHighestLevel() const {
    return !IsCard() && Level() >= PetConfigManager::Instance().GetMaxPetLevel();
}
int32_t BattleSkill::Rest() const {
    constexpr int32_t frames = 30;  // a second
    return FieldOf(Step(StepNow(), IsAwake()), &PlayerSkillLvUpVO::cd) / frames;
}
int32_t BattleSkill::Rank() const {
    if (IsCard()) return -1;
    return learned_ ? learned_->level : 0;
}

std::string BattleSkill::Name() const {
    return item_ ? TextOf(item_->item_name) : "";
}
std::string BattleSkill::Kind() const {
    return TextOf(IsCard() ? "DESC_PLAYSKILL_PASSIVE_1" : "DESC_PLAYSKILL_PASSIVE_2");
}

bool BattleSkill::IsAwake() const {
    return learned_ && learned_->is_break;
}
int32_t BattleSkill::StepNow() const {
    const PetExpVO* level = IsCard() ? nullptr : PetConfigManager::Instance().GetPetLevelupExp(Level());
    return FieldOr(level, &PetExpVO::skill_level, 1) - 1;
}
const PlayerSkillLvUpVO* BattleSkill::Step(int32_t level, bool is_break) const {
    return HeroConfigManager::Instance().GetPlayerSkillLvUpVO(id_, level, is_break);
}
// The description only changes with the level once the skill is awakened.
std::string BattleSkill::Description() const {
    const PlayerSkillLvUpVO* step = Step(IsAwake() ? StepNow() : 0, IsAwake());
    return TextOf(FieldOf(step, &PlayerSkillLvUpVO::desc));
}
std::string BattleSkill::Icon() const {
    return FieldOf(Step(0, false), &PlayerSkillLvUpVO::icon);
}
std::string BattleSkill::Way() const {
    const int32_t way = ItemAt(FieldOf(item_, &ItemInfo::jump_type), 0);
    const JumpInfo* jump = IsOwned() ? nullptr : ItemConfigManager::Instance().GetJumpInfo(way);
    return jump ? TextOf(jump->jump_desc) : "";
}

}  // namespace game
