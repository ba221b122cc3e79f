#pragma once

#include <vector>

#include "engine/ui/graphic.h"

namespace game {

// A voice as a row of bars, and how much of it has been heard.
class VoiceWave final : public engine::Graphic {
  public:
    // Heights are 0 to 1.
    void Show(std::vector<float> heights, float heard);
    // That of a file which nobody has looked into: it always has the same.
    void ShowAny(size_t seed, float heard);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::vector<float> heights_;
    float heard_ = 0;
};

}  // namespace game
