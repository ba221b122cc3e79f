#include "ui/guild/join_rules.h"

#include <algorithm>
#include <string_view>

#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(JoinRulesForm, player_dropdown, herolevel_dropdown, playlevel_dropdown);

namespace {

constexpr int32_t of_player = 1, of_hero = 2;  // kinds of rules
constexpr std::string_view ways_to_join[] = {"SYSTEM_TIPS_266", "SYSTEM_TIPS_267", "SYSTEM_TIPS_268"};

std::string Level(int32_t kind, int32_t number) {
    return TextOf(kind == of_hero ? "SYSTEM_TIPS_714" : "SYSTEM_TIPS_715", {std::to_string(number)});
}
std::string LevelOf(const std::vector<int32_t>& own, size_t place) {
    const std::vector<int32_t> ids = JoinRules::IdsOf(own);
    const auto& all = GuildConfigManager::Instance().GetGuildRestriction();
    const GuildRestrictions* row = place < ids.size() ? RowAt(all, ids[place] - 1) : nullptr;
    return row ? Level(row->type, row->num) : std::string();
}

int PlaceOf(const std::vector<int32_t>& ids, int32_t id) {
    const auto place = std::ranges::find(ids, id);
    return place == ids.end() ? 0 : static_cast<int>(place - ids.begin());
}

}  // namespace

std::vector<int32_t> JoinRules::IdsOf(const std::vector<int32_t>& own) {
    if (own.size() >= 2) return own;
    const auto& table = GuildConfigManager::Instance();
    return {FieldOf(table.GetGuildRestrictionMin(of_hero), &GuildRestrictions::id),
            FieldOf(table.GetGuildRestrictionMin(of_player), &GuildRestrictions::id)};
}
std::string JoinRules::Way(int32_t join_condition) {
    const bool is_known =
        join_condition >= 1 && join_condition <= static_cast<int32_t>(std::size(ways_to_join));
    return is_known ? TextOf(ways_to_join[join_condition - 1]) : std::string();
}
std::string JoinRules::HeroLevel(const std::vector<int32_t>& own) {
    return LevelOf(own, 0);
}
std::string JoinRules::PlayerLevel(const std::vector<int32_t>& own) {
    return LevelOf(own, 1);
}
std::string JoinRules::All(int32_t join_condition, const std::vector<int32_t>& own) {
    std::string all;
    for (const std::string& line : {Way(join_condition), HeroLevel(own), PlayerLevel(own)}) {
        if (!all.empty() && !line.empty()) all += '\n';
        all += line;
    }
    return all;
}

void JoinRulesForm::OnCreate() {
    BasicUIScreen::OnCreate();
    std::vector<std::string> all_ways, heroes, players;
    for (const std::string_view way : ways_to_join) all_ways.push_back(TextOf(way));
    for (const GuildRestrictions& row : GuildConfigManager::Instance().GetGuildRestriction()) {
        if (row.type != of_player && row.type != of_hero) continue;
        (row.type == of_hero ? heroes : players).push_back(Level(row.type, row.num));
        (row.type == of_hero ? herolevel_id_list_ : playlevel_id_list_).push_back(row.id);
    }
    player_dropdown->SetOptions(all_ways);
    herolevel_dropdown->SetOptions(heroes);
    playlevel_dropdown->SetOptions(players);
}

void JoinRulesForm::SetData(int32_t join_condition, const std::vector<int32_t>& rules) {
    const std::vector<int32_t> ids = JoinRules::IdsOf(rules);
    player_dropdown->SetValueSilently(join_condition - 1);
    herolevel_dropdown->SetValueSilently(PlaceOf(herolevel_id_list_, ids[0]));
    playlevel_dropdown->SetValueSilently(PlaceOf(playlevel_id_list_, ids[1]));
}

std::vector<int32_t> JoinRulesForm::Rules() const {
    return {ItemAt(herolevel_id_list_, herolevel_dropdown->Value()),
            ItemAt(playlevel_id_list_, playlevel_dropdown->Value())};
}

}  // namespace game
