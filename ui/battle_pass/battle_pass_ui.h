#pragma once

#include "ui/battle_pass/reward_page.h"
#include "ui/rewards/currency_item.h"

namespace game {

// The season's pass: a way of levels, on which victories bring the player forward.
class BattlePassUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void OpenRewardUI() { rewardUI->Open(); }
    void Close() { Object().SetActive(false); }

    Widget<BattlePassRewardUI> rewardUI;
    Widget<CurrencyItem> gouyu;
    Widget<Button> close_button;  // its state leads back
};

}  // namespace game
