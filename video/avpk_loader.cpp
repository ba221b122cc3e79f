/*
 * Takes a packed film apart in memory. The bytes come from a path or from a source, and both ways
 * end in LoadBytes, which checks the header and the lengths, then moves the masks behind the MP4.
 * The public fields are set after all checks have passed, so a failed load leaves the loader
 * empty. Small helpers deal with the endings of paths.
 */
#include "video/avpk_loader.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "video/little_endian.h"

namespace game {

using engine::LogError;
using engine::LogWarning;

namespace {

std::string Hex(uint32_t number) {
    // Eight digits and the closing zero.
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08X", number);
    return digits;
}

}  // namespace

bool AvpkLoader::IsAvpkFile(std::string_view path) {
    constexpr std::string_view ending = ".avpk";
    // The size is checked first, because std::equal reads as many characters of the path as the
    // ending has. Capitals count as small letters: "film.AVPK" passes.
    return path.size() >= ending.size() &&
           std::equal(ending.rbegin(), ending.rend(), path.rbegin(), [](char wanted, char found) {
               // std::tolower is undefined for a negative char, hence the cast.
               return wanted == std::tolower(static_cast<unsigned char>(found));
           });
}

std::string AvpkLoader::GetAvpkPath(std::string_view videoPath) {
    return videoPath.empty() ? "" : WithEnding(videoPath, ".avpk");
}

std::string WithEnding(std::string_view path, std::string_view ending) {
    const size_t name = path.find_last_of("/\\") + 1;  // 0 without a folder
    const size_t dot = path.rfind('.');
    // A dot in a folder's name is no ending: with ".avpk", "a.b/film" becomes "a.b/film.avpk", and
    // "a/film.mp4" becomes "a/film.avpk".
    const bool has_ending = dot != std::string_view::npos && dot >= name;
    return engine::Concat(has_ending ? path.substr(0, dot) : path, ending);
}

bool AvpkLoader::Load(const std::string& avpkPath) {
    Unload();
    if (!engine::FileExists(avpkPath)) {
        LogWarning("[AvpkLoader] File not found: ", avpkPath);
        return false;
    }
    std::optional<engine::Bytes> file = engine::ReadFile(avpkPath);
    if (!file) {
        LogError("[AvpkLoader] Failed to read file: ", avpkPath);
        return false;
    }
    return LoadBytes(*std::move(file));
}

bool AvpkLoader::LoadAsync(IAvpkSource& source, const std::string& relativePath,
                           const std::stop_token& cancelled) {
    Unload();
    // Stands outside the try, so that its errors, Cancelled among them, reach the caller. Those of
    // reading are answered with false.
    if (!source.ExistsAsync(relativePath, cancelled)) {
        LogWarning("[AvpkLoader] File not found in source '", source.Name(), "': ", relativePath);
        return false;
    }
    engine::Bytes file;
    try {
        file = source.ReadAllAsync(relativePath, cancelled);
    } catch (const Cancelled&) {
        // Caught before engine::Error, its base, so that giving up isn't logged as a failure.
        return false;
    } catch (const engine::Error& error) {
        LogError("[AvpkLoader] Failed to read from source '", source.Name(), "' path='", relativePath,
                 "': ", NameOf(error.Kind()), ": ", error.what());
        return false;
    }
    return LoadBytes(std::move(file));
}

bool AvpkLoader::LoadBytes(engine::Bytes file) {
    Unload();
    const auto length = static_cast<int64_t>(file.size());
    if (length < HEADER_SIZE) {
        LogError("[AvpkLoader] File too small: ", length, " bytes");
        return false;
    }
    if (const auto magic = Little<uint32_t>(file, 0); magic != MAGIC) {
        LogError("[AvpkLoader] Invalid magic: 0x", Hex(magic), " (expected 0x", Hex(MAGIC), ")");
        return false;
    }
    if (const auto version = Little<uint16_t>(file, 4); version != EXPECTED_VERSION) {
        LogError("[AvpkLoader] Unsupported version: ", version, " (expected ", EXPECTED_VERSION, ")");
        return false;
    }
    // Kept in 64 bits, so that the sum of both lengths below can't overflow.
    const int64_t stripped = Little<uint16_t>(file, 6);
    const int64_t mp4_size = Little<int32_t>(file, 8);
    const int64_t alpha_size = Little<int32_t>(file, 12);
    // 16 unsigned bits are never negative, so this refuses a negative length of the MP4 as well.
    if (mp4_size < stripped) {
        LogError("[AvpkLoader] Invalid strippedSize: ", stripped, " (mp4Size=", mp4_size, ")");
        return false;
    }
    const int64_t expected = HEADER_SIZE + mp4_size + alpha_size;
    if (alpha_size < 0 || length < expected) {
        LogError("[AvpkLoader] File truncated: ", length, " < expected ", expected);
        return false;
    }
    const auto masks = file.begin() + HEADER_SIZE + stripped;
    // With an MP4 of 10 bytes, 4 of them in front, and 3 bytes of masks, the masks lie at 24 to
    // 26. Afterwards the other 6 of the MP4 lie at 24 to 29 and the masks at 30 to 32, where
    // AlphaOffset, 20 + 10, points.
    std::rotate(masks, masks + alpha_size, file.begin() + expected);
    // The bytes are const from here on, so the rotation has to come before.
    FileData = std::make_shared<const engine::Bytes>(std::move(file));
    Mp4Offset = HEADER_SIZE;
    Mp4Size = mp4_size;
    AlphaOffset = HEADER_SIZE + mp4_size;
    AlphaSize = alpha_size;
    return true;
}

}  // namespace game
