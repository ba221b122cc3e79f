#include "engine/render/gif.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>

#include "engine/core/error.h"
#include "engine/core/guard.h"

namespace engine {

namespace {

constexpr size_t most_pixels = 1 << 26;  // of all frames: 256 MiB

// The end of the file is an error.
class Reader {
  public:
    explicit Reader(ByteView file) : rest_(file) {}

    int Byte() { return Take(1)[0]; }
    int Short() {
        const ByteView two = Take(2);
        return two[0] | two[1] << 8;
    }
    ByteView Take(size_t size) {
        if (rest_.size() < size) Throw(ErrorKind::Format, "the GIF ends too early");
        const ByteView taken = rest_.first(size);
        rest_ = rest_.subspan(size);
        return taken;
    }
    // Blocks of up to 255 bytes, up to an empty one.
    Bytes Blocks() {
        Bytes all;
        while (const int size = Byte()) {
            const ByteView block = Take(static_cast<size_t>(size));
            all.insert(all.end(), block.begin(), block.end());
        }
        return all;
    }

  private:
    ByteView rest_;
};

size_t AreaOf(int width, int height) {
    return static_cast<size_t>(width) * static_cast<size_t>(height);
}

using Colors = std::vector<Pixel>;
Colors ReadColors(Reader& file, int flags) {
    Colors colors(size_t{2} << (flags & 7));
    for (Pixel& color : colors) {
        const ByteView rgb = file.Take(3);
        color = {rgb[0], rgb[1], rgb[2]};
    }
    return colors;
}

// The numbers of the colours, at most so many. Each code stands for one, or for a code and one behind it.
Bytes Unpack(ByteView packed, int first_bits, size_t most) {
    constexpr int most_codes = 4096, none = -1;
    struct Code {
        int before = none;
        uint8_t last = 0, first = 0;
        int length = 1;
    };
    std::array<Code, most_codes> codes;
    const int clear = 1 << first_bits, end = clear + 1;
    for (int i = 0; i < clear; ++i)
        codes[static_cast<size_t>(i)].last = codes[static_cast<size_t>(i)].first = static_cast<uint8_t>(i);
    int next = end + 1, bits = first_bits + 1, previous = none;
    uint32_t held = 0;
    int held_bits = 0;
    Bytes colors;
    colors.reserve(most);
    for (const uint8_t byte : packed) {
        held |= static_cast<uint32_t>(byte) << held_bits;
        held_bits += 8;
        while (held_bits >= bits) {
            const int code = static_cast<int>(held & ((1u << bits) - 1));
            held >>= bits;
            held_bits -= bits;
            if (code == end || colors.size() >= most) return colors;
            if (code == clear) {
                next = end + 1;
                bits = first_bits + 1;
                previous = none;
                continue;
            }
            // One that isn't there yet can only be the next.
            if (code > next || (code == next && previous == none))
                Throw(ErrorKind::Format, "a GIF has a wrong code");
            if (previous != none && next < most_codes) {
                const Code& before = codes[static_cast<size_t>(previous)];
                const uint8_t last = codes[static_cast<size_t>(code == next ? previous : code)].first;
                codes[static_cast<size_t>(next++)] = {previous, last, before.first, before.length + 1};
                if (next == 1 << bits && bits < 12) ++bits;
            }
            const size_t start = colors.size();
            colors.resize(start + static_cast<size_t>(codes[static_cast<size_t>(code)].length));
            size_t at = colors.size();
            for (int part = code; part != none; part = codes[static_cast<size_t>(part)].before)
                colors[--at] = codes[static_cast<size_t>(part)].last;
            previous = code;
        }
    }
    return colors;
}

// What becomes of a frame: the rest of the numbers says the same as 0.
enum class Afterwards { Stays = 0, Cleared = 2, AsBefore = 3 };

struct About {
    Afterwards afterwards = Afterwards::Stays;
    int transparent = -1;
    float seconds = 0;
};

// In files that are seen while they load, lines come in four rounds.
int LineOf(int row, int height, bool is_in_rounds) {
    if (!is_in_rounds) return row;
    constexpr struct { int first, step; } rounds[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    for (const auto& round : rounds) {
        const int rows = std::max(0, (height - round.first + round.step - 1) / round.step);
        if (row < rows) return round.first + row * round.step;
        row -= rows;
    }
    return height - 1;
}

class Decoder {
  public:
    explicit Decoder(ByteView bytes) : file_(bytes) {}

    void Run(Film& film) {
        const ByteView name = file_.Take(6);
        if (!std::equal(name.begin(), name.begin() + 4, "GIF8")) Throw(ErrorKind::Format, "no GIF");
        const int width = file_.Short(), height = file_.Short();
        if (width == 0 || height == 0 || AreaOf(width, height) > most_pixels)
            Throw(ErrorKind::Format, "a GIF is too large");
        const int flags = file_.Byte();
        file_.Take(2);  // background and the shape of pixels
        if (flags & 0x80) colors_ = ReadColors(file_, flags);
        canvas_ = Image(width, height);
        while (true) {
            switch (file_.Byte()) {
                case 0x21:
                    ReadExtension();
                    break;
                case 0x2c:
                    ReadFrame(film);
                    break;
                case 0x3b:
                    return;
                default:
                    Throw(ErrorKind::Format, "a GIF has an unknown block");
            }
        }
    }

  private:
    void ReadExtension() {
        constexpr int control = 0xf9;
        const int kind = file_.Byte();
        const Bytes data = file_.Blocks();
        if (kind != control || data.size() < 4) return;
        about_.afterwards = static_cast<Afterwards>(data[0] >> 2 & 3);
        about_.transparent = data[0] & 1 ? data[3] : -1;
        about_.seconds = static_cast<float>(data[1] | data[2] << 8) / 100;
    }

    void ReadFrame(Film& film) {
        const int left = file_.Short(), top = file_.Short(), width = file_.Short(), height = file_.Short();
        const int flags = file_.Byte();
        const Colors own = flags & 0x80 ? ReadColors(file_, flags) : Colors();
        const Colors& colors = own.empty() ? colors_ : own;
        const int first_bits = file_.Byte();
        const Bytes packed = file_.Blocks();
        if (first_bits < 1 || first_bits > 8) Throw(ErrorKind::Format, "a GIF has wrong codes");
        if (left + width > canvas_.width || top + height > canvas_.height)
            Throw(ErrorKind::Format, "a frame of a GIF is too large");
        if ((film.frames.size() + 1) * canvas_.pixels.size() > most_pixels)
            Throw(ErrorKind::Format, "a GIF is too long");

        const Image before = about_.afterwards == Afterwards::AsBefore ? canvas_ : Image();
        const Bytes numbers = Unpack(packed, first_bits, AreaOf(width, height));
        for (size_t i = 0; i < numbers.size() && i < AreaOf(width, height); ++i) {
            const int number = numbers[i];
            if (number == about_.transparent || static_cast<size_t>(number) >= colors.size()) continue;
            const int row = LineOf(static_cast<int>(i) / width, height, flags & 0x40);
            At(left + static_cast<int>(i) % width, top + row) = colors[static_cast<size_t>(number)];
        }
        // As browsers do: who says nothing means a tenth of a second.
        film.frames.push_back({canvas_, about_.seconds > 0.01f ? about_.seconds : 0.1f});
        if (about_.afterwards == Afterwards::Cleared) {
            for (int y = top; y < top + height; ++y)
                for (int x = left; x < left + width; ++x) At(x, y) = {0, 0, 0, 0};
        } else if (about_.afterwards == Afterwards::AsBefore) {
            canvas_ = before;
        }
        about_ = {};
    }

    // Files count from the top.
    Pixel& At(int x, int y) { return canvas_.At(x, canvas_.height - 1 - y); }

    Reader file_;
    Colors colors_;  // of frames without their own
    Image canvas_;
    About about_;  // the next frame
};

}  // namespace

float Film::Length() const {
    float length = 0;
    for (const Frame& frame : frames) length += frame.seconds;
    return length;
}

const Film::Frame& Film::At(double seconds) const {
    double left = std::fmod(seconds, static_cast<double>(Length()));
    for (const Frame& frame : frames) {
        left -= static_cast<double>(frame.seconds);
        if (left < 0) return frame;
    }
    return frames.back();
}

std::optional<Film> DecodeGif(ByteView file) {
    Film film;
    Guard("GIF", [&] { Decoder(file).Run(film); });
    return film.frames.empty() ? std::nullopt : std::optional(std::move(film));
}

}  // namespace engine
