#pragma once

#include <cstdint>

namespace game {

// The kind of a hit as one number: flags in five groups. A buff names with the same flags which hits it is
// for.
class AttackCommondUtils {
  public:
    struct TYPE {
        static constexpr int32_t PHYSIC = 1;
        static constexpr int32_t MAGIC = 2;
        static constexpr int32_t OTHER = 4;
        static constexpr int32_t SUMMON = 8;
        static constexpr int32_t KILL_SMALL_ENEMY = 16;
        static constexpr int32_t REAL_DAMAGE = 32;
        static constexpr int32_t ALL_KILL = 64;
        static constexpr int32_t ALL = 127;
    };
    struct RANGE_TYPE {
        static constexpr int32_t SINGLE = 0x4000;
        static constexpr int32_t AOE = 0x8000;
        static constexpr int32_t ALL = 0xC000;
    };
    struct ACTION_TYPE {
        static constexpr int32_t NORMAL = 0x10000;
        static constexpr int32_t SKILL = 0x20000;
        static constexpr int32_t ALL = 0x30000;
    };
    struct ACTION_MODE {
        static constexpr int32_t NEAR = 0x40000;
        static constexpr int32_t FAR = 0x80000;
        static constexpr int32_t ALL = 0xC0000;
    };
    struct CRITICAL_TYPE {
        static constexpr int32_t YES = 0x100000;
    };

    static constexpr int32_t GET_TYPE(int32_t value) { return value & TYPE::ALL; }
    static constexpr int32_t GET_RANGE_TYPE(int32_t value) { return value & RANGE_TYPE::ALL; }
    static constexpr int32_t GET_ACTION_TYPE(int32_t value) { return value & ACTION_TYPE::ALL; }
    static constexpr int32_t GET_ACTION_MODE(int32_t value) { return value & ACTION_MODE::ALL; }

    // Whether two kinds share a flag: any, or one of this group.
    static constexpr bool HAS_BIT(int32_t a, int32_t b) { return (a & b) != 0; }
    static constexpr bool HAS_TYPE(int32_t a, int32_t b) { return (a & b & TYPE::ALL) != 0; }
    static constexpr bool HAS_RANGE_TYPE(int32_t a, int32_t b) { return (a & b & RANGE_TYPE::ALL) != 0; }
    static constexpr bool HAS_ACTION_TYPE(int32_t a, int32_t b) { return (a & b & ACTION_TYPE::ALL) != 0; }
    static constexpr bool HAS_ACTION_MODE(int32_t a, int32_t b) { return (a & b & ACTION_MODE::ALL) != 0; }
    static constexpr bool CheckCritical(int32_t a, int32_t b) { return IsCritical(a) == IsCritical(b); }
    // Alike in everything but the range.
    static constexpr bool CheckAttackType(int32_t a, int32_t b) {
        return CheckCritical(a, b) && HAS_ACTION_MODE(a, b) && HAS_ACTION_TYPE(a, b) && HAS_TYPE(a, b);
    }
    // Whether a buff for such hits reacts to this one.
    static constexpr bool BUFF_TRY_ACTIVE(int32_t attack, int32_t buff) {
        return HAS_TYPE(attack, buff) && HAS_ACTION_TYPE(attack, buff);
    }

    static constexpr bool IsCritical(int32_t value) { return (value & CRITICAL_TYPE::YES) != 0; }
    static constexpr void SetCritical(int32_t& value, bool is_critical) {
        value = is_critical ? value | CRITICAL_TYPE::YES : value & ~CRITICAL_TYPE::YES;
    }
};

}  // namespace game
