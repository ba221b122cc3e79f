/*
 * Counts the ids of a battle, in total and by category. The counters are reached through
 * engine::World, so GetGUID, Clear and the two readers share one set.
 */
#include "base/lazy_state_machine_guid_utils.h"

#include <atomic>

#include "base/draw_guard.h"
#include "engine/core/error.h"
#include "engine/core/world.h"

namespace tolvi {

namespace {

struct Counters {
    std::atomic<int32_t> guid{0};
    std::atomic<int32_t> types[LazyStateMachineGuidUtils::type_count]{};
};

Counters& CountersOfThisBattle() {
    return engine::World::Own<Counters>();
}

}  // namespace

int32_t LazyStateMachineGuidUtils::GetGUID(int32_t type) {
    // Checked before anything is counted, so a bad category uses up no id.
    if (type < 0 || type >= type_count) {
        engine::Throw(engine::ErrorKind::OutOfRange, "category of a battle id");
    }
    DrawGuard::BeforeDraw();
    Counters& counters = CountersOfThisBattle();
    // Counting up before reading makes 1 the first id after Clear. Drawing for categories 7, 7 and
    // 2 gives 1, 2 and 3, and leaves types[7] at 2.
    const int32_t guid = ++counters.guid;
    ++counters.types[type];
    DrawGuard::AfterDraw(DrawGuard::Source::Id, guid);
    return guid;
}

void LazyStateMachineGuidUtils::Clear() {
    Counters& counters = CountersOfThisBattle();
    for (auto& type : counters.types) type = 0;
    counters.guid = 0;
}

int32_t LazyStateMachineGuidUtils::CurrentGuid() {
    return CountersOfThisBattle().guid;
}

std::array<int32_t, LazyStateMachineGuidUtils::type_count> LazyStateMachineGuidUtils::CurrentTypeSave() {
    std::array<int32_t, type_count> types;
    for (int i = 0; i < type_count; ++i) types[i] = CountersOfThisBattle().types[i];
    return types;
}

}  // namespace tolvi
