#pragma once

#include "config/constants/guild_title.h"
#include "engine/ui/graphic.h"

namespace game {

// A member's title, in a border of that title's colour. Hidden for who is in no guild.
class GuildTitleMark final : public engine::Graphic {
  public:
    GuildTitleMark() { SetBlocksTouches(false); }

    void Show(GuildTitle title);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    GuildTitle title_ = GuildTitle::None;
};

}  // namespace game
