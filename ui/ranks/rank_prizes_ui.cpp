#include "ui/ranks/rank_prizes_ui.h"

#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "ui/base/tab_pages.h"
#include "ui/canvases/hall_screens.h"
#include "ui/ranks/rank_board.h"

namespace game {

FIELDS(RankPrizeItem, medal, rank_text, rankIconItem, note_text, rewardIcons);
FIELDS(RankPrizesUI, title_text, note_text, tabs, prizeListAdapter, close_button);

RankPrize RankPrize::Of(int32_t rank, const std::vector<int32_t>& first_and_last,
                        std::vector<ItemAnyInfo> rewards) {
    constexpr int32_t last_medal = 3;
    RankPrize prize{.places = {}, .note = {}, .rewards = std::move(rewards)};
    if (rank >= 1 && rank <= last_medal) {
        prize.rank = rank;
    } else if (rank == for_taking_part) {
        prize.places = TextOf("SYSTEM_TIPS_475");
    } else if (first_and_last.size() == 2) {
        prize.places = engine::Concat(first_and_last[0], '-', first_and_last[1]);
    } else {
        prize.places = engine::Concat(rank);
    }
    return prize;
}

void RankPrizeItem::SetData(const RankPrize& prize) {
    ShowRank(medal, rank_text, prize.rank);
    if (prize.rank == 0) rank_text->SetValue(prize.places);
    note_text->SetValue(prize.note);
    rankIconItem.SetActive(prize.badge.has_value());
    if (prize.badge) rankIconItem->SetRankData(*prize.badge, false);
    rankIconItem->high_rank_gob.SetActive(false);
    rewardIcons->SetData(prize.rewards);
}

void RankPrizesUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Object().SetActive(false); });
}

void RankPrizesUI::Open(const std::string& title, const std::string& note, const std::vector<Page>& pages) {
    HallScreens::OpenAnywhere<RankPrizesUI>([title, note, pages](RankPrizesUI& screen) {
        screen.Object().SetActive(true);
        screen.title_text->SetValue(title);
        screen.note_text->SetValue(note);
        screen.pages_ = pages;
        std::vector<Tab> buttons;
        for (size_t i = 0; i < screen.tabs.size(); ++i) {
            const bool is_needed = pages.size() > 1 && i < pages.size();
            screen.tabs[i].SetActive(is_needed);
            if (is_needed) screen.tabs[i]->SetLabel(pages[i].name);
            buttons.push_back({.button = screen.tabs[i]});
        }
        const auto chosen = TabPages::On(engine::Ref<engine::Component>(&screen));
        chosen->chosen = Bind<&RankPrizesUI::SetPage>(&screen);
        chosen->SetTabs(std::move(buttons));
        chosen->Select(0);
    });
}

void RankPrizesUI::SetPage(int page) {
    current_page_ = page;
    FillLater(prizeListAdapter, Bind<&RankPrizesUI::Fill>(this), Then::ToStart);
}

void RankPrizesUI::Fill() {
    const auto page = static_cast<size_t>(current_page_);
    if (page < pages_.size()) prizeListAdapter->SetData(pages_[page].prizes);
}

}  // namespace game
