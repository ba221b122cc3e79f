#include <gmock/gmock.h>

#include "app/payment/recharge_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/profile_events.h"
#include "app/trials/hear.h"
#include "config/managers/items/shop_config_manager.h"
#include "net/messages/draws.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/payment/anti_indulge_vip_tip_ui.h"
#include "ui/payment/vip_shop_ui.h"

namespace game {
namespace {

using VipShopRows = RowTest;

VipShopItem::Shown PackShown(int32_t id, bool is_frist_charge) {
    return {ShopConfigManager::Instance().GetInvestShopList().Find(id), is_frist_charge, id - 1};
}

TEST_F(VipShopRows, KeepNothingOfAnotherPack) {
    ExpectNothingLeft<VipShopItem>(
        std::vector{PackShown(1, true), PackShown(2, false), PackShown(1, false), PackShown(3, true)});
}

class VipShopTest : public ScreenTest {
  protected:
    ~VipShopTest() override { RechargeManager::Instance().ForgetPayment(); }
};

// What a pack promises comes true: twice as much the first time, then what the table gives on top.
TEST_F(VipShopTest, PacksTellTheirPriceAndWhatComesOnTop) {
    auto& item = engine::MakeView<VipShopItem>(SceneObject::Make("pack", root));
    const struct {
        int32_t pack;
        bool is_first;
        bool has_bonus;
        const char *extra, *price;
    } cases[] = {{1, true, true, "", "¥ 6"},
                 {1, false, false, "", "¥ 6"},
                 {2, false, true, "+30", "¥ 30"},
                 {6, true, true, "", "¥ 648"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.pack << ' ' << c.is_first);
        item.SetData(PackShown(c.pack, c.is_first));
        EXPECT_EQ(item.diamond_obj.Active(), c.has_bonus);
        EXPECT_EQ(item.diamond_count_text.Active() ? item.diamond_count_text->Value() : "", c.extra);
        EXPECT_EQ(item.cost_text->Value(), c.price);
        EXPECT_FALSE(item.month_card_diamond_obj.Active());
    }
}

// Also when the server tells it while the player looks at the other page.
TEST_F(VipShopTest, OnlyPacksThatHeHasNeverBoughtPromiseTwiceAsMuch) {
    auto& shop = engine::MakeView<VipShopUI>(SceneObject::Make("shop", root));
    const auto doubled = [&] {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<int32_t> packs;
        int32_t pack = 0;  // they stand in the order of their ids, from 1
        for (const VipShopItem* item : RowsIn<VipShopItem>(shop.vipShopBuyUI->Object())) {
            ++pack;
            const bool is_doubled = item->diamond_obj.Active() && !item->diamond_count_text.Active();
            if (is_doubled) packs.push_back(pack);
        }
        return packs;
    };
    shop.Open();
    EXPECT_THAT(doubled(), testing::IsEmpty()) << "nobody knows yet";
    Press(shop.noble_button);
    const auto& packs = ShopConfigManager::Instance().GetInvestShopList();
    game::Hear(S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO, {.charged_map = {{packs.Find(1)->pay_id, 1}}});
    Press(shop.shop_button);
    EXPECT_THAT(doubled(), testing::AllOf(testing::Contains(2), testing::Not(testing::Contains(1))));
}

TEST_F(VipShopTest, MinorsHearWhyTheyCantPayAndWhatIsLeft) {
    LoadScene("main");
    Store<UserCurrentDBVO>().trueage = 15;
    Store<HeldRecords>().loginfinishInfo.recharged_money = 18'050;
    auto& item = engine::MakeView<VipShopItem>(SceneObject::Make("pack", root));
    item.SetData(PackShown(2, true));
    Press(item.buy_button);
    const Widget<ErrorUI>& message = MainSceneCanvasUI::Instance()->error_ui;
    ASSERT_TRUE(Wait([&] { return message.Active(); }));
    EXPECT_THAT(message->desc_text->Value(), testing::HasSubstr("还能充值19元"));
    EXPECT_THAT(sent, testing::IsEmpty());

    AntiIndulgeVipTipUI::Open18(-500);
    EXPECT_EQ(message->desc_text->Value(), "本月还能充值0元。");
}

TEST_F(VipShopTest, ThePanelTellsOfTheNextLevelUntilThereIsNone) {
    auto& panel = engine::MakeView<VipShopNoblePanel>(SceneObject::Make("panel", root));
    const int32_t second = VipShopNoblePanel::GetExp(2);
    const auto tells = [&](int32_t lv, int32_t exp, bool preview) {
        panel.UpdateInfo(lv, exp, preview);
        return std::tuple(panel.txt_next_level.Active(), panel.txt_need_exp.Active(),
                          panel.txt_lv_max.Active(), panel.exp_bar->Value() == 1);
    };
    EXPECT_EQ(tells(1, second - 1, false), std::tuple(true, true, false, false));
    EXPECT_EQ(tells(1, second, false), std::tuple(true, false, false, true));
    const int32_t last = VipShopNoblePanel::Highest();
    EXPECT_EQ(tells(last, 0, false), std::tuple(false, false, true, true));
    EXPECT_EQ(tells(last, 0, true), std::tuple(true, true, false, false)) << "it's only looked at";
}

TEST_F(VipShopTest, ALevelThatIsLookedAtStaysWhileTheOwnOneDoes) {
    UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    player.vip_defaultShow_level = 6;
    auto& page = engine::MakeView<NoblePrivilegeUI>(SceneObject::Make("noble", root));
    const auto shown = [&] { return page.noblePanel->txt_next_level->Value(); };
    EXPECT_EQ(shown(), "贵族 1 级") << "the next one";
    Press(page.btn_right);
    Press(page.btn_right);
    player.noble_exp = 40;
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_EQ(shown(), "贵族 3 级");
    EXPECT_EQ(page.txt_score->Value(), "累计 40 点");
    player.noble_level = 1;
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_EQ(shown(), "贵族 2 级");
}

// Whether the player has it is no matter here, nor how far he has raised it.
TEST_F(VipShopTest, MapSkinsAreListedLikeOtherRewards) {
    constexpr int32_t skin = 1200002;
    const auto usual = SampleContent().Resource("shop_config.bytes");
    auto table = TableOf<ShopConfigVO>(usual);
    table.money_reward = {};
    MoneyRewardVO& level = table.money_reward.Add();
    level.level = 1;
    ItemRewardConfigVO& reward = level.item_rewards.Add();
    reward.id = skin;
    reward.count = 1;
    ReplaceTable<ShopConfigManager>(table);
    auto& page = engine::MakeView<NoblePrivilegeUI>(SceneObject::Make("noble", root));
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    ASSERT_TRUE(page.sv->Data);
    EXPECT_EQ(page.sv->Data->front().reward.item_type, ITEM_TYPE::map_skin_small);
    EXPECT_TRUE(page.preview->map_gob.Active()) << "which plays there";
    ShopConfigManager::Instance().Read(usual);
}

TEST(RechargeTrack, ItsBarReachesEachRewardInTime) {
    const std::vector<int32_t> thresholds = {100, 300, 600, 1000};
    for (const auto& [exp, fill] :
         {std::pair(0, 0.f), {50, 0.125f}, {100, 0.25f}, {200, 0.375f}, {999, 0.999375f}, {5000, 1.f}})
        EXPECT_FLOAT_EQ(RechargeTrack::FillOf(exp, thresholds), fill) << exp;
}

}  // namespace
}  // namespace game
