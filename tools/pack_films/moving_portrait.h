#pragma once

#include "engine/render/image.h"

namespace game {

// Bends a painting of a hero, so that he seems to breathe, to come in, or to strike.
class MovingPortrait {
  public:
    enum class Motion {
        Idle,   // ends as it begins
        Enter,  // ends as Idle begins
        Shot,   // begins and ends so, too
    };
    static constexpr int rate = 30;
    static int LengthOf(Motion motion);  // in pictures

    // As high as this; its width follows.
    MovingPortrait(const engine::Image& painting, int height);

    int Width() const { return width_; }
    int Height() const { return height_; }
    // Colours run on where the hero isn't, or his outline would get dark.
    engine::Image Picture(Motion motion, int index) const;

  private:
    engine::Image painting_;
    int width_, height_;
};

}  // namespace game
