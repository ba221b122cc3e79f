#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace game {

// A step of a bar of experience, within one level.
struct HeroLvUpVO {
    int32_t current_level = 0;
    int32_t target_level = 0;  // when this step is over
    int64_t current_exp = 0;
    int64_t target_exp = 0;
    int32_t need_exp = 0;  // all that fits

    bool operator==(const HeroLvUpVO&) const = default;
};

// The steps from the old state to the present one, in which `gained` experience was added. Levels below
// `first_level` are unknown: from there the bar begins empty.
std::vector<HeroLvUpVO> LevelUpSteps(int32_t level, int64_t exp, int64_t gained, int32_t first_level,
                                     const std::function<int32_t(int32_t level)>& need);

// Plays such steps, each in the same time.
class LevelUpBar {
  public:
    static constexpr float seconds_a_step = 0.6f;

    void Start(std::vector<HeroLvUpVO> steps) { *this = LevelUpBar(std::move(steps)); }
    // Goes on for so many seconds; false when all steps have been played.
    bool Advance(float seconds);
    void Finish() { time_ = Length(); }
    bool IsOver() const { return time_ >= Length(); }

    int32_t Level() const;
    int64_t Exp() const;
    float Share() const;  // of the bar

    LevelUpBar() = default;

  private:
    explicit LevelUpBar(std::vector<HeroLvUpVO> steps) : steps_(std::move(steps)) {}
    float Length() const { return seconds_a_step * static_cast<float>(steps_.size()); }
    const HeroLvUpVO& Step() const;

    std::vector<HeroLvUpVO> steps_;
    float time_ = 0;
};

}  // namespace game
