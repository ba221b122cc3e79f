#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The banner over the field: won or lost.
class BattleResultUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Open(bool is_win);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> win_gob, lose_gob;
    Widget<Button> btn_close;  // goes on
};

}  // namespace game
