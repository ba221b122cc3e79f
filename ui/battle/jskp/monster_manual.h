#pragma once

#include <string>

#include "ui/base/quality_frame.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A monster that may come into the player's hand.
class JSKPMonsterManualItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& enemy_id);

    Widget<QualityFrame> color_box;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Text> txt_count;
    Widget<CostView> cost;
};
struct JSKPMonsterManualGridAdapter : GridOf<std::string, JSKPMonsterManualItem> {};

// All monsters that may come, by how strong they are.
class JSKPMonsterManualUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<JSKPMonsterManualGridAdapter> monsterManualGridAdapter;
};

}  // namespace game
