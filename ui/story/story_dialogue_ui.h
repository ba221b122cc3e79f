#pragma once

#include <string>
#include <vector>

#include "config/records/story_dialogue.h"
#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/message_dialogs.h"
#include "ui/tutorial/spoken_lines.h"
#include "ui/tutorial/target_marks.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {

// The talks of a story battle, over its field, with arrows to what they speak of. A touch completes the line,
// the next one goes on. Opened by StoryDialogueManager.
class StoryDialogueUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void GuiderShow(const StoryDialogueTipsVO& talk);
    void ShowArrow(const ShowArrowVO& arrow);
    void ShowBorder(const ShowBorderVO& border);
    void ShowImage(const ShowImageVO& image);

    Widget<TargetMarks> border_parent;  // frames and arrows
    Widget<PointingHand> finger_gob;
    Widget<Picture> show_image;
    Widget<SceneObject> image_clickany_obj;  // says that a touch goes on
    Widget<Button> tutorial_bkg_button;      // the whole screen
    Widget<SceneObject> guider_gob;
    Widget<Picture> img_left, img_right;
    Widget<Text> name_text_left, name_text_right;
    Widget<Text> desc_text;
    Widget<Button> tutorial_goto_button;
    Widget<TeachOverlay> overlay;           // while a button is awaited
    Widget<Button> tutorial_finish_button;  // skips all that is still to be said
    Widget<MainConfirmUI> skip_gob;

  private:
    void CommondShow(const std::string& command);
    void OnStepStart(const std::string& id);
    void ClearUI();
    void ShowBattle(bool is_shown);
    void ShowTalk(bool is_shown);
    void PutWordsBelow(const Widget<Text>& name, const std::vector<std::string>& lines);
    void WatchButton(float seconds);
    void StoryDialogueBkgOnClick();
    void OpenSkipUI();

    SpokenLines lines_;
    ScreenTarget awaited_;     // a button
    std::string awaited_key_;  // its path; empty if none is awaited
    float seconds_without_ = 0;
    bool shows_battle_ = true;
};

}  // namespace game
