#include "ui/battle/making/equipment_merge.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/trigger_buff_type.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/making/synthesis_result_show_ui.h"

namespace game {

namespace {

constexpr int32_t red_level = 5;

std::vector<int32_t> SmidsOf(const std::vector<Equipment>& items) {
    std::vector<int32_t> smids;
    for (const Equipment& item : items) smids.push_back(item->smid);
    return smids;
}

}  // namespace

// ---- what comes of it

SynthesisOutcome SynthesisOutcome::Of(const PlayerInGameVO& me, const std::vector<Equipment>& items) {
    const std::vector<int32_t> smids = SmidsOf(items);
    SynthesisOutcome outcome{.merged = me.CanAutoSynthesisAllEquipment(smids)};
    // Others may be chosen, too, and are left over.
    const auto is_merged = [&items](const Equipment& item) {
        return std::ranges::count(items, item->level, &PlayerInBattleEquipmentVO::level) >= 3;
    };
    const auto first = std::ranges::find_if(items, is_merged);
    if (outcome.merged == 0 || first == items.end()) return {};
    const ShopConfigManager& table = ShopConfigManager::Instance();
    outcome.are_same = me.IsSameEquip(smids);
    outcome.level = (*first)->level;
    outcome.chance = table.GetEquipmentSynthesisProbability(outcome.level);
    if (outcome.level == red_level) {
        // Three of a kind always become one that is made for a single hero.
        outcome.chance =
            outcome.are_same
                ? 100
                : outcome.chance +
                      me.GetBuffValue(TriggerBuffType::add_synthesis_exclusive_equipment_probability).ToInt();
    }
    if (outcome.are_same && outcome.level < red_level) {
        // The levels of a line of equipment have ids that follow one another.
        const EquipmentConfigVO* next = table.TryGetEquipmentVOByID(items[0]->equipment_config_id + 1);
        if (!next) return {};
        // Special ones come only in some modes, and may become another one of their level. Elsewhere the
        // three would be gone for nothing.
        const bool is_special = next->is_special == 1;
        const std::vector<int32_t>& pool = me.GetEquipPool(next->lv - 1);
        const bool has_special = IsMode(me.game_mode, ModeFamily::gve | ModeFamily::endless) && !pool.empty();
        if (is_special && !has_special) return {};
        if (!is_special || Has(pool, next->id)) outcome.equip_id = next->id;
        return outcome;
    }
    // Nothing comes of it either when the battle has no equipment of that level.
    const bool has_better = std::ranges::all_of(
        items, [&](const Equipment& item) { return !is_merged(item) || IsThereAbove(me, item->level); });
    return has_better ? outcome : SynthesisOutcome();
}

bool SynthesisOutcome::IsThereAbove(const PlayerInGameVO& me, int32_t level) {
    return InGameShopManager::HasEquipment(me, std::min(level, EquipmentDraw::exclusive_level));
}

// ---- how it's done

void EquipmentMerge::Ask(const engine::Widget<MainConfirmUI>& question, const std::vector<Equipment>& items,
                         const engine::Callback<void()>& forget) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    question->ShowConfirm(
        TextOf("SYSTEM_TIPS_552", {engine::Concat(SynthesisOutcome::Of(*me, items).merged)}),
        [this, items, forget] {
            Merge(items);
            forget();
        },
        TextOf("EQUIPMENT_MERGE"));
}

void EquipmentMerge::Merge(const std::vector<Equipment>& items) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const SynthesisOutcome outcome = me ? SynthesisOutcome::Of(*me, items) : SynthesisOutcome();
    if (outcome.merged == 0) return;
    const auto merge =
        outcome.are_same ? command::auto_synthesis_same_equipment : command::auto_synthesis_equipment;
    if (!SendCommand(merge, SmidsOf(items))) return;
    merged_level_ = outcome.level;
    latest_smid_ = 0;
    for (const Equipment& item : me->equipment_backpack.GetReadOnlyArray())
        latest_smid_ = std::max(latest_smid_, item->smid);
}

// Finds the new items by their numbers: later ones are higher.
void EquipmentMerge::ShowMade(const PlayerInGameVO& me) {
    Equipment best;
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) {
        const bool is_new = merged_level_ > 0 && item->smid > latest_smid_;
        if (is_new && (!best || SortedEquip(item, best))) best = item;
    }
    if (!best) return;
    EQUIPMENT_MADE.Raise(EquipmentLook::Of(*best),
                         best->level > merged_level_ ? Making::Better : Making::Alike);
    merged_level_ = 0;
}

}  // namespace game
