/*
 * Drives a state machine step by step and compares the hooks that ran with an expected text. Hero
 * registers three RecordedState objects, which append their hook names to Hero's done, and Take
 * hands that text over and empties it. SetState prepares the new state at once, but the exit and
 * enter hooks wait for the next Update. The last test checks the counters that hand out ids.
 */
#include "base/lazy_state_machine.h"

#include <gmock/gmock.h>

#include "base/lazy_state_machine_guid_utils.h"
#include "base/make.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace tolvi {
namespace {

// Writes down which hooks run.
struct RecordedState : LazyBasicState {
    // The parameter done is the string of the owning Hero; the member binds to it by reference, so
    // the states write one common history.
    RecordedState(std::string name, LazyStateMachine& self, int32_t priority, std::string& done)
        : LazyBasicState(std::move(name), self, priority), done(done) {}

    void Write(const char* hook) { done += StateName() + "." + hook + " "; }
    void Init() override { Write("init"); }
    void InitWith(const StateData& data) override {
        Write(("init" + std::to_string(data.Get<int>(0))).c_str());
    }
    void Enter() override { Write("enter"); }
    void Exit() override {
        Write("exit");
        // The name is taken out before the request, so a later exit does not repeat it. The
        // request comes before the throw so that it stands even when the exit fails.
        if (!next_on_exit.empty()) self.SetState(std::exchange(next_on_exit, ""));
        if (fails_on_exit) throw std::runtime_error("cannot leave");
    }
    void Update() override { Write("update"); }
    void Clear() override { Write("clear"); }

    std::string& done;
    std::string next_on_exit;
    bool fails_on_exit = false;
};

struct Hero : LazyStateMachine {
    // Runs inside the first Update rather than in Make, which is why the state is still empty
    // before it. The stand requested here is entered in that same Update.
    void OnRegister() override {
        done += "register" + std::to_string(SMID()) + " ";
        for (const auto& [name, priority] : {std::pair("stand", 100), {"attack", 100}, {"freeze", 999}}) {
            RegisterState(std::make_unique<RecordedState>(name, *this, priority, done));
        }
        SetState("stand");
    }
    std::string Take() { return std::exchange(done, ""); }
    RecordedState& State(const char* name) { return *GetState<RecordedState>(name); }

    std::string done;
};

TEST(LazyStateMachine, SwitchesInItsNextStep) {
    const auto hero = Make<Hero>(7);
    EXPECT_EQ(hero->CurrentStateName(), "empty");
    hero->Update();
    EXPECT_EQ(hero->Take(), "register7 stand.init stand.enter stand.update ");

    // Both are prepared, the latest enters. A state that runs already is not asked again.
    hero->SetState("attack");
    hero->SetState("freeze", {3});
    hero->SetState("stand");
    // An unknown name is ignored here, while ForceSetState throws for it.
    hero->SetState("unknown");
    hero->Update();
    EXPECT_EQ(hero->Take(), "attack.init freeze.init3 stand.exit freeze.enter freeze.update ");

    // Only force gets past a higher priority.
    hero->SetState("attack");
    // attack has 100 against the 999 of freeze, so it is refused and not even its init runs.
    hero->Update();
    EXPECT_TRUE(hero->IsState("freeze"));
    hero->ForceSetState("stand");
    EXPECT_THROW(hero->ForceSetState("unknown"), engine::Error);
    hero->Update();
    EXPECT_EQ(hero->Take(), "freeze.update stand.init freeze.exit stand.enter stand.update ");
}

TEST(LazyStateMachine, ARequestInsideExitWinsAndAFailedExitLeaves) {
    engine::LogCapture log;
    const auto hero = Make<Hero>(7);
    hero->Update();
    hero->State("stand").next_on_exit = "freeze";
    hero->State("stand").fails_on_exit = true;
    hero->SetState("attack");
    // Drops the attack.init that the request has written already.
    hero->Take();
    hero->Update();
    EXPECT_EQ(hero->Take(), "stand.exit freeze.init freeze.enter freeze.update ");
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "cannot leave"), 1);
}

TEST(LazyStateMachine, ClearsEveryStateOnceAndIsSilentAfterwards) {
    const auto hero = Make<Hero>(7);
    hero->Update();
    hero->SetState("attack");
    hero->Take();
    hero->Clear();
    // attack was prepared but not entered, so it gets a clear and no exit.
    EXPECT_EQ(hero->Take(), "stand.exit stand.clear attack.clear freeze.clear ");
    hero->SetState("stand");
    hero->Update();
    hero->Clear();
    EXPECT_EQ(hero->Take(), "");
    EXPECT_EQ(hero->SMID(), -1);
    EXPECT_EQ(hero->GetState<RecordedState>("stand"), nullptr);
}

TEST(LazyStateMachineGuidUtils, CountsOverAllAndByCategory) {
    const engine::WorldScope battle(std::make_shared<engine::World>());
    EXPECT_EQ(LazyStateMachineGuidUtils::GetGUID(GUID_TYPE_DEFINE::GUID_TYPE_INSTANTIATE_ENEMY), 1);
    EXPECT_EQ(LazyStateMachineGuidUtils::GetGUID(GUID_TYPE_DEFINE::GUID_TYPE_PLAYER), 2);
    EXPECT_THROW(LazyStateMachineGuidUtils::GetGUID(10), engine::Error);
    // The refused type 10 used up no number.
    EXPECT_EQ(LazyStateMachineGuidUtils::CurrentGuid(), 2);
    EXPECT_THAT(LazyStateMachineGuidUtils::CurrentTypeSave(),
                ::testing::ElementsAre(0, 0, 1, 0, 0, 0, 0, 0, 0, 1));
    LazyStateMachineGuidUtils::Clear();
    EXPECT_EQ(LazyStateMachineGuidUtils::GetGUID(0), 1);
}

}  // namespace
}  // namespace tolvi
