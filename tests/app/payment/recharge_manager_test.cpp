#include "app/payment/recharge_manager.h"

#include <gmock/gmock.h>

#include "app/stores/belongings/item_any_info.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/shop.h"
#include "net/messages/refusal_of.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {
namespace {

using Resource = UserResourcesType;

struct RechargeTest : ScreenTest {
    RechargeTest() { LoadScene("main"); }
    ~RechargeTest() override {
        RechargeManager::Instance().ForgetPayment();
        ShopConfigManager::Instance().Read(SampleContent().Resource("shop_config.bytes"));
    }
};

// Nobody pays money for these. What is missing can be made up for with jade, if there's enough of that.
TEST_F(RechargeTest, SomeThingsAreBoughtWithWhatThePlayerHas) {
    constexpr int32_t request = 1234;
    enum Outcome { bought, asked, refused };
    const struct {
        Resource price;
        int64_t owned, jade;
        Outcome outcome;
    } cases[] = {{Resource::brick, 50, 0, bought},    {Resource::brick, 20, 30, asked},
                 {Resource::brick, 20, 29, refused},  {Resource::gou_yu, 50, 50, bought},
                 {Resource::gou_yu, 49, 49, refused}, {Resource::yin_liang, 0, 0, bought}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int32_t>(c.price) << ' ' << c.owned << ' ' << c.jade);
        ShopConfigVO shop;
        VipShopVO& product = shop.money.Add("pack");
        product.type = 2;
        product.need_resource.Add() = {static_cast<int32_t>(c.price), 50};
        MoneyMessageVO& purchase = shop.money_message.Add(static_cast<int32_t>(RechargeType::SHOP_PACK));
        purchase = {.message_id = request, .error_message_id = RefusalOf(request)};
        ASSERT_TRUE(ReplaceTable<ShopConfigManager>(shop));
        std::vector<int64_t>& owned = Store<UserCurrentDBVO>().resources;
        owned[static_cast<size_t>(Resource::gou_yu)] = c.jade;
        owned[static_cast<size_t>(c.price)] = c.owned;

        sent.clear();
        RechargeManager::Instance().AddRecharge("pack", RechargeType::SHOP_PACK, 7);
        const auto is_sent = [&] { return std::ranges::count(sent, request) == 1; };
        const MainConfirmUI& question = *MainSceneCanvasUI::Instance()->confirmUI;
        EXPECT_EQ(is_sent(), c.outcome == bought);
        EXPECT_EQ(question.Visible(), c.outcome != bought);
        if (c.outcome == bought) continue;
        Press(question.btn_confirm);
        EXPECT_EQ(is_sent(), c.outcome == asked);
        if (question.Visible()) Press(question.btn_cancel);
    }
}

}  // namespace
}  // namespace game
