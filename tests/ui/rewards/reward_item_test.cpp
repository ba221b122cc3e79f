#include <gmock/gmock.h>

#include "engine/templates/view_template.h"
#include "engine/ui/look.h"
#include "tests/ui/screen_test.h"
#include "ui/rewards/reward_icons.h"

namespace game {
namespace {

class RewardTest : public ScreenTest {
  protected:
    template <class View>
    View& Make() {
        SceneObject& object = SceneObject::Make("view", root);
        engine::MakeView(object, engine::WidgetClass::Of<View>());
        object.SetActive(true);
        return *object.Get<View>();
    }
};

// A cell is used again and again: each thing shows the same after any other.
TEST_F(RewardTest, ACellKeepsNothingOfTheThingBefore) {
    const struct {
        ItemAnyInfo info;
        std::string count, name;
    } cases[] = {
        {ItemAnyInfo::OfResource(0, 5000), "5,000", "银两"},
        {ItemAnyInfo::OfResource(0, 0), "免费", "银两"},
        {ItemAnyInfo::OfItem(100001, 3), "3", "雾岭茶"},
        {ItemAnyInfo::OfItem(100001, 123'456'789), "1亿", "雾岭茶"},
        {ItemAnyInfo::OfItem(100999, 3), "3", ""},  // unknown to this client
        {ItemAnyInfo::OfItem(1000001, 3), "", ""},
        {ItemAnyInfo::OfItem(600999, 1), "1", ""},
    };
    RewardItem& item = Make<RewardItem>();
    for (int round = 0; round < 2; ++round) {
        for (const auto& c : cases) {
            item.SetData(c.info);
            EXPECT_EQ(item.num_text.Active() ? item.num_text->Value() : "", c.count);
            EXPECT_EQ(item.name_text->Value(), c.name);
            EXPECT_FALSE(item.new_gob.Active() || item.lvup_gob.Active() || item.get_icon.Active());
            item.ShowUseNum(5);
            item.SetGeted(true);
            item.HideNum();
        }
    }
    item.SetData({600100, ITEM_TYPE::hero, 1, {1}});
    EXPECT_TRUE(item.new_gob.Active());
    EXPECT_FALSE(item.suit_txt.Active());
    item.SetData({602801, ITEM_TYPE::hero, 1, {}});
    EXPECT_EQ(item.suit_txt->Value(), "皮肤") << "not the hero himself";
    item.SetData({100001, ITEM_TYPE::prop, 3, {-1, 3}});
    EXPECT_TRUE(item.get_icon.Active()) << "the letter that it came with was emptied";
}

TEST_F(RewardTest, AScreenWithoutAPlaceForThemShowsNone) {
    const Widget<RewardIcons> absent;
    absent->SetData({ItemAnyInfo::OfItem(100001, 3)});
}

TEST_F(RewardTest, TellsWhatIsMissing) {
    RewardItem& item = Make<RewardItem>();
    item.SetDataSimple(100001, ITEM_TYPE::prop, 3);
    item.ShowUseNum(5);
    EXPECT_EQ(item.num_text->Value(), "3/5");
    EXPECT_EQ(item.num_text->TextColor(), engine::look::bad);
    item.ShowUseNum(3);
    EXPECT_EQ(item.num_text->TextColor(), engine::look::text);
    item.SetDataSimple(100001, ITEM_TYPE::prop, 0);
    item.ShowUseNum(1);
    EXPECT_EQ(item.num_text.Active() ? item.num_text->Value() : "", "0/1");
}

TEST_F(RewardTest, AStripHasTheOrderOfAllRewards) {
    RewardIcons& icons = Make<RewardIcons>();
    icons.SetData(std::vector<S2C_UserResourcesVO>{{.type = 1, .count = 2}},
                  std::vector<S2C_ItemReward>{{100001, 1}, {100002, 1}, {1200001, 1}, {600100, 1}});
    std::vector<std::string> names;
    const auto shown = [&] {
        std::vector<int32_t> shown;
        for (const auto& item : icons.item_list) shown.push_back(item.Active());
        return shown;
    };
    for (const auto& item : icons.item_list) names.push_back(item->name_text->Value());
    EXPECT_EQ(icons.Count, 5);
    EXPECT_THAT(names[1], "勾玉");
    EXPECT_THAT(names[2], "旧关令") << "the better one first";
    EXPECT_THAT(names[3], "雾岭茶");

    icons.SetData(std::vector{ItemAnyInfo::OfResource(0, 0)});
    EXPECT_FALSE(icons.item_list[0]->num_text.Active()) << "only a price of 0 is free";

    icons.SetRewardAnimatin(true);
    icons.SetData(std::vector{ItemAnyInfo::OfItem(100001, 1), ItemAnyInfo::OfItem(100002, 1)});
    EXPECT_THAT(shown(), testing::ElementsAre(true, true, false, false, false));
    EXPECT_FALSE(icons.item_list[0]->root_gob.Active() || icons.item_list[1]->root_gob.Active());
    EXPECT_TRUE(Wait([&] { return icons.item_list[0]->root_gob.Active(); }));
    EXPECT_FALSE(icons.item_list[1]->root_gob.Active()) << "one after the other";
    // Hidden meanwhile: it's there when it's seen again.
    icons.Object().SetActive(false);
    EXPECT_TRUE(Wait([&] { return icons.item_list[1]->root_gob.Active(); }));
}

TEST_F(RewardTest, AGridCountsToo) {
    RewardGridIcons& icons = Make<RewardGridIcons>();
    runtime.Frame();
    icons.SetData(std::vector<ItemAnyInfo>(40, ItemAnyInfo::OfItem(100001, 1)));
    EXPECT_EQ(icons.Count, 40);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(icons.mailRewardBasicGridAdapter->GetItemsCount(), 40);
}

}  // namespace
}  // namespace game
