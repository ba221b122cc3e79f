#pragma once

#include <string>
#include <vector>

#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/tutorial/spoken_lines.h"

namespace game {

// The progress of a lesson: a light for each step.
class StepLights final : public engine::Graphic {
  public:
    void Show(int step, int count);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int step_ = 0, count_ = 0;
};

// A box with what a figure says to the player. The figure stands behind it.
class TalkBox : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void Say(const TipsVO& talk);
    // Called at a touch. Returns whether the talk is over.
    bool GoOn() { return lines_.GoOn(); }
    // Shows the progress. Steps count from 1; lessons with a single step show none.
    void ShowProgress(int step, int count);
    // Makes the box as low as two lines need, so that it covers less of a battle.
    void MakeLow();

    Widget<Picture> img_left, img_right;
    Widget<SceneObject> name_gob;
    Widget<Text> name_text;
    Widget<Text> desc_text;
    Widget<Text> progress_text;
    Widget<StepLights> progress_lights;

  private:
    SpokenLines lines_;
    bool is_low_ = false;
};
using TeachTalktShow = TalkBox;

}  // namespace game
