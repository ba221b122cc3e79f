#pragma once

#include <array>
#include <cstdint>

#include "ui/heroes/growth/hero_level_up_ui.h"
#include "ui/heroes/hero_traits.h"

namespace game {

// One emblem for each quality.
class HeroAwakenIconItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetAwakenQuality(int32_t quality);

    std::array<Widget<Picture>, 6> awaken_icons;
};

// The page of qualities for heroes who awaken, with emblems in place of stars. Its tab is never shown yet.
class HeroAwakenUI : public HeroLevelUpUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void UpdateInfo(int32_t skin) override;

    Widget<HeroAwakenIconItem> current_awaken_item, next_awaken_item;
    Widget<Button> awaken_tips_button;  // shows the hero as he would be awakened

  private:
    int32_t skin_ = -1;
};

// The attributes and skills of a hero, as he is or as he would be awakened.
class HeroAwakeResultAttrInfo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetAwakeLevel(int32_t skin_id, int32_t awake_id, bool isawake);
    // Shows by how much the awakened form is better.
    void SetDifference(int32_t skin_id, int32_t awake_id);

    Widget<Text> strength_text, agility_text, ntelligence_text, attack_text, magic_text;
    Widget<HeroInfoSkill> skillinfo;

  private:
    void ShowSkills(int32_t shown, int32_t quality);
};

// The form that all heroes have once they are awakened.
inline constexpr int32_t awakened_form = 610100;

// Shown before a hero awakens: what that would add.
class HeroAwakeAttrTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id);
    void Close() { Object().SetActive(false); }
    static void Tell(int32_t hero_id);

    Widget<SceneObject> hero_preview_parent;
    Widget<HeroAwakeResultAttrInfo> nextInfo;
    Widget<Button> awake_button;  // does nothing yet
    Widget<Button> close_button;
};

// Shown after a hero has awakened: both forms side by side.
class HeroAwakeResultUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id);
    void Close() { Object().SetActive(false); }
    static void Tell(int32_t hero_id);

    Widget<SceneObject> hero_preview_parent;
    Widget<HeroAwakeResultAttrInfo> currentInfo, nextInfo;
    Widget<Button> button_close;
};

}  // namespace game
