#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "net/messages/story.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/story/story_next_level_ui.h"

namespace game {
namespace {

struct StoryNextLevelTest : ScreenTest {
    StoryNextLevelTest() {
        SceneObject& canvas = SceneObject::Make("canvas");
        canvas.Add<engine::Canvas>(0);
        screen = engine::MakeView<StoryNextLevelUI>(SceneObject::Make("next", canvas));
        StoryDBManager::Instance().infos = {.used_stamina = 100};
        Store<FunctionOpening>().story_open_max_chapter = 1;
    }
    ~StoryNextLevelTest() override { StoryDBManager::Instance().Clear(); }

    engine::Ref<StoryNextLevelUI> screen;
};

TEST_F(StoryNextLevelTest, ALevelOfALaterChapterIsStillToCome) {
    screen->Open(1);
    EXPECT_TRUE(screen->button_next->Visible());
    Store<FunctionOpening>().story_open_max_chapter = 0;
    screen->Open(1);
    EXPECT_FALSE(screen->button_next->Visible());
    EXPECT_TRUE(screen->last_gob.Active());
}

TEST_F(StoryNextLevelTest, EquipmentFollowsTheItemsAndComesOnce) {
    constexpr int32_t sword = 101;
    StoryLevelInfo level = *StoryLevelCampaignConfigManager::Instance().GetLevelInfo(1);
    level.equip_item_rewards = {sword};
    screen->Open(1);
    screen->rewards->SetNextAdapter(level);
    runtime.Frame();
    const EquipmentConfigVO* config = ShopConfigManager::Instance().TryGetEquipmentVOByID(sword);
    const RewardItem* last = RowsIn<RewardItem>(screen->rewards->Object()).back();
    EXPECT_THAT(last->name_text->Value(), testing::HasSubstr(TextOf(config->name)));
    EXPECT_EQ(last->suit_txt->Value(), "首次");
}

TEST_F(StoryNextLevelTest, NobodyGoesOnWithoutTheStaminaForIt) {
    const int32_t price = StoryLevelCampaignConfigManager::Instance().GetLevelInfo(2)->stamina;
    for (const int32_t has : {price - 1, price}) {
        StoryDBManager::Instance().infos.used_stamina = has;
        screen->Open(1);
        EXPECT_EQ(screen->button_next->Interactable(), has == price);
        EXPECT_EQ(screen->button_sweep->Interactable(), has == price);
    }
}

TEST_F(StoryNextLevelTest, OnlyAWonLevelIsSwept) {
    constexpr int32_t sweep = C2S_MESSAGE_TYPE::STORY_PASS_LEVEL;
    screen->Open(1);
    Press(screen->button_sweep);
    EXPECT_EQ(std::ranges::count(sent, sweep), 0);
    StoryDBManager::Instance().infos.passed_infos = {{.chapter = 1, .levels = {1}}};
    for (int touch = 0; touch < 2; ++touch) Press(screen->button_sweep);
    EXPECT_EQ(std::ranges::count(sent, sweep), 1) << "and once only until the server has answered";
    EXPECT_TRUE(StoryDBManager::Instance().isSweep);
    EXPECT_FALSE(screen->button_next->Interactable()) << "he may not be able to pay for it by then";
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_FALSE(StoryDBManager::Instance().isSweep) << "the next rewards are those of a battle";
    EXPECT_EQ(std::ranges::count(sent, C2S_MESSAGE_TYPE::STORY_INFO.id), 1) << "what it has cost";
}

}  // namespace
}  // namespace game
