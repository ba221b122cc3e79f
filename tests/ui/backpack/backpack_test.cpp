#include "app/stores/belongings/backpack.h"

#include <gmock/gmock.h>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "net/messages/items.h"
#include "tests/ui/screen_test.h"
#include "ui/backpack/backpack_ui.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

constexpr int32_t tea = 100001, medal = 100002, stone = 100003;

class BackpackScreenTest : public ScreenTest {
  protected:
    void Own(std::vector<PackageItemInfo> items) {
        Store<Backpack>().map_skin_dict.Clear();  // everybody has some of both
        Store<Backpack>().ornaments.clear();
        Store<Backpack>().UpdatePackageBase({.item_package = std::move(items)});
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK.Raise();
        runtime.Frame();
        runtime.Frame();
    }
    std::vector<int32_t> Ids() const {
        std::vector<int32_t> ids;
        for (const BackpackItem::Shown& cell : *backpack.item_list->Data) ids.push_back(cell.thing.item_id);
        return ids;
    }
    const BackpackItem& Cell(int index) const {
        return *backpack.item_list->Object().Get<engine::ListView>()->RowOf(index)->Get<BackpackItem>();
    }

    BackpackUI& OpenBackpack() {
        LoadScene("main");
        HallScreens::Open<BackpackUI>([](BackpackUI& screen) { screen.Open(); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<BackpackUI>().Active(); }));
        return *HallScreens::Held<BackpackUI>();
    }
    BackpackUI& backpack = OpenBackpack();
};

TEST_F(BackpackScreenTest, TheChosenThingStaysChosenAsLongAsItsThere) {
    Own({{.pid = stone, .num = 12}, {.pid = tea, .num = 3}, {.pid = medal, .num = 2}, {.pid = 100013}});
    EXPECT_THAT(Ids(), testing::ElementsAre(medal, tea, stone));
    EXPECT_EQ(backpack.name_text->Value(), "旧关令");
    Press(Cell(1).choose_button);
    EXPECT_EQ(backpack.name_text->Value(), "雾岭茶");
    Own({{.pid = tea, .num = 1}, {.pid = medal, .num = 2}});
    EXPECT_EQ(backpack.name_text->Value(), "雾岭茶");
    EXPECT_EQ(backpack.num_text->Value(), "拥有 1");
    EXPECT_TRUE(Cell(1).chosen_gob.Active());
    Own({{.pid = medal, .num = 2}});
    EXPECT_EQ(backpack.name_text->Value(), "旧关令");
    Own({});
    EXPECT_FALSE(backpack.page_gob.Active());
}

TEST_F(BackpackScreenTest, OrnamentsTellWhenTheyLapseAndAreGoneThen) {
    constexpr int32_t lapsed = 400504, worn = 400501, frame = 5;
    constexpr int64_t day = 86'400'000;
    Own({});
    Store<Backpack>().ornaments = {{.id = lapsed, .type = frame, .num = 1, .expire_time = 1},
                                   {.id = worn, .type = frame, .num = 1, .expire_time = Server::Now() + day}};
    EVENT_DEFINE::REFRESH_USER_CARDBACKPACK.Raise();
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(Ids(), testing::ElementsAre(worn));
    EXPECT_THAT(backpack.desc_text->Value(), testing::StartsWith("有效期到"));
}

TEST_F(BackpackScreenTest, OnlyBagsCanBeOpened) {
    constexpr int32_t bag = 100101, chalice = 100423;
    Own({{.pid = stone, .num = 1}});
    EXPECT_FALSE(backpack.open_button.Active());
    Own({{.pid = bag, .num = 2}});
    ASSERT_TRUE(backpack.open_button.Active());
    Press(backpack.open_button);
    EXPECT_THAT(sent, testing::Contains(C2S_MESSAGE_TYPE::ITEM_OPEN.id));
    Own({{.pid = bag, .num = 1}, {.pid = chalice, .num = 1}});
    EXPECT_THAT(Ids(), testing::ElementsAre(chalice, bag));
    EXPECT_TRUE(backpack.open_button.Active()) << "the next one";
}

TEST_F(BackpackScreenTest, ADotLeadsToNewBagsUntilThePlayerLooks) {
    const auto has_dot_with = [&](std::vector<PackageItemInfo> items) {
        Own(std::move(items));
        return RedDotManager::HasDot<RedDotType::BACKPACK>();
    };
    EXPECT_FALSE(has_dot_with({{.pid = tea, .time_of_gain = 10, .num = 1}})) << "he sees it come";
    backpack.Object().SetActive(false);
    EXPECT_FALSE(has_dot_with({{.pid = tea, .time_of_gain = 10, .num = 1}}));
    EXPECT_FALSE(has_dot_with({{.pid = stone, .time_of_gain = 20, .num = 1}})) << "nothing to open";
    EXPECT_TRUE(has_dot_with({{.pid = tea, .time_of_gain = 20, .num = 2}}));
    backpack.Open();
    EXPECT_FALSE(RedDotManager::HasDot<RedDotType::BACKPACK>());
}

}  // namespace
}  // namespace game
