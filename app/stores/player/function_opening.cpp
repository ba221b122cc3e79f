#include "app/stores/player/function_opening.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/lookups.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/storage/json_manager.h"
#include "config/constants/game_function.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/records/downloads.h"
#include "engine/core/text.h"
#include "net/messages/account.h"

namespace game {

namespace {

template <class T>
std::optional<T> Parsed(const std::string& text) {
    return tolvi::JsonManager::ReadVO<T>("client parameters", text);
}
template <class T>
void TakeList(const std::string& text, T& list) {
    if (auto parsed = Parsed<std::vector<int32_t>>(text)) list = std::move(*parsed);
}

// Conditions that both tables know.
bool IsMet(int32_t type, int32_t value) {
    const UserCurrentDBVO& user = Store<UserCurrentDBVO>();
    switch (type) {
        case 1:
            return user.level >= value;
        case 5:
            return Store<CampaignProgress>().GveIsOpenLevel(value);
        case 6:
            return Store<PvpRanks>().MaxRankLevel() >= value;
        default:
            return true;
    }
}
bool IsMet(const FunctionConditionVO& condition) {
    // What can't be understood can't be met.
    int32_t value = 0;
    if (!engine::ParseNumber(condition.value, value)) return false;
    switch (condition.type) {
        case 8:
            return Store<UserCurrentDBVO>().noble_level >= value;
        case 9:
            return Store<CampaignProgress>().GveIsPassLevel(value);
        case 10:
            return Store<HeroCollection>().GetTotalHeroLevel() >= value;
        case 12:
            return Store<HeroCollection>().GetGveHeroNum() >= value;
        case 13:
            return Store<Guild>().guild_info.level >= value;
        case 17:
            return IsOpenLevel(Store<CampaignProgress>().gveLevelInfo.single_passed_gve_level, value);
        default:
            return IsMet(condition.type, value);
    }
}

}  // namespace

void FunctionOpening::UpdateFunctionOpenData(const S2C_FunctionOpenMap& functions) {
    function_conditon_dict = MapOf<FunctionConfigVO>(functions.open_map);
    client_param = functions.client_param;
    const std::optional<ClientParamConfigVO> params = Parsed<ClientParamConfigVO>(client_param);
    if (!params) return;

    TakeList(params->FUNCTION_OFF, function_off);
    TakeList(params->EVALUATE_CHANNEL, evaluate_channel);
    TakeList(params->SECURITY_TOKEN_OPEN, security_token_open);
    TakeList(params->BIND_PHONE_OPEN_VIVO, bind_phone_open_vivo);
    call_strategy = Parsed<std::vector<std::vector<int32_t>>>(params->CALL_STRATEGY)
                        .value_or(std::vector<std::vector<int32_t>>());
    evaluate_expire = params->EVALUATE_EXPIRE;
    guild_war_delay = params->GUILD_WARFARE_REPORT_INTERVAL;
    story_open = params->STORY_OPEN == 1;
    story_open_max_chapter = std::max(1, params->STORY_OPEN_CHAPTERS);
    old_fund_server_stop = params->OLD_FUND_SERVER_STOP;
    open_first_pay_reward_battle = params->FIRST_PAY_REWARD_BATTLE == 1;
    open_vip_resource = params->VIP_RESOURCE_BATTLE == 1;
}

bool FunctionOpening::GetOpenFunctionByList(const std::vector<FunctionConditionVO>& conditions) const {
    return !conditions.empty() &&
           std::all_of(conditions.begin(), conditions.end(),
                       [](const FunctionConditionVO& condition) { return IsMet(condition); });
}

bool FunctionOpening::IsFunctionOpen(int32_t function_type) const {
    const FunctionConfigVO* function = function_conditon_dict.Find(function_type);
    return !function || GetOpenFunctionByList(function->condition_list) ||
           GetOpenFunctionByList(function->other_list);
}

bool FunctionOpening::IsFunctionTipsOpen(int32_t function_type, std::string& tips) const {
    const FunctionConfigVO* function = function_conditon_dict.Find(function_type);
    tips = FieldOf(function, &FunctionConfigVO::tips);
    if (IsFunctionOpen(function_type)) return true;
    if (!function->other_list.empty()) tips = function->other_tips;
    return false;
}

bool FunctionOpening::IsFunctionOff(int32_t function_type) const {
    return !function_off || Has(*function_off, function_type);
}

bool FunctionOpening::IsKnownToBeOff(int32_t function_type) const {
    return function_off && Has(*function_off, function_type);
}

bool FunctionOpening::IsFunctionOffByPlaySkill(int32_t function_type) const {
    if (!function_off) Server::Send(C2S_MESSAGE_TYPE::GET_FUNCTION_OPEN_CONFIG);
    return IsKnownToBeOff(function_type);
}

bool FunctionOpening::ArePlayerSkillsOpen() const {
    return IsFunctionOpen(GameFunction::player_skills) &&
           !IsFunctionOffByPlaySkill(GameFunction::player_skills);
}

bool FunctionOpening::GetIsOpenFunctionByServerTable(int32_t type, std::string& tips) const {
    const ServerOpenFunctionConfigVO* function =
        PlayerConfigManager::Instance().GetServerOpenFunction().Find(type);
    const auto is_unmet = [](const ConditionLimit& limit) {
        int32_t value = 0;
        return !engine::ParseNumber(limit.value, value) || !IsMet(limit.type, value);
    };
    const bool is_open = !function || !FirstWhere(function->limit, is_unmet);
    tips = is_open ? "" : "FUNCTION_TIPS_11";
    return is_open;
}

bool FunctionOpening::IsEvaluateChannelOpen(int32_t channel) const {
    return Has(evaluate_channel, channel);
}
bool FunctionOpening::IsCheckPlayLevel(int32_t targetlevel) const {
    return Store<UserCurrentDBVO>().level >= targetlevel;
}
bool FunctionOpening::IsCheckPVPLevel(int32_t targetlevel) const {
    return Store<PvpRanks>().pvp_rank_info.MaxRankLevel() >= targetlevel;
}

}  // namespace game
