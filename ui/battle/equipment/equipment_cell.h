#pragma once

#include <cstdint>

#include "ui/battle/equipment/equipment_face.h"

// Raised for a player while he holds an item of equipment, or (ENDLESS) of alchemy. SMALL: whether he holds
// one, so that heroes show what they wear. BIG: the hero over whom he holds it, or -1, the item, and where on
// the screen.
namespace game::EVENT_DEFINE {

EVENT_FAMILY(GVE_SHOW_OR_HIDE_SMALL_EQUIP, bool, int32_t)  // and which item
EVENT_FAMILY(GVE_SHOW_OR_HIDE_BIG_EQUIP, int32_t, int32_t, engine::Vec3)
EVENT_FAMILY(ENDLESS_SHOW_OR_HIDE_SMALL_EQUIP, bool)
EVENT_FAMILY(ENDLESS_SHOW_OR_HIDE_BIG_EQUIP, int32_t, int32_t, engine::Vec3)

}  // namespace game::EVENT_DEFINE

namespace game {

// An item that the player can pull: onto a hero, who wears it then, or into the bin. Cells of the backpack,
// and the places of a hero, derive from it.
class EquipmentCell : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows an item, with the hero who wears it or -1. Null is an empty place.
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
    void TellHeld(bool is_held, int32_t hero_smid, engine::Vec2 point) const;

    Equipment item_;
    int32_t hero_smid_ = -1;
    bool is_lifted_ = false;
};

}  // namespace game
