#include "ui/ranks/rank_page.h"

#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

FIELDS(RankPage, board);

void RankPage::OnCreate() {
    BasicUIScreen::OnCreate();
    board->chooses_players = true;
}

void RankPage::OnShow() {
    BasicUIScreen::OnShow();
    if (board->question.IsOpen()) Ask();  // the player has gone before the answer came
}

void RankPage::Ask() {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(true);
    SendRequest();
}

void RankPage::EndLoading() {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
}

void RankPage::TakeRefusal(const S2C_Lobby_Error& error) {
    EndLoading();
    board->ShowNobody();
    Choose(PlayerCard::nobody);
    UIUtils::ShowRefusal(error);
}

void RankPage::Mark(const std::vector<Widget<Button>>& buttons, int chosen) {
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->SetStyle(static_cast<int>(i) == chosen ? Button::Style::Chosen : Button::Style::Quiet);
}

void RankPage::Choose(int32_t player) {
    EVENT_DEFINE::SELECT_RANK_ITEM.Raise(player == PlayerCard::nobody ? OwnCard().session_id : player);
}

}  // namespace game
