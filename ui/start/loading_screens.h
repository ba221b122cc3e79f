#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/assets/asset_load.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct BattlePlace;

// The progress bar of the start screen, with the name of the present step.
class LogoProgressUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows progress from 0 to 1. The extra text stands behind the percentage.
    void SetProgress(float progress, const std::string& extra = "");
    void SetStateDesc(const std::string& content);

    Widget<ProgressBar> logo_state_progress;
    Widget<Text> progress_text, desc_text;
};

// Shown while a battle that the player has joined again catches up with the others.
class LogoChaseFrameUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    // Also shows the screen.
    void SetProgress(float value);

    Widget<Text> txt_progress;
    Widget<ProgressBar> scrollbar_progress;
    float progress = 0;
};

// Base of the screens between two scenes: a bar that glides to the value of "UPDATE_LOADING_PROGRESS".
class GlidingProgressUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void OnShow() override;
    void OnStep() override;

    void SetProgress(float progress);
    // Lets the bar glide there in `time_left` seconds.
    void SetTargetProgress(float progress, float time_left);

    Widget<ProgressBar> logo_state_scroll;
    Widget<Text> txt_progress;
    float progress = 0;

  protected:
    void Restart();

  private:
    float target_progress_ = 0;
    float time_left_ = 0;
};

// The loading screen after a login, with a random picture of the loading table.
class LoginLogoStateUI : public GlidingProgressUI {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData();

    Widget<Picture> icon;
};

// The loading screen, with a hero, a tip, and the place of the battle to come.
class LogoStateUI : public GlidingProgressUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;
    void OnHide() override;

    // Shows a random hero, and no place.
    void SetData();
    void SetPlace(const BattlePlace& place);
    // Shows the hero of this row of the loading table, or with -1 a random one. Calls back when he is seen,
    // or can't be loaded.
    void SetLoadData(int32_t load_index, Callback<void()> done);
    // Starts the bar without choosing a hero.
    void SetSimpleData() { Restart(); }

    Widget<engine::PaintedPicture> landscape;
    Widget<SceneObject> preview_parent;
    Widget<Text> place_mode, place_name, place_note, way_text;
    Widget<Text> title, desc;  // of the tip
    int32_t load_hero_index = 0;

  private:
    void SetHeroSpine(int32_t skin_id, const Callback<void()>& done);
    void ClearHero();

    double waited_ = 0;                                    // seconds, for the players of a battle
    std::shared_ptr<engine::Loaded<SceneObject>> handle_;  // of the hero
    int64_t hero_number_ = 0;                              // of the latest request
};

}  // namespace game
