#include "ui/battle/making/alchemy_synthesis_ui.h"

#include <algorithm>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "base/string_data.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"

namespace game {

using engine::Concat;
using engine::Shared;
using Code = FrameSyncActionType;

FIELDS(AlchemyEquipmentLoadListItem, hero_icon, item_list);
FIELDS(AlchemySynthesisUI, mainUI, alchemyGridAdapter, value_text, no_alchemy_text, equipmentDescUI,
       Hidden(unknown_text), btn_load_list, btn_handbook, load_button, btn_synthesis,
       Hidden(In(load_list_gob, btn_close, equipmentLoadListAdapter)));

void AlchemyEquipmentLoadItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(empty_gob));
    EquipSynthesisItem::ListFields(list);
}

namespace {

constexpr int32_t worn_sound = 286;

std::string TextOf(std::string_view key, const std::vector<std::string>& args = {}) {
    return tolvi::StringData::Instance().GetString(key, args);
}

const AlchemyEquipConfigVo* RowOf(int32_t id) {
    return EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfo(id);
}

// Only such a piece joins with the equipment of a single hero.
bool IsForExclusive(const PlayerInBattleEquipmentVO& item) {
    constexpr int32_t joins = 1;
    return item.IsAlchemyEquip() &&
           FieldOf(RowOf(item.equipment_config_id), &AlchemyEquipConfigVo::type) == joins;
}

Shared<BasicHero> WearerOf(const PlayerInGameVO& me, const Equipment& item) {
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->alchemy_equipment_backpack.Contains(item)) return hero;
    }
    return nullptr;
}

// What comes of it when this hero wears it: in the place that the player means, else in a free one or in that
// of something worse.
struct Fitting {
    Shared<BasicHero> hero;
    int32_t replaced = -1;
    std::string_view why_not;  // the key of a text
};
Fitting FitOn(const Shared<BasicHero>& hero, const PlayerInBattleEquipmentVO& item,
              const Equipment& in_place_of = nullptr) {
    const auto worn = hero->alchemy_equipment_backpack.GetReadOnlyArray();
    const int32_t places = alchemy_wardrobe.slots(*hero);
    const auto is_same = [&](const Equipment& own) {
        return own->equipment_config_id == item.equipment_config_id;
    };
    if (!Wearing::IsFor(*hero, item)) {
        const bool is_his = item.hero_config_id == hero->hero_original_id;
        return {.hero = hero, .why_not = is_his ? "GVE_WARNING_26" : "GVE_WARNING_16"};
    }
    if (worn.FindIndex(is_same) != -1) return {.hero = hero, .why_not = "GVE_WARNING_15"};
    if (in_place_of) return {.hero = hero, .replaced = in_place_of->smid, .why_not = {}};
    if (worn.Count() < places) return {.hero = hero, .why_not = {}};
    const auto worst = std::min_element(worn.begin(), worn.end(), [](const auto& a, const auto& b) {
        return a->equip_value < b->equip_value;
    });
    if (worst == worn.end() || (*worst)->equip_value >= item.equip_value)
        return {.hero = hero, .why_not = "GVE_WARNING_13"};
    return {.hero = hero, .replaced = (*worst)->smid, .why_not = {}};
}

// The hero who makes the most of it.
Fitting BestFor(const PlayerInGameVO& me, const PlayerInBattleEquipmentVO& item) {
    Fitting best{.hero = nullptr, .why_not = "ALCHEMY_NOBODY"};
    engine::BigInt best_attack;
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const Fitting fitting = hero ? FitOn(hero, item) : best;
        if (!fitting.why_not.empty()) continue;
        const engine::BigInt attack = hero->attack;
        if (best.hero && attack <= best_attack) continue;
        best = fitting;
        best_attack = attack;
    }
    return best;
}

bool TakeOff(const PlayerInBattleEquipmentVO& item, int32_t hero_smid) {
    return SendCommand({static_cast<int32_t>(Code::unload_alchemy_equipment), hero_smid, item.smid});
}

// Off the hero who wears it, if there is one.
void PutOnHero(const PlayerInBattleEquipmentVO& item, int32_t wearer_smid, const Fitting& fitting) {
    if (!fitting.why_not.empty()) return UIUtils::ShowTip(fitting.why_not);
    if (wearer_smid != -1 && !TakeOff(item, wearer_smid)) return;
    if (SendCommand({static_cast<int32_t>(Code::load_alchemy_equipment), fitting.hero->SMID(), item.smid,
                     fitting.replaced}))
        SoundPlayManager::Instance().PlayFunctionSound(worn_sound);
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
        outcome.command = {static_cast<int32_t>(Code::synthesis_alchemy_equipment)};
        for (const Equipment& item : items) outcome.command.push_back(item->smid);
    } else {
        const Equipment& material = items[exclusive == items.begin() ? 1 : 0];
        const bool is_pair = items.size() == 2 && IsForExclusive(*material);
        made = is_pair ? RowOf((*exclusive)->equipment_config_id) : nullptr;
        outcome.command = {static_cast<int32_t>(Code::synthesis_alchemy_exclusive_equipment), material->smid,
                           (*exclusive)->smid};
    }
    const bool is_too_much = outcome.value > me.alchemy->max_value;
    if (is_too_much || !made) {
        outcome.why_not = is_too_much ? "GVE_WARNING_27" : "GVE_WARNING_28";
        outcome.command.clear();
        return outcome;
    }
    outcome.equip_id = made->id;
    outcome.is_known = me.alchemy->has_synthesis_alchemy_equipment.Contains(made->id);
    return outcome;
}

// ---- heroes

void AlchemyEquipmentLoadListItem::SetData(int32_t hero_smid) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!hero) return;
    if (hero->heroSkinData) SetAddressableRawImage(hero_icon, hero->heroSkinData->icon);
    const auto worn = hero->alchemy_equipment_backpack.GetReadOnlyArray();
    const int32_t places = alchemy_wardrobe.slots(*hero);
    int32_t place = 0;
    for (const auto& item : item_list) {
        item.SetActive(place < places);
        item->SetData({place < worn.Count() ? worn[place] : nullptr, hero_smid});
        item->hero_icon.SetActive(false);  // he's the first in the row
        ++place;
    }
}

// ---- all of it

void AlchemySynthesisUI::OnShow() {
    chosen_.clear();
    awaited_ = -1;
    OwnPlayerView::OnShow();
    Listen(load_button, Bind<&AlchemySynthesisUI::LoadOrTakeOff>(this));
    Listen(btn_synthesis, Bind<&AlchemySynthesisUI::Synthesis>(this));
    Listen(btn_handbook, Bind<&AlchemySynthesisUI::OpenHandbook>(this));
    Listen(btn_load_list, Bind<&AlchemySynthesisUI::OpenLoadList>(this));
    Listen(btn_close, Bind<&AlchemySynthesisUI::CloseLoadList>(this));
}

void AlchemySynthesisUI::Refresh(const PlayerInGameVO& me) {
    if (!me.alchemy) return;
    all_.clear();
    for (const Equipment& item : me.alchemy->alchemy_equipment_backpack.GetReadOnlyArray())
        all_.push_back({item});
    // Equipment of a single hero that alchemy makes better.
    for (const Equipment& item : me.equipment_backpack.GetReadOnlyArray()) {
        if (RowOf(item->equipment_config_id)) all_.push_back({item});
    }
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        for (const Equipment& item : hero->alchemy_equipment_backpack.GetReadOnlyArray())
            all_.push_back({item, smid});
    }
    std::stable_sort(all_.begin(), all_.end(), [](const SynthesisEquipInfo& a, const SynthesisEquipInfo& b) {
        return a.item->equip_value > b.item->equip_value;
    });
    ForgetAllBut(all_);
    FillLater(alchemyGridAdapter, [this] { alchemyGridAdapter->SetItems(all_); });
    const auto smids = me.heroInBattleSMID.GetReadOnlyArray();
    FillLater(equipmentLoadListAdapter, [this, heroes = std::vector<int32_t>(smids.begin(), smids.end())] {
        equipmentLoadListAdapter->SetItems(heroes);
    });
    no_alchemy_text.SetActive(all_.empty());
    ShowMade(me);

    const AlchemyOutcome outcome = AlchemyOutcome::Of(me, chosen_);
    value_text->SetValue(
        TextOf("ALCHEMY_VALUE", {Concat(outcome.value), Concat(me.alchemy->max_value.Get())}));
    btn_synthesis->SetInteractable(!outcome.command.empty());
    const Equipment one = chosen_.size() == 1 ? chosen_[0] : nullptr;
    const bool is_worn = one && WearerOf(me, one);
    load_button->SetInteractable(one && one->IsAlchemyEquip());
    load_button->SetLabel(TextOf(is_worn ? "EQUIPMENT_TAKE_OFF" : "EQUIPMENT_WEAR"));

    // What nobody has made yet is a surprise.
    const bool is_unknown = outcome.equip_id != -1 && !outcome.is_known;
    unknown_text.SetActive(is_unknown || !outcome.why_not.empty());
    unknown_text->SetValue(is_unknown ? TextOf("SYSTEM_TIPS_911", {Concat(outcome.value)})
                                      : TextOf(outcome.why_not));
    if (one) {
        equipmentDescUI->Show(EquipmentLook::Of(*one));
    } else if (outcome.equip_id != -1 && outcome.is_known) {
        equipmentDescUI->SetAlchemyData(outcome.equip_id);
    } else {
        equipmentDescUI->Close();
    }
}

void AlchemySynthesisUI::ShowMade(const PlayerInGameVO& me) {
    if (awaited_ == -1 || !me.alchemy->has_synthesis_alchemy_equipment.Contains(awaited_)) return;
    mainUI->synthesisResultShowUI->Open(EquipmentLook::OfAlchemy(std::exchange(awaited_, -1)), true);
}

void AlchemySynthesisUI::LoadOrTakeOff() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || chosen_.size() != 1) return;
    const Equipment item = chosen_[0];
    const Shared<BasicHero> wearer = WearerOf(*me, item);
    if (wearer) {
        TakeOff(*item, wearer->SMID());
    } else {
        PutOnHero(*item, -1, BestFor(*me, *item));
    }
}

// Onto a hero, or in place of what he wears; else off the one who wears it. Usual equipment has its own place
// for that.
void AlchemySynthesisUI::Drop(const SynthesisEquipInfo& info, engine::Vec2 point) {
    if (!info.item->IsAlchemyEquip()) return;
    const BoardPoint board = BattleBoard::At(point);
    const BattleHud* hud = BattleHud::Current();
    if (hud && board.IsOn(hud->shareButton->Object())) return EquipShareUI::Share(info.item);
    const auto* place = board.widget ? board.widget->GetAbove<EquipSynthesisItem>() : nullptr;
    const SynthesisEquipInfo there =
        place ? place->Info() : SynthesisEquipInfo{nullptr, BattleBoard::HeroOn(point)};
    if (there.hero_smid == info.hero_smid) return;
    if (const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(there.hero_smid)) {
        PutOnHero(*info.item, info.hero_smid, FitOn(hero, *info.item, there.item));
    } else if (info.hero_smid != -1) {
        TakeOff(*info.item, info.hero_smid);
    }
}

void AlchemySynthesisUI::OpenLoadList() {
    load_list_gob.SetActive(!load_list_gob.Active());
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void AlchemySynthesisUI::Synthesis() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    const AlchemyOutcome outcome = AlchemyOutcome::Of(*me, chosen_);
    if (!outcome.command.empty() && SendCommand(outcome.command)) awaited_ = outcome.equip_id;
}

// What the player can reach; of what he has never had, only its worth.
void AlchemySynthesisUI::OpenHandbook() {
    constexpr int32_t of_single_heroes = 2;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    BattleHud* hud = BattleHud::Current();
    if (!me || !me->alchemy || !hud) return;
    std::vector<HandbookEntry> entries;
    for (const AlchemyEquipConfigVo* row :
         EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfoList()) {
        if (row->type == of_single_heroes || row->value > me->alchemy->max_value) continue;
        const bool is_known = me->alchemy->has_synthesis_alchemy_equipment.Contains(row->id);
        EquipmentLook look = EquipmentLook::OfAlchemy(row->id);
        if (!is_known) look.name = "？？？";
        entries.push_back({std::move(look), is_known});
    }
    hud->handbookUI->Open({{"ALCHEMY_HANDBOOK", entries}}, [main = mainUI] {
        main->Open({});
        main->SetPage(2);
    });
}

}  // namespace game
