#include "ui/team_preparation/pets/pet_prepare_equip_suit_ui.h"

#include <vector>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "engine/core/log.h"
#include "net/messages/gve.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(PetPrepareEquipSuitItem, suitNum, icon_template, goUsing, txtNoEquip, btnUse);
FIELDS(PetPrepareEquipSuitUI, suit_template, close_button);

void PrePareForWarPetEquipItem::ListFields(engine::FieldList& list) {
    RewardItem::ListFields(list);
    list.Add(NAMED_FIELDS(star_text));
}

void PrePareForWarPetEquipItem::SetData(const ItemAnyInfo& info) {
    RewardItem::SetData(info);
    const bool is_accessory = info.item_type == ITEM_TYPE::pet_ornament;
    const int32_t stars = is_accessory ? Store<Accessories>().GetPetAccessoryStar(info.item_id) : 0;
    star_node.SetActive(stars > 0);
    star_text->SetValue(stars > 0 ? std::to_string(stars) : "");
}

void PetPrepareEquipSuitItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btnUse, Bind<&PetPrepareEquipSuitItem::Use>(this));
}

void PetPrepareEquipSuitItem::SetData(int32_t idx) {
    suit_ = idx + 1;
    const PetCollection& pets = Store<PetCollection>();
    const PetEquipSuitInfo* suit = pets.GetPetEquipSuitInfo(suit_);
    std::vector<ItemAnyInfo> pieces;
    if (suit) {
        for (const int32_t smid : suit->equip_pos_map.Values()) {
            if (const PetEquipInfo* piece = pets.GetPetEquipInfo(smid))
                pieces.push_back(ItemAnyInfo::OfItem(piece->id, 1));
        }
    }
    engine::LogInfo("list equip count", pieces.size());
    const bool has_name = suit && !suit->name.empty() && suit->name != "empty";
    suitNum->SetValue(has_name ? suit->name : TextOf("PET_EQUIP_STARTNAME") + std::to_string(suit_));
    icons_.Show(icon_template, pieces, &PetPrepareEquipSuitItemIcon::SetData);
    txtNoEquip.SetActive(pieces.empty());
    const bool is_worn =
        FieldOf(pets.GetPetInfo(pets.current_pet_id), &PackagePetInfo::current_suit) == suit_;
    goUsing.SetActive(is_worn);
    btnUse.SetActive(!is_worn);
}

// The server answers with the pet's new data, which redraws the list.
void PetPrepareEquipSuitItem::Use() {
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(Store<PetCollection>().current_pet_id);
    Server::Send(C2S_MESSAGE_TYPE::GVE_EQUIP_SUIT_USE,
                 {.suit_id = suit_, .pet_org_id = FieldOf(pet, &PetDataVO::pet_org_id)});
}

void PetPrepareEquipSuitUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&PetPrepareEquipSuitUI::Close>(this));
    for (const auto& changed :
         {EVENT_DEFINE::REFRESH_USER_GVE_PET_EQUIP, EVENT_DEFINE::REFRESH_USER_GVE_PET_BACKPACK})
        Listen(changed, Bind<&PetPrepareEquipSuitUI::Refresh>(this));
    Refresh();
}

void PetPrepareEquipSuitUI::Refresh() {
    static constexpr int32_t suits[] = {0, 1, 2};
    suits_.Show(suit_template, suits, &PetPrepareEquipSuitItem::SetData);
}

}  // namespace game
