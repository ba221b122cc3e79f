#pragma once

#include <vector>

#include "engine/ui/graphic.h"

namespace game {

// A voice as a row of bars, and how much of it has been heard.
class VoiceWave final : public engine::Graphic {
  public:
    // Heights are 0 to 1.
    void Show(std::vector<float> heights, float heard);
    // A wave for a file that hasn't been loaded; the same seed always has the same wave.
    void ShowAny(size_t seed, float heard);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::vector<float> heights_;
    float heard_ = 0;
};

}  // namespace game
