#include "ui/battle/making/smelt_equipment_pop_ui.h"

#include <algorithm>

#include "base/string_data.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(SmeltSynthesisItem, product, name_text, effect_text, materials, btn_smelt);
FIELDS(SmeltEquipmentPopUI, In(window_gob, solt_text, close_button, smeltSynthesisListAdapter));

void SmeltSynthesisItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_smelt, Bind<&SmeltSynthesisItem::Smelt>(this));
}

void SmeltSynthesisItem::SetData(const SmeltSynthesisInfo& info) {
    info_ = info;
    const EquipmentLook made = EquipmentLook::OfConfig(info.equip_config_id);
    product->Show(made);
    name_text->SetValue(made.name);
    name_text->SetColor(made.Color());
    effect_text->SetValue(made.Effect());
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const std::vector<int32_t>& kinds =
        FieldOf(table.GetEquipFormulaVO(info.formula_id), &EquipmentFormulaVO::equipment_index);
    for (size_t i = 0; i < materials.size(); ++i) {
        const Widget<EquipmentFace>& face = materials[i];
        face.SetActive(i < kinds.size());
        if (i >= kinds.size()) continue;
        const auto piece = std::find_if(info.equip_list.begin(), info.equip_list.end(),
                                        [&](const auto& own) { return own.item->equip_index == kinds[i]; });
        const bool is_there = piece != info.equip_list.end();
        const EquipmentConfigVO* missing = table.GetEquipmentVOByIndex(kinds[i], made.level);
        face->Show(is_there ? EquipmentLook::Of(*piece->item)
                            : EquipmentLook::OfConfig(FieldOr(missing, &EquipmentConfigVO::id, -1)));
        face->Mark({.faded = !is_there});
    }
    btn_smelt->SetInteractable(info.is_can_synthesis);
}

void SmeltSynthesisItem::Smelt() {
    if (info_.is_can_synthesis) SendCommand(Smelting::CommandFor(info_));
}

void SmeltEquipmentPopUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&SmeltEquipmentPopUI::Close>(this));
}

void SmeltEquipmentPopUI::Refresh(const PlayerInGameVO& me) {
    const int32_t points = ShopConfigManager::Instance().GetFormulaSlotNum(me.gve_hero_all_quality_level) +
                           me.GetBuffValue(TriggerBuffType::change_formula_slot_num).ToInt();
    solt_text->SetValue(tolvi::StringData::Instance().GetString("SYSTEM_TIPS_604", {engine::Concat(points)}));
    FillLater(smeltSynthesisListAdapter,
              [this, infos = Smelting::Candidates(me)] { smeltSynthesisListAdapter->SetItems(infos); });
}

}  // namespace game
