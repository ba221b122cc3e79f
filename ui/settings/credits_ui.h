#pragma once

#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

class NameItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& title, const std::string& name);

    Widget<Text> title, about_name;
};

// The people who have made the game: the texts from ABOUT_1 to ABOUT_END, each "chapter#title#name". The list
// scrolls, and begins anew at its end.
class CreditsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    void SetAboutPeople();

    Widget<SceneObject> name_parent;
    engine::Template<NameItem> name_template;

  private:
    RowPool<NameItem> names_;
    float place_ = 0;  // points by which the first name has left the window
};

}  // namespace game
