#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "battle/players/player_items.h"
#include "engine/math/vector.h"

namespace game {

struct MagicFormationVO;

// What there is to see of an item of a battle, wherever it comes from: the battle itself, a table, a result.
// Unknown ones have no picture.
//
//     face->Show(EquipmentLook::OfConfig(equip_id));
struct EquipmentLook {
    static EquipmentLook Of(const PlayerInBattleEquipmentVO& item);
    static EquipmentLook OfConfig(int32_t equipment_config_id);
    static EquipmentLook OfAlchemy(int32_t equipment_config_id);
    static EquipmentLook OfAnima(int32_t anima_config_id);  // a stone of magic formations
    // `is_whole` is false as long as the player doesn't know all places of the formation: it has another icon
    // then.
    static EquipmentLook OfFormation(const MagicFormationVO& formation, int32_t level, bool is_whole = true);

    // What is for a single hero looks like the highest level, whatever its own is.
    static int32_t LevelFor(int32_t hero_config_id, int32_t level);

    bool IsKnown() const { return !icon.empty(); }
    bool HasAttributes() const { return attributes != std::array<int32_t, 3>(); }
    engine::Color Color() const;
    std::string IconWithoutArt() const;
    // What the item does, in one line.
    std::string Effect() const;
    // What the item does, and below it for whom that's good.
    std::string Description() const;

    std::string icon, name, text;
    int32_t level = 0;                       // from 1; the highest is for a single hero
    std::array<int32_t, 3> attributes = {};  // strength, agility, intelligence
    int32_t points = 0;                      // how many of a hero's points for smelted items it takes
    int32_t value = -1;                      // for alchemy; -1 for everything else
    std::vector<int32_t> heroes;             // skins that it suits best
    std::string full_name = {};              // with the single hero for whom it is
};

}  // namespace game
