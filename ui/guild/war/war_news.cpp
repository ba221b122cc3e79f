#include "ui/guild/war/war_news.h"

#include <string_view>
#include <utility>

#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/people/guild_war_events.h"
#include "app/text/text_of.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/guild/war/field/guild_zone_color.h"
#include "ui/guild/war/own_war_team.h"

namespace game {

FIELDS(WarNewsRow, zone_icon, news_text);
FIELDS(WarNews, news_template);

void WarNewsRow::SetData(const WarNewsLine& line) {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const int32_t own = war.warMapData.guild_id;
    const GuildWarGuildInfo* guild = war.guildInfoDict.Find(line.taken_by);
    const std::string_view text = line.taken_by == own  ? "GUILD_WAR_NEWS_OURS"
                                  : line.lost_by == own ? "GUILD_WAR_NEWS_STOLEN"
                                                        : "GUILD_WAR_NEWS_TAKEN";
    zone_icon->SetTint(GetGuildZoneColor(line.taken_by));
    news_text->SetValue(
        TextOf(text, {guild ? PlayerNameText(guild->guild_name, 0) : "", WarCityName(line.city)}));
    news_text->SetColor(line.taken_by == own  ? engine::look::gold
                        : line.lost_by == own ? engine::look::bad
                                              : engine::look::text);
}

void WarNews::OnShow() {
    BasicUIScreen::OnShow();
    phase_ = 0;
    Compare();
    Listen(EVENT_DEFINE::GUILD_WAR_CITY_UPDATE, Bind<&WarNews::Compare>(this));
}

void WarNews::Compare() {
    constexpr size_t most = 4;
    constexpr double seconds = 12;
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    if (!war.isInWarMap) return;
    if (std::exchange(phase_, war.phase) != war.phase) {
        owners_.Clear();
        lines_.clear();
    }
    for (const auto& [city, info] : war.cityInfoDict) {
        const int32_t* known = owners_.Find(city);
        const int32_t before = known ? *known : info.guild_id;
        owners_[city] = info.guild_id;
        // The old owner isn't in this war any more: another guild has taken its place, which is no news about
        // the city.
        const bool is_gone = before != 0 && !war.guildInfoDict.Has(before);
        if (before == info.guild_id || is_gone) continue;
        const double now = engine::Runtime::Current().Clock().real_total;
        lines_.push_back({.city = city, .taken_by = info.guild_id, .lost_by = before, .ends = now + seconds});
    }
    if (lines_.size() > most) lines_.erase(lines_.begin(), lines_.end() - most);
    rows_.Show(news_template, lines_, &WarNewsRow::SetData);
}

void WarNews::OnStep() {
    BasicUIScreen::OnStep();
    const double now = engine::Runtime::Current().Clock().real_total;
    if (std::erase_if(lines_, [now](const WarNewsLine& line) { return line.ends <= now; }) > 0)
        rows_.Show(news_template, lines_, &WarNewsRow::SetData);
}

}  // namespace game
