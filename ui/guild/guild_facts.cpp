#include "ui/guild/guild_facts.h"

#include <algorithm>
#include <string>

#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lobby/guild_rules.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/guild/join_rules.h"

namespace game {

FIELDS(GuildFacts, guild_banner, guild_icon, guild_name, guild_num, guild_level, guild_exp, exp_progress_bar,
       member_count, text_pvp_score, guild_joincondition1, guild_joincondition2, guild_joincondition3,
       guild_proclamation, guild_declare);

void GuildFacts::ShowFacts() {
    using engine::Concat;
    const UserGuildVO& guild = Store<Guild>().guild_info;
    const GuildConfigVO& table = GuildConfigManager::Instance().GetGuildConfigVO();
    SetAddressableRawImage(guild_icon, GameUtils::GetGuildIcon(guild.icon));
    ShowPlayerName(guild_name, guild.guild_name);
    guild_num->SetValue(std::to_string(guild.guild_id));
    guild_level->SetValue(PlayerTexts::Level(guild.level));

    const GuildInfo* level = RowAt(table.guild_info, guild.level - 1);
    const int32_t needed = FieldOf(level, &GuildInfo::guild_level_up_cost);
    const bool is_highest = guild.level >= GuildConfigManager::Instance().GetGuildLevelNum() || needed <= 0;
    guild_exp->SetValue(is_highest ? TextOf("SYSTEM_TIPS_231")
                                   : Concat(GameUtils::GetFullValue(guild.contribution), "/",
                                            GameUtils::GetFullValue(needed)));
    exp_progress_bar->SetValue(
        is_highest ? 1 : std::min(static_cast<float>(guild.contribution) / static_cast<float>(needed), 1.0f));

    member_count->SetValue(
        Concat(guild.member_size, "/", GuildRules::Places(table, guild.level, guild.expanded_times)));
    ShowNumber(text_pvp_score, guild.total_fight_power);
    guild_joincondition1->SetValue(JoinRules::Way(guild.join_condition));
    guild_joincondition2->SetValue(JoinRules::HeroLevel(guild.guild_restrictions_ids));
    guild_joincondition3->SetValue(JoinRules::PlayerLevel(guild.guild_restrictions_ids));
    // A guild without a proclamation shows the usual text.
    ShowPlayerName(guild_proclamation,
                   guild.guild_proclamation.empty() ? "SYSTEM_TIPS_342" : guild.guild_proclamation);
    ShowPlayerName(guild_declare, guild.guild_declare);
}

}  // namespace game
