#include "ui/battle/making/equip_synthesis_ui.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/trigger_buff_type.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"

namespace game {

using engine::Concat;
using engine::Shared;

FIELDS(EquipSynthesisUI, level_filter, equipSynthesisGridAdapter, equipmentDescUI, hint_text,
       txt_synthesis_success_pro, btn_choose_all, btn_share, synthesis_button);

namespace {

constexpr int32_t precious_level = 5;   // never chosen together with others
constexpr int32_t exclusive_level = 5;  // counted from 0, as those of what the battle draws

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
    if (outcome.level == precious_level) {
        // Three of a kind always become one that is made for a single hero.
        outcome.chance =
            outcome.are_same
                ? 100
                : outcome.chance +
                      me.GetBuffValue(TriggerBuffType::add_synthesis_exclusive_equipment_probability).ToInt();
    }
    if (outcome.are_same && outcome.level < precious_level) {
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
    const bool has_better = std::ranges::all_of(items, [&](const Equipment& item) {
        return !is_merged(item) || !me.GetEquipPool(std::min(item->level, exclusive_level)).empty();
    });
    return has_better ? outcome : SynthesisOutcome();
}

// ---- all of them

void EquipSynthesisUI::OnShow() {
    chosen_.clear();
    chooses_next_ = true;
    equipSynthesisGridAdapter->SetNormalizedPosition(1);
    merged_level_ = 0;
    level_filter->SetLevel(0);
    OwnPlayerView::OnShow();
    Listen(EVENT_DEFINE::COMMAND_REFUSED, engine::Callback<void(FrameSyncActionType, Refusal)>(
                                              [this](FrameSyncActionType, Refusal) { merged_level_ = 0; }));
    Listen(level_filter, Bind<&EquipSynthesisUI::FilterChanged>(this));
    Listen(btn_choose_all, Bind<&EquipSynthesisUI::ChooseAll>(this));
    Listen(btn_share, Bind<&EquipSynthesisUI::ShareEquip>(this));
    Listen(synthesis_button, Bind<&EquipSynthesisUI::AskToMerge>(this));
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_EQUIP_SYNTHESIS(own), Bind<&EquipSynthesisUI::SynthesisFinish>(this));
    Listen(EVENT_DEFINE::SHOW_SYNTHESIS_RESULT(own), Bind<&EquipSynthesisUI::ShowSynthesisResult>());
}

void EquipSynthesisUI::SynthesisFinish(int32_t) {
    chosen_.clear();
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void EquipSynthesisUI::ShowSynthesisResult(int32_t equip_config_id, bool is_success) {
    EQUIPMENT_MADE.Raise(EquipmentLook::OfConfig(equip_config_id),
                         is_success ? Making::Better : Making::Alike);
}

void EquipSynthesisUI::Refresh(const PlayerInGameVO& me) {
    all_.clear();
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const auto add = [&](const Equipment& item, int32_t hero_smid) {
        const bool can_merge = !table.IsSmeltEquip(item->equipment_config_id);
        if (can_merge && level_filter->Shows(item->level)) all_.push_back({item, hero_smid});
    };
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) add(item, -1);
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray()) add(item, smid);
    }
    std::stable_sort(all_.begin(), all_.end(), [](const SynthesisEquipInfo& a, const SynthesisEquipInfo& b) {
        return (a.hero_smid == -1) != (b.hero_smid == -1) ? a.hero_smid == -1
                                                          : IsSortedBefore(a.item, b.item);
    });
    ForgetAllBut(all_);
    if (chosen_.empty() && std::exchange(chooses_next_, false)) ChooseThreeAlike();
    FillLater(equipSynthesisGridAdapter, [this] { equipSynthesisGridAdapter->SetItems(all_); });
    ShowMade(me);
    ShowOutcome(me);
}

// Finds the new items by their numbers: later ones are higher.
void EquipSynthesisUI::ShowMade(const PlayerInGameVO& me) {
    Equipment best;
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) {
        const bool is_new = merged_level_ > 0 && item->smid > latest_smid_;
        if (is_new && (!best || IsSortedBefore(item, best))) best = item;
    }
    if (!best) return;
    EQUIPMENT_MADE.Raise(EquipmentLook::Of(*best),
                         best->level > merged_level_ ? Making::Better : Making::Alike);
    merged_level_ = 0;
}

void EquipSynthesisUI::ShowOutcome(const PlayerInGameVO& me) {
    const SynthesisOutcome outcome = SynthesisOutcome::Of(me, chosen_);
    synthesis_button->SetLabel(outcome.merged == 0
                                   ? TextOf("EQUIPMENT_MERGE")
                                   : TextOf("EQUIPMENT_MERGE_COUNT", {Concat(outcome.merged)}));
    synthesis_button->SetInteractable(outcome.merged > 0);
    btn_share.SetActive(Mates::CanShare());
    btn_share->SetInteractable(!ChosenInBackpack().empty());
    hint_text.SetActive(outcome.equip_id == -1);
    hint_text->SetValue(outcome.merged == 0 ? TextOf("EQUIPMENT_MERGE_HINT")
                                            : TextOf("EQUIPMENT_MERGE_LEVEL"));
    txt_synthesis_success_pro->SetValue(outcome.merged == 0 ? ""
                                        : outcome.chance >= 100
                                            ? TextOf("EQUIPMENT_MERGE_SURE")
                                            : TextOf("EQUIPMENT_MERGE_CHANCE", {Concat(outcome.chance)}));
    if (outcome.equip_id == -1) return equipmentDescUI->Close();
    equipmentDescUI->SetData(outcome.equip_id);
}

bool EquipSynthesisUI::IsLocked(const Equipment& item) const {
    const BattleHud* hud = BattleHud::Current();
    return hud && hud->equipment_big_bp_ui && hud->equipment_big_bp_ui->IsLocked(*item);
}

void EquipSynthesisUI::FilterChanged() {
    chosen_.clear();
    equipSynthesisGridAdapter->SetNormalizedPosition(1);
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void EquipSynthesisUI::ChooseAll() {
    chosen_.clear();
    for (const SynthesisEquipInfo& info : all_) {
        const bool is_meant = level_filter->level() != 0 || info.item->level < precious_level;
        if (info.hero_smid == -1 && is_meant && !IsLocked(info.item)) chosen_.push_back(info.item);
    }
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

// Chooses three of a kind among the cheapest items that nobody wears.
void EquipSynthesisUI::ChooseThreeAlike() {
    std::map<std::pair<int32_t, int32_t>, std::vector<Equipment>> groups;  // by level and kind
    for (const SynthesisEquipInfo& info : all_) {
        const bool is_kept = info.item->level >= precious_level || IsLocked(info.item);
        if (info.hero_smid != -1 || is_kept) continue;
        groups[{info.item->level, info.item->equipment_config_id}].push_back(info.item);
    }
    const auto found = std::find_if(groups.begin(), groups.end(),
                                    [](const auto& group) { return group.second.size() >= 3; });
    if (found != groups.end()) chosen_.assign(found->second.begin(), found->second.begin() + 3);
}

std::vector<Equipment> EquipSynthesisUI::ChosenInBackpack() const {
    std::vector<Equipment> items;
    for (const Equipment& item : chosen_) {
        const bool is_worn = std::any_of(all_.begin(), all_.end(), [&](const SynthesisEquipInfo& info) {
            return info.item == item && info.hero_smid != -1;
        });
        if (!is_worn) items.push_back(item);
    }
    return items;
}

void EquipSynthesisUI::ShareEquip() {
    if (!Mates::Share(ChosenInBackpack())) return;
    chosen_.clear();
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

// Asks first, as items that heroes wear may be among them.
void EquipSynthesisUI::AskToMerge() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud) return;
    const int32_t merged = SynthesisOutcome::Of(*me, chosen_).merged;
    hud->equipSynthesisMainUI->autoSynthesisEquipmentUI->ShowConfirm(
        TextOf("SYSTEM_TIPS_552", {Concat(merged)}), Bind<&EquipSynthesisUI::Merge>(this),
        TextOf("EQUIPMENT_MERGE"));
}

void EquipSynthesisUI::Merge() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const SynthesisOutcome outcome = me ? SynthesisOutcome::Of(*me, chosen_) : SynthesisOutcome();
    if (outcome.merged == 0) return;
    const auto merge =
        outcome.are_same ? command::auto_synthesis_same_equipment : command::auto_synthesis_equipment;
    if (!SendCommand(merge, SmidsOf(chosen_))) return;
    chooses_next_ = true;
    merged_level_ = outcome.level;
    latest_smid_ = 0;
    for (const Equipment& item : me->equipment_backpack.GetReadOnlyArray())
        latest_smid_ = std::max(latest_smid_, item->smid);
}

}  // namespace game
