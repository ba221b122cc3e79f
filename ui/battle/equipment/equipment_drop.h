#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/players/player_items.h"
#include "config/constants/sound_define.h"
#include "engine/math/vector.h"
#include "ui/battle/equipment/equipment_advice.h"

namespace game {

// What happens to an item that the player drops somewhere. While he still holds it, the screen shows him
// that.
struct EquipmentDrop {
    static constexpr int32_t sold_sound = SOUND_DEFINE::function_maichuzhuangbei;
    enum class Target { Nothing, Bin, Skill, Mates, Hero, OffHero };

    // Whether the player may change now what this hero wears; -1 is the backpack.
    static bool MayTake(int32_t wearer_smid);
    static bool MaySell(int32_t wearer_smid);
    // The command that sells these; nothing in battles that know none.
    static std::optional<D2D_CommondVO> SaleOf(const std::vector<Equipment>& items);
    // What a drop at this pixel would do, for an item from the backpack or off the hero who wears it.
    static EquipmentDrop At(engine::Vec2 pixel, const Equipment& item, int32_t wearer_smid);

    // Carries the drop out, or tells the player why not.
    void Do() const;

    Target target = Target::Nothing;
    EquipmentAdvice advice;  // for a hero
    std::vector<D2D_CommondVO> commands;
    int32_t sound = -1;
    Equipment shared;  // with mates
};

// The same for an item that is put on by a button: whoever the advice is for wears it.
EquipmentDrop PutOn(const Equipment& item, const EquipmentAdvice& advice);
EquipmentDrop TakeOff(const Equipment& item, int32_t hero_smid);

}  // namespace game
