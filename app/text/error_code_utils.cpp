#include "app/text/error_code_utils.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

constexpr int32_t free_message = 9999;

// The name of what the first argument of a code is the id of. Empty for an unknown id.
struct NamedCodes {
    std::vector<int32_t> codes;
    std::string (*name)(int32_t id);
};

const std::vector<NamedCodes>& AllNamedCodes() {
    static const std::vector<NamedCodes> all = {
        {{1106, 1123, 1227, 9642, 9801, 9805, 9807, 9808},
         [](int32_t id) {
             const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(id);
             return level ? engine::Concat(TextOf(level->chapters_name), " ", TextOf(level->name)) : "";
         }},
        {{1107, 9802},
         [](int32_t id) {
             const auto* rank = PVPLevelCampaignConfigManager::Instance().GetRankV2VO(id);
             return rank ? TextOf(rank->name) : "";
         }},
        {{9752, 9753, 9812, 9813, 9814, 9815},
         [](int32_t id) {
             const auto* level = EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(id);
             return level ? TextOf(level->name) : "";
         }},
    };
    return all;
}

void NameFirst(int32_t code, std::string& argument) {
    for (const NamedCodes& named : AllNamedCodes()) {
        if (std::find(named.codes.begin(), named.codes.end(), code) == named.codes.end()) continue;
        int32_t id = 0;
        if (!engine::ParseNumber(argument, id)) return;
        if (std::string name = named.name(id); !name.empty()) argument = std::move(name);
    }
}

}  // namespace

std::string ErrorCodeUtils::GetErrorCodeTips(int32_t code, std::vector<std::string> args) {
    const std::string key = engine::Concat("KEY_ERROR_", code);
    if (args.empty()) return TextOf(key);
    if (code == free_message) return TextOf(args[0]);
    NameFirst(code, args[0]);
    return TextOf(key, args);
}

std::string ErrorCodeUtils::GetErrorCodeTips(const S2C_Lobby_Error& error) {
    return GetErrorCodeTips(error.error_code, error.args);
}

}  // namespace game
