#include "app/platform/photo_to_send.h"

#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/render/photo.h"

namespace game {

void ReadPhotoToSend(const std::string& path, const engine::Callback<void(const engine::Bytes& file)>& done) {
    engine::WorkerPool::Shared().Post([path, done] {
        constexpr int most_side = 1280;
        const std::optional<engine::Bytes> file = engine::ReadFile(path);
        const auto picture = file ? engine::DecodePhoto(*file, most_side) : std::nullopt;
        engine::MainThread::Post(
            [done, small = picture ? engine::EncodeJpeg(*picture) : engine::Bytes()] { done(small); });
    });
}

}  // namespace game
