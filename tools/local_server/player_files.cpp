#include "tools/local_server/player_files.h"

#include <algorithm>

#include "engine/io/files.h"

namespace game {

PlayerFiles::Piece PlayerFiles::Take(int32_t player, const C2S_SegmentFile& piece, size_t most_bytes) {
    constexpr size_t most_at_once = 4;  // of a player
    const std::lock_guard lock(mutex_);
    const auto [begin, end] = unfinished_.equal_range(player);
    auto file = std::find_if(begin, end, [&](const auto& one) { return one.second.key == piece.key; });
    if (file == end) {
        if (piece.step != 0) return {.is_good = false};
        // He has given up the oldest one.
        if (unfinished_.count(player) >= most_at_once) unfinished_.erase(begin);
        file = unfinished_.emplace(player, Unfinished{.key = piece.key});
    }
    engine::Bytes& bytes = file->second.bytes;
    if (piece.step != file->second.pieces++ || piece.file.size() > most_bytes - bytes.size()) {
        unfinished_.erase(file);
        return {.is_good = false};
    }
    bytes.insert(bytes.end(), piece.file.begin(), piece.file.end());
    if (piece.step + 1 < piece.total_step) return {};
    Piece last{.whole = std::move(bytes)};
    unfinished_.erase(file);
    return last;
}

void PlayerFiles::Keep(const std::string& name, engine::ByteView file) {
    if (!folder.empty()) {
        engine::WriteFile(folder + "/" + name, file);
        return;
    }
    const std::lock_guard lock(mutex_);
    kept_[name].assign(file.begin(), file.end());
}

void PlayerFiles::Remove(const std::string& name) {
    if (!folder.empty()) engine::DeleteFile(folder + "/" + name);
    const std::lock_guard lock(mutex_);
    kept_.erase(name);
}

std::optional<engine::Bytes> PlayerFiles::Find(const std::string& name) const {
    if (!engine::IsPlainFileName(name)) return {};
    if (!folder.empty()) return engine::ReadFile(folder + "/" + name);
    const std::lock_guard lock(mutex_);
    const auto file = kept_.find(name);
    return file == kept_.end() ? std::nullopt : std::optional(file->second);
}

}  // namespace game
