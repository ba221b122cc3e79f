#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "base/math_ease.h"
#include "base/singleton.h"
#include "engine/math/vector.h"
#include "ui/battle/stage_part.h"

namespace game {

struct BulletConfigVO;

// Something that flies over the field: a shot, a soul.
struct Flight {
    enum class Curve : uint8_t {
        Orb,
        Arrow,
        Beam,  // is there at once, from end to end
    };

    engine::Vec3 from;
    engine::Vec3 to;
    std::optional<int32_t> follows = {};  // the unit where it ends, even if that walks on
    bool ends_with_target = false;        // once he isn't there any more
    // Where it ends, from his foot; none: at his chest.
    std::optional<engine::Vec3> above_foot = {};
    engine::Vec3 bend = {};  // how far its way is pulled aside in the middle
    Curve curve = Curve::Orb;
    float seconds = 0.3f;
    float waits = 0;  // seconds, where it begins
    float stays = 0;  // and at its end
    tolvi::MathEaseType ease = tolvi::MathEaseType::linear;
    engine::Color color = {};
    float size = 1;
    bool tells = false;  // is also seen with effects off
    // Capture at most two words: a larger callable needs memory of its own for each shot.
    std::function<void(engine::Vec3 end)> arrived = {};

    // The place after this part of the flight's time.
    engine::Vec3 At(float part) const;
};

class Flights final : public StagePart, public tolvi::WorldSingleton<Flights> {
  public:
    void Launch(Flight flight);
    // Launches a bullet that arrives when it does so in the battle, where its way is `length` long.
    void ECSInstantiateBullet(const BulletConfigVO& bullet, engine::Vec3 from, engine::Vec3 to, float length,
                              int32_t source, int32_t target);

    void Draw(const StageFrame& frame) override;
    void Clear() override { flying_.clear(); }

  private:
    struct Flying {
        Flight flight;
        float flown = 0;                    // seconds
        std::optional<int64_t> laser = {};  // id of the laser, made of both ends
    };
    void HoldLaser(int64_t key, Flight flight);
    static void DrawOne(const StageFrame& frame, const Flying& flying);

    std::vector<Flying> flying_;
    std::vector<Flying> arrived_;  // empty but while they are told
};

}  // namespace game
