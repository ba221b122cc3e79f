#include "ui/tips/hand_book_equip_ui.h"

#include <utility>

#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(SmeltCellItem, formulaUI, face);
FIELDS(HandBookEquipFormulaInfoItem, materials, add_gob);
FIELDS(HandBookEquipFormulaInfoUI, close_button, product, name_text, points_text, desc_text, item_template);
FIELDS(HandBookRewardDescUI, desc_text, close_button);

namespace {

EquipmentLook LookOf(int32_t index, int32_t level) {
    const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByIndex(index, level);
    return item ? EquipmentLook::OfConfig(item->id) : EquipmentLook();
}

}  // namespace

void SmeltCellItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&SmeltCellItem::EquipClick>(this);
}

void SmeltCellItem::SetEquipData(int32_t equip_index, int32_t level) {
    look_ = LookOf(equip_index, level);
    face->Show(look_);
}

void SmeltCellItem::EquipClick() {
    if (look_.IsKnown()) formulaUI->Describe(look_);
}

void HandBookEquipFormulaInfoItem::SetData(int32_t level, const std::vector<int32_t>& equipment_index) {
    for (size_t i = 0; i < materials.size(); ++i) {
        const bool is_needed = i < equipment_index.size();
        materials[i].SetActive(is_needed);
        if (is_needed) materials[i]->SetEquipData(equipment_index[i], level);
    }
    add_gob.SetActive(equipment_index.size() == materials.size());
}

void HandBookEquipFormulaInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&HandBookEquipFormulaInfoUI::Close>(this));
}

void HandBookEquipFormulaInfoUI::Open(int32_t formula_id, int32_t formula_level) {
    const ShopConfigManager& shop = ShopConfigManager::Instance();
    const EquipmentFormulaVO* formula = shop.GetEquipFormulaVO(formula_id);
    const FormulaLevelUpVO* row = shop.GetFormulaLvUpVO(formula_level);
    if (!formula || !row || row->need_equip_lv.empty()) return;
    const int32_t level = row->need_equip_lv.back();
    const EquipmentLook look = LookOf(formula->index, level);
    if (!look.IsKnown()) return;

    Object().SetActive(true);
    product->Show(look);
    product->tapped = [this, look] { Describe(look); };
    Describe(look);
    // The table lists levels from low to high; the window shows the highest first.
    const std::vector<int32_t> levels(row->need_equip_lv.rbegin(), row->need_equip_lv.rend());
    items_.Show(item_template, levels, [&](HandBookEquipFormulaInfoItem& item, int32_t needed) {
        item.SetData(needed, formula->equipment_index);
    });
}

void HandBookEquipFormulaInfoUI::Describe(const EquipmentLook& look) {
    name_text->SetValue(look.name);
    name_text->SetColor(look.Color());
    desc_text->SetValue(look.Effect());
    points_text.SetActive(look.points > 0);
    points_text->SetValue(TextOf("FORMULA_POINTS", {std::to_string(look.points)}));
}

void HandBookMapEquipItemUI::SetData(const MapEquipGridItemModel& model) {
    EquipmentLook look = EquipmentLook::OfConfig(model.equipmentConfigVO.id);
    look.level = 0;
    Show(look);
    Mark({.locked = !model.is_own});
    tapped = [model] { EVENT_DEFINE::MAP_EQUIP_CLICK.Raise(model); };
}

void HandBookRewardDescUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HandBookRewardDescUI::Close>(this));
}

void HandBookRewardDescUI::Open(const std::string& desc) {
    desc_text->SetValue(desc);
    Object().SetActive(true);
}

}  // namespace game
