#pragma once

#include "engine/ui/graphic.h"

namespace game {

// The cloth that a guild shows itself on, with a place for its emblem.
class GuildBanner final : public engine::Graphic {
  public:
    GuildBanner() { SetBlocksTouches(false); }

  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
