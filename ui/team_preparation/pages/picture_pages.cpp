#include "ui/team_preparation/pages/picture_pages.h"

#include <vector>

#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "ui/team_preparation/editors.h"
#include "ui/team_preparation/maps/map_skin_picture.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"
#include "ui/team_preparation/skills/battle_skill.h"

namespace game {

FIELDS(PrepareForWarMapSkinUI, prepareForWarEditUI, icon, txt_name, edit_button);
FIELDS(PrepareForWarPetSkinUI, prepareForWarEditUI, icon, In(portrait_gob, pet_portrait), txt_name,
       edit_button);
FIELDS(PrepareForWarSkillUI, prepareForWarEditUI, icon, txt_name, edit_button);
FIELDS(PrepareForWarEmojiItem, icon);
FIELDS(PrepareForWarEmojiUI, prepareForWarEditUI, count_text, listAdapter, Hidden(no_gob), edit_button);

void PrepareForWarMapSkinUI::OnShow() {
    Listen(edit_button, [this] { prepareForWarEditUI->mapSkinUI->Open(); });
    PresetPage::OnShow();
}

void PrepareForWarMapSkinUI::UpdateInfo() {
    const int32_t id = Presets().ValueOr(PRESET_TYPE::MAP_SKIN, 0);
    ShowMapSkin(icon, id);
    const MapSkinConfigVO* skin = ItemConfigManager::Instance().GetMapSkinShop().Find(id);
    txt_name->SetValue(skin ? TextOf(skin->skin_name) : "");
}

void PrepareForWarPetSkinUI::OnCreate() {
    PresetPage::OnCreate();
    if (portrait_gob) engine::Area::Of(*portrait_gob)->SetClips(true);
}

void PrepareForWarPetSkinUI::OnShow() {
    Listen(edit_button, [this] { prepareForWarEditUI->petSkinUI->Open(); });
    PresetPage::OnShow();
}

void PrepareForWarPetSkinUI::UpdateInfo() {
    const int32_t id = Presets().ValueOr(PRESET_TYPE::PET_SKIN, 0);
    const PetDataVO* pet = PetConfigManager::Instance().GetPetConfigVO().pet.Find(id);
    txt_name->SetValue(pet ? TextOf(pet->name) : "");
    const std::string portrait = engine::Concat("pet/", id, "/portrait");
    const bool has_portrait = engine::Assets::Current().HasFile<engine::Texture>(portrait);
    icon.SetActive(pet && !has_portrait);
    if (pet) SetAddressableRawImage(icon, pet->icon);
    if (pet_portrait)
        engine::PaintedPicture::On(*pet_portrait, engine::PaintedPicture::Style::Portrait)
            .SetAddress(portrait);
}

void PrepareForWarSkillUI::OnShow() {
    Listen(edit_button, [this] { prepareForWarEditUI->SetPage(PrepareForWarEditUI::skills); });
    Listen(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL, Callback<void()>([this] { UpdateInfo(); }));
    PresetPage::OnShow();
}

void PrepareForWarSkillUI::UpdateInfo() {
    const BattleSkill skill(BattleSkill::GetPlayerSkillID(GameMode::gve));
    icon.SetActive(skill.IsKnown());
    if (!skill.IsKnown()) return txt_name->SetValue(TextOf("PRESET_WITHOUT_SKILL"));
    SetAddressableRawImage(icon, skill.Icon());
    txt_name->SetValue(skill.IsCard()
                           ? TextOf("PRESET_SKILL_CARDS", {skill.Name(), std::to_string(skill.Cards())})
                           : TextOf("PRESET_SKILL", {skill.Name(), std::to_string(skill.Level())}));
}

void PrepareForWarEmojiItem::SetData(int32_t emoji_id) {
    const ExpressionInfo* emoji = ItemConfigManager::Instance().GetEmojiConfig(emoji_id);
    icon.SetActive(emoji != nullptr);
    if (emoji) ShowAsset(icon, emoji->preview);
}

void PrepareForWarEmojiUI::OnShow() {
    Listen(EVENT_DEFINE::EMOJI_CONFIG_UPDATE, Callback<void()>([this] { UpdateInfo(); }));
    Listen(edit_button, [this] { EVENT_DEFINE::EDIT_EMOJIS.Raise(Presets().is_gve); });
    PresetPage::OnShow();
}

void PrepareForWarEmojiUI::UpdateInfo() {
    const Offers& offers = Store<Offers>();
    std::vector<int32_t> emojis =
        Presets().is_gve ? offers.gve_emoji_config_manual_list : offers.pvp_emoji_config_manual_list;
    std::erase(emojis, 0);  // empty places
    count_text->SetValue(TextOf("PRESET_EMOJIS", {std::to_string(emojis.size())}));
    no_gob.SetActive(emojis.empty());
    edit_button.SetActive(EVENT_DEFINE::EDIT_EMOJIS.IsHeard());
    FillLater(
        listAdapter, [this, emojis] { listAdapter->SetData(emojis); }, Then::ToStart);
}

}  // namespace game
