#include "ui/ranks/rank_achievement_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "net/messages/companion.h"
#include "net/messages/honours.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

void RankAchievementUI::Open() {
    Object().SetActive(true);
    Ask();
}

void RankAchievementUI::SendRequest() {
    board->question.Ask(*this, C2S_MESSAGE_TYPE::HONOR_RANK_LIST, {}, S2C_MESSAGE_TYPE::HONOR_RANK_LIST,
                        Bind<&RankAchievementUI::GetedRankList>(this));
}

void RankAchievementUI::GetedRankList(const S2C_HonorRankListInfo& ranks) {
    const auto own =
        std::ranges::find(ranks.rank_list, OwnCard().session_id, &S2C_HonorRankPlayerInfo::session_id);
    const int32_t rank = own == ranks.rank_list.end()
                             ? RankLine::unranked
                             : static_cast<int32_t>(own - ranks.rank_list.begin()) + 1;
    Show(ranks.rank_list, &RankAchievementUI::LineOf, LineOf(ranks.self_info, rank));
}

RankLine RankAchievementUI::LineOf(const S2C_HonorRankPlayerInfo& player, int32_t rank) {
    constexpr int32_t none = -1;
    const bool is_known = player.session_id > 0;
    const bool has_points = is_known && player.rank_point != none;
    const PlayerCard card = is_known ? CardOf(player) : OwnCard();
    return {.rank = rank,
            .player = card,
            .facts = UserDBManager::Instance().GetServerName(card.server_id),
            .score = has_points ? GameUtils::GetFullValue(player.rank_point) : TextOf("RANK_NO_POINTS"),
            .has_star = has_points};
}

// ---- those who keep others company

void RankAccompanyUI::OnShow() {
    RankPage::OnShow();
    for (const auto& ranks : {S2C_MESSAGE_TYPE::ACCOMPANY_ALL_RANK, S2C_MESSAGE_TYPE::ACCOMPANY_WEEK_RANK})
        Listen(ranks, Bind<&RankAccompanyUI::UpdateData>(this));
}

void RankAccompanyUI::Open() {
    Object().SetActive(true);
    board->no_rank_txt->SetValue(TextOf("RANK_LIST_TIPS_3"));
    board->ShowNobody();
    board->self_rank_item.SetActive(false);
}

void RankAccompanyUI::UpdateData(const S2C_PlayWithRankOrder& ranks) {
    constexpr int32_t first_player = 1000;  // below, nobody has a page
    const auto line = [](const S2C_PlayWithRank& place, int32_t) -> RankLine {
        RankLine line{
            .rank = place.rank, .player = CardOf(place), .facts = {}, .score = {}, .has_plain_name = true};
        line.player.session_id =
            place.game_session_id >= first_player ? place.game_session_id : PlayerCard::nobody;
        line.facts = TextOf("RANK_COMPANION",
                            {std::to_string(place.order_number), std::to_string(place.follower_number)});
        return line;
    };
    board->Show(ranks.list, line, {});
    Choose(ranks.list.empty() ? PlayerCard::nobody : line(ranks.list.front(), 1).player.session_id);
    board->self_rank_item.SetActive(false);
}

}  // namespace game
