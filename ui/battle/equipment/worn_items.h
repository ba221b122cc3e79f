#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "battle/players/player_items.h"
#include "ui/battle/stage_part.h"

namespace game {

class BasicHero;

// Shows what each hero wears on the front edge of his pad. A new item is large at first, and the hero tells
// what it has brought him.
class WornItems final : public StagePart, public tolvi::WorldSingleton<WornItems> {
  public:
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { heroes_.clear(); }

  private:
    struct Item {
        int32_t smid = -1;
        std::string icon;
        engine::Color color;
        float seconds = 0;  // since it was put on
    };
    struct Wearer {
        std::vector<Item> items;
        std::string gain;  // of the latest
    };
    void Dress(Wearer& wearer, const BasicHero& hero, bool is_news);

    std::map<int32_t, Wearer> heroes_;  // by smid
    std::vector<Equipment> worn_;       // by whoever is looked at: kept for its memory
};

}  // namespace game
