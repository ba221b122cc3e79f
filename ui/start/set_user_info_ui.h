#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

class SetUserInfoUI;

// A portrait that a new player can choose.
class SetUserIconItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const UserAvatarConfigVO& avatar);
    void OnChoose(const std::string& chosen_id);

    Widget<Button> choose_button;
    Widget<Picture> icon;
    Widget<SceneObject> choose;
    Widget<SetUserInfoUI> setUserInfo;
    std::string id;  // the address of the picture

  private:
    void Choose();
};

// A new player chooses his name, portrait and sex, and can name who has invited him.
class SetUserInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();
    void RandomAName();
    void ChooseIcon(const std::string& id);

    Widget<engine::InputField> field;  // the name
    Widget<Button> range_name_button, ok_button;
    Widget<Toggle> boy_toggle, girl_toggle;
    Widget<SceneObject> item_parent_gob;
    engine::Template<SetUserIconItem> item_template;
    Widget<engine::InputField> input_code;  // of an invitation

    std::string choose_icon_id;

  private:
    void MakeIcons();
    void FillName();
    void ChooseBoy(bool on);
    void ChooseGirl(bool on);
    void CheckFiledValueChange(const std::string& text);
    void Ok();

    std::vector<Widget<SetUserIconItem>> setUserIconItems_;
    std::string uname_;  // as it will be sent, without spaces
    int32_t sex_ = 0;    // 0 boy, 1 girl
};

}  // namespace game
