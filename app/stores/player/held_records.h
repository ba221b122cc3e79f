#pragma once

#include <cstdint>

#include "net/messages/account_records.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/gve_records.h"
#include "net/messages/mgve_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/raid_records.h"
#include "net/messages/win_or_die_records.h"

namespace game {

// What one state of the game leaves for the next: above all the results of battles.
struct HeldRecordsData {
    int32_t has_battle_result = -1;
    S2C_GVEBattleResult getGveBattleResult;
    S2C_EndlessGVEBattleReport getEndlessBattleResult;
    S2C_RaidBattleResult getRaidBattleResult;
    S2C_PVPBattleResult getPVPBattleResult;
    S2C_MGVEBattleResult getMGveBattleResult;
    S2C_WinOrDieBattleResult getBSYZBattleResult;
    S2C_YingLingBattleResult getYLQYBattleResult;

    S2C_PVPRankInfo getPVPRankInfo;
    S2C_GVERankUpListInfo getGveRankUp;
    S2C_PVEShareLevelPoolInfo share_level_pool;
    S2C_RecommondBattleArrays gve_recommond_battle_arrays;
    S2C_UserKnowledgeInfo talent_info_map;
};

class HeldRecords : public HeldRecordsData {
  public:
    int64_t GetGVEBattleResultGuajiTime() const { return getGveBattleResult.motor_start_time; }

    // Of the account, before one of its players is there.
    S2C_LoginFinish loginfinishInfo;
    S2C_DedicatedUser dedictedUserInfo;
    S2C_ServerInfo curServer;
};

}  // namespace game
