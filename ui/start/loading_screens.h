#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/assets/asset_load.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct BattlePlace;

// The bar of the start: what is being done, and how much of it.
class LogoProgressUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // From 0 to 1. The extra text follows the percentage.
    void SetProgress(float progress, const std::string& extra = "");
    void SetStateDesc(const std::string& content);

    Widget<ProgressBar> logo_state_progress;
    Widget<Text> progress_text, desc_text;
};

// While a battle catches up with the others.
class LogoChaseFrameUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    // Shows it, too.
    void SetProgress(float value);

    Widget<Text> txt_progress;
    Widget<ProgressBar> scrollbar_progress;
    float progress = 0;
};

// Base of the screens between two scenes: a bar that glides towards what "UPDATE_LOADING_PROGRESS" tells.
class GlidingProgressUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void OnShow() override;
    void OnStep() override;

    void SetProgress(float progress);
    // In so many seconds.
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

// With one of the pictures that the loading table has for it.
class LoginLogoStateUI : public GlidingProgressUI {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData();

    Widget<Picture> icon;
};

// With a hero, a tip, and where a battle takes the player.
class LogoStateUI : public GlidingProgressUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnHide() override;

    // A random hero, on the way to nowhere in particular.
    void SetData();
    void SetPlace(const BattlePlace& place);
    // That of this row of the table, or of -1 a random one. The callback comes once the hero stands there, or
    // it's known that none will.
    void SetLoadData(int32_t load_index, Callback<void()> done);
    // Only the bar, from the start.
    void SetSimpleData() { Restart(); }

    Widget<engine::PaintedPicture> landscape;
    Widget<SceneObject> preview_parent;
    Widget<Text> place_mode, place_name, place_note, way_text;
    Widget<Text> title, desc;  // of the tip
    int32_t load_hero_index = 0;

  private:
    void SetHeroSpine(int32_t skin_id, const Callback<void()>& done);
    void ClearHero();

    std::shared_ptr<engine::Loaded<SceneObject>> handle_;  // of the hero
    int64_t hero_number_ = 0;                              // of the latest request
};

}  // namespace game
