#include "ui/tower/home/tower_award_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/tower.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerHomeAwardItem, sorce_txt, rewardIcons, received_gob, receive_button);
FIELDS(TowerHomeAwardPageUI, my_score_txt, gridAdapter, close_button);
FIELDS(TowerNextAwardUI, open_button, award_text, award_bar, rewardIcons);

using S2C_MESSAGE_TYPE::TOWER_RECEIVE_SCORE_REWARDS;

void TowerHomeAwardItem::OnShow() {
    TowerScreen::OnShow();
    Listen(receive_button, Bind<&TowerHomeAwardItem::Receive>(this));
}

void TowerHomeAwardItem::SetData(const TowerScoreRewardVO* award) {
    choose_id_ = award->id;
    sorce_txt->SetValue(engine::Concat(award->type));
    rewardIcons->SetListed(award->resource, award->item_rewards);
    const auto state = TowerHomeAwardPageUI::GetState(*award);
    received_gob.SetActive(state == TowerHomeAwardPageUI::received);
    receive_button.SetActive(state != TowerHomeAwardPageUI::received);
    receive_button->SetInteractable(state == TowerHomeAwardPageUI::receivable);
}

void TowerHomeAwardItem::Receive() {
    Server::Send(C2S_MESSAGE_TYPE::TOWER_RECEIVE_SCORE_REWARDS, {.int_value = choose_id_});
    LockUntilAnswer(receive_button, {TOWER_RECEIVE_SCORE_REWARDS});
}

TowerHomeAwardPageUI::State TowerHomeAwardPageUI::GetState(const TowerScoreRewardVO& award) {
    const std::vector<int32_t>& taken = Store().received_score_rewards_ids;
    if (std::find(taken.begin(), taken.end(), award.id) != taken.end()) return received;
    return Store().score < award.type ? below_threshold : receivable;
}

bool TowerHomeAwardPageUI::IsHaveReceive() {
    for (const TowerScoreRewardVO& award : TowerConfigManager::Instance().GetScoreReward()) {
        if (GetState(award) == receivable) return true;
    }
    return false;
}

void TowerHomeAwardPageUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerHomeAwardPageUI::Close>(this));
    Listen(TOWER_RECEIVE_SCORE_REWARDS, Bind<&TowerHomeAwardPageUI::TakeAward>(this));
    // Told again after a lost connection, and with it what was taken before.
    Listen(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, Bind<&TowerHomeAwardPageUI::Draw>(this));
    Draw();
}

void TowerHomeAwardPageUI::Draw() {
    my_score_txt->SetValue(std::to_string(Store().score));
    FillLater(gridAdapter, Bind<&TowerHomeAwardPageUI::Fill>(this), Then::ToStart);
}

// Lists awards that can be taken first, and those that were taken last.
void TowerHomeAwardPageUI::Fill() {
    std::vector<const TowerScoreRewardVO*> awards;
    for (const TowerScoreRewardVO& award : TowerConfigManager::Instance().GetScoreReward())
        awards.push_back(&award);
    const auto order = [](const TowerScoreRewardVO* award) {
        constexpr int64_t group = 5000;
        return award->type - group * GetState(*award);
    };
    std::stable_sort(awards.begin(), awards.end(),
                     [&](const auto* a, const auto* b) { return order(a) < order(b); });
    gridAdapter->SetData(awards);
}

void TowerHomeAwardPageUI::TakeAward() {
    Draw();
    EVENT_DEFINE::TOWER_UPDATE_REWARD_RED_DOT.Raise();
}

void TowerNextAwardUI::UpdateInfo() {
    using enum TowerHomeAwardPageUI::State;
    const TowerScoreRewardVO* next = nullptr;
    for (const TowerScoreRewardVO& award : TowerConfigManager::Instance().GetScoreReward()) {
        if (TowerHomeAwardPageUI::GetState(award) != received && (!next || award.type < next->type))
            next = &award;
    }
    const int32_t missing = next ? next->type - Store().score : 0;
    award_text->SetValue(!next          ? TextOf("TOWER_AWARDS_TAKEN")
                         : missing <= 0 ? TextOf("TOWER_AWARD_READY")
                                        : TextOf("TOWER_AWARD_NEXT", {std::to_string(missing)}));
    award_bar->SetValue(missing > 0 ? static_cast<float>(Store().score) / static_cast<float>(next->type)
                                    : 1.0f);
    rewardIcons->SetShowName(false, false);
    if (next) {
        rewardIcons->SetListed(next->resource, next->item_rewards);
    } else {
        rewardIcons->SetListed(std::vector<ItemAnyInfo>());
    }
}

}  // namespace game
