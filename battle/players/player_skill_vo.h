#pragma once

#include <cstdint>

#include "base/cell.h"
#include "engine/math/fixed.h"

namespace game {

struct PlayerSkillConfigVO;
struct PlayerSkillLvUpVO;

// The skill that a player brings into a battle.
class PlayerSkillVO {
  public:
    enum class SKILL_TYPE : int32_t {
        FU_ZHI = 4,  // copies a hero
        JING_XI_LIAN_LIAN = 5,
        ZHAO_BING = 7,              // recruits
        CAI_YUAN_GUN_GUN = 8,       // trades
        ZI_YUAN_HUO_QU = 9,         // brings gold
        XUN_BAO = 10,               // hunts for treasure
        ZHUANG_BEI_CHONG_ZHU = 11,  // recasts equipment
        YING_XIONG_ZHI_HUAN = 12,   // changes a hero for a better one
        Soul_HUO_QU = 14,           // brings souls
        count,
    };

    static constexpr int32_t none = -1;

    PlayerSkillVO() = default;
    PlayerSkillVO(int32_t skill_id, int32_t skill_level, bool is_break);

    bool IsNone() const { return skill_id == none; }
    // The part of the cooldown that the player is spared.
    void SetNextCanUseTime(engine::Fixed skill_level_effect);

    int32_t skill_id = none;
    int32_t skill_level = 0;
    int32_t skill_type = 0;
    bool is_break = false;
    tolvi::Cell<int32_t> next_can_use_time_index = 0;  // frame
    int32_t ZHAO_BING_count = 0;                       // uses
    tolvi::Cell<bool> is_wake = false;
    const PlayerSkillConfigVO* playerSkillConfigVO = nullptr;
    const PlayerSkillLvUpVO* playerSkillLvUpVO = nullptr;

    // Drawn grades, from 0 to 2: of whom the player recruits, and of what is found.
    static int32_t ZHAOBING_Utils(int32_t wave);
    static int32_t XUNBAO_Utils();
    // What a trader gets for an item.
    static engine::Fixed SHANG_YE_TOU_NAO_Utils(int32_t sell_gold, int32_t level, bool is_wake);
};

}  // namespace game
