#include "ui/battle/equipment/equipment_advice.h"

#include <cstdlib>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "ui/battle/equipment/equipment_look.h"

namespace game {

using engine::Shared;

namespace {

bool HasAttributes(const PlayerInBattleEquipmentVO& item) {
    return item.strength != 0 || item.agility != 0 || item.intelligence != 0;
}

}  // namespace

EquipmentAdvice EquipmentAdvice::InPlaceOf(const PlayerInGameVO& me, const BasicHero& hero,
                                           const PlayerInBattleEquipmentVO& item, const Equipment& replaced) {
    BasicHero::Attributes more = {item.strength, item.agility, item.intelligence};
    if (replaced) {
        more[0] -= replaced->strength;
        more[1] -= replaced->agility;
        more[2] -= replaced->intelligence;
    }
    return {.hero_smid = hero.SMID(),
            .replaced = replaced,
            .attack = hero.AttackGain(more).ToLong(),
            .why_not = Wearing::WhyNot(me, hero, item, replaced ? &*replaced : nullptr),
            .has_attributes = HasAttributes(item)};
}

EquipmentAdvice EquipmentAdvice::For(const PlayerInGameVO& me, const BasicHero& hero,
                                     const PlayerInBattleEquipmentVO& item) {
    EquipmentAdvice best = InPlaceOf(me, hero, item, nullptr);
    if (best.IsPossible()) return best;
    for (const Equipment& worn : Wearing::WornBy(hero, Wearing::SortOf(item))) {
        const EquipmentAdvice other = InPlaceOf(me, hero, item, worn);
        // Some items add nothing to the attack, such as those that make it faster: then their level decides.
        const bool is_told_by_attack = HasAttributes(*worn) && other.attack != 0;
        const bool is_better = is_told_by_attack ? other.attack > 0 : item.level > worn->level;
        if (!other.IsPossible() || !is_better) continue;
        if (!best.IsPossible() || other.attack > best.attack) best = other;
    }
    return best;
}

EquipmentAdvice EquipmentAdvice::Worn(const BasicHero& hero, const PlayerInBattleEquipmentVO& item) {
    return {.hero_smid = hero.SMID(),
            .replaced = nullptr,
            .attack = hero.AttackGain({item.strength, item.agility, item.intelligence}).ToLong(),
            .has_attributes = HasAttributes(item),
            .is_worn = true};
}

EquipmentAdvice EquipmentAdvice::Best(const PlayerInGameVO& me, const PlayerInBattleEquipmentVO& item) {
    EquipmentAdvice best{.why_not = "EQUIPMENT_NOBODY"};
    engine::BigInt attack_of_best;
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        const EquipmentAdvice advice = For(me, *hero, item);
        if (!advice.IsPossible()) continue;
        // Among heroes who gain the same, the strongest one wears the item: he also makes the most of faster
        // attacks.
        const engine::BigInt attack = hero->attack;
        const bool is_better =
            advice.attack != best.attack ? advice.attack > best.attack : attack > attack_of_best;
        if (best.IsPossible() && !is_better) continue;
        best = advice;
        attack_of_best = attack;
    }
    return best;
}

std::string EquipmentAdvice::Text() const {
    if (!IsPossible()) return TextOf(why_not);
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!hero || !hero->heroSkinData) return "";
    const std::string name = TextOf(hero->heroSkinData->name);
    std::string line = replaced ? TextOf("EQUIPMENT_REPLACES", {name, EquipmentLook::Of(*replaced).name})
                                : TextOf(is_worn ? "EQUIPMENT_WORN_NOW" : "EQUIPMENT_WORN_BY", {name});
    if (attack == 0) return line + (has_attributes ? TextOf("EQUIPMENT_NO_ATTACK") : "");
    return line + TextOf("EQUIPMENT_ATTACK", {engine::Concat(attack > 0 ? "+" : "−", std::abs(attack))});
}

}  // namespace game
