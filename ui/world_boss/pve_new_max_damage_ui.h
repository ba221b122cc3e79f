#pragma once

#include "base/singleton_component.h"
#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A notice over the field of a world boss: the player has beaten his best damage of the day.
class PveNewMaxDamageUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Open(const engine::BigInt& damage);
    void Close() { Object().SetActive(false); }

    Widget<Text> txt_damage;
    Widget<Button> btn_close;  // a touch anywhere; whoever has opened it goes on
};

class PveBattleSceneCanvasUI : public tolvi::SingletonOnHierarchy<PveBattleSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<PveNewMaxDamageUI> pveNewMaxDamageUI;
};

}  // namespace game
