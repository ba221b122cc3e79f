#include "ui/scripts/script_view.h"

#include <gmock/gmock.h>

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/shop.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/templates/view_template.h"
#include "engine/ui/text.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/scripts/yvk_price_item.h"
#include "ui/scripts/yvk_simple_page_view.h"

namespace game {
namespace {

struct ScriptViewTest : ScreenTest {
    ScriptViewTest() {
        LoadScene("main");
        Hear(EVENT_DEFINE::SET_GAME_STATE,
             Callback<void(const std::string&)>(
                 [this](const std::string& state) { states.push_back(state); }));
    }
    ~ScriptViewTest() override {
        bridge.Dispose();
        bridge.UseFiles({}, {});
        bridge.interpreter = usual;
        CurrentState::Set("");
    }
    // With the build's own key, as the sample's files are.
    void BeginSample() {
        YVKBridgeManager::Files files;
        for (const char* name : {"ModesPage.layout", "ModeRow.layout", "yvk_code.sig"})
            files[name] = SampleContent().Resource(engine::Concat("activity/", name));
        Begin(SampleContent().Resource("yvk_code.bytes"), std::move(files));
    }
    void Begin(const std::string& code) {
        bridge.interpreter.publisher = TestScripts::publisher;
        const std::string list = TestScripts::Sign({{"yvk_code.bytes", code}});
        Begin({code.begin(), code.end()}, {{"yvk_code.sig", {list.begin(), list.end()}}});
    }
    void Begin(engine::Bytes code, YVKBridgeManager::Files files) {
        bridge.Dispose();
        bridge.UseFiles(std::move(code), std::move(files));
        bridge.Init();
        ASSERT_TRUE(bridge.is_init());
    }
    static SceneObject* Find(const std::string& path) {
        return MainSceneCanvasUI::Instance()->MainSceneFind("scriptUIRoot/" + path);
    }
    void PressAt(const std::string& path) {
        ASSERT_TRUE(Find(path)) << path;
        Press(Find(path)->Get<Button>());
        WaitForNextTap();
    }

    YVKBridgeManager& bridge = YVKBridgeManager::Instance();
    const YVKBridgeManager::Interpreter usual = bridge.interpreter;
    std::vector<std::string> states;
};

TEST_F(ScriptViewTest, TheSampleLeadsIntoAllModes) {
    Store<UserCurrentDBVO>().level = 50;
    BeginSample();
    EXPECT_TRUE(Serves("GAME_STATE_MODES"));
    EXPECT_FALSE(Serves("GAME_STATE_ACTIVITY")) << "every other screen stays";
    EXPECT_FALSE(ScriptView::Open("GAME_STATE_ACTIVITY"));
    ASSERT_TRUE(ScriptView::Open("GAME_STATE_MODES"));
    runtime.Frame();
    const SceneObject& rows = Find("ModesPage/alone")->Child(0);
    ASSERT_GT(rows.ChildCount(), 3);
    BattleReadyManager::Instance().SaveBossDamage(7, Store<UserCurrentDBVO>().session_id);
    EVENT_DEFINE::STORY_REFRESH_DATA.Raise();
    EXPECT_TRUE(RowIn<engine::Text>(rows, [](const engine::Text& note) {
        return note.Value() == TextOf("HALL_BOSS_BEST", {"7"});
    })) << "it changes while he looks at it, as at midnight";
    Press(rows.Child(0).GetBelow<Button>());
    EXPECT_EQ(states.size(), 1U);
    EXPECT_TRUE(states[0].starts_with("GAME_STATE_"));
    ScriptView::Close("GAME_STATE_MODES");
    runtime.Frame();
    EXPECT_FALSE(Find("ModesPage"));
}

// Whatever fails, the screen closes, and the game goes on.
TEST_F(ScriptViewTest, AScreenThatFailsCloses) {
    Begin(R"(
        local function page() return View("Page", {"a_button Button", "b_button Button", "c_button Button"}) end
        YVK.screens["1"] = function() page(); error("too early") end
        YVK.screens["2"] = function() page(); while true do end end
        YVK.screens["3"] = function() View("Page", {"x Nothing"}) end
        YVK.screens["4"] = function(argument)
            local own = page()
            own.a_button:Listen(function() while true do pcall(function() while true do end end) end end)
            own.b_button:Listen(function() error({}) end)
            own.b_button:Listen(function() Raise("SET_GAME_STATE", "s", "pressed " .. argument) end)
            own.c_button:Listen(function() own:Close() end)
            own:Hear("YVK_STATE_BACK", "", function() error("heard") end)
        end
    )");
    const engine::LogCapture log;
    for (const char* screen : {"1", "2", "3"}) {
        EXPECT_FALSE(ScriptView::Open(screen));
        runtime.Frame();
        EXPECT_FALSE(Find("Page")) << screen;
    }
    const auto open = [&] {
        EVENT_DEFINE::YVK_OPEN_UI.Raise(4, 7);
        runtime.Frame();
    };
    open();
    PressAt("Page/b_button");
    EXPECT_THAT(states, testing::ElementsAre("pressed 7")) << "the latest listener counts";
    PressAt("Page/a_button");
    EXPECT_FALSE(Find("Page"));
    open();
    EVENT_DEFINE::YVK_STATE_BACK.Raise();
    runtime.Frame();
    EXPECT_FALSE(Find("Page"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "has failed, and closes"), 2);
    open();
    PressAt("Page/c_button");
    EXPECT_FALSE(Find("Page"));
    EVENT_DEFINE::YVK_STATE_BACK.Raise();
    open();
    EVENT_DEFINE::YVK_CLOSE_UI.Raise(4);
    runtime.Frame();
    EXPECT_FALSE(Find("Page"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "has failed, and closes"), 2);
}

TEST_F(ScriptViewTest, WithoutItsScreenAStateEnds) {
    Begin(R"(YVK.screens.GAME_STATE_SEASON = function()
        View("Page", {"a_button Button"}).a_button:Listen(error)
    end)");
    ASSERT_TRUE(ScriptView::Open("GAME_STATE_SEASON"));
    CurrentState::Set("GAME_STATE_SEASON");
    PressAt("Page/a_button");
    EXPECT_THAT(states, testing::ElementsAre("GAME_STATE_MAIN"));
}

TEST_F(ScriptViewTest, ScriptsThatFillTheirMemoryEnd) {
    Begin(
        "local kept = {} YVK.screens['1'] = function() while true do kept[#kept + 1] = ('x'):rep(100000) .. "
        "#kept end end");
    // A call may be over before it's full.
    for (int call = 0; call < 100 && bridge.is_init(); ++call) {
        EXPECT_FALSE(ScriptView::Open("1"));
        engine::MainThread::Pump();
    }
    EXPECT_FALSE(bridge.is_init());
}

TEST_F(ScriptViewTest, PricesAreMoneyOrResources) {
    ShopConfigVO shop;
    shop.money.Add("gems").need_money = 650;
    VipShopVO& card = shop.money.Add("card");
    card.type = 2;
    ResourceCountVO& price = card.need_resource.Add();
    price.type = 1;
    price.count = 88;
    ASSERT_TRUE(ReplaceTable<ShopConfigManager>(shop));
    SceneObject& object = SceneObject::Make("price", MainSceneCanvasUI::Instance()->Object());
    auto& item = engine::MakeView<YVKPriceItem>(object);
    item.InitData("gems");
    EXPECT_EQ(item.price->Value(), "￥6.50");
    EXPECT_EQ(item.count, 6);
    EXPECT_FALSE(item.raw_icon.Active());
    item.InitData("card");
    EXPECT_EQ(item.price->Value(), "88");
    EXPECT_TRUE(item.raw_icon.Active());
    item.InitData("missing");
    EXPECT_EQ(item.price->Value(), "88");
}

struct PageViewTest : engine::UiTest {
    PageViewTest() : UiTest(Pixels::Skipped) {
        pages = &Put<YVKSimplePageView>(root, "pages", {100, 100, 200, 100});
        SceneObject& content = SceneObject::Make("content", pages->Object());
        content.Add<engine::Area>(engine::AreaLayout::At(0, 0, 600, 100));
        pages->SetMaxIndex(3);
        runtime.Frame();
    }
    void Pull(float step, int frames) {
        const engine::Vec2 from = {200, 150};
        Hold(from);
        for (int frame = 1; frame <= frames; ++frame)
            Hold(from + engine::Vec2{step * static_cast<float>(frame), 0});
        Hover(from + engine::Vec2{step * static_cast<float>(frames), 0});
    }
    float Settle() {
        for (int frame = 0; frame < 30; ++frame) runtime.Frame(0.02);
        return pages->Object().Get<engine::ScrollView>()->Normalized().x;
    }

    YVKSimplePageView* pages;
};

TEST_F(PageViewTest, EachPullTurnsOnePage) {
    Pull(-20, 4);
    Pull(-20, 4);  // while it still turns
    EXPECT_EQ(pages->CurIndex(), 1);
    EXPECT_FLOAT_EQ(Settle(), 0.5f);
    Pull(-4, 10);  // too slow
    EXPECT_EQ(pages->CurIndex(), 1);
    Pull(20, 4);
    EXPECT_FLOAT_EQ(Settle(), 0);
    pages->PrevPage();
    EXPECT_EQ(pages->CurIndex(), 2);
    EXPECT_FLOAT_EQ(Settle(), 1);
    Pull(-20, 4);
    EXPECT_EQ(pages->CurIndex(), 2) << "the last one stays";
    Settle();
    pages->NextPage();
    EXPECT_EQ(pages->CurIndex(), 0);
    pages->SetMaxIndex(1);
    pages->NextPage();
    EXPECT_FLOAT_EQ(Settle(), 0);
}

}  // namespace
}  // namespace game
