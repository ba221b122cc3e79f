/*
 * Turns requests to use a skill into casts and drives them tick by tick. The spell methods check
 * the aim, build a cast with MakeCast and pass it to DoSpellSkill, which picks the timelines whose
 * filters the hero meets and makes the events of their rows. A new cast waits in add_skill_list_
 * until the next Update moves it to spell_skill_list_, so the list being walked doesn't grow.
 * Before Init and after Clear, requests, updates and stops are ignored.
 */
#include "battle/combat/skills/skill_in_game_manager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/skills/skill_events.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/heroes/skill_config_manager.h"
#include "engine/core/log.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using tolvi::GUID_TYPE_DEFINE;

namespace {

// An unknown logic code gives false, so a filter that carries one is not met, whatever the value.
bool Compare(int32_t value, int32_t logic, int32_t wanted) {
    switch (logic) {
        case 0:
            return value == wanted;
        case 1:
            return value != wanted;
        case 2:
            return value < wanted;
        case 3:
            return value <= wanted;
        case 4:
            return value > wanted;
        case 5:
            return value >= wanted;
        default:
            return false;
    }
}

bool CheckSkillTimeLineFilter(const BasicHero& owner, const SkillConfigTimeLineFilter& filter,
                              int32_t random_value) {
    enum State : int32_t { EQUIPMENT, STAR, BOND, CHANCE, QUALITY };
    // The low byte is the logic and the bits above it are the state. 260 is 0x104: state 1 (STAR)
    // with logic 4, so the hero's star must be greater than check_value.
    const int32_t logic = filter.check_state_and_logic & 0xFF;
    const int32_t value = filter.check_value;
    switch (filter.check_state_and_logic >> 8) {
        case EQUIPMENT:
            // Logic 0 asks that the hero has the item; any other logic asks that he doesn't.
            return owner.HasEquipmentByConfigId(value) == (logic == 0);
        case STAR:
            return Compare(owner.star, logic, value);
        case BOND: {
            const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(owner.player_session_id);
            // A missing player fails both forms, so "doesn't have the bond" isn't met by having no
            // player.
            return player && player->HasFetterByIndex(value) == (logic == 0);
        }
        case CHANCE:
            // The logic byte plays no part here. With a value of 30 a draw of 29 passes and one of
            // 30 fails.
            return random_value < value;
        case QUALITY:
            return Compare(owner.quality_level, logic, value);
        default:
            return false;
    }
}

// A filtered timeline takes one draw, whatever it asks for.
bool CanDoAction(const SkillConfigTimeLineVO& timeline, const BasicHero& owner) {
    if (!timeline.has_filter) return true;
    // Drawn before the loop, so the number of draws doesn't depend on which filter fails first.
    // Two CHANCE filters share the number: with 30 and 50, a draw of 40 fails the pair and one of
    // 20 passes both.
    const int32_t random_value = tolvi::FakeRandom::Range(0, 100);
    for (const SkillConfigTimeLineFilter& filter : timeline.filter_list) {
        if (!CheckSkillTimeLineFilter(owner, filter, random_value)) return false;
    }
    // All filters must hold; an empty filter list passes too, though its draw has been taken.
    return true;
}

// Draws an id at once, so callers must finish the checks that can refuse a cast before they come
// here. The aim is left to them.
std::unique_ptr<SpellSkillVO> MakeCast(int32_t guid_type, int32_t player_session_id, int32_t hero_smid,
                                       FixedVec3 start_pos, std::string_view skill_id,
                                       Fixed damage_scale_value) {
    auto cast = std::make_unique<SpellSkillVO>();
    cast->smid = tolvi::LazyStateMachineGuidUtils::GetGUID(guid_type);
    cast->skill_id = skill_id;
    cast->damage_scale_value = damage_scale_value;
    cast->hero_smid = hero_smid;
    cast->player_session_id = player_session_id;
    // Event frames count from this moment, not from the first Update, which may come a tick later.
    cast->skill_start_frame = TimeUtils::GetCurrentTimeIndex();
    cast->start_self_pos = start_pos;
    return cast;
}

}  // namespace

SkillInGameManager::SkillInGameManager() = default;
SkillInGameManager::~SkillInGameManager() = default;

// Casts that are stopped meanwhile stay in the list until the end of the walk.
void SkillInGameManager::Update() {
    if (!init_finish_) return;
    // Moving leaves null pointers behind, so the waiting list must be cleared before anything
    // walks it.
    std::move(add_skill_list_.begin(), add_skill_list_.end(), std::back_inserter(spell_skill_list_));
    add_skill_list_.clear();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    for (const auto& cast : spell_skill_list_) cast->Update(now);
    // Removal waits until the walk is done, since an event may stop its own cast while it runs. A
    // cast without events counts as over and goes in its first Update.
    std::erase_if(spell_skill_list_, [](const auto& cast) { return cast->IsOver(); });
}

void SkillInGameManager::Clear() {
    // Lowered first, so that a skill cast by a stopping event is refused instead of being added to
    // lists that are on their way out.
    init_finish_ = false;
    for (const auto& cast : spell_skill_list_) cast->Clear();
    spell_skill_list_.clear();
    add_skill_list_.clear();
}

void SkillInGameManager::AddTo(StateDigest& digest) const {
    for (const auto& cast : spell_skill_list_) cast->AddTo(digest);
    for (const auto& cast : add_skill_list_) cast->AddTo(digest);
}

bool SkillInGameManager::AutoSpellSkill(BasicHero& owner, std::string_view skill_id, Fixed damage_scale_value,
                                        int32_t custom_target) {
    return AutoSpellSkill(owner, owner.hero_pos, skill_id, damage_scale_value, custom_target);
}

bool SkillInGameManager::AutoSpellSkill(BasicHero& owner, FixedVec3 start_pos, std::string_view skill_id,
                                        Fixed damage_scale_value, int32_t custom_target) {
    if (!init_finish_) return false;
    // Without a skill range the aim stays at the hero's own position, even when start_pos is
    // elsewhere, and custom_target is stored without being looked up.
    FixedVec3 target_pos = owner.hero_pos;
    int32_t target = -1;
    if (owner.HasSkillRange()) {
        target = custom_target == -1 ? owner.firstSkillEnemyTarget() : custom_target;
        if (target == -1 || !ECSDataManager::Instance().GetEcsDataPos(target, target_pos)) return false;
    }
    auto cast = MakeCast(GUID_TYPE_DEFINE::GUID_TYPE_AUTO_SPELL_SKILL, owner.player_session_id, owner.SMID(),
                         start_pos, skill_id, damage_scale_value);
    cast->start_target_pos = target_pos;
    cast->pos_target_id = target;
    cast->custom_target_id = custom_target;
    DoSpellSkill(std::move(cast), &owner);
    return true;
}

bool SkillInGameManager::SpellSkillByIntID(BasicHero& owner, int32_t skill_config_id, int32_t custom_target,
                                           Fixed damage_scale) {
    const std::string* skill_id = SkillConfigManager::Instance().GetSkillStringIDByIntId(skill_config_id);
    // False also when the skill is known but AutoSpellSkill finds nobody to aim at.
    return skill_id && AutoSpellSkill(owner, *skill_id, damage_scale, custom_target);
}

void SkillInGameManager::HandSpellSkill(BasicHero& owner, std::string_view skill_id, Fixed damage_scale_value,
                                        FixedVec3 target_pos) {
    if (!init_finish_) return;
    auto cast = MakeCast(GUID_TYPE_DEFINE::GUID_TYPE_HAND_SPELL_SKILL, owner.player_session_id, owner.SMID(),
                         owner.hero_pos, skill_id, damage_scale_value);
    // custom_target_id keeps its 0 and pos_target_id its -1: the aim is a place, not a unit.
    cast->start_target_pos = target_pos;
    DoSpellSkill(std::move(cast), &owner);
}

void SkillInGameManager::SpellPlayerSKill(int32_t player_session_id, FixedVec3 pos,
                                          std::string_view skill_id) {
    if (!init_finish_) return;
    constexpr int32_t guid_type = 0;
    auto cast = MakeCast(guid_type, player_session_id, -1, pos, skill_id, 1);
    cast->start_target_pos = pos;
    DoSpellSkill(std::move(cast), nullptr);
}

// Events draw ids while they are made, in the order of the table.
void SkillInGameManager::DoSpellSkill(std::unique_ptr<SpellSkillVO> cast, const BasicHero* owner) {
    const SkillConfigDataVO* skill = SkillConfigManager::Instance().GetSkillDataConfig(cast->skill_id);
    // The cast is dropped here, but the id it drew stays used.
    if (!skill) {
        engine::LogError("NullException ================ skill_id ", cast->skill_id, " session_id",
                         cast->player_session_id);
        return;
    }
    for (const SkillConfigTimeLineVO& timeline : skill->timeline) {
        // The owner is tested first, so a cast without one takes no random draw.
        if (!owner || !CanDoAction(timeline, *owner)) continue;
        for (const SkillConfigTrackVO& track : timeline.action_list) {
            for (const SkillConfigActionVO& action : track.action_list) {
                // The event keeps references to the cast and to its row. The cast lives on the
                // heap, so moving its pointer between lists leaves the first one valid; the row
                // must outlive the cast.
                if (auto event = MakeSkillEvent(track.type, *cast, action)) {
                    cast->time_line.push_back(std::move(event));
                }
            }
        }
    }
    add_skill_list_.push_back(std::move(cast));
}

void SkillInGameManager::StopSkill(int32_t hero_smid) {
    if (!init_finish_) return;
    for (const auto& cast : spell_skill_list_) {
        // Cleared but not erased, because an event may call this during the walk in Update. The
        // events now count as over, so the end of an Update removes the cast.
        if (cast->hero_smid == hero_smid) cast->Clear();
    }
}

}  // namespace game

INSTANCE(game::SkillInGameManager)
