#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"

namespace game {

struct EnergyAndLimitsData {
    bool isFirstAnti = false;
    bool isFightAnti = false;    // the server knows that a minor's time is over
    int64_t childStartTime = 0;  // of the login, in seconds of this device
    int64_t childTime = 0;
    bool isAdFrist = true;
};

// Energy, what minors may spend, and how long players may idle in a room.
class EnergyAndLimits : public EnergyAndLimitsData {
  public:
    int32_t GetMaxEnergy() const;
    int32_t GetTopMaxEnergy() const;
    int32_t GetBuyEnergyMaxCount() const;
    int32_t GetBuyEnergyCurrentCount() const;
    // The next noble level with which energy can be bought more often; -1 without one.
    int32_t GetNoblelevelByBuyEnergyCountUp() const;
    int64_t GetEnergyRecoveryTime() const;
    int32_t GetEnergyRecoveryValue() const;
    int32_t GetDoubleRewardCount() const;
    void SendBuyEnergy() const;
    void SendBuyStoryStamina() const;

    // Whether the player is too young to spend so much.
    bool IsShowAntiIndulgeTip(int32_t need_money) const;
    void ShowAntiTip(int32_t need_money) const;
    void SendAntiTimeLimit();

    void SetLimitsFromTables();
    void SetNoControlMaxTime();
    bool IsLeaderNoOperate() const;
    bool IsPlayerNoOperate() const;

    std::vector<AgeAntiData> antiAgelist;
    int64_t OfflineMax = 0;              // ms
    int64_t leaderNoOperateMaxTime = 0;  // ms
    int64_t playerNoOperateMaxTime = 0;  // ms
    // Why the player had to leave a room.
    bool isRoomStartTimeOverLeader_Quit = false;
    bool isRoomStartTimeOverPlayer_Quit = false;
    bool isRoomOverTime_Quit = false;
};

}  // namespace game
