#include "ui/tower/home/tower_rank_ui.h"

#include <algorithm>
#include <utility>

#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/tower.h"

namespace game {

FIELDS(TowerHomeRankUI, dropdown, rank_button, reward_button, board, rankRewardListAdapter, close_button);

using engine::Concat;

void TowerHomeRankUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerHomeRankUI::Close>(this));
    Listen(rank_button, engine::Callback<void()>([this] { SetPage(0); }));
    Listen(reward_button, engine::Callback<void()>([this] { SetPage(1); }));
    Listen(dropdown, Bind<&TowerHomeRankUI::Choose>(this));
}

void TowerHomeRankUI::Open(Board first) {
    constexpr int32_t not_open_yet = 2;  // an unlock condition that begins with it
    static constexpr std::string_view difficult_names[] = {"TOWER_RANK_03", "TOWER_RANK_04", "TOWER_RANK_05"};
    std::vector<std::string> options = {TextOf("TOWER_RANK_01"), TextOf("TOWER_RANK_02")};
    if (first == all_points) std::swap(options[0], options[1]);
    const std::vector<int32_t>& difficulties = TowerConfigManager::Instance().GetDifficultList();
    for (size_t i = 0; i < std::min(difficulties.size(), std::size(difficult_names)); ++i) {
        const int32_t difficulty = difficulties[i];
        const auto* row = TowerConfigManager::Instance().GetTowerDifficultyVO(difficulty);
        const bool is_left_out =
            row && !row->unlock_condition.empty() && row->unlock_condition[0] == not_open_yet;
        if (!is_left_out) options.push_back(TextOf(difficult_names[i]));
    }
    first_ = first;
    Object().SetActive(true);
    dropdown->SetOptions(std::move(options));
    dropdown->SetValueSilently(0);
    current_page_ = -1;
    SetPage(0);
    Choose(0);
}

void TowerHomeRankUI::Choose(int option) {
    const Board second = first_ == all_points ? best_climb : all_points;
    const int32_t chosen = option == 0 ? first_ : option == 1 ? second : option + 1;
    if (chosen != first_) SetPage(0);
    board->question.Ask(*this, C2S_MESSAGE_TYPE::TOWER_RANK_LIST, {.int_value = chosen},
                        S2C_MESSAGE_TYPE::TOWER_RANK_LIST,
                        [this, chosen](const S2C_TowerRankListInfo& ranks) { TakeRanks(chosen, ranks); });
    board.SetActive(false);  // it still has another ranking
}

void TowerHomeRankUI::SetPage(int32_t page) {
    if (std::exchange(current_page_, page) == page) return;
    rank_button->SetStyle(page == 0 ? Button::Style::Chosen : Button::Style::Row);
    reward_button->SetStyle(page == 1 ? Button::Style::Chosen : Button::Style::Row);
    board.SetActive(page == 0 && !board->question.IsOpen());
    rankRewardListAdapter.SetActive(page == 1);
    if (page == 1) FillLater(rankRewardListAdapter, Bind<&TowerHomeRankUI::FillRewards>(this), Then::ToStart);
}

void TowerHomeRankUI::FillRewards() {
    std::vector<RankPrize> prizes;
    for (const TowerRankRewardVO& tier : TowerConfigManager::Instance().GetRankRewards())
        prizes.push_back(RankPrize::Of(
            tier.rank, tier.type, RewardLists::GetAnyInfoList(tier.resource_rewards, tier.item_rewards)));
    rankRewardListAdapter->SetData(prizes);
}

RankLine TowerHomeRankUI::LineOf(const S2C_TowerRankPlayerInfo& player, int32_t rank) const {
    RankLine line{.rank = rank,
                  .player = CardOf(player),
                  .facts = {},
                  .score = {},
                  .has_plain_name = first_ == all_points};  // not at the tower's door
    const int32_t server = player.session_id > 0 ? player.server_id : OwnCard().server_id;
    line.facts = UserDBManager::Instance().GetServerName(server);
    line.score = player.score == 0 ? TextOf("SYSTEM_TIPS_1170") : Concat(player.score);
    if (player.score == 0) return line;
    line.facts = Concat(line.facts, line.facts.empty() ? "" : "  ",
                        TextOf(Concat("TOWER_LEVEL_0", player.difficulty)), "  ",
                        player.is_win ? TextOf("SYSTEM_TIPS_47")
                                      : TextOf("SYSTEM_TIPS_811", {std::to_string(player.chapter)}),
                        "  ", GameUtils::GetDateTimeText(player.result_time));
    return line;
}

void TowerHomeRankUI::TakeRanks(int32_t of, const S2C_TowerRankListInfo& ranks) {
    reward_button.SetActive(of == first_);
    board.SetActive(current_page_ == 0);
    board->Show(ranks.player_rank_info_list, Bind<&TowerHomeRankUI::LineOf>(this),
                LineOf(ranks.self_rank_info, ranks.self_ranking));
}

}  // namespace game
