#pragma once

#include <utility>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/tutorial/arrow_label.h"

namespace game {

// What a step shows beside the hand and whoever speaks: labels with arrows, a picture, a line above all.
class TeachNotes : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Label(const ShowArrowVO& arrow, ScreenTarget target);
    void ShowImage(const ShowImageVO& image);
    void NoticShow(const NoticVO& notice);
    void Clear();

    engine::Template<ArrowLabel> label_template;
    Widget<Picture> teach_image;
    Widget<SceneObject> teach_clickany_obj;  // a touch anywhere goes on
    Widget<SceneObject> teach_notic_gob;
    Widget<Text> notic_text;

  private:
    RowPool<ArrowLabel> labels_;
    std::vector<std::pair<ShowArrowVO, ScreenTarget>> shown_;
};

}  // namespace game
