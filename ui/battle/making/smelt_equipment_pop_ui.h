#pragma once

#include <array>
#include <cstdint>

#include "battle/players/smelting.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

// What a formula could make: from these items, and what is missing.
class SmeltSynthesisItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const SmeltSynthesisInfo& info);

    Widget<EquipmentFace> product;
    Widget<Text> name_text, effect_text;
    std::array<Widget<EquipmentFace>, 3> materials;
    Widget<Button> btn_smelt;

  private:
    void Smelt();

    SmeltSynthesisInfo info_;
};

struct SmeltSynthesisListAdapter : ListOf<SmeltSynthesisInfo, SmeltSynthesisItem> {};

// One item of each kind that a formula takes become a special one. What can be made comes first.
class SmeltEquipmentPopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Text> solt_text;  // points that heroes have for such items
    Widget<Button> close_button;
    Widget<SmeltSynthesisListAdapter> smeltSynthesisListAdapter;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

}  // namespace game
