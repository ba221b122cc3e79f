#pragma once

#include "app/stores/belongings/item_any_info.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"

namespace game {

// Tells what a thing is, in front of whatever is seen, in every scene. Does nothing for those that have
// nothing to tell.
void OpenItemTip(const ItemAnyInfo& info);

// What that shows.
class ItemInfoTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const ItemAnyInfo& info);
    void Close() { Object().SetActive(false); }

    Widget<Button> outside_button;  // all around it
    Widget<SceneObject> tip_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> name_text, num_text, desc_text;
    Widget<Button> btn_close;
};

}  // namespace game
