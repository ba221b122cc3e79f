#include "ui/battle/notices/told_reach.h"

#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/lookup.h"
#include "config/records/cards.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/range_events.h"

namespace game {

namespace {
constexpr int32_t nothing = -1;
}  // namespace

// Reads how far the trigger reaches from its memory, where triggers keep it.
void ToldReach::Show(const BasicHero& hero, int32_t trigger_smid) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();  // of what was told before
    if (trigger_smid == nothing || !players) return;
    EVENT_DEFINE::SKILL_SHOW_RANGE_POS.Raise(BattleField::Instance().ToWorld(hero.hero_pos.Get()));
    static constexpr struct { int32_t memory, kind; } reaches[] = {{101, 1}, {102, 2}};  // heroes, enemies
    for (const auto& [memory, kind] : reaches) {
        engine::Fixed range;
        const bool is_known =
            TriggerGameManager::TryGetMemoryStorage(hero.player_session_id, trigger_smid, memory, range);
        if (!is_known || range <= 0) continue;
        if (kind == 1) {
            for (const int32_t smid : players->GetAroundHeroList(hero, range)) {
                const engine::Shared<BasicHero> reached = BasicHeroManager::Instance().GetHero(smid);
                if (reached)
                    EVENT_DEFINE::SHOW_HERO_HALO_EFFECT.Raise(smid, reached->skin_id,
                                                              reached->hero_pos.Get());
            }
        }
        EVENT_DEFINE::SKILL_SHOW_RANGE.Raise(range.ToFloat(), kind);
    }
}

// With more stars the skill may have got another trigger: the latest one counts.
void ToldReach::ShowOfPassiveSkill(const BasicHero& hero) {
    const std::vector<int32_t>& triggers =
        FieldOf(hero.QualityRow(), &GveHeroDataPropertyVO::passive_skill_trigger_id);
    const int32_t level = hero.passive_skill_level();
    int32_t trigger = nothing;
    for (int32_t i = 0; i <= level && level < static_cast<int32_t>(triggers.size()); ++i) {
        if (const int32_t other = triggers[static_cast<size_t>(i)]; other != nothing) trigger = other;
    }
    Show(hero, trigger == nothing ? nothing : hero.GetPassiveSkillTriggerSmid(trigger));
}

void ToldReach::ShowOf(const BasicHero& hero, const PlayerInBattleEquipmentVO& item) {
    const Wardrobe& wardrobe = item.IsAlchemyEquip() ? alchemy_wardrobe : usual_wardrobe;
    const int32_t* trigger_id = wardrobe.trigger(item.equipment_config_id);
    if (trigger_id && *trigger_id != -1) Show(hero, hero.GetEquipmentTriggerSmid(*trigger_id));
}

}  // namespace game
