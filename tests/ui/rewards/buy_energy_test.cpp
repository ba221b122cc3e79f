#include "app/trials/hear.h"
#include "engine/templates/view_template.h"
#include "net/messages/items.h"
#include "tests/ui/screen_test.h"
#include "ui/rewards/buy_energy_ui.h"

namespace game {
namespace {

using BuyEnergyTest = ScreenTest;

TEST_F(BuyEnergyTest, ThePackThatIsOnItsWayIsPaidOnce) {
    auto& window = engine::MakeView<BuyEnergyUI>(SceneObject::Make("window", root));
    int bought = 0;
    const auto buy = [&] {
        window.Open(true, Callback<void()>([&] { ++bought; }));
        Press(window.buy_button);
    };
    buy();
    buy();
    EXPECT_EQ(bought, 1);
    game::Hear(S2C_MESSAGE_TYPE::BUY_ENERGY_HOT);
    buy();
    EXPECT_EQ(bought, 2);
}

}  // namespace
}  // namespace game
