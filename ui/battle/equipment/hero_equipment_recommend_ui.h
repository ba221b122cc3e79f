#pragma once

#include <cstdint>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(EQUIP_RECOMMEND_TIP, int32_t)  // the player reads what suits this kind of hero; -1: no longer
}

struct LineupEquipsVO;

class HeroEquipmentRecommendItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t equip_id);

    Widget<EquipmentFace> face;
    Widget<Text> name_text;

  private:
    void TipsClick() const;

    int32_t equip_id_ = -1;
};

struct HeroEquipmentRecommendAdapter : ListOf<int32_t, HeroEquipmentRecommendItem> {};

// What suits a hero, beside the backpack, which marks such items meanwhile.
class HeroEquipmentRecommendUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(const LineupEquipsVO& equips);
    void Close() { Object().SetActive(false); }

    Widget<Text> desc_text;
    Widget<Button> close_button;
    Widget<HeroEquipmentRecommendAdapter> item_list;
};

}  // namespace game
