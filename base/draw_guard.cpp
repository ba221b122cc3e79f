/*
 * Holds the owner thread and the trace of the battle's world; BeforeDraw runs ahead of any change
 * in the source, so a refused draw leaves no mark, and AfterDraw passes the result to the trace.
 */
#include "base/draw_guard.h"

#include <atomic>

#include "engine/core/error.h"
#include "engine/core/world.h"

namespace tolvi {

struct DrawGuard::Battle {
    std::atomic<std::thread::id> owner{};  // nobody
    Trace trace;                           // set before the battle runs

    static Battle& Current() { return engine::World::Own<Battle>(); }
};

void DrawGuard::Claim() {
    Battle::Current().owner = std::this_thread::get_id();
}

void DrawGuard::Release() {
    Battle::Current().owner = std::thread::id();
}

void DrawGuard::SetTrace(Trace trace) {
    Battle::Current().trace = std::move(trace);
}

void DrawGuard::BeforeDraw() {
    // The count belongs to the calling thread: nested Forbids add up, and other threads are not
    // held back by it.
    if (forbidden_ > 0) {
        engine::Throw(engine::ErrorKind::InvalidOperation, "drew where not every client does");
    }
    const std::thread::id owner = Battle::Current().owner.load(std::memory_order_relaxed);
    if (owner != std::thread::id() && owner != std::this_thread::get_id()) {
        engine::Throw(engine::ErrorKind::InvalidOperation, "drew outside the thread of the battle");
    }
}

void DrawGuard::AfterDraw(Source source, int64_t value) {
    const Trace& trace = Battle::Current().trace;
    // Calling an empty std::function would throw, hence the test.
    if (trace) trace(source, value);
}

}  // namespace tolvi
