#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/event_arguments.h"
#include "engine/core/error.h"

namespace tolvi {

// What a state is asked for with: machine.SetState("GAME_STATE_ROOM", {room_id, "name"}). Types count
// exactly, as those of event arguments do.
class StateData {
  public:
    template <class... T>
    StateData(const T&... values) : values_(detail::ValuesOf(detail::AsEventArgument(values)...)) {}

    int Count() const { return values_.Values().signature.count; }
    // Throws when there is no value at the index, or one of another type.
    template <class T>
    decltype(auto) Get(int index) const {
        using Value = detail::EventParameter<T>;
        if (index < 0 || index >= Count()) {
            engine::Throw(engine::ErrorKind::OutOfRange, "argument of a state");
        }
        const detail::EventValues kept = values_.Values();
        if (kept.signature.types[index] != &detail::event_type<typename Value::Argument>) {
            engine::Throw(engine::ErrorKind::TypeMismatch, "argument of a state");
        }
        return Value::From(kept.values[index]);
    }

  private:
    const detail::KeptArguments values_;
};

// One state of a machine, with the hooks that the machine runs.
class NamedState {
  public:
    NamedState(std::string name, int32_t priority) : state_name_(std::move(name)), priority_(priority) {}
    virtual ~NamedState() = default;
    NamedState(const NamedState&) = delete;
    NamedState& operator=(const NamedState&) = delete;

    const std::string& StateName() const { return state_name_; }
    int32_t Priority() const { return priority_; }

  protected:
    friend class StateTable;

    // It has been asked for, inside the call that does so. It may never enter.
    virtual void Init() {}
    virtual void InitWith(const StateData&) {}
    virtual void Enter() {}
    virtual void Exit() {}
    virtual void Update() {}
    // The machine ends.
    virtual void Clear() {}

  private:
    const std::string state_name_;
    const int32_t priority_;
};

// The states of a machine, of which one runs. A change is asked for by name and happens in the machine's next
// step; the latest request wins. It belongs to one thread, but any may ask which state runs.
class StateTable {
  public:
    // Does nothing when the state is unknown or runs already, or when the running one has a higher priority.
    void SetState(std::string_view name) { Ask(name, nullptr, Rules::Apply); }
    void SetState(std::string_view name, const StateData& data) { Ask(name, &data, Rules::Apply); }
    // Whatever runs. Throws when the state is unknown.
    void ForceSetState(std::string_view name) { Ask(name, nullptr, Rules::Ignore); }
    void ForceSetState(std::string_view name, const StateData& data) { Ask(name, &data, Rules::Ignore); }

    bool IsState(std::string_view name) const;
    // "empty" when there is none.
    const std::string& CurrentStateName() const { return NameOf(current_); }

    // Null when there is none, or when it is no T.
    template <class T>
    T* GetState(std::string_view name) const {
        return dynamic_cast<T*>(Find(name));
    }
    template <class T>
    T* GetCurrentState() const {
        return dynamic_cast<T*>(current_.load());
    }

  protected:
    enum class Rules { Apply, Ignore };

    StateTable() = default;
    virtual ~StateTable() = default;

    // Of several with one name the first one counts.
    void RegisterState(std::unique_ptr<NamedState> state);
    virtual void Ask(std::string_view name, const StateData* data, Rules rules);
    void Step();
    // No state runs or is known any more. They exist until this is destroyed: other threads may be looking.
    void End();

    NamedState* Current() const { return current_; }
    NamedState* Next() const { return next_; }
    // What ran when the latest request was made.
    NamedState* Last() const { return last_; }
    static const std::string& NameOf(const NamedState* state);

  private:
    NamedState* Find(std::string_view name) const;

    std::vector<std::unique_ptr<NamedState>> states_;  // in the order of registration
    std::atomic<NamedState*> current_{nullptr};
    NamedState* next_ = nullptr;
    NamedState* last_ = nullptr;
    bool ended_ = false;
};

}  // namespace tolvi
