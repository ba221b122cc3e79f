#include "app/scripts/script_loder.h"

#include <gmock/gmock.h>

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "engine/core/log.h"
#include "engine/scene/runtime.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Scripts that say something by the event SET_GAME_STATE.
struct ScriptLoderTest : testing::Test {
    ScriptLoderTest() { EVENT_DEFINE::SET_GAME_STATE.Listen(hear); }
    ~ScriptLoderTest() override { EVENT_DEFINE::SET_GAME_STATE.Ignore(hear); }

    void Load(const std::string& code) {
        scripts = ScriptLoder::Load(
            engine::AsBytes("function Say(x) Raise('SET_GAME_STATE', 's', tostring(x)) end\n" + code));
    }
    std::vector<std::string> Run(const std::string& code) {
        said.clear();
        Load(code);
        return said;
    }
    template <class... Arguments>
    bool Call(std::string_view method, const Arguments&... arguments) {
        const ScriptValue given[] = {{&tolvi::value_type<Arguments>, &arguments}..., {}};
        return scripts->Invoke("YVK.YVKGameBridge", method, std::span(given).first(sizeof...(Arguments)), {});
    }

    engine::Runtime runtime;
    const engine::LogCapture log;
    std::vector<std::string> said;
    const engine::Callback<void(const std::string&)> hear = [this](const std::string& text) {
        said.push_back(text);
    };
    std::unique_ptr<ScriptLayer> scripts;
};

TEST_F(ScriptLoderTest, CodeThatDoesntRunIsRefused) {
    for (const char* code : {"this is no script", "error('no')", "while true do end"}) {
        Load(code);
        EXPECT_FALSE(scripts) << code;
    }
}

TEST_F(ScriptLoderTest, ServesWhatTheScriptsHave) {
    Load(
        "YVK.screens['4'] = function() end  function YVK.YVKGameBridge.OpenSeason() end  YVK.screens.no = 1 "
        "function YVK.GoToAnywhere.Go() end");
    EXPECT_TRUE(scripts->Serves("4"));
    EXPECT_TRUE(scripts->Serves("OpenSeason"));
    EXPECT_TRUE(scripts->Serves("Go"));
    EXPECT_FALSE(scripts->Serves("GAME_STATE_ACTIVITY"));
    EXPECT_FALSE(scripts->Serves("no"));
}

TEST_F(ScriptLoderTest, TheyKnowWhatThePlayerHasSeen) {
    RedDotManager& dots = RedDotManager::Instance();
    dots.Clear();
    dots.Init();
    dots.Update({.visit_reddot_map = {{4, {.has_red = 1}}}});
    EXPECT_THAT(Run("Say(RedDotManager.CheckRedDot(4))  RedDotManager.VisitNode(4)"
                    "Say(RedDotManager.CheckRedDot(4))"),
                ElementsAre("true", "false"));
}

TEST_F(ScriptLoderTest, RecordsAreTables) {
    Load(R"(
        function YVK.YVKGameBridge.UpdateBuyInfo(price, items)
            Say(price.type .. ":" .. price.count .. " " .. items[2].id .. " " .. #items)
        end
        function YVK.YVKGameBridge.OnMessage(bytes, type, time) Say(#bytes .. " " .. type .. " " .. time) end
        function YVK.YVKGameBridge.IsBuyResCard() return true end
        function YVK.YVKGameBridge.IsWrong() return "yes" end
    )");
    ResourceCountVO price;
    price.type = 2;
    price.count = 500;
    EXPECT_TRUE(Call("UpdateBuyInfo", price, std::vector<ItemSimpleInfo>{{1, 2}, {3, 4}}));
    EXPECT_TRUE(Call("OnMessage", engine::Bytes{0, 255, 0}, int32_t{40001}, int64_t{1} << 40));
    EXPECT_THAT(said, ElementsAre("2:500 3 2", "3 40001 1099511627776"));

    bool answer = false;
    const ScriptAnswer wanted{&tolvi::value_type<bool>, &answer};
    EXPECT_TRUE(scripts->Invoke("YVK.YVKGameBridge", "IsBuyResCard", {}, wanted));
    EXPECT_TRUE(answer);
    EXPECT_TRUE(scripts->Invoke("YVK.YVKGameBridge", "Missing", {}, wanted));
    EXPECT_TRUE(answer) << "it stays as it is";
    EXPECT_FALSE(scripts->Invoke("YVK.YVKGameBridge", "IsWrong", {}, wanted));
}

TEST_F(ScriptLoderTest, EventsGoBothWays) {
    Load(R"(
        local function hear(params) Say(params.level .. " " .. params.hero_id) end
        local function wait(is_match) Say(is_match) end
        function YVK.YVKGameBridge.Hear() Listen("TO_RECOMMENDBATTLE", "RecommendParams", hear); Listen("WPVP_MATCH_STATE_UPDATE", "b", wait) end
        function YVK.YVKGameBridge.Forget() Ignore("TO_RECOMMENDBATTLE", "RecommendParams", hear) end
        Say(pcall(Raise, "SET_GAME_STATE", "xyz"))
    )");
    Call("Hear");
    EVENT_DEFINE::TO_RECOMMENDBATTLE.Raise({.level = 7, .hero_id = 600100});
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Raise(true);
    Call("Forget");
    EVENT_DEFINE::TO_RECOMMENDBATTLE.Raise({.level = 8});
    EXPECT_THAT(said, ElementsAre("false", "7 600100", "true"));
    scripts.reset();
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Raise(true);
    EXPECT_EQ(said.size(), 3U);
}

TEST_F(ScriptLoderTest, ObjectsOfTheSceneHaveComponentsOfScripts) {
    EXPECT_THAT(Run(R"(
        Spinner = Class("Spinner")
        function Spinner:Construct() Say("never") end
        function Spinner:OnCreate() Say("created " .. tostring(self.component:Object():Name())) end
        function Spinner:OnStep() self.steps = (self.steps or 0) + 1; Say(self.steps); if self.steps == 2 then error("tired") end end
        Faster = Class("Faster", Spinner)
        local top = SceneObject.Make("top")
        local faster = top:AddComponent(Faster)
        Say(top:GetComponent(Spinner))
        local first = top:AddComponent(Spinner)
        top:AddComponent(Spinner)
        Say(top:GetComponent(Spinner) == first and top:GetComponent(Faster) == faster)
        faster.component:SetEnabled(false)
        first.component:SetEnabled(false)
        Say(top:GetComponent("Text"))
        top:SetLocalPosition({x = 1, y = 2, z = 3})
        Say(top:LocalPosition().y)
        gone = SceneObject.Make("gone")
        gone:Destroy()
        YVK.YVKGameBridge.UseGone = function() gone:AddComponent(Spinner) end
    )"),
                ElementsAre("created top", "nil", "created top", "created top", "true", "nil", "2.0"));
    said.clear();
    for (int frame = 0; frame < 4; ++frame) runtime.Frame();
    EXPECT_THAT(said, ElementsAre("1", "2")) << "what fails is left alone";
    EXPECT_FALSE(Call("UseGone"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "the object is destroyed"), 1);
}

TEST_F(ScriptLoderTest, RoutinesWait) {
    Load(R"(
        YVKLauncher.StartRoutine(function()
            Say("a")
            coroutine.yield()
            Say("b")
            coroutine.yield(0.05)
            Say("c")
            error("late")
        end)
        YVKLauncher.StartRoutine(function() while true do end end)
        YVKLauncher.ExecAction(function() Say("task") end)
    )");
    std::vector<size_t> by_frame;
    for (int frame = 0; frame < 8; ++frame) {
        runtime.Frame(0.02);
        by_frame.push_back(said.size());
    }
    EXPECT_THAT(said, ElementsAre("a", "task", "b", "c"));
    EXPECT_EQ(by_frame[0], 2U);
    EXPECT_EQ(by_frame[1], 3U);
    EXPECT_EQ(by_frame[2], 3U) << "it waits";
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
}

TEST_F(ScriptLoderTest, NothingKeepsTheGameBusyForEver) {
    Load(R"(
        YVKLauncher.OnLateUpdate(function() Say("frame") end)
        YVKLauncher.OnUpdate(function() Say("slow") while true do end end)
        function YVK.YVKGameBridge.Fill() while true do YVKLauncher.ExecAction(Say) end end
        function YVK.YVKGameBridge.Crowd() while true do SceneObject.Make("x") end end
        function YVK.YVKGameBridge.Dig() local x while true do x = SceneObject.Make("x", x) end end
        function YVK.YVKGameBridge.Load() local x = SceneObject.Make("x") while true do x:AddComponent("Text") end end
        function YVK.YVKGameBridge.Rest() YVKLauncher.OnLateUpdate() end
    )");
    for (const auto& [method, problem] : {std::pair("Fill", "too much is waiting"),
                                          {"Dig", "nested too deep"},
                                          {"Load", "too many components"},
                                          {"Crowd", "too many objects"}}) {
        // The time of a call may be up before.
        for (int call = 0; call < 100 && log.Count(engine::LogLevel::Error, problem) == 0; ++call)
            EXPECT_FALSE(Call(method));
        EXPECT_EQ(log.Count(engine::LogLevel::Error, problem), 1) << method;
    }
    for (int frame = 0; frame < 2; ++frame) runtime.Frame();
    EXPECT_THAT(said, ElementsAre("slow", "nil", "frame", "nil", "frame"));
    Call("Rest");
    runtime.Frame();
    EXPECT_EQ(said.size(), 6U);
}

TEST_F(ScriptLoderTest, JsonBecomesTables) {
    EXPECT_THAT(Run(R"JSON(
        Gift = Class("Gift")
        function Gift:Total() return self.price * #self.items end
        local gift = Json.Read('{"price": 3, "items": [1, {"a": null, "b": [true]}], "text": "x\\"y"}', Gift)
        Say(gift:Total())
        Say(Json.Write({1, 2.5, "three", {}, {k = {false}}}))
        Say((pcall(Json.Read, "{")))
        Say((pcall(Json.Read, ("["):rep(200) .. ("]"):rep(200))))
        local circle = {} circle.x = circle
        Say((pcall(Json.Write, circle)))
    )JSON"),
                ElementsAre("6", R"([1,2.5,"three",[],{"k":[false]}])", "false", "false", "false"));
}

// Listeners of the same event with other types are refused, but the game's own come through.
TEST_F(ScriptLoderTest, NobodyTakesAnEventFromTheGame) {
    Load("Listen('WPVP_MATCH_STATE_UPDATE', 'i', Say) Listen('WPVP_MATCH_STATE_UPDATE', 'ii', Say)");
    bool is_match = false;
    const engine::Callback<void(bool)> listener = [&](bool value) { is_match = value; };
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Listen(listener);
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Raise(true);
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Ignore(listener);
    EXPECT_TRUE(is_match);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "take arguments of other types"), 1);
}

// The stores in which scripts meet.
TEST_F(ScriptLoderTest, StatusListenersHearInOrder) {
    EXPECT_THAT(Run(R"(
        local store = StatusListenerServer.GetService("shop")
        local function note(name) return function(value) Say(name .. tostring(value)) end end
        for i = 1, 21 do store:SetData("gold", i) end
        local count, latest = 0, 0
        store:AddListener("gold", function(value) count, latest = count + 1, value end, 9, 0, true)
        Say(count) Say(latest)
        store:AddListener("gold", note("late "), 5)
        store:AddListener("gold", note("twice "), -1, 2)
        store:AddListener("gold", note("later "), 5)
        store:AddListener("gold", note("mid "), 0)
        store:SetData("gold", 1)
        store:SetData("gold", 2, false)
        store:SetData("gold", 3)
        store:ClearListener("gold")
        store:SetData("gold", "text")             -- another type
        Say(store:GetData("gold"))
        Say(store:GetData("silver", "int")) Say(store:ContainsKey("silver"))
        Say(StatusListenerServer.Create("shop") == store)
    )"),
                ElementsAre("20", "21", "twice 1", "mid 1", "late 1", "later 1", "twice 3", "mid 3", "late 3",
                            "later 3", "3", "0", "true", "true"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "设置失败,类型不匹配:gold  curType:int  setType:string"), 1);

    EXPECT_THAT(Run(R"(
        local store = StatusListenerServer.Create("levels", "int")
        Say(StatusListenerServer.GetService("levels", "string"))
        local function a(value) Say("a" .. value) end
        for i = 1, 21 do store:SetData("old", i) end
        local count = 0
        store:AddListener("old", function() count = count + 1 end, true)
        Say(count)                                -- these keep all
        store:AddListener("x", a)
        store:AddListener("x", function(value) Say("b" .. value) end)
        store:AddListenerOnce("x", function(value) Say("once" .. value) end)
        store:SetData("x", 1)
        store:RemoveListener("x", a)
        store:SetData("x", 2)
        Say((pcall(store.SetData, store, "x", "text")))
        local rates = StatusListenerServer.Create("rates", "float")
        rates:SetData("x", 1)
        Say(rates:GetData("x"))
        StatusListenerExtensionT.SetData(store, "int", 7)
        Say(table.concat(store:GetDataNames(), " "))
    )"),
                ElementsAre("nil", "21", "once1", "b1", "a1", "b2", "false", "1.0", "int old x"));
}

}  // namespace
}  // namespace game
