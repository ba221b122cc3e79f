#include "ui/tips/item_info_tips_ui.h"

#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/ui/look.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/lists/fresh_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/guild/guild_main_ui.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/rewards/currency_item.h"
#include "ui/rewards/reward_item.h"
#include "ui/tips/hero_tips_ui.h"
#include "ui/tips/item_tip_rows.h"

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
    EXPECT_EQ(Tip()->desc_text->Value(), "守关人爱喝的热茶。喝一壶，主线的行动力多 20 点。");
    EXPECT_EQ(Tip()->num_text->Value(), "拥有 0");
    Press(Tip()->btn_close);
    EXPECT_FALSE(Tip().Active());

    const struct {
        ItemAnyInfo info;
        const char* name;  // empty: there is no tip
    } cases[] = {{ItemAnyInfo::OfResource(0, 1), "银两"},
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

TEST_F(ItemTipTest, EveryKindHasItsText) {
    Store<Backpack>().formation_package_dict[2300001] = {};
    const struct {
        ItemAnyInfo info;
        std::string text;  // a part of it
    } cases[] = {
        {ItemAnyInfo::OfResource(1, 1), "温润的古玉"},
        {ItemAnyInfo::OfItem(400501, 1), "获得后有效 7 天"},
        {ItemAnyInfo::OfItem(800300, 1), "集齐 30 枚"},
        {ItemAnyInfo::OfItem(1300001, 1),
         "叮当(1/2)\n<color=#ffc000>铜铃项圈</color>\n<color=#808080>守夜风铃"},
        {ItemAnyInfo::OfItem(1400001, 1), ""},
        {ItemAnyInfo::OfItem(1800001, 1), "雾里"},
        {ItemAnyInfo::OfItem(1900001, 1), "暴击率 +2%\n暴击伤害"},
        {ItemAnyInfo::OfItem(2000001, 1),
         "头饰\n关上老匠人打的，挡得住滚石。\n固定属性一条\n随机属性一条\n随机属性一条"},
        {ItemAnyInfo::OfItem(2100001, 1), ""},
        {ItemAnyInfo::OfItem(2200001, 1), "山口的风"},
        {ItemAnyInfo::OfItem(2300001, 1, {1}), "+20%"},
        {ItemAnyInfo::OfItem(2300001, 1, {-1}), "+10%"},
        {ItemAnyInfo::OfItem(2300001, 1, {9}), ""},
        {ItemAnyInfo::OfItem(2400001, 1), "攻击 +20\n攻速 +10"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.info.item_id);
        const std::optional<ItemTip> tip = TellOf(c.info);
        ASSERT_TRUE(tip);
        EXPECT_THAT(tip->text, testing::HasSubstr(c.text));
        ItemAnyInfo unknown = c.info;
        unknown.item_id += 77;
        EXPECT_FALSE(TellOf(unknown));
    }
    Store<Backpack>().formation_package_dict.Clear();
    EXPECT_EQ(TellOf(ItemAnyInfo::OfItem(2300001, 1, {1}))->text, "") << "it isn't his";
}

TEST_F(ItemTipTest, WhatOthersWillSeeIsShownAsTheyWillSeeIt) {
    const auto seen = [&](int32_t id) {
        OpenItemTip(ItemAnyInfo::OfItem(id, 1));
        const ItemShowcase& showcase = *Tip()->showcase;
        std::string parts;
        if (showcase.landscape_gob->Visible()) parts += "landscape ";
        if (showcase.icon->Visible()) parts += "picture ";
        if (showcase.icontext->Visible()) parts += showcase.icontext->Value();
        if (showcase.emoji_anim->emoji_image->Visible()) parts += "emoji ";
        return parts;
    };
    EXPECT_EQ(seen(401302), "landscape ");
    EXPECT_EQ(seen(401101), "picture ");
    EXPECT_THAT(seen(400201), testing::MatchesRegex("<color=#(.*)>晨</color><color=#.*>星</color>"));
    EXPECT_EQ(seen(1400002), "emoji ");
    EXPECT_EQ(seen(100001), "") << "its cell shows it all";
}

// What is in a bag can be touched, too.
TEST_F(ItemTipTest, ABagShowsWhatIsInIt) {
    OpenItemTip(ItemAnyInfo::OfItem(100101, 1));
    ASSERT_TRUE(Tip().Active());
    ASSERT_EQ(Tip()->prop_items->Count, 3);
    const std::string bag = Tip()->name_text->Value();
    OpenItemTip(ItemAnyInfo::OfItem(100001, 1));
    EXPECT_TRUE(Tip()->subPropTipsUI.Active());
    EXPECT_EQ(Tip()->subPropTipsUI->name_text->Value(), "雾岭茶");
    EXPECT_EQ(Tip()->name_text->Value(), bag) << "it lies behind";
    Press(Tip()->subPropTipsUI->btn_close);
    EXPECT_FALSE(Tip()->subPropTipsUI.Active());

    Press(Tip()->prop_items->item_list[1]->item_button);
    EXPECT_EQ(Tip()->name_text->Value(), "勾玉") << "what is no prop takes its place";
    EXPECT_FALSE(Tip()->prop_items.Active());
    Press(Tip()->btn_close);
    EXPECT_FALSE(Tip().Active());
}

TEST_F(ItemTipTest, LeadsToWhereAThingIsToBeHad) {
    LoadScene("main");
    std::string state;
    Hear(EVENT_DEFINE::SET_GAME_STATE, Callback<void(std::string)>([&](std::string name) { state = name; }));
    OpenItemTip(ItemAnyInfo::OfResource(1, 1));
    ASSERT_TRUE(Wait([] { return HallScreens::Held<ItemInfoTipsUI>().Active(); }));
    std::vector<JumpInfoItem*> ways;
    for (const SceneObject* row : HallScreens::Held<ItemInfoTipsUI>()->iumpInfoUI->Object().Children()) {
        if (row->Active() && row->Get<JumpInfoItem>()) ways.push_back(row->Get<JumpInfoItem>());
    }
    ASSERT_EQ(ways.size(), 1);
    EXPECT_EQ(ways.back()->desc->Value(), "勾玉商店");
    Press(ways.back()->btn_jump);
    EXPECT_EQ(state, "GAME_STATE_MAIN_SHOP");
    EXPECT_FALSE(HallScreens::Held<ItemInfoTipsUI>().Active());

    int32_t page = 0;
    Hear(EVENT_DEFINE::SET_GAME_STATE_PARAM,
         Callback<void(std::string, int32_t)>([&](std::string name, int32_t there) {
             state = name;
             page = there;
         }));
    constexpr int32_t shop_of_guild = 7;
    HallScreens::Open<HeroGetTipsUI>([](HeroGetTipsUI& tips) { tips.Open({shop_of_guild}); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<HeroGetTipsUI>().Active(); }));
    for (const SceneObject* row : HallScreens::Held<HeroGetTipsUI>()->iumpInfoUI->Object().Children()) {
        if (row->Active() && row->Get<JumpInfoItem>()) Press(row->Get<JumpInfoItem>()->btn_jump);
    }
    EXPECT_EQ(state, "GAME_STATE_GUILD");
    EXPECT_EQ(page, static_cast<int32_t>(GUILD_PAGE::SHOP));
}

// Scripts know more ways, and whether they're open.
TEST_F(ItemTipTest, ScriptsLeadToWhereAThingIsToBeHad) {
    LoadScene("main");
    const RunningTestScripts scripts;
    OpenItemTip(ItemAnyInfo::OfItem(100003, 1));
    ASSERT_TRUE(Wait([] { return HallScreens::Held<ItemInfoTipsUI>().Active(); }));
    const JumpInfoItem* last = nullptr;
    for (const SceneObject* row : HallScreens::Held<ItemInfoTipsUI>()->iumpInfoUI->Object().Children()) {
        if (row->Active() && row->Get<JumpInfoItem>()) last = row->Get<JumpInfoItem>();
    }
    ASSERT_TRUE(last);
    TestScripts::calls.clear();
    Press(last->btn_jump);
    EXPECT_THAT(TestScripts::calls, testing::Contains("GoToAnywhere.Go 1"));
}

TEST_F(ItemTipTest, AHeroIsShownAtHisBest) {
    OpenItemTip(ItemAnyInfo::OfItem(600400, 1));
    SceneObject* place = nullptr;
    ASSERT_TRUE(Wait([&] { return (place = root.Root().Find("heroTipsUI")) && place->ChildCount() > 0; }));
    const HeroTipsUI& tip = *place->Child(0).Get<HeroTipsUI>();
    EXPECT_EQ(tip.hero_name->Value(), "<color=#ff0000>蝶璃</color>");
    EXPECT_EQ(tip.ntelligence->Value(), "6,339") << "575 with all stars, 4.9 times by level, 2.25 by quality";
}

TEST_F(ItemTipTest, APriceSaysWhetherItCanBePaid) {
    Store<UserCurrentDBVO>().resources[0] = 499;
    CurrencyItem& item = Make<CurrencyItem>();
    EXPECT_FALSE(item.SetCostData(0, 500));
    EXPECT_EQ(item.count_text->Value(), "499/500");
    EXPECT_EQ(item.count_text->TextColor(), engine::look::bad);
    Store<UserCurrentDBVO>().resources[0] = 500;
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_EQ(item.count_text->Value(), "500/500");
    EXPECT_EQ(item.count_text->TextColor(), engine::look::text) << "he has got some meanwhile";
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
