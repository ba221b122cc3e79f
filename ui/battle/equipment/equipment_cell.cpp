#include "ui/battle/equipment/equipment_cell.h"

#include "battle/commands/equipment/equipment_prices.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(EquipmentCell, face);

void EquipmentCell::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&EquipmentCell::Tap>(this);
    const Widget<DragItem> drag = DragItem::On(face);
    drag->OnOver = Bind<&EquipmentCell::Over>(this);
    drag->OnDrop = Bind<&EquipmentCell::Drop>(this);
    drag->OnEnd = Bind<&EquipmentCell::EndDrag>(this);
}

void EquipmentCell::SetItem(const Equipment& item, int32_t hero_smid) {
    hero_smid_ = hero_smid;
    face.SetActive(static_cast<bool>(item));
    if (item == item_) return face->Mark({});
    // Merged or sold meanwhile: another one would be dropped.
    DragItem::On(face)->Cancel();
    item_ = item;
    if (item) face->Show(EquipmentLook::Of(*item));
}

void EquipmentCell::Over(engine::Vec2 point) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    BattleHud* hud = BattleHud::Current();
    if (!me || !hud || !item_) return;
    if (!EquipmentDrop::MayTake(hero_smid_)) return DragItem::On(face)->Cancel();
    hud->hero_bp_ui->ShowBin(EquipmentPrices::Sale(*me, *item_));
    const EquipmentDrop drop = EquipmentDrop::At(point, item_, hero_smid_);
    hud->gveHeroModelEquipUI->Show(drop.advice);
    using Target = EquipmentDrop::Target;
    const bool is_gone =
        drop.target == Target::Bin || drop.target == Target::Skill || drop.target == Target::Mates;
    engine::Area::Of(face->Object())->SetOpacity(is_gone ? 0.35f : 1);
}

void EquipmentCell::Drop(engine::Vec2 point) {
    EquipmentDrop::At(point, item_, hero_smid_).Do();
}

void EquipmentCell::EndDrag() {
    engine::Area::Of(face->Object())->SetOpacity(1);
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    hud->hero_bp_ui->HideBin();
    hud->gveHeroModelEquipUI->Show({});
}

}  // namespace game
