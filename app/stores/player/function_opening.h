#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/account_records.h"

namespace game {

using FunctionConditionVO = S2C_FunctionOpen;

struct FunctionConfigVO {
    FunctionConfigVO() = default;
    explicit FunctionConfigVO(const S2C_FunctionOpenList& info)
        : condition_list(info.list),
          other_list(info.other_list),
          tips(info.show_key_str),
          other_tips(info.other_show_key_str) {}

    std::vector<FunctionConditionVO> condition_list;  // all of these must hold
    std::vector<FunctionConditionVO> other_list;      // or all of these
    std::string tips;                                 // text keys
    std::string other_tips;
};

// Which functions of the game the player may use. The server tells it once for each login; until then every
// function is open, but switched off.
class FunctionOpening {
  public:
    void UpdateFunctionOpenData(const S2C_FunctionOpenMap& functions);

    bool IsFunctionOpen(int32_t function_type) const;
    // The tip is the text key of what is missing.
    bool IsFunctionTipsOpen(int32_t function_type, std::string& tips) const;
    bool IsFunctionOff(int32_t function_type) const;
    // Answers false while that isn't known.
    bool IsKnownToBeOff(int32_t function_type) const;
    // The same, and asks the server.
    bool IsFunctionOffByPlaySkill(int32_t function_type) const;
    bool ArePlayerSkillsOpen() const;
    bool GetOpenFunctionByList(const std::vector<FunctionConditionVO>& conditions) const;
    // The same by the tables, which know other functions.
    bool GetIsOpenFunctionByServerTable(int32_t type, std::string& tips) const;

    bool IsEvaluateChannelOpen(int32_t channel) const;
    int32_t GetEvaluateExpire() const { return evaluate_expire; }
    bool IsOpenStoryFunction() const { return story_open; }
    bool IsOpenFirstPayRewardBattle() const { return open_first_pay_reward_battle; }
    bool IsOpenVipResoureBattle() const { return open_vip_resource; }
    const std::string& GetClientParam() const { return client_param; }

    bool IsCheckPlayLevel(int32_t targetlevel) const;
    bool IsCheckPVPLevel(int32_t targetlevel) const;
    bool IsCheckLoginDay(int32_t) const { return false; }

    tolvi::OrderedMap<int32_t, FunctionConfigVO> function_conditon_dict;
    std::optional<std::vector<int32_t>> function_off;  // nothing until the server has told
    std::vector<int32_t> evaluate_channel;
    int32_t evaluate_expire = 0;
    // By the player's level: from how many levels before and behind it he hears calls. Nothing until the
    // server has told.
    std::optional<std::vector<std::vector<int32_t>>> call_strategy;
    bool story_open = false;
    int32_t story_open_max_chapter = 0;
    int32_t guild_war_delay = 5;
    int32_t old_fund_server_stop = 0;
    bool open_vip_resource = false;
    bool open_first_pay_reward_battle = false;
    std::vector<int32_t> security_token_open;
    std::vector<int32_t> bind_phone_open_vivo;

  private:
    std::string client_param;
};

}  // namespace game
