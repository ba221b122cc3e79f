#pragma once

#include <string>
#include <vector>

#include "base/utils.h"
#include "engine/core/bytes.h"
#include "net/messages/companion_records.h"
#include "net/messages/shared_records.h"

namespace game {

// Cuts a file into the pieces that are sent one by one. They share a key, which names the file.
template <class Piece, size_t most_bytes>
std::vector<Piece> CutFile(engine::ByteView file, const std::string& key) {
    std::vector<Piece> pieces((file.size() + most_bytes - 1) / most_bytes);
    for (size_t i = 0; i < pieces.size(); ++i) {
        const engine::ByteView part = file.subspan(i * most_bytes);
        const engine::ByteView bytes = part.first(std::min(part.size(), most_bytes));
        pieces[i].step = static_cast<int32_t>(i);
        pieces[i].total_step = static_cast<int32_t>(pieces.size());
        pieces[i].file.assign(bytes.begin(), bytes.end());
        pieces[i].key = key;
    }
    return pieces;
}

struct SegmentedUtils {
    static std::vector<C2S_SegmentFile> FileToSegments(engine::ByteView file, const std::string& key = {}) {
        return CutFile<C2S_SegmentFile, 10'240>(file, key);
    }
    static std::vector<C2S_SegmentFile> FileToSegments(engine::ByteView file, std::string& new_key) {
        return FileToSegments(file, std::as_const(new_key = tolvi::Utils::GuidTo16String()));
    }
};

struct AccompanyFileUtils {
    static std::vector<C2S_AccompanyFile> FileToAccompanyFile(engine::ByteView file, std::string& new_key) {
        return CutFile<C2S_AccompanyFile, 102'400>(file, new_key = tolvi::Utils::GuidTo16String());
    }
};

}  // namespace game
