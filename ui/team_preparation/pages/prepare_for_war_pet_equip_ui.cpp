#include "ui/team_preparation/pages/prepare_for_war_pet_equip_ui.h"

#include <string>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

FIELDS(PrepareForWarPetEquipUI, prepareForWarEditUI, petEquipListAdapter, Hidden(no_gob), suit_button,
       buff_button, edit_button, dropdown);

namespace {
constexpr int32_t accessory_editor = 52;  // where it is among the screens of scripts
}

void PrepareForWarPetEquipUI::OnShow() {
    Listen(dropdown,
           Callback<void(int)>([this](int set) { Presets().SetPresetsInfo(PRESET_TYPE::PET_EQUIP, set); }));
    Listen(suit_button, [this] { prepareForWarEditUI->petPrepareEquipSuitUI->Open(); });
    Listen(buff_button, [this] {
        HallScreens::Open<PrepareForWarPetEquipBuffInfoUI>(
            [set = equip_suit_index](PrepareForWarPetEquipBuffInfoUI& bonus) { bonus.Open(set); });
    });
    Listen(edit_button, [this] {
        YVKBridgeManager::Instance().GoToAnywhereWithArgs(accessory_editor,
                                                          {std::to_string(equip_suit_index)});
    });
    PresetPage::OnShow();
}

void PrepareForWarPetEquipUI::UpdateInfo() {
    constexpr int32_t sets = 3;
    std::vector<std::string> names;
    for (int32_t set = 1; set <= sets; ++set) {
        const PetEquipSuitInfo* suit = Store<PetCollection>().GetPetEquipSuitInfo(set);
        const bool has_name = suit && !suit->name.empty() && suit->name != "empty";
        names.push_back(has_name ? suit->name : TextOf("SYSTEM_TIPS_1107") + std::to_string(set));
    }
    dropdown->SetOptions(names);
    int32_t chosen = 0;
    if (Presets().GetPresetValue(PRESET_TYPE::PET_EQUIP, chosen)) {
        dropdown->SetValueSilently(chosen);
        equip_suit_index = chosen + 1;
    }
    std::vector<ItemAnyInfo> worn;
    if (const auto* set = Store<Accessories>().petAccessory.pet_suit_accessory.Find(equip_suit_index)) {
        for (const int32_t id : set->pos_to_accessory_map.Values())
            worn.push_back(ItemAnyInfo::OfItem(id, 1));
    }
    no_gob.SetActive(worn.empty());
    // The button covers the list. Without equipment it's hidden, so that a touch reaches the accessory below.
    suit_button.SetActive(Store<PetCollection>().pet_equip_map.Count() > 0);
    FillLater(
        petEquipListAdapter, [this, worn] { petEquipListAdapter->SetData(worn); }, Then::ToStart);
}

}  // namespace game
