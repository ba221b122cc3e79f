#include "ui/rewards/mgve_rank_result_ui.h"

#include <string>

#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "net/messages/mgve_records.h"
#include "ui/rewards/reward_tips.h"

namespace game {

void MGVERankResultUI::Open(const S2C_MGVEAllServerRewards& data) {
    RewardPage page{.title = TextOf("REWARD_MGVE_RANK", {std::to_string(data.rank)})};
    for (const S2C_SimpleOrnament& ornament : data.ornaments.ornaments) {
        if (ornament.expire_time <= Server::Now()) continue;
        page.note = TextOf("SYSTEM_TIPS_691", {GameUtils::GetDateText(ornament.expire_time)});
        page.rewards.push_back(ItemAnyInfo::OfItem(ornament.id, 1, {ornament.expire_time}));
    }
    if (!page.rewards.empty()) RewardTips::Instance().Add(std::vector{page});
}

void MGVERankResultUI::OpenSaved() {
    S2C_MGVEAllServerRewards rewards;
    if (!UserDBManager::Instance().LoadMGveRankReward(rewards)) return;
    UserDBManager::Instance().ForgetMGveRankReward();
    Open(rewards);
}

}  // namespace game
