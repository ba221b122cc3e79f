#pragma once

#include <cstdint>

#include "base/cell.h"
#include "base/state_table.h"

namespace tolvi {

class LazyStateMachine;

class LazyBasicState : public NamedState {
  public:
    LazyBasicState(std::string name, LazyStateMachine& self, int32_t priority)
        : NamedState(std::move(name), priority), self(self) {}

  protected:
    LazyStateMachine& self;
};

// A state machine of the battle: its owner steps it. Made with Make(), so that OnRegister reaches the class
// that overrides it:
//
//     void BasicHero::OnRegister() {
//         RegisterState(std::make_unique<HeroStateStand>("HERO_STATE_STAND", *this, 100));
//         SetState("HERO_STATE_STAND");
//     }
class LazyStateMachine : public StateTable {
  public:
    void Construct(int32_t smid);
    virtual void Update() { Step(); }
    // Ends the machine: it does nothing any more.
    virtual void Clear();

    // The owner's id in the battle, -1 after Clear.
    int32_t SMID() const { return sm_id_; }

  protected:
    virtual void OnInit() {}
    // Registers the states and asks for the first one.
    virtual void OnRegister() = 0;

  private:
    Cell<int32_t> sm_id_ = -1;
};

}  // namespace tolvi
