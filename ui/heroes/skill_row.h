#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

// A skill of a hero, whose text tells what it does at this quality of the hero.
struct ShownSkill {
    std::string id;
    int32_t hero = 0;  // any of his skins
    int32_t quality = 0;
    Callback<void()> tell = {};  // all of it, in place of the usual tip
};

class SkillRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ShownSkill& skill);

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Button> btn_click;  // tells all of it

  private:
    void Tell();
    void MakeRoomForText() const;

    ShownSkill shown_;
};
using HeroInfoSkillItem = SkillRow;
using HeroInfoSkillItem_V2 = SkillRow;

}  // namespace game
