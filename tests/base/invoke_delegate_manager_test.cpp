/*
 * Queues actions with a delay and steps frames by hand to see when they run.
 */
#include "base/invoke_delegate_manager.h"

#include <gtest/gtest.h>

#include "engine/scene/runtime.h"

namespace tolvi {
namespace {

using engine::Callback;

TEST(InvokeDelegateManager, RunsActionsLaterInTheTimeOfTheGame) {
    engine::Runtime runtime;
    std::string done;
    InvokeDelegateManager& manager = InvokeDelegateManager::Instance();
    const auto write = Callback<void(const std::string&)>([&](const std::string& text) { done += text; });
    manager.InvokeDelegate(write, -1, "now ");
    manager.InvokeDelegate([&] { done += "later "; }, 0.5f);
    // A null action is accepted and leaves no trace in done.
    manager.InvokeDelegate(nullptr, 0);
    // Even a negative delay waits for the next frame.
    EXPECT_EQ(done, "");
    runtime.Frame(0.1);
    EXPECT_EQ(done, "now ");
    runtime.SetTimeScale(0);
    // With a time scale of 0, five seconds are not enough for the 0.5 second delay.
    runtime.Frame(5);
    EXPECT_EQ(done, "now ");
    runtime.SetTimeScale(1);
    runtime.Frame(1);
    EXPECT_EQ(done, "now later ");

    manager.InvokeDelegate(write, 0, "never ");
    manager.Clear();
    runtime.Frame();
    EXPECT_EQ(done, "now later ");
}

}  // namespace
}  // namespace tolvi
