#include "app/feature.h"
#include "ui/rewards/currency_item.h"
#include "ui/rewards/reward_icons.h"

namespace game {

namespace {

// ---- what screens share: ./run --screen test/shared

class CurrencyItemSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        gold_item->SetReward(0, 128'450, false);
        diamond_item->SetReward(1, 2310, false);
        free_item->SetCostDataWithOut(0, 0, true);
        dear_item->SetCostItemData(100003, 99, true);
    }

  private:
    Widget<CurrencyItem> gold_item, diamond_item, free_item, dear_item;
};
FIELDS(CurrencyItemSection, gold_item, diamond_item, free_item, dear_item);

class RewardIconsSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        rewards->SetData(std::vector{ItemAnyInfo::OfResource(0, 5000), ItemAnyInfo::OfItem(100002, 3),
                                     ItemAnyInfo::OfItem(600400, 1, {1})});
    }

  private:
    Widget<RewardIcons> rewards;
};
FIELDS(RewardIconsSection, rewards);

constexpr TrialRow trials[] = {
    Trial<CurrencyItemSection>("test/shared/currency_item"),
    Trial<RewardIconsSection>("test/shared/reward_icons"),
};

}  // namespace

namespace features {
extern const Feature rewards{.trials = trials};
}

}  // namespace game
