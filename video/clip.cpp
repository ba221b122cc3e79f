#include "video/clip.h"

#include <cctype>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "video/local_video_server.h"

namespace game {

namespace {

struct DualStreamConfig {
    std::string mode;
    static const tolvi::RecordType Type;
};
RECORD(DualStreamConfig, mode);

std::shared_ptr<IAvpkSource> SourceOf(const Clip::Wish& wish) {
    if (wish.custom_source) return wish.custom_source;
    auto packaged = std::make_shared<StreamingAssetsSource>();
    if (wish.base_path.empty()) return packaged;
    return std::make_shared<FallbackSource>(std::vector<std::shared_ptr<IAvpkSource>>{
        std::make_shared<PersistentDataSource>(wish.base_path), packaged});
}

// The colours are above or on the left, and how opaque they are in the other half.
void JoinHalves(engine::FilmFrame& frame, bool is_above) {
    const int width = is_above ? frame.width : frame.width / 2;
    const int height = is_above ? frame.height / 2 : frame.height;
    if (width == 0 || height == 0) return;
    AlphaMask mask{width, height, std::vector<uint8_t>(static_cast<size_t>(width) * height)};
    const auto pixel = [&](int x, int y) { return frame.pixels[static_cast<size_t>(y) * frame.width + x]; };
    const int mask_x = is_above ? 0 : width;
    const int colour_y = is_above ? frame.height - height : 0;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const size_t highest_first = static_cast<size_t>(height - 1 - y) * width + x;
            mask.pixels[highest_first] = static_cast<uint8_t>(pixel(mask_x + x, y) >> 8);  // green
        }
    }
    // Each row moves down or to the left, over what has been read.
    for (int y = 0; y < height; ++y) {
        const auto from = frame.pixels.begin() + static_cast<ptrdiff_t>(colour_y + y) * frame.width;
        std::copy(from, from + width, frame.pixels.begin() + static_cast<ptrdiff_t>(y) * width);
    }
    frame.width = width;
    frame.height = height;
    frame.pixels.resize(mask.pixels.size());
    PutMaskIn(frame, mask);
}

std::function<void(engine::FilmFrame&)> Masking(AlphaSequencePlayer masks) {
    if (!masks.IsLoaded()) return {};
    return [masks = std::make_shared<AlphaSequencePlayer>(std::move(masks))](engine::FilmFrame& frame) {
        masks->UpdateFrame(frame.stamp);
        PutMaskIn(frame, masks->GetAlphaTexture());
    };
}

}  // namespace

std::string Clip::FileOf(const std::string& base_path, const std::string& path) {
    if (!base_path.empty()) {
        const std::string file = PersistentDataSource(base_path).PathOf(path);
        if (engine::FileExists(file)) return file;
    }
    return StreamingAssetsSource::PathOf(path);
}

std::shared_ptr<Clip> Clip::Open(const Wish& wish, const std::stop_token& cancelled) {
    auto clip = std::make_shared<Clip>();
    const std::shared_ptr<IAvpkSource> source = SourceOf(wish);
    const std::string packed = AvpkLoader::GetAvpkPath(wish.path);
    if (packed.empty()) return nullptr;
    if (source->ExistsAsync(packed, cancelled) && clip->packed_.LoadAsync(*source, packed, cancelled)) {
        AlphaSequencePlayer masks;
        if (clip->packed_.HasAlpha())
            masks.LoadFromBytes(clip->packed_.FileData, clip->packed_.AlphaOffset, clip->packed_.AlphaSize);
        clip->finish_ = Masking(std::move(masks));
        return clip;
    }
    if (cancelled.stop_requested() || AvpkLoader::IsAvpkFile(wish.path)) return nullptr;
    clip->file_ = FileOf(wish.base_path, wish.path);
    if (!engine::FileExists(clip->file_)) return nullptr;
    clip->ReadTransparency(wish);
    return clip;
}

void Clip::ReadTransparency(const Wish& wish) {
    const auto beside = [&](std::string_view ending) {
        return FileOf(wish.base_path, WithEnding(wish.path, ending));
    };
    const std::string description = beside(".dualstream");
    if (engine::FileExists(description)) {
        const auto halves = tolvi::JsonManager::ReadVO<DualStreamConfig>(
            description, engine::ReadTextFile(description).value_or(""));
        std::string mode = halves.value_or(DualStreamConfig()).mode;
        for (char& letter : mode)
            letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
        if (mode == "TB" || mode == "LR") {
            finish_ = [is_above = mode == "TB"](engine::FilmFrame& frame) { JoinHalves(frame, is_above); };
            return;
        }
    }
    AlphaSequencePlayer masks;
    if (engine::FileExists(beside(".alpha"))) masks.Load(beside(".alpha"));
    finish_ = Masking(std::move(masks));
}

void Clip::PutOn(engine::VideoPlayer& player, const std::string& name) {
    player.finish = finish_;
    player.source = file_;
    if (!packed_.IsLoaded()) return;
    LocalVideoServer& server = LocalVideoServer::Instance();
    name_ = name;
    server.RegisterVideo(name_, packed_.FileData, packed_.Mp4Offset, packed_.Mp4Size);
    player.source = server.GetVideoUrl(name_);
}

Clip::~Clip() {
    if (!name_.empty() && LocalVideoServer::Exists())
        LocalVideoServer::Instance().UnregisterVideo(name_, packed_.FileData);
}

void ClipLoad::Begin(Clip::Wish wish, std::function<void(std::shared_ptr<Clip>)> done) {
    Cancel();
    latest_ = std::stop_source();
    auto open = [wish = std::move(wish), done = std::move(done), cancelled = latest_.get_token()] {
        std::shared_ptr<Clip> clip;
        engine::Guard("film", [&] {
            try {
                clip = Clip::Open(wish, cancelled);
            } catch (const Cancelled&) {
            }
        });
        engine::MainThread::Post([clip = std::move(clip), done, cancelled] {
            if (!cancelled.stop_requested()) done(clip);
        });
    };
    engine::VideoPlayer::game_waits ? open() : engine::WorkerPool::Shared().Post(std::move(open));
}

}  // namespace game
