#include "ui/battle/making/equip_synthesis_ui.h"

#include <algorithm>
#include <string>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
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
       txt_synthesis_success_pro, btn_choose_all, btn_close_synthesis, btn_share, synthesis_button,
       equipment_lock_button);

namespace {

constexpr int32_t precious_level = 5;  // never chosen together with others

bool IsSmelted(const Equipment& item) {
    return item && ShopConfigManager::Instance().IsSmeltEquip(item->equipment_config_id);
}

}  // namespace

void EquipSynthesisUI::OnShow() {
    chosen_.clear();
    clicked_ = nullptr;
    equipSynthesisGridAdapter->SetNormalizedPosition(1);
    merge_.Forget();
    level_filter->SetLevel(0);
    OwnPlayerView::OnShow();
    Listen(EVENT_DEFINE::COMMAND_REFUSED, engine::Callback<void(FrameSyncActionType, Refusal)>(
                                              [this](FrameSyncActionType, Refusal) { merge_.Forget(); }));
    Listen(level_filter, Bind<&EquipSynthesisUI::FilterChanged>(this));
    Listen(btn_choose_all, Bind<&EquipSynthesisUI::ChooseAll>(this));
    Listen(btn_close_synthesis, Bind<&EquipSynthesisUI::CancelSynthesis>(this));
    Listen(equipment_lock_button, Bind<&EquipSynthesisUI::ChangeLock>(this));
    Listen(btn_share, Bind<&EquipSynthesisUI::ShareEquip>(this));
    Listen(synthesis_button, Bind<&EquipSynthesisUI::AskToMerge>(this));
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_EQUIP_SYNTHESIS(own),
           Callback<void(int32_t)>([this](int32_t) { CancelSynthesis(); }));
    Listen(EVENT_DEFINE::SHOW_SYNTHESIS_RESULT(own), Bind<&EquipSynthesisUI::ShowSynthesisResult>());
}

void EquipSynthesisUI::CancelSynthesis() {
    chosen_.clear();
    TellChoice();
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void EquipSynthesisUI::ShowSynthesisResult(int32_t equip_config_id, bool is_success) {
    EQUIPMENT_MADE.Raise(EquipmentLook::OfConfig(equip_config_id),
                         is_success ? Making::Better : Making::Alike);
}

void EquipSynthesisUI::Refresh(const PlayerInGameVO& me) {
    all_.clear();
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) {
        if (level_filter->Shows(item->level)) all_.push_back({item, -1});
    }
    std::ranges::sort(all_, SortedEquip, &SynthesisEquipInfo::item);
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray())
            all_.push_back({item, smid});
    }
    ForgetAllBut(all_);
    FillLater(equipSynthesisGridAdapter, [this] { equipSynthesisGridAdapter->SetItems(all_); });
    merge_.ShowMade(me);
    ShowOutcome(me);
}

void EquipSynthesisUI::ShowOutcome(const PlayerInGameVO& me) {
    const SynthesisOutcome outcome = SynthesisOutcome::Of(me, chosen_);
    synthesis_button->SetLabel(outcome.merged == 0
                                   ? TextOf("EQUIPMENT_MERGE")
                                   : TextOf("EQUIPMENT_MERGE_COUNT", {Concat(outcome.merged)}));
    synthesis_button->SetInteractable(outcome.merged > 0);
    btn_close_synthesis->SetInteractable(!chosen_.empty());
    const bool can_be_locked = MayLock(clicked_);
    equipment_lock_button.SetActive(can_be_locked);
    if (can_be_locked) equipment_lock_button->SetIcon(IsLocked(clicked_) ? "padlock" : "padlock-open");
    btn_share.SetActive(Mates::CanShare());
    btn_share->SetInteractable(!ChosenInBackpack().empty());
    // Until three can be merged, what is shown is that of the first one.
    const int32_t level = chosen_.empty() ? 0 : chosen_[0]->level;
    const bool is_highest = level > 0 && !SynthesisOutcome::IsThereAbove(me, level);
    hint_text.SetActive(outcome.equip_id == -1);
    hint_text->SetValue(TextOf(outcome.merged > 0    ? "EQUIPMENT_MERGE_LEVEL"
                               : IsSmelted(clicked_) ? "EQUIPMENT_IS_SMELTED"
                               : is_highest          ? "EQUIPMENT_IS_HIGHEST"
                                                     : "EQUIPMENT_MERGE_HINT"));
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const int32_t chance = outcome.merged > 0 ? outcome.chance
                           : is_highest       ? 0
                                              : table.GetEquipmentSynthesisProbability(level);
    txt_synthesis_success_pro->SetValue(Concat(chance, '%'));
    if (outcome.equip_id == -1) return equipmentDescUI->Close();
    equipmentDescUI->SetData(outcome.equip_id);
}

bool EquipSynthesisUI::IsLocked(const Equipment& item) const {
    return item && (lock_equipment_map_.contains(item->equip_index) || IsSmelted(item));
}

// What heroes wear can't be locked, and what was smelted always is.
bool EquipSynthesisUI::MayLock(const Equipment& item) const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    return me && item && item == clicked_ && !IsSmelted(item) && me->equipment_backpack.Contains(item);
}

void EquipSynthesisUI::ChangeLock() {
    if (!clicked_) return;
    if (lock_equipment_map_.erase(clicked_->equip_index) == 0)
        lock_equipment_map_.insert(clicked_->equip_index);
    EVENT_DEFINE::BIG_EQUIP_UI_REFRESH_LOCK.Raise();
    std::erase_if(chosen_, [this](const Equipment& item) { return IsLocked(item); });
    TellChoice();
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void EquipSynthesisUI::FilterChanged() {
    clicked_ = nullptr;  // may be hidden now
    equipSynthesisGridAdapter->SetNormalizedPosition(1);
    CancelSynthesis();
}

void EquipSynthesisUI::ChooseAll() {
    for (const SynthesisEquipInfo& info : all_) {
        const bool is_meant = level_filter->level() != 0 || info.item->level < precious_level;
        if (info.hero_smid == -1 && is_meant && !IsLocked(info.item) && !IsSynthesisChoose(info.item))
            chosen_.push_back(info.item);
    }
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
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
    if (!Mates::HasRoom()) return UIUtils::ShowTip("SYSTEM_TIPS_553");
    if (Mates::Share(ChosenInBackpack())) CancelSynthesis();
}

void EquipSynthesisUI::AskToMerge() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    merge_.Ask(hud->equipSynthesisMainUI->autoSynthesisEquipmentUI, chosen_,
               Bind<&EquipSynthesisUI::CancelSynthesis>(this));
}

}  // namespace game
