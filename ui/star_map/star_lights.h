#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/graphic.h"
#include "ui/star_map/constellations.h"

namespace game {

// Behind the star map: night and small stars.
class NightSky final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Thin ones, around what is near.
class SkyRings final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The ways of a constellation.
class StarWays final : public engine::Graphic {
  public:
    enum class State : uint8_t { Dark, Next, Lit };

    void Show(StarMapType type, std::vector<State> states);
    // By their numbers in the table, from 1.
    bool IsLit(int32_t way) const;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    Constellation shape_;
    std::vector<State> states_;
};

// The light of a star, with its name below.
class StarLight final : public engine::Graphic {
  public:
    enum class State : uint8_t { Closed, Open, Lit };

    void Show(State state, std::string name, bool is_large);
    // From afar no name is read.
    void SetNamed(bool is_named) {
        if (std::exchange(is_named_, is_named) != is_named) Repaint();
    }
    // A ChosenStar lies behind it then.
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

// The star that is looked at.
class ChosenStar final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
