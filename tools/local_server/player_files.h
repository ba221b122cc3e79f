#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "engine/core/bytes.h"
#include "net/messages/shared.h"

namespace game {

// Files that players have sent, which everybody can load from the content host: `address` and the name. From
// any thread.
//
//     auto& files = asked.service.Remember<PlayerFiles>();
//     const PlayerFiles::Piece piece = files.Take(asked.player, sent.file, most_bytes);
//     if (piece.whole) files.Keep(name, *piece.whole);
class PlayerFiles {
  public:
    std::string folder;   // where they lie; without one they are forgotten with the server
    std::string address;  // ends with a slash

    // A piece of a file, as clients send them in their order. With the last one there is the whole.
    struct Piece {
        bool is_good = true;  // else the file is too large, or a piece is missing
        std::optional<engine::Bytes> whole = {};
    };
    Piece Take(int32_t player, const C2S_SegmentFile& piece, size_t most_bytes);

    // Under a plain name.
    void Keep(const std::string& name, engine::ByteView file);
    void Remove(const std::string& name);
    std::optional<engine::Bytes> Find(const std::string& name) const;

  private:
    struct Unfinished {
        std::string key;
        int32_t pieces = 0;
        engine::Bytes bytes;
    };

    mutable std::mutex mutex_;
    std::multimap<int32_t, Unfinished> unfinished_;  // by player
    std::map<std::string, engine::Bytes> kept_;      // without a folder
};

}  // namespace game
