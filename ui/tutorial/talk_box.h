#pragma once

#include <string>
#include <vector>

#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/tutorial/spoken_lines.h"

namespace game {

// A box with what a figure says to the player. The figure stands behind it.
class TalkBox : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void Say(const TipsVO& talk);
    // Called at a touch. Returns whether the talk is over.
    bool GoOn() { return lines_.GoOn(); }
    // Makes the box as low as two lines need, so that it covers less of a battle.
    void MakeLow();

    Widget<Picture> img_left, img_right;
    Widget<SceneObject> name_gob;
    Widget<Text> name_text;
    Widget<Text> desc_text;

  private:
    SpokenLines lines_;
};
using TeachTalktShow = TalkBox;

}  // namespace game
