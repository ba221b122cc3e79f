#include "config/managers/lobby/player_config_manager.h"

#include "config/records/shared.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace game {
namespace {

bool Answer(bool is_open, std::string_view reason, std::string* tips) {
    if (tips) *tips = is_open ? "" : reason;
    return is_open;
}

bool IsOpen(const tolvi::RowMap<int32_t, OpenFunctionVO>& functions, int32_t type, int32_t level,
            std::string* tips) {
    const OpenFunctionVO* function = functions.Find(type);
    return Answer(!function || level >= function->level, FieldOf(function, &OpenFunctionVO::function_tips),
                  tips);
}

}  // namespace

void PlayerIndex::InitData(const PlayerConfigVO& table) {
    constexpr int32_t battle_lineup = 2;
    constexpr int32_t ornament = 1;
    trophy_dict = UniqueBy(table.trophy, &TrophyConfigVO::index);
    trophy_map = GroupBy(table.trophy, &TrophyConfigVO::id);
    illustrated_fetters_dict = UniqueBy(table.illustrated_fetters, &IllustratedFettersVO::fetter_id);
    for (const LineupConfigVO& lineup : table.lineup) {
        if (lineup.type == battle_lineup) level_recommond_hero_dict[lineup.chapter].push_back(&lineup);
    }
    for (const auto& [id, item] : table.loft) {
        (item.type == ornament ? loft_ornament_list : loft_hero_skin_list).push_back(id);
    }
}

bool PlayerConfigManager::GetIsOpenFunction(int32_t type, int32_t level, std::string* tips) const {
    return IsOpen(Data().open_function, type, level, tips);
}

bool PlayerConfigManager::GetIsChannelOpenFunction(int32_t type, int32_t level, std::string* tips) const {
    return IsOpen(Data().channel_open_function, type, level, tips);
}

bool PlayerConfigManager::GetIsOpenPvp(int32_t type, int32_t level, int32_t gve_level, int32_t pvp_rank_level,
                                       std::string* tips) const {
    engine::LogInfo("GetIsOpenPvp==", level, "    ", gve_level, "  ", pvp_rank_level);
    const auto is_reached = [&](const ConditionLimit& limit) {
        int32_t needed = 0;
        if (!engine::ParseNumber(limit.value, needed)) return false;
        switch (limit.type) {
            case 1:
                return level >= needed;
            case 5:
                return gve_level >= needed;
            case 6:
                return pvp_rank_level >= needed;
            default:
                return true;
        }
    };
    const ServerOpenFunctionConfigVO* function = Data().server_open_function.Find(type);
    const ConditionLimit* missed =
        FirstWhere(FieldOf(function, &ServerOpenFunctionConfigVO::limit),
                   [&](const ConditionLimit& limit) { return !is_reached(limit); });
    return Answer(!missed, "FUNCTION_TIPS_11", tips);
}

const TrophyConfigVO* PlayerConfigManager::GetTrophyByIdAndLevel(int32_t id, int32_t level) const {
    return FirstWhere(Data().trophy, [&](const TrophyConfigVO& trophy) {
        return trophy.id == id && (trophy.level <= 0 || trophy.level == level);
    });
}

int32_t PlayerConfigManager::GetLoftLevelByExp(int64_t exp) const {
    return FieldOf(LastWhere(Data().loft_level, [&](const LoftLevelVO& row) { return row.exp <= exp; }),
                   &LoftLevelVO::level);
}

}  // namespace game

INSTANCE(game::PlayerConfigManager)
