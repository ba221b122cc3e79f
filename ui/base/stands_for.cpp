#include "ui/base/stands_for.h"

#include <utility>

#include "engine/ui/pointer.h"

namespace game {

void StandsFor::Set(int64_t id) {
    if (std::exchange(id_, id) != id) engine::Pointer::Current().Forget(Object());
}

}  // namespace game
