/*
 * Stores the id first, so OnInit and OnRegister can read it.
 */
#include "base/lazy_state_machine.h"

namespace tolvi {

void LazyStateMachine::Construct(int32_t smid) {
    sm_id_ = smid;
    OnInit();
    OnRegister();
}

void LazyStateMachine::Clear() {
    End();
    sm_id_ = -1;
}

}  // namespace tolvi
