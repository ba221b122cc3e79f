#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"

// Small labels that screens about heroes share.
namespace game {

// The name of a skin; hidden for one without a name.
class HeroSkinNameItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetSkinName(const std::string& skin_name);

    Widget<Text> skin_name_text;
};

// The level that a hero has in battles; other heroes may raise it.
class HeroResonanceLevelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetResonanceLevel(int32_t level);  // from 0

    Widget<Text> level_text;
};

class HeroLabelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& key);

    Widget<Text> name_text;
};

// One of the dots that tell which page is open.
class DotItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(int32_t index, int32_t select_index);

    Widget<SceneObject> bg_obj, fg_obj;
    int32_t current_indx = 0;
};

}  // namespace game
