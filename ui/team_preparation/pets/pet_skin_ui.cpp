#include "ui/team_preparation/pets/pet_skin_ui.h"

#include <algorithm>

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"
#include "engine/templates/fields.h"
#include "net/messages/items.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

FIELDS(PetItem, Hidden(choose_gob), icon, name_text, desc_text, use_gob, choose_button);
FIELDS(PetSkinUI, prepareForWarEditUI, pet_list, close_button, btn_battle);

void PetItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { EVENT_DEFINE::CHOOSE_PET_SKIN.Raise(pet_skin_id_); });
}

void PetItem::SetData(const ShownPet& shown) {
    pet_skin_id_ = shown.id;
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(shown.id);
    icon.SetActive(pet != nullptr);
    if (pet) SetAddressableRawImage(icon, pet->icon);
    name_text->SetValue(pet ? TextOf(pet->name) : "");
    desc_text->SetValue(pet ? TextOf(pet->pet_buff_desc) : "");
    choose_gob.SetActive(shown.is_chosen);
    use_gob.SetActive(shown.is_used);
}

void PetSkinUI::OnShow() {
    choose_pet_skin_id = 0;
    PageWindow::On(this);
    Listen(close_button, Bind<&PetSkinUI::Close>(this));
    Listen(btn_battle, Bind<&PetSkinUI::Confirm>(this));
    Listen(EVENT_DEFINE::CHOOSE_PET_SKIN, Bind<&PetSkinUI::SetChooseSkin>(this));
    Listen(S2C_MESSAGE_TYPE::PET_USE_SKIN_ERROR, &UIUtils::ShowRefusal);
    PresetPage::OnShow();
}

void PetSkinUI::UpdateInfo() {
    const PetCollection& pets = Store<PetCollection>();
    use_pet_skin_id = Presets().ValueOr(PRESET_TYPE::PET_SKIN, 0);
    if (use_pet_skin_id < 1) use_pet_skin_id = pets.current_pet_id;
    skins_.clear();
    for (const auto& [id, pet] : PetConfigManager::Instance().GetPetConfigVO().pet) {
        if (pets.HasPet(id)) skins_.push_back(id);
    }
    std::stable_partition(skins_.begin(), skins_.end(), [&](int32_t id) { return id == use_pet_skin_id; });
    // The presets may be told again while he looks at another pet.
    if (!Has(skins_, choose_pet_skin_id)) choose_pet_skin_id = skins_.empty() ? 0 : skins_.front();
    SetChooseSkin(choose_pet_skin_id);
}

void PetSkinUI::SetChooseSkin(int32_t choose_id) {
    choose_pet_skin_id = choose_id;
    std::vector<ShownPet> shown;
    for (const int32_t id : skins_) shown.push_back({id, id == choose_id, id == use_pet_skin_id});
    FillLater(pet_list, [this, shown] { pet_list->SetItems(shown); });
    btn_battle.SetActive(choose_id > 0 && choose_id != use_pet_skin_id);
}

void PetSkinUI::Confirm() {
    engine::LogInfo("choose_pet_skin_id:", choose_pet_skin_id);
    if (choose_pet_skin_id > 0) Presets().SetPresetsInfo(PRESET_TYPE::PET_SKIN, choose_pet_skin_id);
    Close();
}

}  // namespace game
