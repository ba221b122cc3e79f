#pragma once

#include <cstdint>
#include <string>

#include "base/state_table.h"
#include "engine/scene/component.h"

namespace tolvi {

class StateMachine;

class BasicState : public NamedState {
  public:
    BasicState(std::string name, StateMachine& self, int32_t priority)
        : NamedState(std::move(name), priority), self(self) {}

    // Called by the owner of the machine, while this state runs.
    virtual void FixedUpdate() {}

  protected:
    StateMachine& self;
};

// A state machine that lives in a scene and steps once a frame. Requests from other threads reach it in a
// later frame.
class StateMachine : public engine::Component, public StateTable {
  public:
    void OnCreate() override;
    void OnStep() override;
    void OnDestroy() override { End(); }

    BasicState* CurrentState() const { return static_cast<BasicState*>(Current()); }
    BasicState* NextState() const { return static_cast<BasicState*>(Next()); }
    BasicState* LastState() const { return static_cast<BasicState*>(Last()); }
    const std::string& NextStateName() const { return NameOf(Next()); }
    const std::string& LastStateName() const { return NameOf(Last()); }

    // While paused, requests wait.
    void Pause() { is_pause_ = true; }
    void Resume() { is_pause_ = false; }
    bool IsPause() const { return is_pause_; }

    const std::string& SMID() const { return sm_id_; }
    void SetSMID(std::string id) { sm_id_ = std::move(id); }

  protected:
    virtual void OnInit() {}
    // Registers the states, and may ask for the first one.
    virtual void OnRegister() = 0;
    void RegisterState(std::unique_ptr<BasicState> state) { StateTable::RegisterState(std::move(state)); }

  private:
    void Ask(std::string_view name, const StateData* data, Rules rules) override;

    bool is_pause_ = false;
    std::string sm_id_ = "empty";
};

}  // namespace tolvi
