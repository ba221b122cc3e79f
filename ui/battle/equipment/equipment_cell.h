#pragma once

#include <cstdint>

#include "ui/battle/equipment/equipment_face.h"

namespace game {

// An item that the player can pull: onto a hero, who wears it then, or into the bin. Cells of the backpack,
// and the places of a hero, derive from it.
class EquipmentCell : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Null: an empty place. With the hero who wears it, or -1.
    void SetItem(const Equipment& item, int32_t hero_smid);
    const Equipment& Item() const { return item_; }
    int32_t HeroSmid() const { return hero_smid_; }

    Widget<EquipmentFace> face;

  protected:
    virtual void Tap() = 0;
    virtual bool CanBePulled() const { return true; }

  private:
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    Equipment item_;
    int32_t hero_smid_ = -1;
    bool is_lifted_ = false;
};

}  // namespace game
