#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/graphic.h"
#include "ui/star_map/constellations.h"

namespace game {

// The background of the star map: a night sky with small stars.
class NightSky final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Thin rings around the part of the sky that the player looks at.
class SkyRings final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The lines that join the stars of a constellation.
class StarWays final : public engine::Graphic {
  public:
    enum class State : uint8_t { Dark, Next, Lit };

    void Show(StarMapType type, std::vector<State> states);
    // Whether a line is lit. Lines are numbered from 1, as in the table.
    bool IsLit(int32_t way) const;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    Constellation shape_;
    std::vector<State> states_;
};

// A star of the map, with its name below.
class StarLight final : public engine::Graphic {
  public:
    enum class State : uint8_t { Closed, Open, Lit };

    void Show(State state, std::string name, bool is_large);
    // Names are hidden while the player sees the whole sky, where they would be too small.
    void SetNamed(bool is_named) {
        if (std::exchange(is_named_, is_named) != is_named) Repaint();
    }
    // The chosen star is marked by a ChosenStar, which lies behind this one.
    void SetChosen(bool is_chosen) {
        if (std::exchange(is_chosen_, is_chosen) != is_chosen) Repaint();
    }
    State CurrentState() const { return state_; }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    State state_ = State::Closed;
    std::string name_;
    bool is_large_ = false;
    bool is_named_ = false;
    bool is_chosen_ = false;
};

// The disc behind the star that the player has chosen.
class ChosenStar final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
