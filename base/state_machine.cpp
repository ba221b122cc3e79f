#include "base/state_machine.h"

#include <optional>

#include "base/utils.h"
#include "engine/core/main_thread.h"

namespace tolvi {

void StateMachine::OnCreate() {
    sm_id_ = Utils::GuidTo16String();
    OnInit();
    OnRegister();
}

void StateMachine::OnStep() {
    if (!is_pause_) Step();
}

void StateMachine::Ask(std::string_view name, const StateData* data, Rules rules) {
    if (engine::MainThread::IsCurrent()) {
        StateTable::Ask(name, data, rules);
        return;
    }
    engine::MainThread::Post([self = engine::Ref<StateMachine>(this), name = std::string(name),
                              data = data ? std::optional(*data) : std::nullopt, rules] {
        if (self) self->StateTable::Ask(name, data ? &*data : nullptr, rules);
    });
}

}  // namespace tolvi
