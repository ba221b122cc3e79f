#pragma once

#include "engine/ui/graphic.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Two shares of a whole, which meet where the bar is parted.
class SharesBar final : public engine::Graphic {
  public:
    // The share of the own side, on the left: 0 to 1.
    float Value() const { return own_; }
    void SetValue(float own);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float own_ = 0.5f;
};

// Where two sides fight, compares the energy of their pets. Seen while there are bosses that charge them.
class EnergyBarUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> energy_gob;
    Widget<SharesBar> energy_bar;
    Widget<Picture> own_shandian, other_shandian;  // flash when energy arrives there

  private:
    void ShowEnergyBar(bool is_shown);
    void ShowShanDian(bool is_blue);
};

}  // namespace game
