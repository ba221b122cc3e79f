/*
 * Hands out ids for tutorial items from an atomic counter that the world owns, starting above
 * 2'000'000'000.
 */
#include "battle/tutorials/tutorial_guid_utils.h"

#include <atomic>

#include "engine/core/world.h"

namespace game {

namespace {

constexpr int32_t before_first = 2'000'000'000;

std::atomic<int32_t>& LastOfThisBattle() {
    struct Counter {
        std::atomic<int32_t> last{before_first};
    };
    return engine::World::Own<Counter>().last;
}

}  // namespace

// Counts up first, so the first id after a Clear is 2'000'000'001.
int32_t TutorialGuidUtils::GetGUID() {
    return ++LastOfThisBattle();
}

int32_t TutorialGuidUtils::CurrentGuid() {
    return LastOfThisBattle();
}

void TutorialGuidUtils::Clear() {
    LastOfThisBattle() = before_first;
}

}  // namespace game
