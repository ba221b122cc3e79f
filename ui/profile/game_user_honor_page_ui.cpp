#include "ui/profile/game_user_honor_page_ui.h"

#include <algorithm>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_clock.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/levels/pvp_seasons.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/honours.h"
#include "ui/base/number_text.h"
#include "ui/profile/profile_events.h"

namespace game {

FIELDS(GameUserHonorItem, titleName, timeText, pvp_name_text, noInfoObj, In(haveInfoObj, rankIconItem),
       infoButton, change_button);
FIELDS(GameUserHonorPageUI, honorAdapter);
FIELDS(GameUserHonorPopUI, seasonTime, gameCount, gameWinCount, winOddsNum, closeButton);

namespace {

// A month as text: "2026.7".
std::string GetTimeFormat(const std::vector<int32_t>& date) {
    return date.size() < 2 ? "" : engine::Concat(date[0], '.', date[1]);
}

S2C_PVPSeasonInfo Of(const std::vector<S2C_PVPSeasonInfo>& infos, int32_t season) {
    const auto info = std::ranges::find(infos, season, &S2C_PVPSeasonInfo::season_id);
    return info == infos.end() ? S2C_PVPSeasonInfo() : *info;
}

}  // namespace

void GameUserHonorItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(infoButton, [this] {
        EVENT_DEFINE::SHOW_SELF_HONOR.Raise(Info().season_total_count, Info().season_win_count, shown_.dates);
    });
    Listen(change_button, [this] {
        is_normal_pvp_ = !is_normal_pvp_;
        UpdateInfo();
    });
}

void GameUserHonorItem::SetData(const HonorListItemModel& shown) {
    shown_ = shown;
    titleName->SetValue(TextOf("SYSTEM_TIPS_207", {std::to_string(shown.season_id)}));
    const auto [season, left] = GameClock::PresentSeason();
    timeText->SetValue(season && season->season_id == shown.season_id
                           ? TextOf("SYSTEM_TIPS_984", {std::to_string(GameClock::DaysIn(left))})
                           : shown.dates);
    const bool has_normal = shown.normal.season_id == shown.season_id;
    const bool has_fair = shown.fair.season_id == shown.season_id;
    change_button.SetActive(has_normal || has_fair);
    // Opens with the arena in which the player has come further. The lowest rank has the number 0, too.
    is_normal_pvp_ = shown.fair.rank_level_info.rank_level < shown.normal.rank_level_info.rank_level;
    UpdateInfo();
}

void GameUserHonorItem::UpdateInfo() {
    constexpr int32_t normal = 0, fair = 1;  // arenas
    const bool has_fought = Info().season_id == shown_.season_id;
    infoButton.SetActive(has_fought && shown_.is_own);
    pvp_name_text->SetValue(TextOf(is_normal_pvp_ ? "SYSTEM_TIPS_43" : "SYSTEM_TIPS_1473"));
    noInfoObj.SetActive(!has_fought);
    haveInfoObj.SetActive(has_fought);
    rankIconItem->SetRankData(is_normal_pvp_ ? normal : fair, Info().rank_level_info, true);
}

void GameUserHonorAdapter::SetSeasons(const S2C_PVPSeasonInfos& seasons, bool is_own) {
    std::vector<GameUserHonorItem::HonorListItemModel> rows;
    for (const PvpSeason& season : PVPLevelCampaignConfigManager::Instance().GetPvpSeason()) {
        if (!HasBegun(season, Server::Now() / 1000)) continue;
        rows.push_back(
            {.season_id = season.season_id,
             .dates = engine::Concat(GetTimeFormat(season.start_time), '-', GetTimeFormat(season.end_time)),
             .normal = Of(seasons.season_infos, season.season_id),
             .fair = Of(seasons.fair_season_infos, season.season_id),
             .is_own = is_own});
    }
    SetData(std::move(rows));
}

void GameUserHonorPageUI::Ask() {
    honorAdapter.SetActive(false);  // without the answer he would have missed each season
    seasons_.Ask(*this, C2S_MESSAGE_TYPE::HISTORY_SEASON_INFOS, {.session_id = session_id},
                 S2C_MESSAGE_TYPE::HISTORY_SEASON_INFOS, Bind<&GameUserHonorPageUI::Take>(this));
}

void GameUserHonorPageUI::Take(const S2C_PVPSeasonInfos& seasons) {
    const bool is_own = session_id == Store<UserCurrentDBVO>().session_id;
    FillLater(honorAdapter, [list = honorAdapter, seasons, is_own] { list->SetSeasons(seasons, is_own); });
    honorAdapter.SetActive(true);
}

void GameUserHonorPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeButton, Bind<&GameUserHonorPopUI::Close>(this));
}

void GameUserHonorPopUI::Open(int32_t allNum, int32_t winNum, const std::string& time) {
    Object().SetActive(true);
    seasonTime->SetValue(time);
    ShowNumber(gameCount, allNum);
    ShowNumber(gameWinCount, winNum);
    winOddsNum->SetValue(PlayerTexts::WinRatio(winNum, allNum));
}

}  // namespace game
