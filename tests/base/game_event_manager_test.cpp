/*
 * Checks how events travel by name from raiser to handler. DispatchEvent calls the handlers at
 * once in the caller's thread and lets their exceptions out, while DispatchEventASync copies the
 * arguments and leaves the call to MainThreadUpdate, which logs exceptions and goes on. Handlers
 * are picked by the name and the argument types together. The tests also cover handlers that
 * change the list, die or come from another thread.
 */
#include "base/game_event_manager.h"

#include <gtest/gtest.h>
#include <memory>
#include <stdexcept>
#include <thread>

#include "base/trace.h"
#include "engine/core/log.h"
#include "engine/math/fixed_vector.h"

namespace tolvi {
namespace {

using engine::Bind;
using engine::Callback;

// Counts its copies, so a handler can tell whether it got the original (0) or a copy made on the
// way. With a copy constructor declared there is no move that could hide one.
struct BattleResult {
    std::string winner;
    int copies = 0;

    explicit BattleResult(std::string winner) : winner(std::move(winner)) {}
    BattleResult(const BattleResult& other) : winner(other.winner), copies(other.copies + 1) {}
};

// Writes down what it hears.
struct Listener : engine::Referable {
    explicit Listener(std::string& heard) : heard(heard) {}

    void OnNothing() { heard += "nothing "; }
    void OnInt(int value) { heard += "int" + std::to_string(value) + " "; }
    void OnLong(int64_t value) { heard += "long" + std::to_string(value) + " "; }
    void OnText(const std::string& text) { heard += text + " "; }
    void OnTextView(std::string_view text) { heard += std::string(text) + "! "; }
    void OnMany(int, bool, engine::FixedVec3 position, engine::Fixed) {
        heard += "many" + position.y.ToText() + " ";
    }
    // Writes the number of copies behind the winner: "red0" for a direct call, "red1" for a queued
    // one.
    void OnResult(In<BattleResult> result) { heard += result->winner + std::to_string(result->copies) + " "; }
    void OnResultByValue(const BattleResult&) { heard += "by value "; }

    std::string& heard;
};

class GameEventManagerTest : public ::testing::Test {
  protected:
    // Declared before the listener, which holds a reference to it, so it is also destroyed after
    // it.
    std::string heard;
    // Held by pointer so that a test can destroy the listener while its handlers are still
    // registered.
    std::unique_ptr<Listener> listener = std::make_unique<Listener>(heard);
    Listener* self = listener.get();
    GameEventManager events;
};

TEST_F(GameEventManagerTest, ReachesExactlyTheHandlersOfTheSameArguments) {
    events.RegisterEvent("A", Bind<&Listener::OnNothing>(self));
    events.RegisterEvent("A", Bind<&Listener::OnLong>(self));
    events.RegisterEvent("A", Bind<&Listener::OnResult>(self));
    events.RegisterEvent("A", Bind<&Listener::OnMany>(self));
    events.RegisterEvent("TEXT", Bind<&Listener::OnText>(self));
    events.RegisterEvent("TEXT", Bind<&Listener::OnTextView>(self));

    const BattleResult result("red");
    const std::string text = "text";
    // Each row raises one event and names what must be heard. An int doesn't reach the int64_t
    // handler, and a value without In doesn't reach the one that takes In; both pass in silence.
    // Texts reach both text handlers in whatever form they are given.
    const struct {
        std::function<void()> raise;
        const char* heard;
    } cases[] = {
        {[&] { events.DispatchEvent("A"); }, "nothing "},
        {[&] { events.DispatchEvent("A", 5); }, ""},
        {[&] { events.DispatchEvent("A", int64_t{5}); }, "long5 "},
        {[&] { events.DispatchEvent("A", In(result)); }, "red0 "},
        {[&] { events.DispatchEvent("A", result); }, ""},
        {[&] {
             events.DispatchEvent("A", 1, true, engine::FixedVec3{1, 2, 3}, engine::Fixed(4));
         },
         "many2 "},
        {[&] { events.DispatchEvent("B"); }, ""},
        {[&] { events.DispatchEvent("TEXT", "literal"); }, "literal literal! "},
        {[&] { events.DispatchEvent("TEXT", text); }, "text text! "},
        {[&] { events.DispatchEvent("TEXT", std::string_view(text)); }, "text text! "},
    };
    for (const auto& row : cases) {
        heard.clear();
        row.raise();
        EXPECT_EQ(heard, row.heard);
        heard.clear();
    }

    // One list of types for each kind.
    EXPECT_THROW(events.RegisterEvent("A", Bind<&Listener::OnInt>(self)), engine::Error);
    EXPECT_THROW(events.UnRegisterEvent("A", Bind<&Listener::OnText>(self)), engine::Error);
}

TEST_F(GameEventManagerTest, RemovesTheLatestTwinAndSkipsTheDead) {
    events.RegisterEvent("A", Bind<&Listener::OnInt>(self));
    events.RegisterEvent("A", Callback<void(int)>([&](int) { heard += "closure "; }));
    events.RegisterEvent("A", Bind<&Listener::OnInt>(self));
    // Takes away the later of the two equal handlers. Had the first one gone, the order would be
    // "closure int1".
    events.UnRegisterEvent("A", Bind<&Listener::OnInt>(self));
    events.DispatchEvent("A", 1);
    EXPECT_EQ(heard, "int1 closure ");

    // The handler stays registered, but its Referable target is gone, so the dispatch passes over
    // it and still reaches the closure.
    listener.reset();
    events.DispatchEvent("A", 2);
    EXPECT_EQ(heard, "int1 closure closure ");
}

TEST_F(GameEventManagerTest, HandlersMayChangeTheListTheyAreCalledFrom) {
    const auto second = Callback<void()>([&] { heard += "second "; });
    // A dispatch works through the handlers it found at its start: the second is still called
    // although it was just removed, and the new one waits for the next dispatch. In that next
    // dispatch OnNothing is added again, but only the earlier one is heard.
    events.RegisterEvent("A", Callback<void()>([&] {
                             heard += "first ";
                             events.UnRegisterEvent("A", second);
                             events.RegisterEvent("A", Bind<&Listener::OnNothing>(self));
                         }));
    events.RegisterEvent("A", second);
    events.DispatchEvent("A");
    EXPECT_EQ(heard, "first second ");
    heard.clear();
    events.DispatchEvent("A");
    EXPECT_EQ(heard, "first nothing ");
}

TEST_F(GameEventManagerTest, QueuedEventsKeepTheirValuesAndFindTheirHandlersInThePump) {
    BattleResult result("red");
    std::string text = "a text that does not fit into the string itself";
    events.DispatchEventASync("A_NAME_OF_MORE_THAN_FIFTEEN_CHARACTERS", In(result));
    events.DispatchEventASync("TEXT", text);
    // Changed after queueing to show that the queue has its own values: the handler must still
    // hear "red" and the full text.
    result.winner = "blue";
    text.clear();
    // Registered only after the event was queued; handlers are looked up when the pump delivers
    // it.
    events.RegisterEvent("A_NAME_OF_MORE_THAN_FIFTEEN_CHARACTERS", Bind<&Listener::OnResult>(self));
    events.RegisterEvent("TEXT", Bind<&Listener::OnText>(self));
    // Queues another event from inside the pump and then throws. The same MainThreadUpdate must
    // still deliver "LATER", hence the "int3" at the end.
    events.RegisterEvent("TEXT", Callback<void(const std::string&)>([&](const std::string&) {
                             events.DispatchEventASync("LATER", 3);
                             throw std::runtime_error("broken handler");
                         }));
    events.RegisterEvent("LATER", Bind<&Listener::OnInt>(self));
    EXPECT_EQ(heard, "");

    engine::LogCapture log;
    events.MainThreadUpdate();
    EXPECT_EQ(heard, "red1 a text that does not fit into the string itself int3 ");
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "broken handler"), 1);
    // Without the queue there is no catch in between: the raiser gets the handler's exception
    // itself.
    EXPECT_THROW(events.DispatchEvent("TEXT", ""), std::runtime_error);
}

TEST_F(GameEventManagerTest, KeepsNothingOfAnEventWhoseArgumentsCannotBeCopied) {
    struct Unique {
        Unique() = default;
        Unique(const Unique&) { throw std::runtime_error("there is only one"); }
    };
    const auto first = std::make_shared<int>(1);
    EXPECT_THROW(events.DispatchEventASync("QUEUED", first, Unique()), std::runtime_error);
    // Back to one owner: a copy of the pointer made before Unique threw must have been released
    // again.
    EXPECT_EQ(first.use_count(), 1);
}

// One thread raises and queues while this one registers, unregisters and pumps. No direct event
// may miss the steady handler, and the queued ones must arrive complete and in order.
TEST(GameEventManagerThreads, DispatchesWhileOthersRegister) {
    GameEventManager events;
    std::atomic<int> heard{0};
    std::atomic<bool> done{false};
    const auto count = Callback<void(int)>([&](int value) { heard += value; });
    events.RegisterEvent("A", count);
    std::thread raiser([&] {
        for (int i = 0; i < 5000; ++i) {
            events.DispatchEvent("A", 1);
            events.DispatchEventASync("QUEUED", i);
            // Comes between dispatches, when this thread is not walking a list of handlers.
            if (i % 100 == 0) engine::DeferredFree::Rest();
        }
        done = true;
    });
    int next = 0;
    // Runs only in the pump, and so in this thread alone, which is why next can be a plain int.
    const auto check_order = Callback<void(int)>([&](int value) { EXPECT_EQ(value, next++); });
    events.RegisterEvent("QUEUED", check_order);
    const auto other = Callback<void(int)>([](int) {});
    while (!done) {
        // Changes the list under the raiser again and again. The count handler was there before
        // and stays, so it must hear all 5000.
        events.RegisterEvent("A", other);
        events.UnRegisterEvent("A", other);
        events.MainThreadUpdate();
        engine::DeferredFree::Rest();
    }
    raiser.join();
    // Delivers what was queued after the loop's last pump; the raiser has ended, so nothing more
    // can follow.
    events.MainThreadUpdate();
    EXPECT_EQ(heard, 5000);
    EXPECT_EQ(next, 5000);
}

TEST_F(GameEventManagerTest, TracesTellArgumentsAndHowManyHear) {
    events.RegisterEvent("A", Bind<&Listener::OnInt>(self));
    const engine::LogCapture log;
    Trace::Choose("events");
    events.DispatchEvent("A", 3);
    events.DispatchEvent("B", "text", true, engine::FixedVec3(), 0.5F);
    // Switches the trace off again, so the dispatch below leaves no third line.
    Trace::events = false;
    events.DispatchEvent("A", 4);
    ASSERT_EQ(log.Lines().size(), 2u);
    EXPECT_EQ(log.Lines()[0].message, "A(3), heard by 1");
    // An event that nobody hears is traced as well, and a type without a text form, such as the
    // vector, appears as three dots.
    EXPECT_EQ(log.Lines()[1].message, "B(text, true, ..., 0.5), heard by 0");
}

}  // namespace
}  // namespace tolvi
