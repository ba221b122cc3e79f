#include "battle/commands/equipment/equipment_merge.h"

#include <algorithm>
#include <span>

#include "base/fake_random.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/commands/equipment/equipment_prices.h"
#include "battle/commands/equipment/merging.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/loop/draws.h"
#include "battle/players/wearing.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/items/shop_config_manager.h"

// Equipment that players sell, merge, smelt and recast.
namespace game {

using engine::Fixed;
using engine::Shared;
using tolvi::FakeRandom;

namespace {

constexpr size_t merged_at_once = 3;
constexpr int32_t lucky_level = 3;  // merging such items may bring more than one
constexpr int32_t lucky_gold = 500;
constexpr int32_t level_before_exclusive = 5;

const ShopConfigManager& ShopTable() {
    return ShopConfigManager::Instance();
}

// Selling.

// Out of the backpack, or off the hero who wears it. Null when the player has no such item.
Equipment TakeAway(const Actor& actor, int32_t smid) {
    auto& backpack = actor.vo->equipment_backpack;
    if (const Equipment item = Wardrobe::Find(backpack, smid)) {
        backpack.Remove(item);
        return item;
    }
    for (const int32_t hero_smid : actor.vo->heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = actor.OwnHero(hero_smid);
        const Equipment item = hero ? Wardrobe::Find(hero->equipment_backpack, smid) : nullptr;
        if (!item) continue;
        usual_wardrobe.TakeOff(*hero, item);
        return item;
    }
    return nullptr;
}

// Merging.

// Calls it with each hero and item of the list that is worn, the last of a hero first.
template <class Use>
void ForEachWorn(const Actor& actor, const std::vector<int32_t>& smids, const Use& use) {
    for (const int32_t hero_smid : actor.vo->heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = actor.OwnHero(hero_smid);
        if (!hero) continue;
        const auto items = hero->equipment_backpack.GetReadOnlyArray();
        for (int32_t i = items.Count() - 1; i >= 0; --i) {
            if (Has(smids, items[i]->smid)) use(*hero, items[i]);
        }
    }
}

// Whether the new item is better than these three were. They are gone, unless the player is lucky.
bool Merge(PlayerInGameVO& player, std::span<const Equipment> items) {
    const int32_t level = items[0]->level;
    for (const Equipment& item : items) player.equipment_backpack.Remove(item);
    int32_t chance = ShopTable().GetEquipmentSynthesisProbability(level);
    if (level == level_before_exclusive) {
        chance += player.GetBuffValue(TriggerBuffType::add_synthesis_exclusive_equipment_probability).ToInt();
    }
    if (level == lucky_level) {
        if (player.IsInBuffChance(TriggerBuffType::synthesis_yellow_equipment_give_gold)) {
            player.SetGold(player.gold() + lucky_gold);
        }
        for (const Equipment& item : items) {
            if (player.IsInBuffChance(
                    TriggerBuffType::synthesis_yellow_equipment_without_consuming_equipment)) {
                player.equipment_backpack.Add(item);
            }
        }
    }
    return FakeRandom::IsInRandom0_100(chance);
}

// What three of this item become; -1 nothing. The levels of a line follow one another.
int32_t MergeSame(PlayerInGameVO& player, std::span<const Equipment> items) {
    const bool is_better = Merge(player, items);
    const PlayerInBattleEquipmentVO& item = *items[0];
    const auto draw = [&](int32_t item_level) {
        return InGameShopManager::CreateBattleEquipmentConfigId(player.session_id, item_level);
    };
    if (item.level >= level_before_exclusive) return draw(EquipmentDraw::exclusive_level);
    if (!is_better) return item.equipment_config_id;
    const EquipmentConfigVO* next = ShopTable().TryGetEquipmentVOByID(item.equipment_config_id + 1);
    if (!next) return -1;
    if (next->is_special != 1) return next->id;
    if (!IsMode(player.game_mode, ModeFamily::gve | ModeFamily::endless)) return -1;
    const int32_t item_level = next->lv - 1;
    return Has(player.GetEquipPool(item_level), next->id) ? next->id : draw(item_level);
}

int32_t MergeLevel(PlayerInGameVO& player, std::span<const Equipment> items) {
    const int32_t better = Merge(player, items) ? 1 : 0;
    const int32_t item_level = std::min(items[0]->level - 1 + better, EquipmentDraw::exclusive_level);
    return InGameShopManager::CreateBattleEquipmentConfigId(player.session_id, item_level);
}

// Merges all of the list that are alike. The new items come when all are merged.
void MergeAll(const Actor& actor, const std::vector<int32_t>& smids,
              int32_t PlayerInBattleEquipmentVO::*alike,
              int32_t (*merge)(PlayerInGameVO& player, std::span<const Equipment> items)) {
    const std::vector<Equipment> listed = actor.vo->equipment_backpack.GetReadOnlyArray().FindAll(
        [&](const Equipment& item) { return Has(smids, item->smid); });
    std::vector<Equipment> made;
    ForEachAlike<merged_at_once>(listed, alike, [&](std::span<const Equipment> items) {
        // The highest ones become what is made for a hero. If nobody brings such a hero, they stay.
        if (items[0]->level >= level_before_exclusive &&
            !InGameShopManager::HasEquipment(*actor.vo, EquipmentDraw::exclusive_level))
            return;
        const Equipment item = InGameShopManager::CreatEqipment(merge(*actor.vo, items));
        if (item) made.push_back(item);
    });
    StatisticsManager& statistics = StatisticsManager::Instance();
    actor.vo->equipment_backpack.AddRange(made);
    for (const Equipment& item : made) {
        statistics.AddObtainEquip(actor.session_id, item->equipment_config_id);
    }
    statistics.AddSynthesisEquipCount(actor.session_id, static_cast<int32_t>(made.size()));
    actor.vo->RefreshEquipment();
    PlayMergeSound(actor);
}

// Smelting.

const EquipmentFormulaVO* FormulaOf(const PlayerInGameVO& player, int32_t formula_id) {
    return player.equip_formula_dict.ContainsKey(formula_id) ? ShopTable().GetEquipFormulaVO(formula_id)
                                                             : nullptr;
}

Refusal WhyNotSmelt(const Actor& actor, int32_t formula_id) {
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->EquipmentIsFull()) return Refusal::backpack_full;
    return FormulaOf(*actor.vo, formula_id) ? Refusal::none : Refusal::no_such_thing;
}

// Of the level of what was smelted, or with luck one better. Null without such an item.
Equipment Smelt(const PlayerInGameVO& player, const EquipmentFormulaVO& formula, int32_t level) {
    if (player.IsInBuffChance(TriggerBuffType::add_equip_smelt_level)) {
        const int32_t formula_level = *player.equip_formula_dict.TryGetRefValue(formula.id);
        const std::vector<int32_t>& levels =
            FieldOf(ShopTable().GetFormulaLvUpVO(formula_level), &FormulaLevelUpVO::need_equip_lv);
        level = std::min(level + 1, levels.empty() ? level : levels.back());
    }
    const EquipmentConfigVO* config = ShopTable().TryGetEquipmentVOByIndex(formula.index, level);
    return config ? InGameShopManager::CreatEqipment(config->id) : nullptr;
}

// Null without one.
Equipment FirstOf(const tolvi::FixedArray<Equipment>& items, int32_t config_id) {
    return items.Find([&](const Equipment& item) { return item->equipment_config_id == config_id; });
}

// Which items become one of this level, for each kind of the formula. An id of -1 stands for none.
std::vector<int32_t> IngredientsOf(const PlayerInGameVO& player, const EquipmentFormulaVO& formula,
                                   const EquipmentConfigVO& base, int32_t level) {
    std::vector<int32_t> ids;
    for (const int32_t kind : formula.equipment_index) {
        const EquipmentConfigVO* config = &base;
        if (kind != base.index) {
            config = ShopTable().TryGetEquipmentVOByIndex(kind,
                                                          player.GetSmeltEquipLevel(formula.id, kind, level));
        }
        ids.push_back(FieldOr(config, &EquipmentConfigVO::id, -1));
    }
    return ids;
}

void ShowSmelted(const Actor& actor, const PlayerInBattleEquipmentVO& item) {
    actor.vo->RefreshEquipment();
    actor.Tell(EVENT_DEFINE::SHOW_SMELT_RESULT, item.equipment_config_id);
}

// Heroes wear one smelted item of a kind, and no more than they have points for.
bool HasRoomFor(const PlayerInGameVO& player, const BasicHero& hero, const PlayerInBattleEquipmentVO& item) {
    const auto is_alike = [&](const Equipment& worn) { return worn->equip_index == item.equip_index; };
    return hero.equipment_backpack.GetReadOnlyArray().FindIndex(is_alike) == -1 &&
           Wearing::PointsOf(item.equipment_config_id, item.level) <= Wearing::FreePoints(player, hero);
}

}  // namespace

Refusal InGameShopManager::SellStoreEquipment(int32_t session_id, int32_t smid) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const Equipment item = TakeAway(actor, smid);
    if (!item) return Refusal::no_such_thing;
    actor.vo->SetGold(actor.vo->gold() + EquipmentPrices::Sale(*actor.vo, *item));
    actor.vo->RefreshEquipment();
    StatisticsManager::Instance().AddEquipSell(session_id, item->equipment_config_id);
    return Refusal::none;
}

Refusal InGameShopManager::PatchSellStoreEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids) {
    if (!Actor(session_id)) return Refusal::no_such_player;
    for (const int32_t smid : sell_ids) SellStoreEquipment(session_id, smid);
    return Refusal::none;
}

// Triggers hear nothing of items that are taken off for this, unlike for those of one level.
Refusal InGameShopManager::AutoSynthesisSameEquipment(int32_t session_id,
                                                      const std::vector<int32_t>& sell_ids) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    ForEachWorn(actor, sell_ids, [&](BasicHero& hero, const Equipment& item) {
        usual_wardrobe.TakeOff(hero, item);
        actor.vo->equipment_backpack.Add(item);
        actor.Raise(EVENT_DEFINE::REFRESH_EQUIP, hero);
    });
    MergeAll(actor, sell_ids, &PlayerInBattleEquipmentVO::equipment_config_id, MergeSame);
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIP_DRESS);
    return Refusal::none;
}

Refusal InGameShopManager::AutoSynthesisAllEquipment(int32_t session_id,
                                                     const std::vector<int32_t>& sell_ids) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    ForEachWorn(actor, sell_ids, [&](BasicHero& hero, const Equipment& item) {
        UnLoadEquipment(session_id, hero.SMID(), item->smid);
    });
    MergeAll(actor, sell_ids, &PlayerInBattleEquipmentVO::level, MergeLevel);
    return Refusal::none;
}

// Items that were taken off for it stay in the backpack when it is refused.
Refusal InGameShopManager::EquipSmelt(int32_t session_id, int32_t formula_id,
                                      const std::vector<int32_t>& equips) {
    const Actor actor(session_id);
    if (const Refusal refusal = WhyNotSmelt(actor, formula_id); refusal != Refusal::none) return refusal;
    const EquipmentFormulaVO& formula = *FormulaOf(*actor.vo, formula_id);
    auto& backpack = actor.vo->equipment_backpack;
    std::vector<Equipment> chosen;
    for (size_t pair = 0; pair + 1 < equips.size(); pair += 2) {
        UnLoadEquipment(session_id, equips[pair + 1], equips[pair]);
        const Equipment item = Wardrobe::Find(backpack, equips[pair]);
        if (item && !Has(chosen, item)) chosen.push_back(item);
    }
    const auto fits = [&](const Equipment& item) { return Has(formula.equipment_index, item->equip_index); };
    const auto fitting = static_cast<size_t>(std::count_if(chosen.begin(), chosen.end(), fits));
    if (chosen.empty() || fitting != formula.equipment_index.size()) return Refusal::no_ingredients;
    const auto lowest =
        std::min_element(chosen.begin(), chosen.end(),
                         [](const Equipment& a, const Equipment& b) { return a->level < b->level; });
    const Equipment made = Smelt(*actor.vo, formula, (*lowest)->level);
    if (!made) return Refusal::no_such_thing;
    backpack.Add(made);
    for (const Equipment& item : chosen) backpack.Remove(item);
    StatisticsManager::Instance().AddObtainEquip(session_id, made->equipment_config_id);
    StatisticsManager::Instance().AddSmeltFormula(session_id, formula_id);
    ShowSmelted(actor, *made);
    return Refusal::none;
}

// What was taken by then is lost when the hero, or the item that it would become, isn't there.
Refusal InGameShopManager::AutoEquipSmelt(int32_t session_id, int32_t equipment_config_id, int32_t formula_id,
                                          int32_t hero_smid) {
    const Actor actor(session_id);
    if (const Refusal refusal = WhyNotSmelt(actor, formula_id); refusal != Refusal::none) return refusal;
    const EquipmentFormulaVO& formula = *FormulaOf(*actor.vo, formula_id);
    const EquipmentConfigVO* base = ShopTable().TryGetEquipmentVOByID(equipment_config_id);
    const int32_t level =
        base ? actor.vo->GetSmeltFormulaLevel(equipment_config_id, formula_id, base->lv) : -1;
    if (level == -1) return Refusal::no_ingredients;

    auto& backpack = actor.vo->equipment_backpack;
    const auto items = backpack.GetReadOnlyArray();
    const bool is_worn = hero_smid != -1;
    const Shared<BasicHero> hero = is_worn ? actor.OwnHero(hero_smid) : nullptr;
    const Equipment named =
        FirstOf(hero ? hero->equipment_backpack.GetReadOnlyArray() : items, equipment_config_id);
    if (!named && (hero || !is_worn)) return Refusal::no_ingredients;
    for (const int32_t config_id : IngredientsOf(*actor.vo, formula, *base, level)) {
        if (!is_worn || config_id != equipment_config_id) {
            backpack.Remove(FirstOf(items, config_id));
        } else if (hero) {
            usual_wardrobe.TakeOff(*hero, named);
            actor.Raise(EVENT_DEFINE::REFRESH_EQUIP, *hero);
        } else {
            return actor.WhyNotOwn(hero_smid);
        }
    }
    const Equipment made = Smelt(*actor.vo, formula, level);
    if (!made) return Refusal::no_such_thing;
    if (hero && HasRoomFor(*actor.vo, *hero, *made)) {
        usual_wardrobe.PutOn(actor, *hero, made, *usual_wardrobe.trigger(made->equipment_config_id));
        actor.Raise(EVENT_DEFINE::REFRESH_EQUIP, *hero);
    } else {
        backpack.Add(made);
    }
    StatisticsManager::Instance().AddSmeltFormula(session_id, formula_id);
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIP_DRESS);
    ShowSmelted(actor, *made);
    return Refusal::none;
}

int32_t InGameShopManager::CreateBattleSmeltEquipmentConfigId(int32_t item_level) {
    const int32_t* config_id = DrawOne(ShopTable().GetSmeltGachaItemList(item_level));
    return config_id ? *config_id : -1;
}

Refusal InGameShopManager::UpdateEquipRecast(int32_t session_id, int32_t equip_smid,
                                             int32_t equip_recast_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->EquipmentIsFull()) return Refusal::backpack_full;
    const Equipment made = actor.vo->GetRecastEquipment(equip_recast_id);
    if (!made || equip_smid != actor.vo->recast_equipment) return Refusal::not_on_offer;
    const int32_t place = Wardrobe::PlaceOf(actor.vo->equipment_backpack, equip_smid);
    if (place == -1) return Refusal::no_such_thing;
    actor.vo->equipment_backpack.RemoveAt(place);
    actor.vo->equipment_backpack.Add(made);
    actor.vo->equipment_recast_list.Clear();
    StatisticsManager::Instance().AddObtainEquip(session_id, made->equipment_config_id);
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow equipment_merge_rows[] = {
    {command::sell_equipment, (coop | versus | pve) & ~bsyz, cmd<&InGameShopManager::SellStoreEquipment>},
    {command::batch_sell_equipment, coop | versus | pve, cmd<&InGameShopManager::PatchSellStoreEquipment>},
    {command::equip_recast_select, coop | versus | pve, cmd<&InGameShopManager::UpdateEquipRecast>},
    {command::equipment_smelt, gve | endless | raid | prologue | pve, cmd<&InGameShopManager::EquipSmelt>},
    {command::auto_equipment_smelt, gve | endless | raid | prologue | pve,
     cmd<&InGameShopManager::AutoEquipSmelt>},
    {command::auto_synthesis_equipment, coop | versus | pve,
     cmd<&InGameShopManager::AutoSynthesisAllEquipment>},
    {command::auto_synthesis_same_equipment, coop | versus | pve,
     cmd<&InGameShopManager::AutoSynthesisSameEquipment>},
};
extern const CommandRows equipment_merge = equipment_merge_rows;

}  // namespace command_rows

}  // namespace game
