#pragma once

#include <string>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/bond_row.h"

namespace game {

// The full description of a skill.
class HeroSkillTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& skill_id);

    Widget<Picture> icon;
    Widget<Text> skill_name, skill_type_text, desc;
};

// The heroes of a bond, and what each of them gets with the player's cards.
class HeroFetterTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& fetter_id);

    Widget<Text> fetter_name, fetter_num_text, fetter_desc;
    engine::Template<FetterNameItem> name_item_template;

  private:
    RowPool<FetterNameItem> fetterNameItems_;
};
using HeroFetterNameItem = FetterNameItem;

// Describes a skill or a bond of a hero in full:
//
//     HeroSkillAndFetterTipsUI::TellOfSkill("fireball");
class HeroSkillAndFetterTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowFetterTips(const std::string& fetter_id);
    void ShowSkillTips(const std::string& skill_id);
    void Close();

    // Open the description in whichever scene is shown.
    static void TellOfSkill(const std::string& skill_id);
    static void TellOfBond(const std::string& fetter_id);

    Widget<Button> outside_button;  // all around it
    Widget<HeroFetterTipsUI> fetterTipsUI;
    Widget<HeroSkillTipsUI> skillTipsUI;
    Widget<Button> btn_close;
};

}  // namespace game
