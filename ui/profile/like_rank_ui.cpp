#include "ui/profile/like_rank_ui.h"

#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/number_text.h"
#include "ui/base/tab_pages.h"
#include "ui/lists/pull_for_more.h"
#include "ui/ranks/rank_board.h"

namespace game {

void LikeRankItem::ListFields(engine::FieldList& list) {
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(medal, sort, like_num));
}
FIELDS(LikeRankUI, btn_week, btn_total, like_num, likeRankGridAdapter, btn_close);

void LikeRankItem::SetData(const LikeRankRow& row) {
    PlayerRow::SetData(CardOf(row.player));
    ShowRank(medal, sort, row.rank);
    ShowNumber(like_num, row.player.like_count);
}

void LikeRankUI::OnCreate() {
    BasicUIScreen::OnCreate();
    rank_info_list_.ask = Bind<&LikeRankUI::GetLikeRank>(this);
    likeRankGridAdapter->drawn = Bind<&PagedItems<S2C_LikeUserInfo>::OnDrawn>(&rank_info_list_);
    PullForMore(likeRankGridAdapter, rank_info_list_);
    // Heard also while the screen is hidden, as an answer may still be on its way.
    ListenForLife(S2C_MESSAGE_TYPE::USER_LIKE_RANK, Bind<&LikeRankUI::Take>(this));
}

void LikeRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&LikeRankUI::Close>(this));
}

void LikeRankUI::Open(int32_t player) {
    session_id_ = player;
    Object().SetActive(true);
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&LikeRankUI::SetPage>(this);
    tabs->SetTabs({{.button = btn_week}, {.button = btn_total}});
    tabs->Select(0);
}

void LikeRankUI::SetPage(int page) {
    constexpr int of_this_week = 0;
    current_page_ = page;
    if (auto* list = likeRankGridAdapter->Object().Get<engine::ListView>())
        list->SetEmptyText(TextOf(page == of_this_week ? "PROFILE_NO_LIKES_THIS_WEEK" : "PROFILE_NO_LIKES"));
    rank_info_list_.Start();
    likeRankGridAdapter->SetData({});
    likeRankGridAdapter.SetActive(false);  // empty it would say that nobody likes him
}

void LikeRankUI::GetLikeRank(int64_t page) {
    Server::Send(C2S_MESSAGE_TYPE::USER_LIKE_RANK,
                 {.session_id = session_id_, .type = current_page_, .page = static_cast<int32_t>(page)});
}

void LikeRankUI::Take(const S2C_LikeRankInfo& ranks) {
    const int64_t page = rank_info_list_.Page();
    if (!rank_info_list_.Take(ranks.rank_list, page < ranks.total_page ? page + 1 : 0)) return;
    ShowNumber(like_num, ranks.total_like_count);
    std::vector<LikeRankRow> rows;
    for (const S2C_LikeUserInfo& player : rank_info_list_.Items())
        rows.push_back({player, static_cast<int32_t>(rows.size()) + 1});
    FillLater(likeRankGridAdapter, [list = likeRankGridAdapter, rows] { list->SetData(rows); });
    likeRankGridAdapter.SetActive(true);
}

}  // namespace game
