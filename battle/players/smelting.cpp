/*
 * Works out what a player can smelt from the items in the backpack and on the heroes in battle,
 * and turns a choice into a command. CanComposeFormulaList goes through the formulas that the
 * player knows: ItemsFrom gathers the items once, then a FormulaCandidates for each formula tries
 * its levels. With starts from one item instead and asks the player object which level comes out.
 * Both fill SmeltSynthesisInfo, and CommandFor tells the two kinds apart by whether base.item is
 * set.
 */
#include "battle/players/smelting.h"

#include <algorithm>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

namespace {

using Infos = std::vector<SynthesisEquipInfo>;

// What may be smelted at all: first what nobody wears, the best first.
Infos ItemsFrom(const PlayerInGameVO& me, int32_t least_level) {
    Infos items;
    const auto add = [&](const Equipment& item, int32_t hero_smid) {
        if (item->level >= least_level) items.push_back({item, hero_smid});
    };
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) add(item, -1);
    // Sorted before the worn items are added, so these stay behind the whole backpack whatever
    // their level. FormulaCandidates takes the first match of a kind, so at equal level a backpack
    // item goes before one that a hero wears.
    std::stable_sort(items.begin(), items.end(),
                     [](const SynthesisEquipInfo& a, const SynthesisEquipInfo& b) {
                         return a.item->level > b.item->level;
                     });
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray()) add(item, smid);
    }
    return items;
}

bool HasKind(const Infos& infos, int32_t kind) {
    return std::any_of(infos.begin(), infos.end(),
                       [&](const SynthesisEquipInfo& info) { return info.item->equip_index == kind; });
}

// Of one formula, for each level that it can make.
class FormulaCandidates {
  public:
    // Goes from the highest level down, because used_ must already hold the better items when a
    // lower level looks for something to fill in with. The formula and the items are kept by
    // reference and must outlive this object.
    FormulaCandidates(const EquipmentFormulaVO& formula, const Infos& items, int32_t highest, int32_t lowest)
        : formula_(formula), items_(items), lowest_(lowest) {
        for (int32_t level = highest; level >= lowest; --level) Add(level);
        // Whoever can make one needn't see levels for which only better items would be used up.
        if (std::none_of(made_.begin(), made_.end(), [](const auto& info) { return info.is_can_synthesis; }))
            return;
        // Say the formula takes kinds 1 and 2, and there is kind 1 at level 3 and kind 2 at level
        // 2. Level 3 lists one item and is incomplete; level 2 borrows it and is complete. The
        // entry for level 3 then goes, as its only item is in lent_. An incomplete entry with even
        // one item that was not lent stays.
        std::erase_if(made_, [&](const SmeltSynthesisInfo& info) {
            return !info.is_can_synthesis &&
                   std::all_of(info.equip_list.begin(), info.equip_list.end(), [&](const auto& piece) {
                       return std::find(lent_.begin(), lent_.end(), piece) != lent_.end();
                   });
        });
    }

    const std::vector<SmeltSynthesisInfo>& All() const { return made_; }

  private:
    void Add(int32_t level) {
        const EquipmentConfigVO* product =
            ShopConfigManager::Instance().TryGetEquipmentVOByIndex(formula_.index, level);
        // Without a product at this level its items are not marked as used either, so lower levels
        // can't borrow them.
        if (!product) return;
        SmeltSynthesisInfo info{.equip_config_id = product->id, .formula_id = formula_.id, .equip_list = {}};
        const auto is_taken = [&](const SynthesisEquipInfo& piece) {
            return std::find(used_.begin(), used_.end(), piece) != used_.end();
        };
        for (const SynthesisEquipInfo& piece : items_) {
            if (piece.item->level != level || !IsWanted(piece, info) || is_taken(piece)) continue;
            info.equip_list.push_back(piece);
            used_.push_back(piece);
        }
        // A level with no item of its own gets no entry, even if better ones could fill it. Only
        // when no level had any does the lowest one leave an empty entry, so that the formula
        // still shows up.
        if (info.equip_list.empty() && (level != lowest_ || !used_.empty())) return;
        if (!info.equip_list.empty()) {
            // This also meets the items just taken at this level, but IsWanted turns them down
            // since their kind is listed. Higher levels come first in used_, so the best item of a
            // missing kind is borrowed, and it may be lent to several levels.
            for (const SynthesisEquipInfo& better : used_) {
                if (!IsWanted(better, info)) continue;
                info.equip_list.push_back(better);
                lent_.push_back(better);
            }
        }
        // Counting is enough because the list holds only wanted kinds, each once. It relies on the
        // formula not naming a kind twice.
        info.is_can_synthesis = info.equip_list.size() == formula_.equipment_index.size();
        made_.push_back(std::move(info));
    }
    bool IsWanted(const SynthesisEquipInfo& piece, const SmeltSynthesisInfo& info) const {
        const auto& kinds = formula_.equipment_index;
        return std::find(kinds.begin(), kinds.end(), piece.item->equip_index) != kinds.end() &&
               !HasKind(info.equip_list, piece.item->equip_index);
    }

    const EquipmentFormulaVO& formula_;
    const Infos& items_;
    const int32_t lowest_;
    Infos used_, lent_;  // to lower levels
    std::vector<SmeltSynthesisInfo> made_;
};

// Where the settings name the levels that have it, and the wave from which on.
constexpr struct {
    // A mask for IsMode; OpensAt goes by the first row that matches.
    uint32_t modes;
    SYSTEMCONFIG_ID levels, wave;
} offers[] = {
    {ModeFamily::gve, SYSTEMCONFIG_ID::GVE_SMELT_OPEN_LEVEL, SYSTEMCONFIG_ID::GVE_SMELT_OPEN_WAVE},
    {ModeFamily::endless, SYSTEMCONFIG_ID::ENDLESS_SMELT_OPEN_LEVEL,
     SYSTEMCONFIG_ID::ENDLESS_SMELT_OPEN_WAVE},
    {ModeFamily::raid, SYSTEMCONFIG_ID::RAID_SMELT_OPEN_LEVEL, SYSTEMCONFIG_ID::RAID_SMELT_OPEN_WAVE},
};

}  // namespace

// Nothing means closed, while 0 means open from the start, so test for a value and not for zero.
std::optional<int32_t> Smelting::OpensAt(const BattleUserDB& battle) {
    const auto setting = [](SYSTEMCONFIG_ID id) {
        return SystemConfigManager::Instance().GetSystemVOByIndex(id);
    };
    constexpr int32_t from_the_start = 0;
    const GameMode mode = battle.current_game_mode;
    if (mode == GameMode::train || mode == GameMode::endless_train) return from_the_start;
    if (battle.is_pve()) {
        const bool is_open = FieldOf(setting(SYSTEMCONFIG_ID::PVE_SMELT_IS_OPEN), &SystemVO::intvalue) == 1;
        return is_open ? std::optional(from_the_start) : std::nullopt;
    }
    for (const auto& offer : offers) {
        if (!IsMode(mode, offer.modes)) continue;
        const std::vector<int32_t>& levels = FieldOf(setting(offer.levels), &SystemVO::param);
        // The first matching family decides, and later rows are not tried. If its setting lists
        // levels 3 and 5, level 4 gets nothing and level 5 gets the wave.
        if (std::find(levels.begin(), levels.end(), battle.battle_level) == levels.end()) return std::nullopt;
        return FieldOf(setting(offer.wave), &SystemVO::intvalue);
    }
    return std::nullopt;
}

int32_t Smelting::PointsOfHeroes(const PlayerInGameVO& me) {
    return ShopConfigManager::Instance().GetFormulaSlotNum(me.gve_hero_all_quality_level) +
           me.GetBuffValue(TriggerBuffType::change_formula_slot_num).ToInt();
}

std::vector<SmeltSynthesisInfo> Smelting::CanComposeFormulaList(const PlayerInGameVO& me) {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const auto levels_of = [&](int32_t formula_level) -> const std::vector<int32_t>& {
        return FieldOf(table.GetFormulaLvUpVO(formula_level), &FormulaLevelUpVO::need_equip_lv);
    };
    std::vector<SmeltSynthesisInfo> all;
    if (me.equip_formula_dict.Count() == 0) return all;
    if (levels_of(0).empty()) return all;
    // The front counts as lowest and the back as highest, so need_equip_lv must be in rising
    // order. With 2, 3 at formula level 0 and 2, 3, 4 at the formula's own level, 4, 3 and 2 are
    // tried.
    const int32_t lowest = levels_of(0).front();
    const Infos items = ItemsFrom(me, lowest);
    for (const int32_t id : table.GetEquipmentFormulaList()) {
        const auto* formula_level = me.equip_formula_dict.TryGetRefValue(id);
        const EquipmentFormulaVO* formula = table.GetEquipFormulaVO(id);
        if (!formula || !formula_level || levels_of(formula_level->Get()).empty()) continue;
        const FormulaCandidates made(*formula, items, levels_of(formula_level->Get()).back(), lowest);
        all.insert(all.end(), made.All().begin(), made.All().end());
    }
    // What can be made comes first, then the better.
    std::stable_sort(all.begin(), all.end(), [&](const SmeltSynthesisInfo& a, const SmeltSynthesisInfo& b) {
        const auto worth = [&](const SmeltSynthesisInfo& info) {
            // Must stay above every equipment level. All that can be made tie at 100, so the
            // stable sort leaves them in the table's order of formulas, the highest level first
            // within each.
            constexpr int32_t complete = 100;
            return info.is_can_synthesis
                       ? complete
                       : FieldOf(table.TryGetEquipmentVOByID(info.equip_config_id), &EquipmentConfigVO::lv);
        };
        return worth(a) > worth(b);
    });
    return all;
}

std::vector<SmeltSynthesisInfo> Smelting::With(const PlayerInGameVO& me, const SynthesisEquipInfo& base) {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    // The base must have an item; it is not tested for null here.
    const PlayerInBattleEquipmentVO& item = *base.item;
    const std::vector<int32_t>& levels = FieldOf(table.GetFormulaLvUpVO(0), &FormulaLevelUpVO::need_equip_lv);
    std::vector<SmeltSynthesisInfo> all;
    if (levels.empty() || item.level < levels.front()) return all;
    for (const int32_t id : table.GetSmeltFormula(item.equip_index)) {
        const EquipmentFormulaVO* formula = table.GetEquipFormulaVO(id);
        const int32_t possible = me.GetSmeltFormulaLevel(item.equipment_config_id, id, item.level);
        // When nothing can be made, the product of the item's own level is shown instead, marked
        // as not possible. For an item of level 3, an answer of 4 shows the product of level 4,
        // and -1 that of level 3.
        const int32_t level = possible == -1 ? item.level : possible;
        const EquipmentConfigVO* product =
            formula ? table.TryGetEquipmentVOByIndex(formula->index, level) : nullptr;
        if (!product) continue;
        SmeltSynthesisInfo info{.equip_config_id = product->id,
                                .formula_id = id,
                                .equip_list = {base},
                                .is_can_synthesis = possible != -1 && me.equip_formula_dict.ContainsKey(id),
                                .base = base};
        for (const int32_t kind : formula->equipment_index) {
            // The base item already stands for its kind.
            if (kind == item.equip_index) continue;
            const int32_t best = me.GetSmeltEquipLevel(id, kind, level);
            const Equipment piece = me.equipment_backpack.GetReadOnlyArray().Find(
                [&](const Equipment& other) { return other->equip_index == kind && other->level == best; });
            // A kind that the backpack lacks at that level is just left out of the list. The entry
            // remains, since is_can_synthesis was settled above without counting pieces.
            if (piece) info.equip_list.push_back({piece});
        }
        all.push_back(std::move(info));
    }
    // Goes by knowing the formula, not by is_can_synthesis: a known one that can't be made yet
    // still comes before the unknown ones. Within both groups the table's order stays.
    std::stable_partition(all.begin(), all.end(), [&](const SmeltSynthesisInfo& info) {
        return me.equip_formula_dict.ContainsKey(info.formula_id);
    });
    return all;
}

D2D_CommondVO Smelting::CommandFor(const SmeltSynthesisInfo& info) {
    // The other pieces in equip_list are not part of this command.
    if (info.base.item) {
        return command::auto_equipment_smelt(info.base.item->equipment_config_id, info.formula_id,
                                             info.base.hero_smid);
    }
    // A flat list of pairs: item 7 from the backpack and item 9 worn by hero 40 give 7, -1, 9, 40.
    std::vector<int32_t> smids_and_heroes;
    for (const SynthesisEquipInfo& piece : info.equip_list)
        smids_and_heroes.insert(smids_and_heroes.end(), {piece.item->smid, piece.hero_smid});
    return command::equipment_smelt(info.formula_id, smids_and_heroes);
}

}  // namespace game
