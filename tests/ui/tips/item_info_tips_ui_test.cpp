#include "ui/tips/item_info_tips_ui.h"

#include "app/stores/belongings/backpack.h"
#include "engine/ui/look.h"
#include "tests/ui/lists/fresh_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rewards/currency_item.h"
#include "ui/rewards/reward_item.h"

namespace game {
namespace {

class ItemTipTest : public RowTest {
  protected:
    template <class View>
    View& Make() {
        SceneObject& object = SceneObject::Make("view", root);
        engine::MakeView(object, engine::WidgetClass::Of<View>());
        object.SetActive(true);
        return *object.Get<View>();
    }
    Widget<ItemInfoTipsUI> Tip() {
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
        SceneObject* place = root.Root().Find("itemInfoTipsUI");
        return place && place->ChildCount() > 0 ? place->Child(0).Get<ItemInfoTipsUI>() : nullptr;
    }
};

TEST_F(ItemTipTest, TellsWhatTheTouchedThingIs) {
    RewardItem& item = Make<RewardItem>();
    item.SetDataSimple(100001, ITEM_TYPE::prop, 3);
    Press(item.item_button);
    ASSERT_TRUE(Tip().Active());
    EXPECT_EQ(Tip()->name_text->Value(), "雾岭茶");
    EXPECT_EQ(Tip()->desc_text->Value(), "守关人爱喝的热茶，喝下精神一振。");
    EXPECT_EQ(Tip()->num_text->Value(), "拥有 0");
    Press(Tip()->btn_close);
    EXPECT_FALSE(Tip().Active());

    const struct {
        ItemAnyInfo info;
        const char* name;  // empty: there is no tip
    } cases[] = {{ItemAnyInfo::OfResource(0, 1), "银两"},
                 {ItemAnyInfo::OfItem(600100, 1), "<color=#ffcf54>岳铮</color>"},
                 {ItemAnyInfo::OfItem(100999, 1), ""},
                 {ItemAnyInfo::OfItem(900001, 1), ""},
                 {ItemAnyInfo(5, static_cast<ITEM_TYPE>(99), 1), ""}};
    for (const auto& c : cases) {
        Tip()->Close();
        OpenItemTip(c.info);
        const Widget<ItemInfoTipsUI> tip = Tip();
        EXPECT_EQ(tip.Active() ? tip->name_text->Value() : "", c.name) << c.info.item_id;
    }
}

TEST_F(ItemTipTest, APriceSaysWhetherItCanBePaid) {
    store.current_user_vo.resources[0] = 499;
    CurrencyItem& item = Make<CurrencyItem>();
    EXPECT_FALSE(item.SetCostData(0, 500));
    EXPECT_EQ(item.count_text->Value(), "499/500");
    EXPECT_EQ(item.count_text->TextColor(), engine::look::bad);
    EXPECT_TRUE(item.SetCostDataWithOut(0, 499, false));
    EXPECT_EQ(item.count_text->Value(), "499");
    EXPECT_EQ(item.count_text->TextColor(), engine::look::text);
    EXPECT_FALSE(item.SetCostItemData(100001, 1, true));
    item.SetReward(0, 15'000, true);
    EXPECT_EQ(item.count_text->Value(), "1万");
    EXPECT_EQ(item.count_text->TextColor(), engine::look::text) << "it was red";
}

TEST_F(ItemTipTest, ACellKeepsNoPictureOfAnother) {
    const std::vector<ItemAnyInfo> things = {ItemAnyInfo::OfResource(0, 5), ItemAnyInfo::OfResource(1, 5),
                                             ItemAnyInfo::OfItem(100002, 1), ItemAnyInfo::OfItem(100999, 1),
                                             ItemAnyInfo::OfItem(600100, 1)};
    ExpectNothingLeft<RewardItem>(things);
}

}  // namespace
}  // namespace game
