/*
 * Decodes a GIF from memory with giflib into complete frames, and picks the frame for a moment in
 * time. GifDecoder::Run walks through the records: an extension may set `about_` for the next
 * frame, and a frame is painted over the canvas left by those before it, then copied into the
 * film. Require throws at the first problem. DecodeGif runs all this within Guard and returns the
 * frames that the film holds afterwards, if there are any.
 */
#include "engine/render/gif.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <gif_lib.h>
#include <memory>

#include "engine/core/error.h"
#include "engine/core/guard.h"

namespace engine {

namespace {

constexpr size_t most_pixels = 1 << 24;  // of all frames: 64 MiB

void Require(bool is_good, const char* problem) {
    if (!is_good) Throw(ErrorKind::Format, problem);
}

// giflib calls this whenever it needs bytes. The view in UserData moves forward by what was taken,
// and a count below `size` tells giflib that the data has ended.
int ReadGif(GifFileType* gif, GifByteType* bytes, int size) {
    ByteView& rest = *static_cast<ByteView*>(gif->UserData);
    const ByteView taken = rest.first(std::min(rest.size(), static_cast<size_t>(size)));
    std::copy(taken.begin(), taken.end(), bytes);
    rest = rest.subspan(taken.size());
    return static_cast<int>(taken.size());
}
struct CloseGif {
    void operator()(GifFileType* gif) const { DGifCloseFile(gif, nullptr); }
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

class GifDecoder {
  public:
    // DGifOpen reads the header at once through `rest_`, so that member must be declared before
    // `gif_`. giflib keeps its address, so the decoder must not move.
    explicit GifDecoder(ByteView file) : rest_(file), gif_(DGifOpen(&rest_, ReadGif, nullptr)) {}

    void Run(Film& film) {
        Require(gif_ != nullptr, "no GIF");
        // Multiplied as size_t, since two 16-bit sides can exceed an int, and checked before the
        // canvas takes any memory.
        const size_t area = static_cast<size_t>(gif_->SWidth) * static_cast<size_t>(gif_->SHeight);
        Require(area > 0 && area <= most_pixels, "a GIF is too large");
        canvas_ = Image(gif_->SWidth, gif_->SHeight);
        while (true) {
            GifRecordType record = UNDEFINED_RECORD_TYPE;
            Require(DGifGetRecordType(gif_.get(), &record), "a GIF has an unknown block, or ends too early");
            if (record == TERMINATE_RECORD_TYPE) return;
            if (record == EXTENSION_RECORD_TYPE) ReadExtension();
            if (record == IMAGE_DESC_RECORD_TYPE) ReadFrame(film);
        }
    }

  private:
    void ReadExtension() {
        int kind = 0;
        GifByteType* block = nullptr;  // its first byte is its length
        bool is_good = DGifGetExtension(gif_.get(), &kind, &block);
        // Blocks of other kinds are read through as well, because the next record starts only
        // after the last of them.
        for (; is_good && block; is_good = DGifGetExtensionNext(gif_.get(), &block)) {
            if (kind == GRAPHICS_EXT_FUNC_CODE) DGifExtensionToGCB(block[0], block + 1, &about_);
        }
        Require(is_good, "a GIF ends too early");
    }

    void ReadFrame(Film& film) {
        Require(DGifGetImageDesc(gif_.get()), "a GIF has a broken frame");
        const GifImageDesc& frame = gif_->Image;
        Require(frame.Left + frame.Width <= canvas_.width && frame.Top + frame.Height <= canvas_.height,
                "a frame of a GIF is too large");
        // Counts the frame about to be added. At 640 by 480 there is room for 54 frames.
        Require((film.frames.size() + 1) * canvas_.pixels.size() <= most_pixels, "a GIF is too long");

        // Copied before anything is painted, and only if this frame has to be undone afterwards.
        const Image before = about_.DisposalMode == DISPOSE_PREVIOUS ? canvas_ : Image();
        const ColorMapObject* colors = frame.ColorMap ? frame.ColorMap : gif_->SColorMap;
        Bytes line(static_cast<size_t>(frame.Width));
        for (int row = 0; row < frame.Height; ++row) {
            Require(DGifGetLine(gif_.get(), line.data(), frame.Width), "a frame of a GIF is broken");
            const int y = frame.Top + LineOf(row, frame.Height, frame.Interlace);
            for (int x = 0; x < frame.Width; ++x) {
                const int number = line[static_cast<size_t>(x)];
                // Skipped pixels keep what the canvas has, so earlier frames show through.
                if (number == about_.TransparentColor || !colors || number >= colors->ColorCount) continue;
                const GifColorType& color = colors->Colors[number];
                At(frame.Left + x, y) = {color.Red, color.Green, color.Blue};
            }
        }
        // As browsers do: who says nothing means a tenth of a second.
        const float seconds = static_cast<float>(about_.DelayTime) / 100;
        // Stored before the disposal below, which prepares the canvas for the next frame. Delays
        // of 0 and 1 hundredths become 0.1 seconds, 2 stays 0.02, so no frame has a length of
        // zero.
        film.frames.push_back({canvas_, seconds > 0.01f ? seconds : 0.1f});
        if (about_.DisposalMode == DISPOSE_BACKGROUND) {
            for (int y = 0; y < frame.Height; ++y)
                for (int x = 0; x < frame.Width; ++x) At(frame.Left + x, frame.Top + y) = {0, 0, 0, 0};
        } else if (about_.DisposalMode == DISPOSE_PREVIOUS) {
            canvas_ = before;
        }
        // A control block holds for one frame; otherwise its delay and transparent colour would
        // pass on to the next.
        about_ = nothing_said;
    }

    // Files count from the top.
    Pixel& At(int x, int y) { return canvas_.At(x, canvas_.height - 1 - y); }

    static constexpr GraphicsControlBlock nothing_said{DISPOSAL_UNSPECIFIED, false, 0, NO_TRANSPARENT_COLOR};

    ByteView rest_;
    std::unique_ptr<GifFileType, CloseGif> gif_;
    Image canvas_;
    GraphicsControlBlock about_ = nothing_said;  // the next frame
};

}  // namespace

float Film::Length() const {
    float length = 0;
    for (const Frame& frame : frames) length += frame.seconds;
    return length;
}

const Film::Frame& Film::At(double seconds) const {
    // With frames of 0.1, 0.2 and 0.1 seconds, second 1.0 leaves 0.2 after two full runs. Taking
    // off 0.1 and then 0.2 goes below zero at the second frame, which is the answer.
    double left = std::fmod(seconds, static_cast<double>(Length()));
    for (const Frame& frame : frames) {
        left -= static_cast<double>(frame.seconds);
        if (left < 0) return frame;
    }
    // Rounding may leave a tiny rest after the last frame; it still counts as that frame.
    return frames.back();
}

std::optional<Film> DecodeGif(ByteView file) {
    Film film;
    Guard("GIF", [&] { GifDecoder(file).Run(film); });
    return film.frames.empty() ? std::nullopt : std::optional(std::move(film));
}

}  // namespace engine
