#include "app/assets/passing_pictures.h"

#include "engine/core/worker_pool.h"

namespace game {

void PassingPictures::TidyUp() {
    constexpr int64_t most = 200 << 20;  // bytes
    engine::WorkerPool::Shared().Post([] { Instance().KeepLatest(most); });
}

}  // namespace game

INSTANCE(game::PassingPictures)
