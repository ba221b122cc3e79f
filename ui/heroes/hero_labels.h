#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"

// Small signs that screens about heroes share.
namespace game {

// The name of a skin, for one that has a name.
class HeroSkinNameItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetSkinName(const std::string& skin_name);

    Widget<Text> skin_name_text;
};

// The level that a hero has in battles, which other heroes may raise.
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

// One of those that tell which page is seen.
class DotItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(int32_t index, int32_t select_index);

    Widget<SceneObject> bg_obj, fg_obj;
    int32_t current_indx = 0;
};

}  // namespace game
