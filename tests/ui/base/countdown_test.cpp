#include "ui/base/countdown.h"

#include "engine/core/text.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using engine::Concat;

class CountdownTest : public ScreenTest {
  protected:
    CountdownTest() {
        countdown->share = bar;
        countdown->ended = Bind<&CountdownTest::End>(this);
    }
    ~CountdownTest() override { now = started; }

    void End() { ++ends; }
    std::string Shown() const { return text.Active() ? text->Value() : ""; }

    const int64_t started = now;
    int ends = 0;
    Widget<Text> text = Put<Text>(root, "time", {0, 0, 100, 20});
    Widget<ProgressBar> bar = Put<ProgressBar>(root, "bar", {0, 20, 100, 10});
    Widget<Countdown> countdown = Countdown::On(text);
};

TEST_F(CountdownTest, CountsDown) {
    const struct {
        double seconds;
        std::string shown;
        float share;
        int ends;
    } steps[] = {
        {0, "00:04", 1, 0},         {0.5, "00:04", 0.875f, 0}, {1.75, "00:02", 0.4375f, 0},
        {1.5, "00:01", 0.0625f, 0}, {0.5, "", 0, 1},           {9, "", 0, 1},
    };
    countdown->For(4);
    for (const auto& step : steps) {
        runtime.Frame(step.seconds);
        EXPECT_EQ(Shown(), step.shown);
        EXPECT_FLOAT_EQ(bar->Value(), step.share);
        EXPECT_EQ(ends, step.ends);
    }
}

TEST_F(CountdownTest, FollowsTheClockOfTheServer) {
    const struct {
        int64_t later;   // ms, of the server
        double seconds;  // of frames
        std::string shown;
    } cases[] = {
        {0, 0, "00:30"},
        {10'000, 0.5, "00:20"},       // the device slept
        {-3'600'000, 10.5, "00:20"},  // the clock was set back
        {-3'600'000, 30.5, ""},       // and it ends all the same
        {40'000, 0.1, ""},
    };
    for (const auto& c : cases) {
        now = started;
        countdown->Until(now + 30'000, 60);
        EXPECT_FLOAT_EQ(bar->Value(), 0.5f);
        now += c.later;
        runtime.Frame(c.seconds);
        EXPECT_EQ(Shown(), c.shown) << c.later;
    }
}

TEST_F(CountdownTest, TellsHowLongSomebodyHasBeenWaiting) {
    countdown->text = [](int64_t seconds) { return Concat("waits ", seconds); };
    countdown->Since(now);
    runtime.Frame();
    EXPECT_EQ(Shown(), "waits 0");
    runtime.Frame(75.5);
    EXPECT_EQ(Shown(), "waits 75");
    EXPECT_EQ(ends, 0);
}

TEST_F(CountdownTest, EndsWhenItsSeenAgain) {
    countdown->For(2);
    root.SetActive(false);
    runtime.Frame(5);
    EXPECT_EQ(ends, 0);
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(ends, 1);
}

TEST_F(CountdownTest, BeginsAnewFromItsEnd) {
    countdown->ended = [this] {
        if (++ends < 3) countdown->For(1);
    };
    countdown->Until(now - 1);  // over already
    for (int frame = 0; frame < 5; ++frame) runtime.Frame(1.5);
    EXPECT_EQ(ends, 3);

    countdown->For(1);
    countdown->Stop();
    EXPECT_EQ(Shown(), "");
    runtime.Frame(2);
    EXPECT_EQ(ends, 3);
}

TEST_F(CountdownTest, ForgivesAMissingText) {
    const auto none = Countdown::On(Widget<Text>());
    none->ended = countdown->ended;
    none->For(0);
    none->Stop();
    runtime.Frame(1);
    EXPECT_EQ(ends, 0);
}

}  // namespace
}  // namespace game
