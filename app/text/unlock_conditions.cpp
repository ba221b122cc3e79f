#include "app/text/unlock_conditions.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/text.h"

namespace game {

namespace {

std::string Number(int32_t number) {
    return engine::Concat(number);
}
std::string Level(int32_t id) {
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(id);
    return level ? engine::Concat(TextOf(level->chapters_name), "【", TextOf(level->name), "】") : Number(id);
}
std::string EndlessLevel(int32_t id) {
    const auto* level = EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(id);
    return level ? TextOf(level->name) : Number(id);
}
std::string Rank(int32_t id) {
    return TextOf(PVPLevelCampaignConfigManager::Instance().GetRankName(id));
}

struct Condition {
    int32_t type;
    const char* text;
    std::string (*name)(int32_t value);
    bool (*is_met)(int32_t value);  // null: the text is all there is
    bool has_second = false;        // number, for the text
};

constexpr int32_t guild_level = 13;  // says nothing to players without a guild

constexpr Condition conditions[] = {
    {1, "SYSTEM_TIPS_635", Number, [](int32_t value) { return Store<UserCurrentDBVO>().level >= value; }},
    {5, "SYSTEM_TIPS_638", Level,
     [](int32_t value) { return Store<CampaignProgress>().GveIsOpenLevel(value); }},
    {6, "SYSTEM_TIPS_636", Rank, [](int32_t value) { return Store<PvpRanks>().MaxRankLevel() >= value; }},
    {8, "SYSTEM_TIPS_637", Number,
     [](int32_t value) { return Store<UserCurrentDBVO>().noble_level >= value; }},
    {9, "SYSTEM_TIPS_638", Level, [](int32_t value) { return Store<UserCurrentDBVO>().IsPassLevel(value); }},
    {10, "SYSTEM_TIPS_639", Number,
     [](int32_t value) { return Store<HeroCollection>().GetTotalHeroLevel() >= value; }},
    {11, "SYSTEM_TIPS_640", Level, nullptr, true},
    {12, "SYSTEM_TIPS_641", Number,
     [](int32_t value) { return Store<HeroCollection>().GetGveHeroNum() >= value; }},
    {guild_level, "SYSTEM_TIPS_723", Number,
     [](int32_t value) { return Store<Guild>().guild_info.level >= value; }},
    {14, "SYSTEM_TIPS_638", EndlessLevel,
     [](int32_t value) { return Store<CampaignProgress>().EndlessIsOpenLevel(value); }},
    {15, "SYSTEM_TIPS_1110", EndlessLevel,
     [](int32_t value) { return Store<CampaignProgress>().EndlessIsPassLevel(value); }},
    {16, "SYSTEM_TIPS_1111", EndlessLevel, nullptr, true},
    {17, "SYSTEM_TIPS_979", Level, nullptr},
    {22, "SYSTEM_TIPS_1670", Number,
     [](int32_t value) { return Store<UserCurrentDBVO>().god_level >= value; }},
    {25, "SYSTEM_TIPS_1765", Number,
     [](int32_t value) { return Store<HeroCollection>().GetTotalHeroQualityByColour(2) >= value; }},
};

}  // namespace

bool UnlockConditions::GetGveLevelLimitStr(const ConditionLimit& condition, std::string& text) {
    text.clear();
    const std::string_view value = condition.value;
    const size_t comma = std::min(value.find(','), value.size());
    int32_t first = 0;
    int32_t second = 0;
    const bool has_first = engine::ParseNumber(value.substr(0, comma), first);
    const bool has_second = engine::ParseNumber(value.substr(std::min(comma + 1, value.size())), second);
    for (const Condition& row : conditions) {
        if (row.type != condition.type) continue;
        if (!has_first || (row.has_second && !has_second)) return false;
        if (row.type == guild_level && !Store<Guild>().HasGuild()) return false;
        std::vector<std::string> arguments = {row.name(first)};
        if (row.has_second) arguments.push_back(Number(second));
        text = TextOf(row.text, arguments);
        return row.is_met && row.is_met(first);
    }
    return false;
}

bool UnlockConditions::IsShowHighVip() {
    const UserCurrentDBVO& user = Store<UserCurrentDBVO>();
    return user.vip_isShowLimitLevel != 0 && user.noble_level >= user.vip_defaultShow_level;
}

}  // namespace game
