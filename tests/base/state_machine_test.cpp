/*
 * Runs a state machine inside a scene and compares the order of its hooks with a written trace. A
 * request for a state is noted first and carried out in a later frame, whether it comes from a
 * state's own Update, an event or another thread. Hooks append to one shared string, which each
 * check takes and empties, so a check sees just what has run since the one before.
 */
#include "base/state_machine.h"

#include <gtest/gtest.h>
#include <thread>

#include "base/game_event_manager.h"
#include "engine/core/log.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"

namespace tolvi {
namespace {

using engine::Bind;

// Has no lock: hooks are expected to run inside frames on the test's thread, even when another
// thread asked for the state.
std::string done;  // which hooks have run
std::string Take() {
    return std::exchange(done, "");
}

struct GameState : BasicState {
    using BasicState::BasicState;
    // Reads the first value given to SetState, so 5 becomes "room5". The trace shows it running
    // before the old state's Exit, and not at all for a state requested without values.
    void InitWith(const StateData& data) override { done += "room" + std::to_string(data.Get<int>(0)) + " "; }
    void Enter() override { done += "+" + StateName() + " "; }
    void Exit() override { done += "-" + StateName() + " "; }
    void Clear() override { done += "clear "; }
};

// Leaves as soon as it has begun.
struct LogoState : GameState {
    using GameState::GameState;
    // Update runs in the same frame as Enter, but the switch waits for the next one. After the
    // first frame LOGIN is therefore the next state and has not been entered.
    void Update() override { self.SetState("GAME_STATE_LOGIN"); }
};

struct BrokenState : GameState {
    using GameState::GameState;
    void Update() override { throw std::runtime_error("broken update"); }
};

// The application's object: it switches states by itself, by events and on behalf of other threads.
struct Game : StateMachine {
    void OnRegister() override {
        RegisterState(std::make_unique<LogoState>("GAME_STATE_LOGO", *this, 0));
        RegisterState(std::make_unique<GameState>("GAME_STATE_LOGIN", *this, 0));
        RegisterState(std::make_unique<GameState>("GAME_STATE_MAIN", *this, 0));
        RegisterState(std::make_unique<BrokenState>("GAME_STATE_ROOM", *this, 0));
        GameEventManager::Instance().RegisterEvent("SET_GAME_STATE", Bind<&Game::OnSetState>(this));
        GameEventManager::Instance().RegisterEvent("SET_GAME_STATE_PARAM",
                                                   Bind<&Game::OnSetStateParam>(this));
        SetState("GAME_STATE_LOGO");
    }
    // Events queued by DispatchEventASync reach the game here, so they need a frame that contains
    // a fixed step.
    void OnFixedStep() override { GameEventManager::Instance().MainThreadUpdate(); }

    void OnSetState(const std::string& name) { SetState(name); }
    void OnSetStateParam(const std::string& name, int value) { SetState(name, value); }
};

TEST(ApplicationThreads, WalksThroughItsStates) {
    engine::LogCapture log;
    const engine::WorldScope world(std::make_shared<engine::World>());
    engine::Runtime runtime;
    Game& game = engine::SceneObject::Make("game").Add<Game>();
    GameEventManager& events = GameEventManager::Instance();

    runtime.Frame();
    EXPECT_EQ(Take(), "+GAME_STATE_LOGO ");
    EXPECT_EQ(game.NextStateName(), "GAME_STATE_LOGIN");
    runtime.Frame();
    EXPECT_EQ(Take(), "-GAME_STATE_LOGO +GAME_STATE_LOGIN ");
    EXPECT_EQ(game.LastStateName(), "GAME_STATE_LOGO");

    // While it is paused, a request waits.
    game.Pause();
    events.DispatchEvent("SET_GAME_STATE", "GAME_STATE_MAIN");
    runtime.Frame();
    EXPECT_EQ(Take(), "");
    game.Resume();
    runtime.Frame();
    EXPECT_EQ(Take(), "-GAME_STATE_LOGIN +GAME_STATE_MAIN ");

    // From another thread, directly and by a queued event.
    std::thread([&] { game.SetState("GAME_STATE_ROOM", 5); }).join();
    EXPECT_EQ(Take(), "");
    runtime.Frame();
    EXPECT_EQ(Take(), "room5 -GAME_STATE_MAIN +GAME_STATE_ROOM ");
    runtime.Frame();
    // One error for the frame that entered the state and one for the frame after it. A throwing
    // Update neither ends the frame nor the state.
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "broken update"), 2);
    std::thread([&, world = engine::World::Share()] {
        // The new thread enters the test's world before it asks for Instance, to reach the manager
        // the game is registered with.
        const engine::WorldScope scope(world);
        GameEventManager::Instance().DispatchEventASync("SET_GAME_STATE", "GAME_STATE_MAIN");
    }).join();
    // The fixed step and the switch both come before Update in this frame: the broken state adds
    // no third error, as the count at the end confirms.
    runtime.Frame(0.02);
    EXPECT_EQ(Take(), "-GAME_STATE_ROOM +GAME_STATE_MAIN ");

    game.Object().Destroy();
    runtime.Frame();
    // The current state exits first, then all four registered states are cleared, including those
    // not active.
    EXPECT_EQ(Take(), "-GAME_STATE_MAIN clear clear clear clear ");
    // The game is gone but had registered for this event. Dispatching it now must neither reach
    // the game nor log another error.
    events.DispatchEvent("SET_GAME_STATE", "GAME_STATE_LOGIN");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
}

}  // namespace
}  // namespace tolvi
