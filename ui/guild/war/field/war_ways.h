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
    // From one city to the next one. Both directions of a way are legs of their own.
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

    // All that the tables have. They may still be on their way: then there is nothing.
    void Load();

    const std::vector<Leg>& Legs() const { return legs_; }
    // Its place among them; -1 where there is no way.
    int Find(int32_t from_id, int32_t to_id) const;
    // Everybody keeps to the right, out of the way of those who come.
    Spot At(int leg, float way) const;

    const std::map<int32_t, engine::Vec3>& Cities() const { return cities_; }

  private:
    void Add(int32_t from_id, int32_t to_id);

    std::vector<Leg> legs_;
    std::map<std::pair<int32_t, int32_t>, int> by_cities_;
    std::map<int32_t, engine::Vec3> cities_;
};

}  // namespace game
