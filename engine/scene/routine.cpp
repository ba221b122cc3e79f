/*
 * Makes a wait that shares ownership of the operation it watches.
 */
#include "engine/scene/routine.h"

#include "engine/scene/operation.h"

namespace engine {

Routine::Wait Finished(std::shared_ptr<const Operation> operation) {
    return Until([operation = std::move(operation)] { return operation->Done(); });
}

}  // namespace engine
