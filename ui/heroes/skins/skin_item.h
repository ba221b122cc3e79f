#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/heroes/hero_card.h"
#include "ui/heroes/hero_labels.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A skin in the list of a hero's skins.
class SkinItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        int32_t index = 0;
        int32_t skin_id = -1;  // -1: the place stays empty
        bool is_chosen = false;
    };
    void SetData(const Shown& shown);

    Widget<SceneObject> obj_skin;  // all of it
    Widget<ChosenRing> obj_choose;
    Widget<QualityFrame> colour;
    Widget<Picture> icon_skin, lock_icon, obj_is_used;
    Widget<Picture> skin_type_icon;  // mark for special skins
    Widget<HeroSkinNameItem> skin_name_item;
    Widget<Button> btn_choose;

  private:
    void SetChangeHero(int32_t skin);
    void UpdateData();
    void UpdateMiddle(int32_t skin) { obj_choose.SetActive(skin == shown_.skin_id); }
    void UpdateChangeHero(int32_t form);
    void BtnChooseClick();

    Shown shown_;
};
// A strip. Each skin can be pulled to its middle, which chooses it.
struct HeroSkinBasicListAdapter : ListOf<SkinItem::Shown, SkinItem> {
    static constexpr float width = 64;  // of a skin

    void OnStart() override;
};

}  // namespace game
