#include "battle/commands/hand_cast.h"

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/players/player_events.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

namespace {

const SkillDataVO* SkillOf(const BasicHero& hero) {
    return HeroConfigManager::Instance().GetSkillDataVOByID(hero.GetSkillID());
}

}  // namespace

void RememberAim(PlayerInGameVO& player, const BasicHero& caster, int32_t ditai_index, int32_t target_smid) {
    const int32_t range = FieldOf(SkillOf(caster), &SkillDataVO::range_type);
    if (range == SkillRangeType::PAD) {
        player.hero_spell_skill_to_ditai_ground.TrySet(caster.SMID(), ditai_index);
    } else if (range == SkillRangeType::HERO && target_smid != -1) {
        player.hero_spell_skill_to_ground.TrySet(caster.SMID(), target_smid);
    }
}

Refusal InGameShopManager::SetUseHeroSkillType(int32_t session_id, int32_t hero_smid,
                                               int32_t use_skill_type) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const engine::Shared<BasicHero> hero = actor.OwnHero(hero_smid);
    if (!hero) return actor.WhyNotOwn(hero_smid);
    const bool by_itself = use_skill_type == 1;
    hero->is_auto_use_skill = by_itself;
    const SkillDataVO* skill = SkillOf(*hero);
    auto& by_hand = skill && IsForHeroOrPad(*skill) ? actor.vo->hand_use_spell_skill_hero_list
                                                    : actor.vo->hand_use_skill_hero_list;
    if (by_itself) {
        by_hand.Remove(hero_smid);
    } else if (!by_hand.Contains(hero_smid)) {
        by_hand.Add(hero_smid);
    }
    actor.Refresh();
    actor.Tell(EVENT_DEFINE::SET_USE_HERO_SKILL_TYPE, hero_smid, by_itself);
    return Refusal::none;
}

Refusal InGameShopManager::HandUseSkill(int32_t session_id, int32_t hero_smid, int32_t x, int32_t y,
                                        int32_t z) {
    const Actor actor(session_id);
    const engine::Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    return hero->HandUseSkill(engine::FixedVec3{x, y, z} / 100) ? Refusal::none : Refusal::too_early;
}

Refusal InGameShopManager::HandUseSkillToGround(int32_t session_id, int32_t hero_smid, int32_t ditai_index) {
    const Actor actor(session_id);
    const engine::Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    if (!DitaiManager::Instance().Has(ditai_index)) return Refusal::no_such_thing;
    const tolvi::Cell<int32_t>* standing = actor.vo->heroInBattleDitaiIndex.TryGetRefValue(ditai_index);
    const int32_t target = standing ? standing->Get() : -1;
    actor.vo->trigger_dispatch.DoHeroOnSpellSkillToGround(hero_smid, ditai_index, standing != nullptr,
                                                          target);
    RememberAim(*actor.vo, *hero, ditai_index, target);
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow hand_cast_rows[] = {
    {command::hand_use_skill, coop | versus | towers | story, cmd<&InGameShopManager::HandUseSkill>},
    {command::set_use_skill_type, coop | versus | towers | story,
     cmd<&InGameShopManager::SetUseHeroSkillType>},
    {command::hand_use_skill_to_hero, coop | versus | towers | story,
     cmd<&InGameShopManager::HandUseSkillToGround>},
};
extern const CommandRows hand_cast = hand_cast_rows;

}  // namespace command_rows

}  // namespace game
