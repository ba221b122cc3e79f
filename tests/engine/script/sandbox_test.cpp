#include "engine/script/sandbox.h"

#include <cstdlib>
#include <ctime>
#include <gmock/gmock.h>
#include <optional>
#include <random>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/script/script_value.h"
#include "tests/engine/script/attacks.h"

namespace engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> said;
void Say(const std::string& text) {
    said.push_back(text);
}
void Fail() {
    Throw(ErrorKind::Argument, "refused");
}
// Back into the scripts.
bool CallBack(const std::shared_ptr<ScriptReference>& function) {
    return function && function->Call();
}

Callback<void(int32_t)> kept;
bool Keep(const Callback<void(int32_t)>& function) {
    return std::exchange(kept, function) == function;
}

constexpr ScriptOffer offers[] = {{"Host", "Say", Bound<&Say>},
                                  {"Host", "Fail", Bound<&Fail>},
                                  {"Host", "Keep", Bound<&Keep>},
                                  {"", "CallBack", Bound<&CallBack>}};

struct OfferedSandbox : Sandbox {
    explicit OfferedSandbox(const Limits& limits = {}) : Sandbox(limits) { Offer(offers); }
};

struct SandboxTest : testing::Test {
    SandboxTest() { said.clear(); }
    ~SandboxTest() override { kept = {}; }

    struct OnMainThread {
        OnMainThread() { MainThread::Claim(); }
    };
    const OnMainThread thread;
    const LogCapture log;
    OfferedSandbox sandbox;
};

TEST_F(SandboxTest, ScriptsAndTheHostCallEachOther) {
    EXPECT_TRUE(sandbox.Run(R"(
        Game = {Shop = {}}
        function Game.Shop.Price(item, count) return item.price * count end
        Host.Say(("%s, %d"):format("gold", 3))
        local is_fine, problem = pcall(Host.Fail)
        Host.Say(problem)
        Host.Say(select(2, pcall(Host.Say, {})))
    )",
                            "shop"));
    EXPECT_THAT(said, ElementsAre("gold, 3", testing::HasSubstr("refused"),
                                  testing::HasSubstr("a text is needed, not table")));
    int32_t price = 0;
    const auto ask = [&](const char* name) {
        return sandbox.Enter("price", [&](lua_State* state) {
            if (!Sandbox::Find(state, "Game.Shop", name)) return;
            script::PushList(state, 0);
            script::Push(state, "price");
            script::Push(state, int64_t{7});
            script::SetEntry(state);
            script::Push(state, int64_t{3});
            script::Call(state, 2, 1);
            price = Passed<int32_t>::Read(state, -1);
        });
    };
    EXPECT_TRUE(ask("Missing"));
    EXPECT_EQ(price, 0);
    EXPECT_TRUE(ask("Price"));
    EXPECT_EQ(price, 21);
}

TEST_F(SandboxTest, EqualFunctionsMakeEqualCallbacks) {
    ASSERT_TRUE(sandbox.Run(R"(
        local sum = 0
        local function add(number) sum = sum + number; Host.Say("sum " .. sum) end
        Host.Say(tostring(Host.Keep(add)))
        Host.Say(tostring(Host.Keep(add)))
        Host.Say(tostring(Host.Keep(function(number) add(number) end)))
    )",
                            "callbacks"));
    EXPECT_THAT(said, ElementsAre("false", "true", "false"));
    kept(4);
    std::thread([] { kept(5); }).join();
    EXPECT_EQ(said.back(), "sum 4") << "others don't run scripts";
    MainThread::Pump();
    EXPECT_EQ(said.back(), "sum 9");
}

TEST_F(SandboxTest, FunctionsOutliveTheirScripts) {
    {
        OfferedSandbox other;
        ASSERT_TRUE(other.Run("Host.Keep(function() Host.Say('late') end)", "other"));
        kept(1);
    }
    EXPECT_FALSE(kept.Alive());
    kept(1);
    EXPECT_THAT(said, ElementsAre("late"));
}

// Each is told in the log, and the next call works.
TEST_F(SandboxTest, NoScriptHarmsTheHost) {
    for (const Attack& attack : attacks) {
        SCOPED_TRACE(attack.name);
        OfferedSandbox attacked;
        const size_t known = log.Lines().size();
        const clock_t begin = clock();
        const bool is_fine =
            attacked.Enter("attack", [&](lua_State* state) { RunText(state, attack.script); });
        EXPECT_EQ(is_fine, attack.is_harmless);
        EXPECT_TRUE(attack.is_harmless || log.Lines().size() > known);
        // Of work, where 0.1 are allowed. What hangs would take minutes.
        const double seconds = static_cast<double>(clock() - begin) / CLOCKS_PER_SEC;
        EXPECT_LT(seconds, 20);
        said.clear();
        EXPECT_TRUE(attacked.Run("Host.Say('still here')", "next"));
        EXPECT_THAT(said, ElementsAre("still here"));
        EXPECT_LT(attacked.Memory(), Sandbox::Limits().memory / 10);
    }
}

// What growing one costs is the square of that, at worst, in a single instruction.
TEST_F(SandboxTest, TablesStaySmall) {
    const auto fill = [&](int count) {
        return sandbox.Run(Concat("local t = {} for i = 1, ", count, " do t[i + 0.5] = i end"), "table");
    };
    EXPECT_TRUE(fill(10'000));
    EXPECT_FALSE(fill(40'000));
}

TEST_F(SandboxTest, HasNothingOfTheMachine) {
    for (const char* name : {"io", "os", "package", "debug", "require", "load", "loadfile", "dofile",
                             "collectgarbage", "string.dump", "string.gsub"}) {
        EXPECT_TRUE(sandbox.Run(Concat("assert(", name, " == nil)"), name)) << name;
    }
    EXPECT_FALSE(sandbox.Run("\x1bLua", "compiled"));
}

TEST_F(SandboxTest, ItsLibraryDoesWhatLuasDoes) {
    EXPECT_TRUE(sandbox.Run(R"(
        local list = {3, 1, 2}
        table.insert(list, 5)
        table.insert(list, 1, 4)
        assert(table.concat(list, " ") == "4 3 1 2 5")
        assert(table.remove(list) == 5 and table.remove(list, 1) == 4 and #list == 3)
        assert(table.remove({}) == nil)
        table.sort(list)
        assert(table.concat(list, " ") == "1 2 3")
        table.sort(list, function(a, b) return a > b end)
        assert(table.concat(table.move(list, 1, 2, 2), " ") == "3 3 2")
        assert(select("#", table.unpack({1, nil, 3}, 1, 3)) == 3)

        local first, last = ("a.b.c"):find(".", 3)
        assert(first == 4 and last == 4 and not ("abc"):find("d") and ("abc"):find("", 4) == 4)
        assert(("ab"):rep(3, "-") == "ab-ab-ab" and (""):rep(1 << 60) == "")

        assert(select("#", pcall(function() return 1, nil end)) == 3)
        assert(select(2, xpcall(error, function(text) return text .. "!" end, "no")) == "no!")
        local next_one = coroutine.wrap(function(a)
            local is_fine, b = pcall(coroutine.yield, a + 1)
            return b * 2
        end)
        assert(next_one(1) == 2 and next_one(5) == 10)
        assert(select(2, pcall(next_one)):find("dead"))
    )",
                            "library"));
}

// Texts that were right before a few bytes changed. CHANGED_SCRIPTS says how many, if not a few.
TEST(SandboxUntrusted, ChangedScriptsEnd) {
    MainThread::Claim();
    std::optional<LogCapture> log;
    const char* const wanted = std::getenv("CHANGED_SCRIPTS");
    const int count = wanted ? std::atoi(wanted) : 2000;
    std::mt19937 random(static_cast<uint32_t>(testing::UnitTest::GetInstance()->random_seed()));
    std::unique_ptr<OfferedSandbox> sandbox;
    for (int i = 0; i < count; ++i) {
        if (i % 500 == 0) {
            log.reset();
            log.emplace();
            sandbox.reset();
            sandbox = std::make_unique<OfferedSandbox>(
                Sandbox::Limits{.start = 0.002, .call = 0.002, .memory = 4 << 20});
            said.clear();
        }
        std::string text = attacks[random() % attacks.size()].script;
        for (size_t change = random() % 4 + 1; change > 0 && !text.empty(); --change) {
            const size_t place = random() % text.size();
            const std::string& other = attacks[random() % attacks.size()].script;
            switch (random() % 4) {
                case 0:
                    text[place] = static_cast<char>(random());
                    break;
                case 1:
                    text.erase(place, random() % 8);
                    break;
                case 2:
                    text.insert(place, other.substr(random() % other.size(), random() % 40));
                    break;
                default:
                    text[place] = static_cast<char>(text[place] ^ (1 << random() % 7));
            }
        }
        sandbox->Enter("changed", [&](lua_State* state) { RunText(state, text); });
    }
    kept = {};
    EXPECT_FALSE(sandbox->Running());
}

}  // namespace
}  // namespace engine
