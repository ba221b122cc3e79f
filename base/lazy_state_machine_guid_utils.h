#pragma once

#include <array>
#include <cstdint>

namespace tolvi {

// What takes a battle id. Category 0, without a name, is for owners of state machines, skills that a player
// spells and sources of triggers.
struct GUID_TYPE_DEFINE {
    static constexpr int32_t GUID_TYPE_HAND_SPELL_SKILL = 1;
    static constexpr int32_t GUID_TYPE_PLAYER = 2;
    static constexpr int32_t GUID_TYPE_AUTO_SPELL_SKILL = 3;
    static constexpr int32_t GUID_TYPE_INIT_HERO_BATTLE = 4;
    static constexpr int32_t GUID_TYPE_HYKES = 5;
    static constexpr int32_t GUID_TYPE_BUFF_MANAGER = 6;
    static constexpr int32_t GUID_TYPE_BULLET = 7;
    static constexpr int32_t GUID_TYPE_GAME_MECHANICS = 8;
    static constexpr int32_t GUID_TYPE_INSTANTIATE_ENEMY = 9;
};

// The ids of a battle: 1, 2, 3... for all categories together. The counters of each frame tell whether two
// clients still play the same battle, so draw an id only where every client does.
class LazyStateMachineGuidUtils {
  public:
    static constexpr int type_count = 10;

    static int32_t GetGUID(int32_t type);
    static void Clear();

    // The last id, and how many each category has taken since Clear.
    static int32_t CurrentGuid();
    static std::array<int32_t, type_count> CurrentTypeSave();
};

}  // namespace tolvi
