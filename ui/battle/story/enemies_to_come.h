#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The line along which waves come nearer. The part behind the latest wave is dark.
class WaveLine final : public engine::Graphic {
  public:
    // `reached` is a part of the line's length.
    void Show(float reached);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float reached_ = 0;
};

// The enemy who leads a wave. Those who have come already are dark, and bosses are larger.
class WaveFace final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Show(const std::string& picture, bool is_boss);
    void SetCome(bool has_come);

    Widget<SceneObject> usual_gob, boss_gob;  // behind the picture
    Widget<Picture> icon;
};

// The name of the level, and how many enemies are still to come.
class StoryEnemyBarUI final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Text> story_level_text;
    Widget<Text> enemies_left_text;
    Widget<WaveLine> enemy_limit_bar;
    std::array<Widget<WaveFace>, 7> wave_faces;

  private:
    int32_t FaceOf(int32_t wave) const;  // of those that are shown
    void ShowWaves();
    // Announces the first enemies, once and three seconds before they come.
    void Announce(int32_t frames);

    int32_t waves_ = 0, faces_ = 0;
    int32_t left_ = -1, wave_ = -1;  // as last shown
    bool is_announced_ = false;
};

}  // namespace game
