#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/lazy_state_machine.h"
#include "battle/loop/short_name.h"
#include "battle/loop/state_digest.h"
#include "engine/core/callback.h"
#include "engine/core/ref.h"

namespace game {

// A state of one of a raid's machines. All have the same priority: the latest request wins.
class RaidState : public tolvi::LazyBasicState {
  public:
    using LazyBasicState::LazyBasicState;

    // Tells the screens how things stand: when the state begins, and again for who comes late. They bear
    // hearing it twice.
    virtual void Show() const {}
    // A player of this room has left. Every client hears of it in the same frame.
    virtual void QuitGame(int32_t /*session_id*/) {}
    // For tests: what it decides by, besides the fields of its machine.
    virtual void AddTo(StateDigest& /*digest*/) const {}

  protected:
    virtual void OnEnter() {}
    virtual void OnExit() {}

    // Until the state is left, or the machine ends.
    template <class Event, class Handler>
    void Hear(const Event& event, const Handler& handler) {
        event.Listen(handler);
        heard_.push_back([event, handler] { event.Ignore(handler); });
    }

  private:
    void Enter() final;
    void Exit() final;

    std::vector<std::function<void()>> heard_;
};

// One that works on the fields of its machine.
template <class Machine>
class RaidStateOf : public RaidState {
  public:
    RaidStateOf(std::string name, tolvi::LazyStateMachine& machine, int32_t priority)
        : RaidState(std::move(name), machine, priority), raid_in_game_vo(static_cast<Machine&>(machine)) {}

  protected:
    Machine& raid_in_game_vo;
};

// What both machines of a phase have in common: that of the room's own fight (RaidBasicVO), and that of what
// all rooms decide together (RaidSyncBasicVO).
class RaidMachine : public tolvi::LazyStateMachine, public engine::Referable {
  public:
    void Show() const;

  protected:
    template <class State>
    void Register(std::string_view name) {
        constexpr int32_t priority = 100;
        RegisterState(std::make_unique<State>(std::string(name), *this, priority));
    }
    RaidState* CurrentState() const { return GetCurrentState<RaidState>(); }
    void AddStateTo(StateDigest& digest) const;
};

}  // namespace game
