#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/callback.h"
#include "engine/ui/graphic.h"

namespace game {

// Badges that fly from an entry of the book to where its experience is counted. They wait, unseen, until the
// server has confirmed the entry.
class BookFlight final : public engine::Graphic {
  public:
    BookFlight() { SetBlocksTouches(false); }

    // Adds a badge for an entry; `from` is in pixels of the screen.
    void AddFly(engine::Vec2 from, int32_t entry);
    void FlyStart(int32_t entry);
    void Clear();

    engine::Vec2 target;                   // a place on the screen, too
    engine::Callback<void()> has_arrived;  // one of them

    void OnStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    struct Badge {
        int32_t entry = 0;
        engine::Vec2 from, scattered, bend;
        float time = 0;  // since its start; below 0 until it's its turn
        bool flies = false;
    };
    engine::Vec2 PlaceOf(const Badge& badge) const;

    std::vector<Badge> badges_;
};

}  // namespace game
