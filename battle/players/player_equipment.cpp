/*
 * Answers what a player's equipment can be smelted, merged or recast into, and creates the items
 * that a perk gives. The smelting questions look at the backpack alone and depend on the player's
 * level in the formula, while those about merging also reach the items worn by heroes on the
 * field, through ForEachNamed. Apart from CreatEquipsByHykes, which adds to hykes_equip, the
 * methods leave the player's items as they are.
 */
#include <algorithm>
#include <array>

#include "base/fake_random.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/show.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"

// What the equipment of a player is good for, on the heroes and in the backpack.
namespace game {

namespace {

// Also sizes the count per level in CanAutoSynthesisAllEquipment.
constexpr int32_t highest_level = 6;
// Means that nothing fits. It has to lie above every real level, because GetSmeltEquipLevel starts
// its search for the minimum from it.
constexpr int32_t no_level = 999;

// Calls `use` for all items of a list that are in the backpack or on a hero, in this order.
template <class Use>
void ForEachNamed(const PlayerInGameVO& player, const std::vector<int32_t>& smids, const Use& use) {
    // The loop runs over the items and not over the names, so an smid named twice is used once and
    // an unknown one is passed over.
    const auto look_through = [&](const tolvi::ConcurrentList<Equipment>& items) {
        for (const Equipment& item : items.GetReadOnlyArray()) {
            if (Has(smids, item->smid)) use(*item);
        }
    };
    look_through(player.equipment_backpack);
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero) look_through(hero->equipment_backpack);
    }
}

// Levels of items that the player's formula takes.
const std::vector<int32_t>& LevelsFor(const PlayerInGameVO& player, int32_t formula_id) {
    // A formula that the player has no entry for counts as level 0.
    const tolvi::Cell<int32_t>* level = player.equip_formula_dict.TryGetRefValue(formula_id);
    return FieldOf(ShopConfigManager::Instance().GetFormulaLvUpVO(level ? level->Get() : 0),
                   &FormulaLevelUpVO::need_equip_lv);
}

}  // namespace

const std::vector<int32_t>& PlayerInGameVO::GetEquipPool(int32_t item_level) const {
    return BattleConfigManager::Instance().GetGachaItemList(item_level);
}

void PlayerInGameVO::RefreshEquipment() const {
    Show(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK(session_id));
    RefreshScreen();
}

// The perk tells behind its second argument how likely each level is.
void PlayerInGameVO::CreatEquipsByHykes(int32_t hykes_id) {
    const std::vector<int32_t>& args =
        FieldOf(HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id), &HykesDataVO::args);
    if (args.size() < 2) return;
    // args[1] is the chance in percent of a second item; args[0] plays no part here.
    const int32_t count = tolvi::FakeRandom::IsInRandom0_100(args[1]) ? 2 : 1;
    for (int32_t i = 0; i < count; ++i) {
        const int32_t item_level = DrawPlace(std::span(args).subspan(2));
        const Equipment item = InGameShopManager::CreatEqipment(DrawEquipment(
            GetEquipPool(item_level),
            {.game_mode = game_mode, .item_level = item_level, .modes_with_cards = ModeFamily::with_cards}));
        if (!item) {
            engine::LogError("PlayerInGameVO.CreatEquipsByHykes ERROR ", hykes_id);
            // A failed draw costs that item only; the loop still tries the next one.
            continue;
        }
        hykes_equip.Add(item);
        RefreshScreen();
    }
}

// Finds the highest level, from `level` downwards, at which the backpack holds an item for each
// kind the formula needs, or -1. The item in hand covers its own kind without being looked up. Say
// kinds 2 and 5 are needed, the item is of kind 2, and the backpack has kind 5 at level 3: asked
// for 4, the search fails there and returns 3, if the formula takes level 3.
int32_t PlayerInGameVO::GetSmeltFormulaLevel(int32_t equip_config_id, int32_t formula_id,
                                             int32_t level) const {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const EquipmentConfigVO* equip = table.TryGetEquipmentVOByID(equip_config_id);
    if (!equip) engine::LogError("PlayerInGameVO.GetSmeltFormulaLevel ERROR ", equip_config_id);
    // With an unknown item the search goes on with kind -1, so the backpack has to supply the
    // kinds by itself.
    const int32_t own_kind = FieldOr(equip, &EquipmentConfigVO::index, -1);
    const std::vector<int32_t>& levels = LevelsFor(*this, formula_id);
    const std::vector<int32_t>& kinds =
        FieldOf(table.GetEquipFormulaVO(formula_id), &EquipmentFormulaVO::equipment_index);
    const auto items = equipment_backpack.GetReadOnlyArray();
    const auto is_fed = [&](int32_t kind) {
        return kind == own_kind || items.FindIndex([&](const Equipment& item) {
            return item->equip_index == kind && item->level >= level && Has(levels, item->level);
        }) != -1;
    };
    // The search ends at the first level of the formula's lowest stage, not of the player's own
    // stage.
    const int32_t lowest = ItemAt(FieldOf(table.GetFormulaLvUpVO(0), &FormulaLevelUpVO::need_equip_lv), 0);
    while (level >= lowest && !std::all_of(kinds.begin(), kinds.end(), is_fed)) --level;
    return level >= lowest ? level : -1;
}

// Prefers the cheapest item: with a least_level of 3, levels 3 to 5 allowed and items of levels 5,
// 4 and 2, the result is 4. Callers must check for no_level.
int32_t PlayerInGameVO::GetSmeltEquipLevel(int32_t formula_id, int32_t equip_index,
                                           int32_t least_level) const {
    const std::vector<int32_t>& levels = LevelsFor(*this, formula_id);
    int32_t lowest = no_level;
    for (const Equipment& item : equipment_backpack.GetReadOnlyArray()) {
        const bool fits =
            item->equip_index == equip_index && item->level >= least_level && Has(levels, item->level);
        if (fits) lowest = std::min(lowest, item->level);
    }
    return lowest;
}

// Returns how many items can go into merges of three of the same level, not how many merges there
// are. Seven items of level 1 and two of level 2 give 6 + 0 = 6. What the merges yield is not
// counted again.
int32_t PlayerInGameVO::CanAutoSynthesisAllEquipment(const std::vector<int32_t>& equip_smids) const {
    std::array<int32_t, highest_level + 1> by_level{};
    ForEachNamed(*this, equip_smids, [&](const PlayerInBattleEquipmentVO& item) {
        // Keeps the index inside the array; items of other levels are left out.
        if (item.level >= 1 && item.level <= highest_level) ++by_level[static_cast<size_t>(item.level)];
    });
    int32_t merged = 0;
    for (const int32_t count : by_level) merged += count - count % 3;
    return merged;
}

bool PlayerInGameVO::IsSameEquip(const std::vector<int32_t>& equip_smids) const {
    int32_t config_id = 0;
    bool is_same = true;
    ForEachNamed(*this, equip_smids, [&](const PlayerInBattleEquipmentVO& item) {
        // 0 stands for no item seen yet, so the first item found sets the id that the others must
        // match.
        if (config_id == 0) config_id = item.equipment_config_id;
        is_same = is_same && item.equipment_config_id == config_id;
    });
    return is_same && equip_smids.size() > 2;
}

Equipment PlayerInGameVO::GetRecastEquipment(int32_t equip_smid) const {
    return equipment_recast_list.GetReadOnlyArray().Find(
        [&](const Equipment& item) { return item->smid == equip_smid; });
}

int32_t PlayerInGameVO::GetHykesTriggerSmid(int32_t hykes_id) const {
    const tolvi::Cell<int32_t>* trigger = hykes_trigger_smid.TryGetRefValue(hykes_id);
    return trigger ? trigger->Get() : -1;
}

}  // namespace game
