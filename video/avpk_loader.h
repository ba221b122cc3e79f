#pragma once

#include <cstdint>
#include <memory>
#include <stop_token>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"
#include "video/avpk_source.h"

namespace game {

// Shared with whoever serves or reads a part of it. Nobody changes it.
using SharedBytes = std::shared_ptr<const engine::Bytes>;

// A packed film: an MP4 and the masks that make it transparent, in one file of memory. Problems are logged,
// and answered with false.
//
// The file: "AVPK", its version, which is 2, how many bytes of the MP4 stand in front of the masks (16 bits
// each), the length of the MP4, of the masks, and a number that nobody reads (32 bits each), little-endian;
// those bytes of the MP4, the masks, the rest of the MP4.
class AvpkLoader {
  public:
    static constexpr int64_t HEADER_SIZE = 20;
    static constexpr uint32_t MAGIC = 0x4B505641;
    static constexpr int EXPECTED_VERSION = 2;

    // All three may wait for the disk.
    bool Load(const std::string& avpkPath);
    // Throws when it can't be told whether the film is there.
    bool LoadAsync(IAvpkSource& source, const std::string& relativePath,
                   const std::stop_token& cancelled = {});
    bool LoadBytes(engine::Bytes file);
    void Unload() { *this = {}; }

    static bool IsAvpkFile(std::string_view path);
    // The same path with the ending of packed films. "" stays as it is.
    static std::string GetAvpkPath(std::string_view videoPath);

    bool IsLoaded() const { return FileData != nullptr; }
    bool HasAlpha() const { return AlphaSize > 0; }

    SharedBytes FileData;  // with the MP4 in one piece, and the masks behind it
    int64_t Mp4Offset = 0, Mp4Size = 0;
    int64_t AlphaOffset = 0, AlphaSize = 0;
};

// The same path with another ending.
std::string WithEnding(std::string_view path, std::string_view ending);

}  // namespace game
