/*
 * Codes the masks of a film and joins them with the film. WriteMasks draws them in order and turns
 * each into a payload by the plan's codec, then writes a header, a table of offsets and sizes, and
 * the payloads. Each group begins with a key picture, which needs nothing before it; the others
 * build on their predecessors, so the order matters. Where coding loses something, Changes and
 * NewBlocks remember what a reader will have decoded, not what was drawn. The codecs of runs
 * compare with the last mask drawn, as inside and outside survive exactly.
 */
#include "tools/pack_films/mask_writer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

#include "engine/core/error.h"

namespace game {

using engine::Bytes;

namespace {

using Codec = MaskPlan::Codec;
using Block = std::array<uint8_t, 8>;
using Pixels = std::array<uint8_t, 16>;

// The argument's type decides how many bytes are written, hence the casts at the calls. They come
// in the machine's own order.
template <class Number>
void Add(Bytes& file, Number number) {
    const auto* const bytes = reinterpret_cast<const uint8_t*>(&number);
    file.insert(file.end(), bytes, bytes + sizeof number);
}

// The eight values between its ends, in their order.
Block EncodeBlock(const Pixels& pixels) {
    // Eight bytes for 16 pixels: the highest value, the lowest, and 48 bits with a place of three
    // bits for each pixel. Place 0 is the high end, 1 the low end, and 2 to 7 go down between
    // them.
    const auto [low, high] = std::minmax_element(pixels.begin(), pixels.end());
    Block block{*high, *low};
    // Also keeps the division below from a zero.
    if (*high == *low) return block;  // all are its first end
    uint64_t places = 0;
    for (size_t i = 0; i < pixels.size(); ++i) {
        // Sevenths of the way down from the high end, rounded. With ends 240 and 30, a pixel of
        // 150 gives (7 * 90 + 105) / 210 = 3 steps, which is place 4.
        const int steps = (7 * (*high - pixels[i]) + (*high - *low) / 2) / (*high - *low);
        const uint64_t place = steps == 0 ? 0 : steps == 7 ? 1 : static_cast<uint64_t>(steps) + 1;
        places |= place << 3 * i;
    }
    // The low six bytes, which come first in memory on a little-endian machine.
    std::memcpy(&block[2], &places, 6);
    return block;
}

// A block beyond the edge goes on as it ends there.
Pixels PixelsOf(const AlphaMask& mask, int block_x, int block_y) {
    // In a mask 6 pixels wide, block 1 covers columns 4 to 7, and 6 and 7 repeat column 5.
    Pixels pixels;
    for (int i = 0; i < 16; ++i) {
        const int x = std::min(block_x * 4 + i % 4, mask.width - 1);
        const int y = std::min(block_y * 4 + i / 4, mask.height - 1);
        pixels[static_cast<size_t>(i)] = mask.pixels[static_cast<size_t>(y) * mask.width + x];
    }
    return pixels;
}

// Row by row from the left, with the sizes rounded up. The users count the calls to know which
// block they have, so this order is part of the format.
template <class Body>
void ForEachBlock(const AlphaMask& mask, const Body& body) {
    for (int y = 0; y < (mask.height + 3) / 4; ++y) {
        for (int x = 0; x < (mask.width + 3) / 4; ++x) body(PixelsOf(mask, x, y));
    }
}

// Only what differs so much that somebody could see it.
class NewBlocks {
  public:
    // A payload is two bits for each block, then the eight bytes of each fresh one in the same
    // order. Pictures have to come in sequence, and the first has to be a key, which fills seen_.
    Bytes Next(const AlphaMask& mask, bool is_key) {
        // These numbers are written to the file.
        enum { keep, empty, full, fresh };
        std::vector<int> flags;
        Bytes blocks;
        if (is_key) seen_.clear();
        ForEachBlock(mask, [&](const Pixels& pixels) {
            const auto is_near = [&](const Pixels& other, int unseen) {
                return std::equal(pixels.begin(), pixels.end(), other.begin(),
                                  [&](int wanted, int shown) { return std::abs(wanted - shown) <= unseen; });
            };
            Pixels none{}, all;
            all.fill(255);
            const size_t index = flags.size();
            if (seen_.size() == index) seen_.emplace_back();
            int flag = fresh;
            // Compared with what is shown, not with the last mask, so slow changes can't slip by.
            // If a block fades by 4 a picture, it's kept at 4 and 8 and renewed at 12. In a key
            // picture nothing is kept, for a reader may start there.
            if (!is_key && is_near(seen_[index], 10)) flag = keep;
            if (flag == fresh && is_near(none, 3)) flag = empty;
            if (flag == fresh && is_near(all, 3)) flag = full;
            if (flag == empty) seen_[index] = none;
            if (flag == full) seen_[index] = all;
            if (flag == fresh) {
                const Block block = EncodeBlock(pixels);
                blocks.insert(blocks.end(), block.begin(), block.end());
                uint8_t shown[16];
                // Coding rounds the pixels, so what comes out of the block is remembered, as a
                // reader will have it.
                DecodeBlock(block.data(), shown);
                std::copy_n(shown, 16, seen_[index].begin());
            }
            flags.push_back(flag);
        });
        // Four flags fit in a byte, the first in the lowest bits: 1 and then 3 give 1 + 3 * 4 =
        // 13. Five flags take two bytes.
        Bytes payload((2 * flags.size() + 7) / 8);
        for (size_t i = 0; i < flags.size(); ++i)
            payload[i / 4] |= static_cast<uint8_t>(flags[i] << i % 4 * 2);
        payload.insert(payload.end(), blocks.begin(), blocks.end());
        return payload;
    }

  private:
    std::vector<Pixels> seen_;
};

// How much around each place is opaque: the more, the further inside it is.
Bytes Distances(const AlphaMask& mask, int width, int height) {
    constexpr int reach = 4;
    Bytes field;
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            // The average of 8 x 8 pixels around the middle of a 4 x 4 cell, so neighbouring
            // windows overlap by half. If half of a window is opaque, that gives 32 * 255 / 64 =
            // 127. Beyond the edge the outermost pixels repeat.
            int sum = 0, count = 0;
            for (int y = row * 4 + 2 - reach; y < row * 4 + 2 + reach; ++y) {
                for (int x = column * 4 + 2 - reach; x < column * 4 + 2 + reach; ++x, ++count) {
                    const int inside_x = std::clamp(x, 0, mask.width - 1);
                    const int inside_y = std::clamp(y, 0, mask.height - 1);
                    sum += mask.pixels[static_cast<size_t>(inside_y) * mask.width + inside_x];
                }
            }
            field.push_back(static_cast<uint8_t>(sum / count));
        }
    }
    return field;
}

// Writes the first value, then the lengths of runs that alternate between 0 and 1: 0 0 0 1 1
// becomes 0, 3, 2. There must be at least one value, and none but 0 and 1, as the search for a
// run's end looks for 1 minus its value.
Bytes Runs(const Bytes& inside) {
    constexpr int longest = 65'535, mark = 255;
    Bytes runs = {inside.front()};
    const auto add = [&](size_t length) {
        // Lengths below 255 take one byte; longer ones take the mark and two bytes.
        if (length < mark) return runs.push_back(static_cast<uint8_t>(length));
        runs.push_back(mark);
        Add(runs, static_cast<uint16_t>(length));
    };
    for (size_t at = 0; at < inside.size();) {
        const auto begin = inside.begin() + static_cast<ptrdiff_t>(at);
        auto length = static_cast<size_t>(std::find(begin, inside.end(), 1 - *begin) - begin);
        at += length;
        // A run of 70000 becomes 65535, 0 and 4465: the empty run between them keeps the
        // alternation right.
        for (; length > longest; length -= longest) {
            add(longest);
            add(0);  // of the other kind
        }
        add(length);
    }
    return runs;
}

Bytes InsideOf(const AlphaMask& mask) {
    Bytes inside;
    for (const uint8_t pixel : mask.pixels) inside.push_back(pixel >= 128);
    return inside;
}

// With a mask before, the runs tell which pixels have changed sides, so a still picture is a
// single long run of zeros. Both masks must have the same size.
Bytes RunsOf(const AlphaMask& mask, const AlphaMask* before, bool has_edges) {
    Bytes changed = InsideOf(mask);
    if (before) {
        const Bytes old = InsideOf(*before);
        for (size_t i = 0; i < old.size(); ++i) changed[i] ^= old[i];
    }
    const Bytes runs = Runs(changed);
    if (!has_edges) return runs;
    Bytes edges;
    int32_t count = 0;
    for (size_t i = 0; i < mask.pixels.size(); ++i) {
        // Pixels that are neither clear nor opaque are listed in each picture, not just when they
        // change: column, row and opacity, five bytes in all. The runs cover the others.
        if (mask.pixels[i] == 0 || mask.pixels[i] == 255) continue;
        ++count;
        Add(edges, static_cast<uint16_t>(i % static_cast<size_t>(mask.width)));
        Add(edges, static_cast<uint16_t>(i / static_cast<size_t>(mask.width)));
        edges.push_back(mask.pixels[i]);
    }
    Bytes payload;
    // The length comes first, for the runs have no end mark and the edges follow them.
    Add(payload, static_cast<int32_t>(runs.size()));
    payload.insert(payload.end(), runs.begin(), runs.end());
    Add(payload, count);
    payload.insert(payload.end(), edges.begin(), edges.end());
    return payload;
}

// What is to be added to the picture that is seen by now. That has to be known, or small mistakes would add
// up.
class Changes {
  public:
    // Differences from -255 to 255 are squeezed into 1 to 255, with 128 for no change. From 100 to
    // 200 it's 128 + 50 = 178, which Add turns back into 100 + 100 = 200. A difference of 1 rounds
    // to none, and stays in the next comparison.
    Bytes To(const Bytes& wanted, bool is_key) const {
        if (is_key) return wanted;
        Bytes changes;
        for (size_t i = 0; i < wanted.size(); ++i)
            changes.push_back(static_cast<uint8_t>(128 + std::lround((wanted[i] - seen_[i]) * 127.0f / 255)));
        return changes;
    }
    // These have been written.
    void Add(const Bytes& changes, bool is_key) {
        // A key picture holds the values themselves and sets the size for its group.
        if (is_key) seen_.assign(changes.size(), 0);
        for (size_t i = 0; i < changes.size(); ++i) {
            const long value =
                is_key ? changes[i] : seen_[i] + std::lround((changes[i] - 128) * 255.0f / 127);
            seen_[i] = static_cast<uint8_t>(std::clamp(value, 0L, 255L));
        }
    }

  private:
    Bytes seen_;
};

// Codes the values or changes as blocks, then decodes them again, so that Changes learns what a
// reader will get, with the losses of the blocks.
Bytes BlocksOf(const AlphaMask& mask, Changes& changes, bool is_key) {
    const AlphaMask wanted{mask.width, mask.height, changes.To(mask.pixels, is_key)};
    Bytes payload, read(mask.pixels.size());
    int block_index = 0;
    ForEachBlock(wanted, [&](const Pixels& pixels) {
        const Block block = EncodeBlock(pixels);
        payload.insert(payload.end(), block.begin(), block.end());
        uint8_t shown[16];
        DecodeBlock(block.data(), shown);
        const int columns = (mask.width + 3) / 4;
        // With 10 pixels a row there are 3 columns of blocks, so block 4 begins at column 4 and
        // row 4. Its pixels beyond the edge are dropped below.
        const int left = block_index % columns * 4, top = block_index / columns * 4;
        ++block_index;
        for (int i = 0; i < 16; ++i) {
            const int x = left + i % 4, y = top + i / 4;
            if (x < mask.width && y < mask.height) read[static_cast<size_t>(y) * mask.width + x] = shown[i];
        }
    });
    changes.Add(read, is_key);
    return payload;
}

// Nothing is lost after To here, so the payload itself is what a reader has.
Bytes FieldOf(const AlphaMask& mask, int width, int height, Changes& changes, bool is_key) {
    Bytes payload = changes.To(Distances(mask, width, height), is_key);
    changes.Add(payload, is_key);
    return payload;
}

}  // namespace

// The picture's lowest row comes first, but the mask's highest does, so the rows are taken in
// reverse.
AlphaMask MaskOf(const engine::Image& picture) {
    AlphaMask mask{picture.width, picture.height, {}};
    mask.pixels.reserve(picture.pixels.size());
    for (int y = picture.height - 1; y >= 0; --y) {
        for (int x = 0; x < picture.width; ++x) mask.pixels.push_back(picture.At(x, y).a);
    }
    return mask;
}

// The drawn masks must have the plan's size, and group must be at least 1, as it's a divisor.
// Sizes, count and group are written in 16 bits.
Bytes WriteMasks(const MaskPlan& plan) {
    constexpr uint32_t short_magic = 0x48504C41, long_magic = 0x32504C41;
    const int field_width = (plan.width + 3) / 4, field_height = (plan.height + 3) / 4;
    std::vector<Bytes> payloads;
    AlphaMask before;
    Changes changes;
    NewBlocks new_blocks;
    for (int i = 0; i < plan.count; ++i) {
        const bool is_key = i % plan.group == 0;
        AlphaMask mask = plan.draw(i);
        const AlphaMask* const known = is_key ? nullptr : &before;
        switch (plan.codec) {
            case Codec::Blocks:
                payloads.push_back(BlocksOf(mask, changes, is_key));
                break;
            case Codec::NewBlocks:
                payloads.push_back(new_blocks.Next(mask, is_key));
                break;
            case Codec::Distances:
                payloads.push_back(FieldOf(mask, field_width, field_height, changes, is_key));
                break;
            default:
                payloads.push_back(RunsOf(mask, known, plan.codec == Codec::RunsAndEdges));
        }
        before = std::move(mask);
    }

    Bytes file;
    const auto add_short = [&](int number) { Add(file, static_cast<uint16_t>(number)); };
    Add(file, plan.has_short_header ? short_magic : long_magic);
    for (const int number : {1, plan.width, plan.height, plan.count}) add_short(number);
    Add(file, plan.rate);
    add_short(plan.group);
    if (!plan.has_short_header) {
        // In the order of MaskPlan::Codec. Both kinds of runs share a number, and the byte after
        // it tells whether edges follow.
        constexpr uint8_t codecs[] = {255, 0, 1, 2, 2};
        file.push_back(codecs[static_cast<size_t>(plan.codec)]);
        file.push_back(plan.codec == Codec::RunsAndEdges);
    }
    add_short(field_width);  // as many as there are blocks
    add_short(field_height);
    if (plan.has_short_header) {
        add_short(0);
    } else {
        const bool has_field = plan.codec == Codec::Distances;
        Add(file, static_cast<uint32_t>(has_field ? field_width : 0));
        Add(file, static_cast<uint32_t>(has_field ? field_height : 0));
    }
    // The two offsets written next take 8 bytes, then the table begins, with 8 bytes a picture.
    // After the short header of 24 bytes it's at 32, and the payloads of three pictures begin at
    // 56. Offsets count from the start of the masks, not of a packed film.
    const size_t table = file.size() + 8;
    size_t at = table + payloads.size() * 8;
    Add(file, static_cast<uint32_t>(table));
    Add(file, static_cast<uint32_t>(at));
    for (size_t i = 0; i < payloads.size(); ++i) {
        constexpr size_t most = 0xffffff;
        if (payloads[i].size() > most) engine::Throw(engine::ErrorKind::OutOfRange, "a mask is too large");
        const bool is_key = i % static_cast<size_t>(plan.group) == 0;
        Add(file, static_cast<uint32_t>(at));
        // The low 24 bits hold the size, which is why it's limited above, and the next bit marks a
        // picture that needs earlier ones: 1000 bytes of such a one give 0x010003E8.
        Add(file, static_cast<uint32_t>(payloads[i].size() | size_t{!is_key} << 24));
        at += payloads[i].size();
    }
    for (const Bytes& payload : payloads) file.insert(file.end(), payload.begin(), payload.end());
    return file;
}

// The masks lie inside the film, after its first 4096 bytes: a film of 10000 is split into 4096
// and 5904. A shorter film stays whole in front of them. The header gives the length of the front
// part and both full sizes.
Bytes PackFilm(engine::ByteView film, engine::ByteView masks) {
    constexpr size_t most_in_front = 4096;
    const size_t in_front = std::min(film.size(), most_in_front);
    Bytes file;
    Add(file, AvpkLoader::MAGIC);
    Add(file, static_cast<uint16_t>(AvpkLoader::EXPECTED_VERSION));
    Add(file, static_cast<uint16_t>(in_front));
    Add(file, static_cast<uint32_t>(film.size()));
    Add(file, static_cast<uint32_t>(masks.size()));
    Add(file, uint32_t{0});
    file.insert(file.end(), film.begin(), film.begin() + static_cast<ptrdiff_t>(in_front));
    file.insert(file.end(), masks.begin(), masks.end());
    file.insert(file.end(), film.begin() + static_cast<ptrdiff_t>(in_front), film.end());
    return file;
}

}  // namespace game
