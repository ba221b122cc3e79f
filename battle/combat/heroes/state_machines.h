#pragma once

#include <cstdint>
#include <string_view>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "engine/core/guard.h"
#include "engine/core/ref.h"

namespace game {

// The state machines of one kind in a battle, by id. The latest one acts first; one that comes meanwhile
// waits for the next frame.
template <class Machine>
class StateMachines {
  public:
    void Init() { is_init_ = true; }

    void Update() {
        if (!is_init_) return;
        ForEach([](Machine& machine) { machine.Update(); });
    }

    void Clear() {
        is_init_ = false;
        ForEach([](Machine& machine) { machine.Clear(); });
        machines_.Clear();
        keys_.Clear();
    }

    // A second one with the same id is left out, and so are all outside of a battle.
    void RegisterSM(const engine::Shared<Machine>& machine) {
        if (machine && is_init_ && machines_.TryAdd(machine->SMID(), machine)) keys_.Add(machine->SMID());
    }

    void UnRegisterSM(int32_t smid) {
        const engine::Shared<Machine> machine = Find(smid);
        if (!is_init_ || !machine) return;
        machines_.TryRemove(smid);
        keys_.Remove(smid);
        machine->Clear();
    }

  protected:
    // From any thread; null when there is none.
    engine::Shared<Machine> Find(int32_t smid) const {
        const engine::Shared<Machine>* machine = machines_.TryGetRefValue(smid);
        return machine ? *machine : nullptr;
    }
    // In the order in which they came.
    tolvi::FixedArray<int32_t> Ids() const { return keys_.GetReadOnlyArray(); }

  private:
    template <class Call>
    void ForEach(const Call& call) const {
        const tolvi::FixedArray<int32_t> ids = Ids();
        for (int32_t i = ids.Count() - 1; i >= 0; --i) {
            if (const engine::Shared<Machine> machine = Find(ids[i])) {
                engine::Guard("state machine", [&] { call(*machine); });
            }
        }
    }

    bool is_init_ = false;
    tolvi::ConcurrentRefDictionary<int32_t, engine::Shared<Machine>> machines_;
    tolvi::ConcurrentList<int32_t> keys_;
};

}  // namespace game
