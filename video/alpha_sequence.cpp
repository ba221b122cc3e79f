#include "video/alpha_sequence.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/video/film_reader.h"
#include "video/little_endian.h"

namespace game {

using engine::ByteView;
using engine::Concat;
using engine::ErrorKind;
using engine::LogError;

namespace {

constexpr uint32_t ALPHA_FILE_MAGIC = 0x48504C41;  // "ALPH"
constexpr uint32_t ALP2_FILE_MAGIC = 0x32504C41;
constexpr int64_t longest_side = engine::FilmReader::longest_side;
constexpr int64_t entry_size = 8;

enum Flag { has_edges = 1, is_compressed = 2 };

[[noreturn]] void Refuse(std::string_view why) {
    engine::Throw(ErrorKind::Format, why);
}

uint8_t Byte(float share) {
    return static_cast<uint8_t>(std::lround(std::clamp(share, 0.0f, 1.0f) * 255));
}

// Lengths of runs of 0 and 1, in turns. What they don't reach is 0.
void RleDecode(ByteView runs, engine::Bytes& pixels) {
    size_t written = 0;
    if (runs.size() >= 2) {
        uint8_t value = runs[0] != 0;
        for (size_t at = 1; at < runs.size() && written < pixels.size(); value ^= 1) {
            size_t length = runs[at++];
            if (length == 255) {
                if (at + 2 > runs.size()) break;
                length = Little<uint16_t>(runs, at);
                at += 2;
            }
            length = std::min(length, pixels.size() - written);
            std::memset(pixels.data() + written, value, length);
            written += length;
        }
    }
    std::fill(pixels.begin() + static_cast<ptrdiff_t>(written), pixels.end(), 0);
}

// Between the four nearest of a picture, at a place in its own pixels.
template <class Value>
float Between(const Value* values, int width, int height, float x, float y) {
    x = std::clamp(x, 0.0f, static_cast<float>(width - 1));
    y = std::clamp(y, 0.0f, static_cast<float>(height - 1));
    const int left = static_cast<int>(x), top = static_cast<int>(y);
    const int right = std::min(left + 1, width - 1), bottom = std::min(top + 1, height - 1);
    const float across = x - static_cast<float>(left), down = y - static_cast<float>(top);
    const auto row = [&](int at) {
        const Value* const line = values + static_cast<ptrdiff_t>(at) * width;
        return static_cast<float>(line[left]) * (1 - across) + static_cast<float>(line[right]) * across;
    };
    return row(top) * (1 - down) + row(bottom) * down;
}

AlphaMask Stretched(const AlphaMask& mask, int width, int height) {
    AlphaMask result{width, height, std::vector<uint8_t>(static_cast<size_t>(width) * height)};
    const float step_x = static_cast<float>(mask.width) / static_cast<float>(width);
    const float step_y = static_cast<float>(mask.height) / static_cast<float>(height);
    uint8_t* pixel = result.pixels.data();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float at_x = (static_cast<float>(x) + 0.5f) * step_x - 0.5f;
            const float at_y = (static_cast<float>(y) + 0.5f) * step_y - 0.5f;
            *pixel++ =
                static_cast<uint8_t>(Between(mask.pixels.data(), mask.width, mask.height, at_x, at_y) + 0.5f);
        }
    }
    return result;
}

void MaskRow(uint32_t* pixels, const uint8_t* mask, int count) {
    const auto blend = [&](int x) {
        const uint32_t alpha = mask[x], pixel = pixels[x];
        // Two channels at a time: c * a / 255, rounded.
        uint32_t red_blue = (pixel & 0xff00ff) * alpha + 0x800080;
        red_blue = (red_blue + (red_blue >> 8 & 0xff00ff)) >> 8 & 0xff00ff;
        uint32_t green = (pixel >> 8 & 0xff) * alpha + 0x80;
        green = (green + (green >> 8)) & 0xff00;
        pixels[x] = alpha << 24 | red_blue | green;
    };
    int x = 0;
    // Most of a figure is opaque, and nearly all around it transparent.
    for (; x + 8 <= count; x += 8) {
        uint64_t eight;
        std::memcpy(&eight, mask + x, sizeof eight);
        if (eight == ~uint64_t{0}) continue;
        if (eight == 0) {
            std::memset(pixels + x, 0, 8 * sizeof *pixels);
        } else {
            for (int i = x; i < x + 8; ++i) blend(i);
        }
    }
    for (; x < count; ++x) blend(x);
}

}  // namespace

void DecodeBlock(const uint8_t* block, uint8_t (&pixels)[16]) {
    const int a = block[0], b = block[1];
    uint8_t values[8] = {block[0], block[1], 0, 0, 0, 0, 0, 255};
    const int steps = a > b ? 7 : 5;
    for (int i = 1; i < steps; ++i)
        values[i + 1] = static_cast<uint8_t>(((steps - i) * a + i * b + steps / 2) / steps);
    uint64_t places = 0;
    std::memcpy(&places, block + 2, 6);
    for (uint8_t& pixel : pixels) {
        pixel = values[places & 7];
        places >>= 3;
    }
}

void PutMaskIn(engine::FilmFrame& frame, const AlphaMask& mask) {
    if (mask.pixels.empty()) return;
    if (mask.width != frame.width || mask.height != frame.height)
        return PutMaskIn(frame, Stretched(mask, frame.width, frame.height));
    const size_t width = static_cast<size_t>(frame.width);
    for (int y = 0; y < frame.height; ++y)
        MaskRow(&frame.pixels[y * width], &mask.pixels[(frame.height - 1 - y) * width], frame.width);
}

AlphaSequence::AlphaSequence(SharedBytes data, int64_t offset, int64_t size)
    : data_(std::move(data)),
      bytes_(ByteView(*data_).subspan(static_cast<size_t>(offset), static_cast<size_t>(size))) {
    ReadHeader();
    CheckHeader();
    const size_t pixels = static_cast<size_t>(header_.width) * header_.height;
    mask_ = {header_.width, header_.height, std::vector<uint8_t>(pixels)};
    if (header_.codecType == 1) {
        field_.resize(static_cast<size_t>(header_.sdfWidth * header_.sdfHeight));
        staging_.resize(field_.size());
    } else if (header_.codecType == 2) {
        inside_.resize(pixels);
    } else {
        staging_.resize(static_cast<size_t>(header_.bc4BlockWidth) * header_.bc4BlockHeight * 8);
    }
}

void AlphaSequence::ReadHeader() {
    constexpr size_t short_header = 32, long_header = 40;
    const auto number16 = [&](size_t at) { return int{Little<uint16_t>(bytes_, at)}; };
    if (bytes_.size() < short_header) Refuse("it's shorter than its header");
    const auto magic = Little<uint32_t>(bytes_, 0);
    header_ = {.width = number16(6),
               .height = number16(8),
               .frameCount = number16(10),
               .frameRate = Little<float>(bytes_, 12),
               .gopSize = number16(16)};
    if (magic == ALPHA_FILE_MAGIC) {
        header_.bc4BlockWidth = number16(18);
        header_.bc4BlockHeight = number16(20);
        header_.frameTableOffset = Little<uint32_t>(bytes_, 24);
    } else if (magic == ALP2_FILE_MAGIC) {
        if (bytes_.size() < long_header) Refuse("it's shorter than its header");
        header_.codecType = bytes_[18] == 255 ? -1 : bytes_[18];
        header_.codecFlags = bytes_[19];
        header_.bc4BlockWidth = number16(20);
        header_.bc4BlockHeight = number16(22);
        header_.sdfWidth = Little<uint32_t>(bytes_, 24);
        header_.sdfHeight = Little<uint32_t>(bytes_, 28);
        header_.frameTableOffset = Little<uint32_t>(bytes_, 32);
    } else {
        Refuse("it begins with neither ALPH nor ALP2");
    }
}

void AlphaSequence::CheckHeader() const {
    const Header& header = header_;
    if (header.frameCount == 0 || header.width == 0 || header.height == 0)
        Refuse("Invalid header: zero dimension or frame count");
    if (header.gopSize == 0) Refuse("Invalid header: gopSize is 0");
    if (!std::isfinite(header.frameRate)) Refuse("its frames have no rate");
    if (header.width > longest_side || header.height > longest_side) Refuse("it's too large");
    if (header.codecType > 2) Refuse(Concat("Unknown codecType: ", header.codecType));
    if (header.codecType != -1 && (header.codecFlags & is_compressed)) {
        Refuse(
            "Zstd decompression not yet supported. Please re-encode without Zstd (codecFlags bit1=0, or use "
            "--no-zstd flag).");
    }
    const bool has_blocks = header.codecType <= 0;
    if (has_blocks && (header.bc4BlockWidth != (header.width + 3) / 4 ||
                       header.bc4BlockHeight != (header.height + 3) / 4)) {
        Refuse("its blocks don't cover its pictures");
    }
    const auto fits = [](int64_t side) { return side > 0 && side <= longest_side; };
    if (header.codecType == 1 && !(fits(header.sdfWidth) && fits(header.sdfHeight)))
        Refuse("its distances don't cover its pictures");
    const auto size = static_cast<int64_t>(bytes_.size());
    if (header.frameTableOffset + header.frameCount * entry_size > size)
        Refuse("it's shorter than its table");
}

void AlphaSequence::DecodeFrame(int frameIndex) {
    if (frameIndex < 0 || frameIndex >= header_.frameCount) return;
    const auto entry = static_cast<size_t>(header_.frameTableOffset + frameIndex * entry_size);
    const size_t offset = Little<uint32_t>(bytes_, entry);
    const auto size_and_type = Little<uint32_t>(bytes_, entry + 4);
    const size_t size = size_and_type & 0xffffff;
    const bool is_key = size_and_type >> 24 == 0;
    if (offset > bytes_.size() || size > bytes_.size() - offset) return;
    const ByteView payload = bytes_.subspan(offset, size);
    switch (header_.codecType) {
        case 0:
            return DecodeBC4SkipFrame(payload, frameIndex);
        case 1:
            return DecodeSdfDelta(payload, is_key);
        case 2:
            return DecodeRleXor(payload, is_key, frameIndex);
        default:
            return DecodeBC4DeltaV1(payload, is_key);
    }
}

void AlphaSequence::PutBlock(int block, const uint8_t (&pixels)[16]) {
    const int x = block % header_.bc4BlockWidth * 4, y = block / header_.bc4BlockWidth * 4;
    const auto width = static_cast<size_t>(std::min(4, header_.width - x));
    const int height = std::min(4, header_.height - y);
    for (int row = 0; row < height; ++row) {
        std::memcpy(&mask_.pixels[static_cast<size_t>(y + row) * header_.width + x], &pixels[row * 4], width);
    }
}

void AlphaSequence::FillBlock(int block, uint8_t value) {
    uint8_t pixels[16];
    std::memset(pixels, value, sizeof pixels);
    PutBlock(block, pixels);
}

// Whole pictures, or what is to be added to the one before: 128 changes nothing, 1 and 255 all there is.
void AlphaSequence::DecodeBC4DeltaV1(ByteView payload, bool is_key) {
    std::copy_n(payload.begin(), std::min(payload.size(), staging_.size()), staging_.begin());
    const AlphaMask before = is_key ? AlphaMask() : mask_;
    const int blocks = header_.bc4BlockWidth * header_.bc4BlockHeight;
    uint8_t pixels[16];
    for (int block = 0; block < blocks; ++block) {
        DecodeBlock(&staging_[static_cast<size_t>(block) * 8], pixels);
        PutBlock(block, pixels);
    }
    for (size_t i = 0; i < before.pixels.size(); ++i) {
        const float change = (static_cast<float>(mask_.pixels[i]) - 128) / 127;
        mask_.pixels[i] = Byte(static_cast<float>(before.pixels[i]) / 255 + change);
    }
}

// Two bits for each block, the lowest first: it stays as it was, is empty or full, or comes behind them.
void AlphaSequence::DecodeBC4SkipFrame(ByteView payload, int frameIndex) {
    enum { keep, empty, full, fresh };
    const int blocks = header_.bc4BlockWidth * header_.bc4BlockHeight;
    const auto flags = static_cast<size_t>((2 * blocks + 7) / 8);
    if (payload.size() < flags) {
        LogError("[AlphaSeq] BC4 Skip decode: rawData too small for flags (need ", flags, ", got ",
                 payload.size(), "), frame ", frameIndex);
        return;
    }
    size_t at = flags;
    int missing = 0;
    uint8_t pixels[16];
    for (int block = 0; block < blocks; ++block) {
        const int four = payload[static_cast<size_t>(block / 4)];
        const int flag = four >> block % 4 * 2 & 3;
        if (flag == keep) continue;
        if (flag == fresh && at + 8 <= payload.size()) {
            DecodeBlock(&payload[at], pixels);
            PutBlock(block, pixels);
            at += 8;
        } else {
            missing += flag == fresh;
            FillBlock(block, flag == full ? 255 : 0);
        }
    }
    if (missing > 0)
        engine::LogWarning("[AlphaSeq] BC4 Skip decode: data underflow at ", missing, " blocks, frame ",
                           frameIndex);
}

// How far each place is from the outline, which is at one half.
void AlphaSequence::DecodeSdfDelta(ByteView payload, bool is_key) {
    std::copy_n(payload.begin(), std::min(payload.size(), staging_.size()), staging_.begin());
    for (size_t i = 0; i < field_.size(); ++i) {
        const auto value = static_cast<float>(staging_[i]);
        field_[i] = is_key ? value / 255 : std::clamp(field_[i] + (value - 128) / 127, 0.0f, 1.0f);
    }
    constexpr float outside = 0.45f, inside = 0.55f;
    const int field_width = static_cast<int>(header_.sdfWidth),
              field_height = static_cast<int>(header_.sdfHeight);
    const float step_x = static_cast<float>(field_width) / static_cast<float>(header_.width);
    const float step_y = static_cast<float>(field_height) / static_cast<float>(header_.height);
    uint8_t* pixel = mask_.pixels.data();
    for (int y = 0; y < header_.height; ++y) {
        for (int x = 0; x < header_.width; ++x) {
            const float distance = Between(field_.data(), field_width, field_height,
                                           (static_cast<float>(x) + 0.5f) * step_x - 0.5f,
                                           (static_cast<float>(y) + 0.5f) * step_y - 0.5f);
            const float share = std::clamp((distance - outside) / (inside - outside), 0.0f, 1.0f);
            *pixel++ = Byte(share * share * (3 - 2 * share));
        }
    }
}

// Which pixels are inside, or which ones aren't what they were. Then those that are something between.
void AlphaSequence::DecodeRleXor(ByteView payload, bool is_key, int frameIndex) {
    ByteView runs = payload, edges;
    if (header_.codecFlags & has_edges) {
        if (payload.size() < 4) {
            LogError("[AlphaSeq] RLE XOR: rawData too small for rle_size header, frame ", frameIndex);
            return;
        }
        const auto wanted = std::max<int64_t>(0, Little<int32_t>(payload, 0));
        const ByteView rest = payload.subspan(4);
        const size_t size = std::min(static_cast<size_t>(wanted), rest.size());
        runs = rest.first(size);
        edges = rest.subspan(size);
    }
    engine::Bytes& decoded = staging_;
    decoded.resize(inside_.size());
    RleDecode(runs, decoded);
    for (size_t i = 0; i < inside_.size(); ++i) {
        inside_[i] = is_key ? decoded[i] : inside_[i] ^ decoded[i];
        mask_.pixels[i] = static_cast<uint8_t>(-inside_[i]);
    }
    if (edges.size() < 4) return;
    constexpr size_t edge_size = 5;
    const auto count = static_cast<size_t>(std::max(0, Little<int32_t>(edges, 0)));
    for (size_t i = 0, at = 4; i < count && at + edge_size <= edges.size(); ++i, at += edge_size) {
        const size_t place =
            size_t{Little<uint16_t>(edges, at + 2)} * header_.width + Little<uint16_t>(edges, at);
        if (place < mask_.pixels.size()) mask_.pixels[place] = edges[at + 4];
    }
}

}  // namespace game
