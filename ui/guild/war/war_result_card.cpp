#include "ui/guild/war/war_result_card.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/text.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/ranks/rank_prizes_ui.h"

namespace game {

FIELDS(WarResultCard, phase_text, place_text, guild_icon, guild_name, winner_text, rewardIcons, reward_text,
       close_button);

namespace {

// The phase whose result is shown. After the final follows one without fights, which shows the final's.
int32_t FoughtPhase() {
    return std::min(GuildWarDBManager::Instance().phase, static_cast<int32_t>(GuildWarPhaseType::final));
}

std::vector<ItemAnyInfo> RewardsOf(const GuildWarRankRewardVO* row) {
    return row ? RewardLists::GetAnyInfoList(row->resource_rewards, row->item_rewards)
               : std::vector<ItemAnyInfo>();
}

}  // namespace

void WarResultCard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&WarResultCard::Close>(this));
}

void WarResultCard::Open() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const std::vector<GuildWarGuildInfo> guilds = war.GetGuildRanking();
    if (guilds.empty()) return;
    const auto own = std::ranges::find(guilds, war.warMapData.guild_id, &GuildWarGuildInfo::guild_id);
    const bool takes_part = own != guilds.end();
    const GuildWarGuildInfo &first = guilds.front(), &shown = takes_part ? *own : first;
    const int32_t place = takes_part ? static_cast<int32_t>(own - guilds.begin()) + 1 : 1;
    Object().SetActive(true);
    phase_text->SetValue(TextOf("GUILD_WAR_RESULT", {GuildWarDBManager::GetPhaseTitle(FoughtPhase())}));
    place_text->SetValue(
        TextOf(place == 1 ? "GUILD_WAR_RESULT_FIRST" : "GUILD_WAR_RESULT_PLACE", {std::to_string(place)}));
    SetAddressableRawImage(guild_icon, GameUtils::GetGuildIcon(shown.icon));
    ShowPlayerName(guild_name, shown.guild_name);
    winner_text->SetValue(TextOf(place == 1 ? "GUILD_WAR_RESULT_SCORE" : "GUILD_WAR_RESULT_BEHIND",
                                 {GameUtils::GetFullValue(shown.score), PlayerNameText(first.guild_name, 0),
                                  GameUtils::GetFullValue(first.score)}));
    rewardIcons.SetActive(takes_part);
    reward_text.SetActive(takes_part);
    if (!takes_part) return;
    const GuildConfigVO& table = GuildConfigManager::Instance().GetGuildConfigVO();
    rewardIcons->SetData(RewardsOf(GuildConfigManager::GetRankReward(table, FoughtPhase(), place)));
    reward_text->SetValue(TextOf("GUILD_WAR_REWARD_COMES"));
    if (place == 1) SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_zhandoushengli);
}

void ShowWarPrizes() {
    const auto guilds = static_cast<int32_t>(GuildWarDBManager::Instance().guildInfoDict.Count());
    RankPrizesUI::Page page;
    for (const GuildWarRankRewardVO& row : GuildConfigManager::Instance().GetRankRewards()) {
        if (row.stage == FoughtPhase()) page.prizes.push_back(RankPrize::Of(row.rank, {}, RewardsOf(&row)));
    }
    if (!page.prizes.empty() && page.prizes.back().rank < guilds) {
        RankPrize& last = page.prizes.back();
        last.places = engine::Concat(last.rank, '-', guilds);
        last.rank = 0;
    }
    const std::string phase = GuildWarDBManager::GetPhaseTitle(FoughtPhase());
    RankPrizesUI::Open(TextOf("GUILD_WAR_PRIZES", {phase}), TextOf("GUILD_WAR_REWARD_COMES"), {page});
}

}  // namespace game
