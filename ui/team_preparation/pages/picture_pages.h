#pragma once

#include <cstdint>

#include "ui/battle/field/field_view.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

// Pages of a preset that show a single thing, and lead to the screen where it's chosen.
namespace game {

class PrepareForWarMapSkinUI final : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<FieldView> icon;
    Widget<Text> txt_name;
    Widget<Button> edit_button;

  private:
    void UpdateInfo() override;
};

class PrepareForWarPetSkinUI final : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    Widget<SceneObject> portrait_gob;  // where that is seen
    Widget<SceneObject> pet_portrait;
    Widget<Picture> icon;  // without one
    Widget<Text> txt_name;
    Widget<Button> edit_button;

  private:
    void UpdateInfo() override;
};

// The player's own skill, which is the same in all presets.
class PrepareForWarSkillUI final : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Picture> icon;
    Widget<Text> txt_name;
    Widget<Button> edit_button;

  private:
    void UpdateInfo() override;
};

class PrepareForWarEmojiItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t emoji_id);

    Widget<Picture> icon;
};
struct PrepareForWarEmojiListAdapter : GridOf<int32_t, PrepareForWarEmojiItem> {};

// The emojis that the player can use in battles, which are the same in all presets.
class PrepareForWarEmojiUI final : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> count_text;
    Widget<PrepareForWarEmojiListAdapter> listAdapter;
    Widget<SceneObject> no_gob;  // there are no emojis
    Widget<Button> edit_button;

  private:
    void UpdateInfo() override;
};

}  // namespace game
