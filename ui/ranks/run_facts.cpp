#include "ui/ranks/run_facts.h"

#include <algorithm>

#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

namespace {

std::string LevelOf(int32_t level, GameMode mode) {
    if (mode == GameMode::endless)
        return TextOf(FieldOf(EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(level),
                              &EndlessLevelInfo::name));
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    return RunFacts::Join(
        {TextOf(FieldOf(info, &LevelInfo::chapters_name)), TextOf(FieldOf(info, &LevelInfo::name))});
}

}  // namespace

RunFacts::RunFacts(const S2C_GVERankPlayerInfo& run, GameMode mode) {
    const int32_t of_server = run.session_id > 0 ? run.server_id : OwnCard().server_id;
    server = UserDBManager::Instance().GetServerName(of_server);
    if (run.wave_index == 0) return;
    is_won = run.is_win;
    level = LevelOf(run.gve_level, mode);
    wave = Labels::HeldUntil(run.wave_index);
    outcome_ = is_won ? TextOf("SYSTEM_TIPS_47") : wave;
    const auto self =
        std::ranges::find(run.player_arr, run.session_id, &S2C_GVERankPlayerRoomInfo::session_id);
    if (self != run.player_arr.end() && self->damage > engine::BigInt())
        damage = TextOf("GVE_FINAL_FIRST_AWARD_STR") + GameUtils::GetSimpleValue(self->damage);
    date = GameUtils::GetDateText(run.result_time);
    time = GameUtils::GetTimeDownMillSec(run.waste_time);
    const auto is_chosen = [&](int32_t way) { return ItemAt(run.select_speed_up_arr, way) == 1; };
    hurry = Join(
        {is_chosen(0) ? TextOf("RANK_SHORT_INTERVAL") : "", is_chosen(1) ? TextOf("RANK_FAST_ENEMIES") : ""});
    constexpr int32_t last_without_records = 3;
    if (mode == GameMode::endless && run.gve_level > last_without_records)
        records = TextOf("RANK_ENDLESS_RECORDS",
                         {std::to_string(run.mainland_level), std::to_string(run.total_goods_level)});
}

std::string RunFacts::Join(std::initializer_list<std::string> facts) {
    std::string all;
    for (const std::string& fact : facts) {
        if (!fact.empty()) all += engine::Concat(all.empty() ? "" : "  ", fact);
    }
    return all;
}

bool LookAtWay(const RecommendParams& run) {
    std::string why_not;
    const bool is_open =
        Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::recommended_battles, why_not);
    is_open ? EVENT_DEFINE::TO_RECOMMENDBATTLE.Raise(run) : UIUtils::ShowTip(why_not);
    return is_open;
}

Callback<void()> TeamOf(const S2C_GVERankPlayerInfo& run) {
    if (run.player_arr.size() < 2) return {};
    return [run] {
        EVENT_DEFINE::CLICK_RANK_ITEM_PLAYER_ICON.Raise(run.session_id);
        HallScreens::Open<GveRankPlayersPop>(
            [run](GveRankPlayersPop& team) { team.Open(run.player_arr, run.wave_index); });
    };
}

}  // namespace game
