#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <utility>
#include <vector>

#include "engine/math/vector.h"

namespace game {

// Where the cities of the guild war lie, and the ways between them. Lengths are those of the map, which are
// the metres of its view.
class WarWays {
  public:
    // A way from one city to the next one. Each direction is a leg of its own.
    struct Leg {
        int32_t from_id = 0, to_id = 0;
        std::vector<engine::Vec3> corners;  // from the first city to the second
        std::vector<float> reached;         // how far each of them is
        float Length() const { return reached.back(); }
    };
    struct Spot {
        engine::Vec3 place;
        engine::Vec3 forward;
    };

    // Loads all ways of the tables. There are none while these are still being loaded.
    void Load();

    const std::vector<Leg>& Legs() const { return legs_; }
    // The index of the leg between these cities; -1 without a way.
    int Find(int32_t from_id, int32_t to_id) const;
    // A place on the leg. Teams keep to the right, so that those who meet don't collide.
    Spot At(int leg, float way) const;

    const std::map<int32_t, engine::Vec3>& Cities() const { return cities_; }

  private:
    void Add(int32_t from_id, int32_t to_id);

    std::vector<Leg> legs_;
    std::map<std::pair<int32_t, int32_t>, int> by_cities_;
    std::map<int32_t, engine::Vec3> cities_;
};

}  // namespace game
