#pragma once

#include <string>

#include "config/records/story_dialogue.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/message_dialogs.h"
#include "ui/tutorial/spoken_lines.h"

namespace game {

// What the people of a story battle say to each other, over its field. A touch goes on to the next line, or
// first shows all of this one. The StoryDialogueManager says when somebody speaks.
class StoryDialogueUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void GuiderShow(const StoryDialogueTipsVO& talk);

    Widget<Button> tutorial_bkg_button;  // the whole screen
    Widget<SceneObject> guider_gob;
    Widget<Picture> img_left, img_right;
    Widget<Text> name_text_left, name_text_right;
    Widget<Text> desc_text;
    Widget<Button> tutorial_goto_button;
    Widget<Button> tutorial_finish_button;  // skips all that is still to be said
    Widget<MainConfirmUI> skip_gob;

  private:
    void CommondShow(const std::string& command);
    void OnStepStart();
    void ClearUI();
    void ShowTalk(bool is_shown);
    void StoryDialogueBkgOnClick();
    void OpenSkipUI();

    SpokenLines lines_;
};

}  // namespace game
