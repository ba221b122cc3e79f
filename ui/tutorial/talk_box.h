#pragma once

#include <string>
#include <vector>

#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/tutorial/spoken_lines.h"

namespace game {

// How far a lesson has come: a light for each step.
class StepLights final : public engine::Graphic {
  public:
    void Show(int step, int count);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int step_ = 0, count_ = 0;
};

// What somebody says to the player, who stands behind the box.
class TalkBox : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void Say(const TipsVO& talk);
    // A touch. Answers whether all has been said.
    bool GoOn() { return lines_.GoOn(); }
    // From 1 on. Nothing is shown of a lesson of one step.
    void ShowProgress(int step, int count);
    // Two lines, and no more than they need: over a field that is to be seen.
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
