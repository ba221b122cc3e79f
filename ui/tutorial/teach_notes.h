#pragma once

#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/tutorial/target_marks.h"

namespace game {

// Further parts of a step besides the hand and the talk: labels with arrows, a picture, and a line at the
// top.
class TeachNotes : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void ShowImage(const ShowImageVO& image);
    void NoticShow(const NoticVO& notice);
    void Clear();

    Widget<TargetMarks> marks;
    Widget<Picture> teach_image;
    Widget<SceneObject> teach_clickany_obj;  // a touch anywhere goes on
    Widget<SceneObject> teach_notic_gob;
    Widget<Text> notic_text;
};

}  // namespace game
