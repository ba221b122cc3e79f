#include "base/state_table.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace tolvi {

bool StateTable::IsState(std::string_view name) const {
    const NamedState* current = current_;
    return current && current->StateName() == name;
}

void StateTable::RegisterState(std::unique_ptr<NamedState> state) {
    if (!Find(state->StateName())) states_.push_back(std::move(state));
}

void StateTable::Ask(std::string_view name, const StateData* data, Rules rules) {
    NamedState* const asked = Find(name);
    if (rules == Rules::Apply) {
        const NamedState* current = current_;
        if (!asked || asked == current) return;
        if (current && current->Priority() > asked->Priority()) return;
    }
    if (!asked) engine::Throw(engine::ErrorKind::KeyNotFound, engine::Concat("no state ", name));
    next_ = asked;
    last_ = current_;
    if (data) {
        asked->InitWith(*data);
    } else {
        asked->Init();
    }
}

void StateTable::Step() {
    if (next_) {
        // A failure must not hold the machine in a state that it has left.
        if (NamedState* left = current_) engine::Guard(left->StateName(), [&] { left->Exit(); });
        // Exit may have asked for another one.
        current_ = std::exchange(next_, nullptr);
        engine::LogDebug("from ", NameOf(last_), " to ", NameOf(current_));
        if (NamedState* entered = current_) entered->Enter();
    }
    if (NamedState* current = current_) current->Update();
}

void StateTable::End() {
    if (NamedState* current = current_) engine::Guard(current->StateName(), [&] { current->Exit(); });
    current_ = nullptr;
    next_ = nullptr;
    last_ = nullptr;
    if (std::exchange(ended_, true)) return;
    for (const auto& state : states_) engine::Guard(state->StateName(), [&] { state->Clear(); });
}

const std::string& StateTable::NameOf(const NamedState* state) {
    static const std::string& empty = *new std::string("empty");
    return state ? state->StateName() : empty;
}

NamedState* StateTable::Find(std::string_view name) const {
    if (ended_) return nullptr;
    for (const auto& state : states_) {
        if (state->StateName() == name) return state.get();
    }
    return nullptr;
}

}  // namespace tolvi
