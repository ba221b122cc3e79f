#include "ui/battle/making/alchemy_synthesis_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/commands/equipment/alchemy_commands.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"
#include "ui/endless/endless_events.h"

namespace game {

using engine::Concat;
using engine::Shared;

FIELDS(AlchemySynthesisUI, mainUI, alchemyGridAdapter, value_text, no_alchemy_text, equipmentDescUI,
       Hidden(unknown_text), btn_equip_list, btn_handbook, load_button, btn_synthesis, equipmentLoadListUI);

namespace {

const AlchemyEquipConfigVo* RowOf(int32_t id) {
    return EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfo(id);
}

// Whether the piece can be joined with equipment that is made for a single hero.
bool IsForExclusive(const PlayerInBattleEquipmentVO& item) {
    constexpr int32_t joins = 1;
    return item.IsAlchemyEquip() &&
           FieldOf(RowOf(item.equipment_config_id), &AlchemyEquipConfigVo::type) == joins;
}

int64_t CountOf(const PlayerInGameVO& me, int32_t id) {
    return std::ranges::count_if(me.alchemy->alchemy_equipment_backpack.GetReadOnlyArray(),
                                 [id](const Equipment& item) { return item->equipment_config_id == id; });
}

Shared<BasicHero> WearerOf(const PlayerInGameVO& me, const Equipment& item) {
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->alchemy_equipment_backpack.Contains(item)) return hero;
    }
    return nullptr;
}

}  // namespace

AlchemyOutcome AlchemyOutcome::Of(const PlayerInGameVO& me, const std::vector<Equipment>& items) {
    AlchemyOutcome outcome;
    if (!me.alchemy) return outcome;
    for (const Equipment& item : items) {
        if (item->IsAlchemyEquip()) outcome.value += item->equip_value;
    }
    if (items.size() < 2) return outcome;
    const auto exclusive = std::find_if(items.begin(), items.end(),
                                        [](const Equipment& item) { return !item->IsAlchemyEquip(); });
    const AlchemyEquipConfigVo* made = nullptr;
    if (exclusive == items.end()) {
        made = EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfoByLevel(outcome.value);
        std::vector<int32_t> smids;
        for (const Equipment& item : items) smids.push_back(item->smid);
        outcome.command = command::synthesis_alchemy_equipment(smids);
    } else {
        const Equipment& material = items[exclusive == items.begin() ? 1 : 0];
        const bool is_pair = items.size() == 2 && IsForExclusive(*material);
        made = is_pair ? RowOf((*exclusive)->equipment_config_id) : nullptr;
        outcome.command = command::synthesis_alchemy_exclusive_equipment(material->smid, (*exclusive)->smid);
    }
    const bool is_too_much = outcome.value > me.alchemy->max_value;
    if (is_too_much || !made) {
        outcome.why_not = is_too_much                ? "GVE_WARNING_27"
                          : exclusive == items.end() ? "GVE_WARNING_28"
                                                     : "GVE_WARNING_25";
        outcome.command.reset();
        return outcome;
    }
    outcome.equip_id = made->id;
    outcome.is_known = me.alchemy->has_synthesis_alchemy_equipment.Contains(made->id);
    return outcome;
}

// ---- all of it

void AlchemySynthesisUI::OnShow() {
    chosen_.clear();
    alchemyGridAdapter->SetNormalizedPosition(1);
    worn_ = nullptr;
    awaited_ = -1;
    OwnPlayerView::OnShow();
    Listen(EVENT_DEFINE::COMMAND_REFUSED, engine::Callback<void(FrameSyncActionType, Refusal)>(
                                              [this](FrameSyncActionType, Refusal) { awaited_ = -1; }));
    Listen(load_button, Bind<&AlchemySynthesisUI::TakeOffWorn>(this));
    Listen(btn_synthesis, Bind<&AlchemySynthesisUI::SynthesisOnClick>(this));
    Listen(btn_handbook, Bind<&AlchemySynthesisUI::OpenHandbook>(this));
    Listen(btn_equip_list, Bind<&AlchemySynthesisUI::EquipListOnClick>(this));
    equipmentLoadListUI->sort = Wearing::Sort::alchemy;
    equipmentLoadListUI->Close();
}

void AlchemySynthesisUI::OnStep() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (me && HeroBigBackPackUI::HeroSmid() != shown_for_) Refresh(*me);
}

void AlchemySynthesisUI::Refresh(const PlayerInGameVO& me) {
    shown_for_ = HeroBigBackPackUI::HeroSmid();
    if (!me.alchemy) return;
    all_.clear();
    for (const Equipment& item : me.alchemy->alchemy_equipment_backpack.GetReadOnlyArray())
        all_.push_back({item});
    // Also equipment for a single hero, when alchemy can make it better.
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) {
        if (RowOf(item->equipment_config_id)) all_.push_back({item});
    }
    std::stable_sort(all_.begin(), all_.end(), [](const SynthesisEquipInfo& a, const SynthesisEquipInfo& b) {
        return SortedEquip(a.item, b.item);
    });
    // A piece that a hero wears can be looked at and taken off, but nothing is made of it.
    if (chosen_.size() == 1) worn_ = chosen_[0];
    if (worn_ && !WearerOf(me, worn_)) worn_ = nullptr;
    ForgetAllBut(all_);
    if (!chosen_.empty()) worn_ = nullptr;
    FillLater(alchemyGridAdapter, [this] { alchemyGridAdapter->SetItems(all_); });
    no_alchemy_text.SetActive(all_.empty());
    ShowMade(me);

    const AlchemyOutcome outcome = AlchemyOutcome::Of(me, chosen_);
    value_text->SetValue(
        TextOf("ALCHEMY_VALUE", {Concat(outcome.value), Concat(me.alchemy->max_value.Get())}));
    btn_synthesis->SetInteractable(outcome.command.has_value());
    const Equipment one = chosen_.size() == 1 ? chosen_[0] : worn_;
    load_button->SetInteractable(static_cast<bool>(worn_));

    // What comes of it stays a surprise until somebody has made it once.
    const bool is_unknown = outcome.equip_id != -1 && !outcome.is_known;
    unknown_text.SetActive(!outcome.why_not.empty());
    unknown_text->SetValue(TextOf(outcome.why_not));
    if (one && one->IsAlchemyEquip()) {
        const Shared<BasicHero> wearer = worn_ ? WearerOf(me, worn_) : nullptr;
        equipmentDescUI->SetData(one, wearer ? wearer->SMID() : shown_for_);
    } else if (one) {
        equipmentDescUI->Show(EquipmentLook::Of(*one));
    } else if (outcome.equip_id != -1 && outcome.is_known) {
        equipmentDescUI->SetAlchemyData(outcome.equip_id);
    } else if (is_unknown) {
        const EquipmentLook made = EquipmentLook::OfAlchemy(outcome.equip_id);
        equipmentDescUI->Show({.icon = "item/help", .name = "???", .level = made.level, .heroes = {}});
    } else {
        equipmentDescUI->Close();
    }
}

bool AlchemySynthesisUI::IsTooMuch(const Equipment& item) const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !me->alchemy || IsSynthesisChoose(item) || !item->IsAlchemyEquip()) return false;
    return AlchemyOutcome::Of(*me, chosen_).value + item->equip_value > me->alchemy->max_value;
}

void AlchemySynthesisUI::ShowMade(const PlayerInGameVO& me) {
    if (awaited_ == -1 || CountOf(me, awaited_) <= had_before_) return;
    EQUIPMENT_MADE.Raise(EquipmentLook::OfAlchemy(std::exchange(awaited_, -1)), Making::ByRecipe);
}

void AlchemySynthesisUI::TakeOffWorn() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const Shared<BasicHero> wearer = me && worn_ ? WearerOf(*me, worn_) : nullptr;
    if (wearer) TakeOff(worn_, wearer->SMID()).Do();
}

void AlchemySynthesisUI::ChooseOnly(const Equipment& item) {
    chosen_.clear();
    worn_ = nullptr;
    if (item) ChooseItem(item);
}

void AlchemySynthesisUI::EquipListOnClick() {
    equipmentLoadListUI.SetActive(!equipmentLoadListUI.Active());
}

// Asks first, as all chosen pieces are used up.
void AlchemySynthesisUI::SynthesisOnClick() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    const AlchemyOutcome outcome = AlchemyOutcome::Of(*me, chosen_);
    if (!outcome.command) return;
    mainUI->autoSynthesisEquipmentUI->ShowConfirm(
        TextOf("SYSTEM_TIPS_911", {Concat(outcome.value)}), [this, outcome] { Synthesis(outcome); },
        TextOf("ALCHEMY"));
}

void AlchemySynthesisUI::Synthesis(const AlchemyOutcome& outcome) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    had_before_ = CountOf(*me, outcome.equip_id);
    if (SendCommand(*outcome.command)) awaited_ = outcome.equip_id;
}

// Of pieces that the player has never made, the handbook only tells their worth.
void AlchemySynthesisUI::OpenHandbook() {
    constexpr int32_t of_single_heroes = 2;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    BattleHud* hud = BattleHud::Current();
    if (!me || !me->alchemy || !hud) return;
    std::vector<HandbookEntry> entries;
    int32_t unlocked = 0;
    for (const AlchemyEquipConfigVo* row :
         EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfoList()) {
        if (row->type == of_single_heroes) continue;
        const bool is_locked = row->value > me->alchemy->max_value;
        if (!is_locked) ++unlocked;
        const bool is_known = me->alchemy->has_synthesis_alchemy_equipment.Contains(row->id);
        entries.push_back({is_locked ? EquipmentLook() : EquipmentLook::OfAlchemy(row->id),
                           is_known && !is_locked, is_locked ? "SYSTEM_TIPS_915" : "", row->id,
                           "ALCHEMY_UNKNOWN"});
    }
    const std::string note = Concat(TextOf("LEVEL_SHORT", {std::to_string(me->alchemy->alchemy_level)}), "  ",
                                    TextOf("ALCHEMY_UNLOCKED", {std::to_string(unlocked)}));
    const auto chosen = [](int32_t id) { EVENT_DEFINE::ALCHEMY_SELECT_ID.Raise(id); };
    hud->handbookUI->Open({{"ALCHEMY_HANDBOOK", entries, note, chosen}},
                          [main = mainUI, back = hud->WayBack()] { main->OpenAlchemy(nullptr, back); });
}

}  // namespace game
