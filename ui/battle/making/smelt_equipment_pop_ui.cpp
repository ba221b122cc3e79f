#include "ui/battle/making/smelt_equipment_pop_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/chatter_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/making/synthesis_result_show_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"

namespace game {

FIELDS(SmeltEquipmentItem, face, Hidden(hero_icon), Hidden(btn_msg));
FIELDS(SmeltSynthesisItem, product, name_text, effect_text, equip_items, btn_smelt, no_formula_text);
FIELDS(EquipTipsSmeltUI, btn_close, smeltSynthesisListAdapter);
FIELDS(SmeltEquipmentPopUI, btn_physic, btn_magic, btn_summon, btn_common, btn_possess, btn_not_possess,
       solt_text, smeltSynthesisListAdapter, no_has_gob);

namespace {

bool HasMates() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players && players->GetInGamePlayerCount() > 1;
}

// How many of this item the player has, in the backpack and on his heroes.
int64_t CountOwned(const PlayerInGameVO& me, int32_t config_id) {
    const auto count = [&](const auto& items) {
        return std::count_if(items.begin(), items.end(),
                             [&](const Equipment& item) { return item->equipment_config_id == config_id; });
    };
    int64_t owned = count(me.equipment_backpack.GetReadOnlyArray());
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero) owned += count(hero->equipment_backpack.GetReadOnlyArray());
    }
    return owned;
}

// Formulas as a player sees them who doesn't know them yet.
std::vector<SmeltSynthesisInfo> Unknown(const PlayerInGameVO& me) {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const int32_t level =
        FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::SMELT_EQUIP_MIN_LEVEL),
                &SystemVO::intvalue);
    std::vector<SmeltSynthesisInfo> unknown;
    for (const int32_t id : table.GetEquipmentFormulaList()) {
        const EquipmentFormulaVO* formula = table.GetEquipFormulaVO(id);
        if (!formula || me.equip_formula_dict.ContainsKey(id)) continue;
        const EquipmentConfigVO* product = table.TryGetEquipmentVOByIndex(formula->index, level);
        if (!product) continue;
        unknown.push_back({.equip_config_id = product->id, .formula_id = id, .equip_list = {}});
    }
    return unknown;
}

}  // namespace

// ---- what it takes

void SmeltEquipmentItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&SmeltEquipmentItem::Explain>(this);
    Listen(btn_msg, Bind<&SmeltEquipmentItem::AskMates>(this));
}

void SmeltEquipmentItem::SetEquipData(int32_t kind, int32_t level, const std::vector<SynthesisEquipInfo>& own,
                                      bool may_ask) {
    const auto piece = std::find_if(own.begin(), own.end(),
                                    [&](const auto& info) { return info.item->equip_index == kind; });
    const bool is_there = piece != own.end();
    const EquipmentConfigVO* wanted = ShopConfigManager::Instance().TryGetEquipmentVOByIndex(kind, level);
    shown_id_ = is_there ? piece->item->equipment_config_id : FieldOr(wanted, &EquipmentConfigVO::id, -1);
    face->Show(is_there ? EquipmentLook::Of(*piece->item) : EquipmentLook::OfConfig(shown_id_));
    face->Mark({.faded = !is_there});
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const int64_t owned = is_there && me ? CountOwned(*me, piece->item->equipment_config_id) : 0;
    face->equip_value->SetValue(owned > 0 ? engine::Concat(owned) : "");
    btn_msg.SetActive(may_ask && !is_there && shown_id_ != -1 && HasMates());
    const engine::Shared<BasicHero> hero =
        is_there ? BasicHeroManager::Instance().GetHero(piece->hero_smid) : nullptr;
    const bool is_worn = hero && hero->heroSkinData;
    hero_icon.SetActive(is_worn);
    if (is_worn) SetAddressableRawImage(hero_icon, hero->heroSkinData->icon);
}

void SmeltEquipmentItem::Explain() const {
    const BattleHud* hud = BattleHud::Current();
    if (hud && shown_id_ != -1) hud->battleAllTipsUI->ShowEquipTips(shown_id_, face);
}

void SmeltEquipmentItem::AskMates() const {
    SendCommand(command::quick_chat, shown_id_);
}

// ---- a formula

void SmeltSynthesisItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_smelt, Bind<&SmeltSynthesisItem::SmeltBtnClick>(this));
    product->tapped = Bind<&SmeltSynthesisItem::ExplainProduct>(this);
}

void SmeltSynthesisItem::ExplainProduct() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    EVENT_DEFINE::OPEN_SMELT_OBJ.Raise(info_.formula_id, EquipmentLook::OfConfig(info_.equip_config_id).level,
                                       info_.is_can_synthesis);
    hud->battleAllTipsUI->ShowEquipTips(info_.equip_config_id, product);
}

void SmeltSynthesisItem::SetData(const SmeltSynthesisInfo& info) {
    // The second one of a double tap isn't for the next items.
    if (info.formula_id != info_.formula_id || info.equip_list != info_.equip_list)
        engine::Pointer::Current().Forget(btn_smelt->Object());
    info_ = info;
    const EquipmentFormulaVO* formula = ShopConfigManager::Instance().GetEquipFormulaVO(info.formula_id);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool is_known = me && me->equip_formula_dict.ContainsKey(info.formula_id);
    EquipmentLook made = EquipmentLook::OfConfig(info.equip_config_id);
    if (formula && !is_known) {
        made.name = TextOf(formula->formula_name);
        made.icon = formula->formula_icon;
        made.points = 0;
    }
    product->Show(made);
    name_text->SetValue(made.name);
    name_text->SetColor(made.Color());
    effect_text->SetValue(made.Effect());
    const std::vector<int32_t>& kinds = FieldOf(formula, &EquipmentFormulaVO::equipment_index);
    for (size_t i = 0; i < equip_items.size(); ++i) {
        equip_items[i].SetActive(i < kinds.size());
        if (i < kinds.size()) equip_items[i]->SetEquipData(kinds[i], made.level, info.equip_list, is_known);
    }
    btn_smelt.SetActive(is_known);
    no_formula_text.SetActive(!is_known);
    btn_smelt->SetInteractable(info.is_can_synthesis);
    RedDotManager::ShowRedDot(btn_smelt->Object(), info.is_can_synthesis);
}

void SmeltSynthesisItem::SmeltBtnClick() {
    if (info_.is_can_synthesis) SendCommand(Smelting::CommandFor(info_));
}

// ---- those for one item

void EquipTipsSmeltUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&EquipTipsSmeltUI::Close>(this));
}

void EquipTipsSmeltUI::SetData(const std::vector<SmeltSynthesisInfo>& formulas) {
    Object().SetActive(!formulas.empty());
    FillLater(smeltSynthesisListAdapter, [this, formulas] { smeltSynthesisListAdapter->SetItems(formulas); });
}

// ---- all of them

void SmeltEquipmentPopUI::OnShow() {
    choose_type_list_ = {0, 1, 2, 3};
    is_possess_ = true;
    OwnPlayerView::OnShow();
    int type = 0;
    for (const Widget<Button>& button : {btn_physic, btn_magic, btn_summon, btn_common}) {
        Listen(button, [this, type] { ChooseType(type); });
        ++type;
    }
    Listen(btn_possess, [this] { SetPossess(true); });
    Listen(btn_not_possess, [this] { SetPossess(false); });
    Listen(EVENT_DEFINE::SHOW_SMELT_RESULT(BattleUserDBManager::Instance().current_session_id),
           Bind<&SmeltEquipmentPopUI::ShowResult>(this));
}

void SmeltEquipmentPopUI::ChooseType(int type) {
    if (choose_type_list_ == std::set{type}) return UIUtils::ShowTip("SYSTEM_TIPS_547");
    if (choose_type_list_.erase(type) == 0) choose_type_list_.insert(type);
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void SmeltEquipmentPopUI::SetPossess(bool is_possess) {
    is_possess_ = is_possess;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void SmeltEquipmentPopUI::Refresh(const PlayerInGameVO& me) {
    int type = 0;
    for (const Widget<Button>& button : {btn_physic, btn_magic, btn_summon, btn_common})
        button->SetStyle(choose_type_list_.contains(type++) ? Button::Style::Plain : Button::Style::Quiet);
    btn_possess->SetStyle(is_possess_ ? Button::Style::Chosen : Button::Style::Quiet);
    btn_not_possess->SetStyle(is_possess_ ? Button::Style::Quiet : Button::Style::Chosen);

    std::vector<SmeltSynthesisInfo> infos = is_possess_ ? Smelting::CanComposeFormulaList(me) : Unknown(me);
    std::erase_if(infos, [&](const SmeltSynthesisInfo& info) {
        return !choose_type_list_.contains(FieldOf(
            ShopConfigManager::Instance().GetEquipFormulaVO(info.formula_id), &EquipmentFormulaVO::type));
    });
    solt_text->SetValue(TextOf("SYSTEM_TIPS_604", {engine::Concat(Smelting::PointsOfHeroes(me))}));
    no_has_gob.SetActive(infos.empty());
    no_has_gob->SetValue(TextOf(is_possess_ ? "SMELTING_NOTHING" : "SMELTING_ALL_KNOWN"));
    FillLater(smeltSynthesisListAdapter, [this, infos] { smeltSynthesisListAdapter->SetItems(infos); });
}

void SmeltEquipmentPopUI::ShowResult(int32_t equip_config_id) {
    EQUIPMENT_MADE.Raise(EquipmentLook::OfConfig(equip_config_id), Making::ByRecipe);
}

}  // namespace game
