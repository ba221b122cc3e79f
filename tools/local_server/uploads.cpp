#include "tools/local_server/uploads.h"

#include <utility>

#include "base/utils.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

void Uploads::Serve(std::string address, std::string folder, Host host) {
    address_ = std::move(address);
    folder_ = std::move(folder);
    host_ = std::move(host);
    if (folder_.empty()) return;
    for (const std::string& name : engine::ListFiles(folder_)) host_(name, FromFolder(name));
}

Uploads::Read Uploads::FromFolder(const std::string& path) const {
    return [file = folder_ + "/" + path] {
        return std::string(engine::AsText(engine::ReadFile(file).value_or(engine::Bytes())));
    };
}

std::string Uploads::Collect(int32_t player, const C2S_SegmentFile& piece) {
    constexpr int32_t most_steps = 500;
    constexpr size_t largest = 10'240;  // bytes of a piece
    Unfinished& upload = unfinished_[player];
    if (piece.step == 0) upload = {.key = piece.key};
    const bool is_next = piece.key == upload.key && piece.step == upload.steps &&
                         piece.step < piece.total_step && piece.total_step <= most_steps &&
                         piece.file.size() <= largest;
    if (!is_next) {
        unfinished_.erase(player);
        return {};
    }
    upload.file.append(piece.file.begin(), piece.file.end());
    if (++upload.steps < piece.total_step) return {};
    return unfinished_.extract(player).mapped().file;
}

std::string Uploads::Take(int32_t player, const C2S_SegmentFile& piece) {
    const std::string file = Collect(player, piece);
    return file.empty() ? file : Keep(file);
}

std::string Uploads::Keep(const std::string& file) {
    const std::string path = tolvi::Utils::GuidTo16String();
    Keep(path, file);
    return path;
}
void Uploads::Keep(const std::string& path, const std::string& file) {
    if (!folder_.empty() && !engine::WriteTextFile(folder_ + "/" + path, file))
        engine::Throw(engine::ErrorKind::Io, engine::Concat("cannot write into ", folder_));
    host_(path, folder_.empty() ? [file] { return file; } : FromFolder(path));
}
void Uploads::Remove(const std::string& path) {
    if (!folder_.empty()) engine::DeleteFile(folder_ + "/" + path);
    host_(path, [] { return std::string(); });
}

}  // namespace game
