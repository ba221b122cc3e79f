/*
 * Checks how callbacks compare, what they do once their target is gone, and how a signal calls its
 * handlers. Counter is the target: its sum shows which calls arrived, and a Ref can watch it.
 */
#include "engine/core/callback.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/signal.h"

namespace engine {
namespace {

struct Counter : Referable {
    void Add(int amount) { sum += amount; }
    int Sum() const { return sum; }
    int sum = 0;
};

TEST(Callback, FreshTwinsAreEqualAndClosuresOnlyEqualTheirCopies) {
    Counter a, b;
    EXPECT_EQ(Bind<&Counter::Add>(&a), Bind<&Counter::Add>(&a));
    EXPECT_FALSE(Bind<&Counter::Add>(&a) == Bind<&Counter::Add>(&b));

    // Both closures come from the same lambda and do the same, yet they differ; only the copy
    // equals its source.
    const auto make = [] { return Callback<void(int)>([](int) {}); };
    const auto closure = make();
    const auto copy = closure;
    EXPECT_EQ(closure, copy);
    EXPECT_FALSE(closure == make());
}

TEST(Callback, DoesNothingOnceItsTargetIsDestroyed) {
    auto counter = std::make_unique<Counter>();
    counter->sum = 3;
    const auto sum = Bind<&Counter::Sum>(counter.get());
    EXPECT_EQ(sum(), 3);
    counter.reset();
    EXPECT_FALSE(sum.Alive());
    // A dead target gives zero, not the last sum of 3.
    EXPECT_EQ(sum(), 0);

    // The next object in the same place is another one.
    Ref<Counter> old;
    {
        Counter first;
        old = &first;
        EXPECT_TRUE(old);
    }
    Counter second;
    EXPECT_FALSE(old);
    EXPECT_EQ(old, nullptr);
    EXPECT_THROW(old->Add(1), Error);
}

TEST(Signal, WalksASnapshotAndGoesOnAfterAFailure) {
    LogCapture log;
    Signal<int> signal;
    Counter counter;
    // The first Raise still reaches the second handler although this one clears the signal and
    // throws, so the sum becomes 2. The second Raise finds no handlers and adds nothing.
    signal.Add([&](int) {
        signal.Clear();
        throw std::runtime_error("first handler");
    });
    signal.Add(Bind<&Counter::Add>(&counter));
    signal.Raise(2);
    signal.Raise(2);
    EXPECT_EQ(counter.sum, 2);
    EXPECT_EQ(log.Count(LogLevel::Error, "first handler"), 1);

    signal.Add(Bind<&Counter::Add>(&counter));
    signal.Add(Bind<&Counter::Add>(&counter));
    // One Remove is enough after two equal Adds.
    signal.Remove(Bind<&Counter::Add>(&counter));
    EXPECT_EQ(signal.Count(), 0u);
}

}  // namespace
}  // namespace engine
