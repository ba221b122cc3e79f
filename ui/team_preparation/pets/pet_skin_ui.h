#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(CHOOSE_PET_SKIN, int32_t)  // the player looks at this one
}

struct ShownPet {
    int32_t id = 0;
    bool is_chosen = false, is_used = false;
};
class PetItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ShownPet& pet);

    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;  // its effect in battles
    Widget<SceneObject> use_gob;
    Widget<Button> choose_button;

  private:
    int32_t pet_skin_id_ = 0;
};
using PetWearSkinItem = PetItem;
struct PetSkinListAdapter : GridOf<ShownPet, PetItem> {};

// The player chooses the pet that comes along to his battles, for the preset that is open.
class PetSkinUI final : public PresetPage {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    void SetChooseSkin(int32_t choose_id);

    int32_t use_pet_skin_id = 0;
    int32_t choose_pet_skin_id = 0;

    Widget<PetSkinListAdapter> pet_list;
    Widget<Button> close_button, btn_battle;

  private:
    void UpdateInfo() override;
    void Confirm();

    std::vector<int32_t> skins_;  // the one in use first
};

}  // namespace game
