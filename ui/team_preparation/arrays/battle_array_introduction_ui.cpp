#include "ui/team_preparation/arrays/battle_array_introduction_ui.h"

#include <algorithm>

#include "engine/templates/fields.h"

namespace game {

FIELDS(BattleArrayIntroductionUI, itemList, pagePoint, left_button, right_button, close_button);

void BattleArrayIntroductionUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(left_button, [this] { SetPage(curIdx_ - 1); });
    Listen(right_button, [this] { SetPage(curIdx_ + 1); });
    Listen(close_button, Bind<&BattleArrayIntroductionUI::Close>(this));
}

void BattleArrayIntroductionUI::Open() {
    Object().SetActive(true);
    SetPage(0);
}

void BattleArrayIntroductionUI::Close() {
    Object().SetActive(false);
}

void BattleArrayIntroductionUI::SetPage(int32_t page) {
    const auto last = static_cast<int32_t>(itemList.size()) - 1;
    curIdx_ = std::clamp(page, 0, last);
    for (int32_t i = 0; i <= last; ++i) {
        itemList[static_cast<size_t>(i)].SetActive(i == curIdx_);
        pagePoint[static_cast<size_t>(i)]->SetData(i, curIdx_);
    }
    left_button->SetInteractable(curIdx_ > 0);
    right_button->SetInteractable(curIdx_ < last);
}

}  // namespace game
