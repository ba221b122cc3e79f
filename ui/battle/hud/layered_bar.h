#pragma once

#include "engine/math/big_int.h"
#include "engine/ui/graphic.h"

namespace game {

// Health that is too much for one bar: coloured layers over each other. What is lost drains for half a
// second and uncovers the next colour.
//
//     boss_bar->Open(total);  // full
//     boss_bar->ShowHpBar(left);
class LayeredBar final : public engine::Graphic {
  public:
    // Decides how much health a layer is: 5 million, of a really large total 5 billion, of a small one all of
    // it.
    void Open(const engine::BigInt& total);
    void ShowHpBar(const engine::BigInt& now);
    // How many layers are left, with the one that drains.
    const engine::BigInt& Layers() const { return layers_; }

    // How much of the foremost layer is seen: 0 to 1.
    float Amount() const;

    void OnStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    // Pixels of the foremost layer that are filled.
    float FilledWidth() const;

    engine::BigInt unit_ = 1;
    engine::BigInt now_ = -1;  // as last set
    engine::BigInt layers_ = 1;
    // The glide of the foremost layer.
    float from_ = 1, to_ = 1;
    float seconds_left_ = 0;
    float width_ = 0;  // of a full layer in pixels, as it was last painted
};

}  // namespace game
