#include "engine/video/film_reader.h"

#include <algorithm>
#include <chrono>
#include <tuple>

#include "engine/core/error.h"
#include "engine/core/text.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace engine {

namespace {

constexpr AVRational ticks = {1, 10'000'000};
constexpr int64_t longest_pause = 100'000'000;  // between two pictures

template <auto free>
struct Freed {
    template <class T>
    void operator()(T* object) const {
        free(&object);
    }
};
using Format = std::unique_ptr<AVFormatContext, Freed<avformat_close_input>>;
using Codec = std::unique_ptr<AVCodecContext, Freed<avcodec_free_context>>;
using Frame = std::unique_ptr<AVFrame, Freed<av_frame_free>>;
using Packet = std::unique_ptr<AVPacket, Freed<av_packet_free>>;
using Resampler = std::unique_ptr<SwrContext, Freed<swr_free>>;

void Check(int result, std::string_view what) {
    if (result >= 0) return;
    char reason[AV_ERROR_MAX_STRING_SIZE] = "";
    av_strerror(result, reason, sizeof reason);
    Throw(ErrorKind::Format, Concat(what, ": ", static_cast<const char*>(reason)));
}

bool IsOnNetwork(std::string_view source) {
    return source.starts_with("http://") || source.starts_with("https://");
}

// One kind of stream of a film, decoded.
class Track {
  public:
    Track(const std::string& source, AVMediaType kind, const std::atomic<bool>& cancelled)
        : cancelled_(cancelled) {
        Open(source);
        index_ = av_find_best_stream(format_.get(), kind, -1, -1, nullptr, 0);
        if (index_ < 0) return;
        for (unsigned i = 0; i < format_->nb_streams; ++i) {
            if (static_cast<int>(i) != index_) format_->streams[i]->discard = AVDISCARD_ALL;
        }
        const AVCodecParameters& parameters = *Stream().codecpar;
        const AVCodecID codec = parameters.codec_id;
        if (kind == AVMEDIA_TYPE_AUDIO && codec != AV_CODEC_ID_AAC && codec != AV_CODEC_ID_MP3) {
            index_ = -1;  // nobody hears it, and the film goes on
            return;
        }
        if (kind == AVMEDIA_TYPE_VIDEO) {
            if (codec != AV_CODEC_ID_H264) Throw(ErrorKind::NotSupported, "not in H.264");
            CheckSize(parameters.width, parameters.height);
        }
        const AVCodec* const decoder = avcodec_find_decoder(codec);
        if (!decoder) Throw(ErrorKind::NotSupported, "nothing reads it");
        codec_.reset(avcodec_alloc_context3(decoder));
        Check(avcodec_parameters_to_context(codec_.get(), &parameters), "its stream");
        codec_->thread_count = 1;
        codec_->pkt_timebase = Stream().time_base;
        codec_->max_pixels = int64_t{FilmReader::longest_side} * FilmReader::longest_side;
        Check(avcodec_open2(codec_.get(), decoder, nullptr), "its decoder");
    }

    bool IsThere() const { return index_ >= 0; }
    const AVStream& Stream() const { return *format_->streams[index_]; }
    const AVFrame& Current() const { return *frame_; }

    static void CheckSize(int width, int height) {
        const bool fits = width > 0 && height > 0 && width <= FilmReader::longest_side &&
                          height <= FilmReader::longest_side;
        if (!fits) Throw(ErrorKind::Format, Concat("pictures of ", width, " x ", height));
    }

    bool Next() {
        constexpr int most_broken = 1000;
        for (int broken = 0; broken < most_broken;) {
            const int result = avcodec_receive_frame(codec_.get(), frame_.get());
            if (result == AVERROR_EOF) return false;
            if (result >= 0) return true;
            if (result != AVERROR(EAGAIN)) ++broken;  // on with the next one
            Feed();
        }
        Throw(ErrorKind::Format, "nothing of it can be read");
    }

    void Rewind() {
        const int64_t start = Stream().start_time == AV_NOPTS_VALUE ? 0 : Stream().start_time;
        Check(av_seek_frame(format_.get(), index_, start, AVSEEK_FLAG_BACKWARD), "its beginning");
        avcodec_flush_buffers(codec_.get());
        has_ended_ = false;
    }

  private:
    void Open(const std::string& source) {
        const bool is_on_network = IsOnNetwork(source);
        AVFormatContext* format = avformat_alloc_context();
        format->interrupt_callback = {[](void* track) { return int{static_cast<Track*>(track)->IsOver()}; },
                                      this};
        // A film leads nowhere else, and certainly not from the network to files.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "protocol_whitelist", is_on_network ? "http,https,tcp,tls" : "file", 0);
        // A few bytes can claim any number of streams with any number of pictures.
        av_dict_set(&options, "max_streams", "8", 0);
        av_max_alloc(size_t{16} << 20);
        if (is_on_network) {
            av_dict_set(&options, "tls_verify", "1", 0);
            av_dict_set(&options, "rw_timeout", "15000000", 0);  // us
            av_dict_set(&options, "multiple_requests", "1", 0);
        }
        const std::string address = is_on_network ? source : "file:" + source;
        const int opened =
            avformat_open_input(&format, address.c_str(), av_find_input_format("mp4"), &options);
        av_dict_free(&options);
        Check(opened, "it can't be opened");
        format_.reset(format);
        is_open_ = true;
    }

    // Opening has its time; what plays may take as long as it likes.
    bool IsOver() const {
        return cancelled_ || (!is_open_ && std::chrono::steady_clock::now() > open_until_);
    }

    void Feed() {
        while (!has_ended_) {
            if (cancelled_) Throw(ErrorKind::InvalidOperation, "cancelled");
            const int result = av_read_frame(format_.get(), packet_.get());
            if (result == AVERROR_EOF) {
                has_ended_ = true;
                avcodec_send_packet(codec_.get(), nullptr);
                return;
            }
            Check(result, "it breaks off");
            const bool is_ours = packet_->stream_index == index_;
            if (is_ours) avcodec_send_packet(codec_.get(), packet_.get());
            av_packet_unref(packet_.get());
            if (is_ours) return;
        }
        Throw(ErrorKind::Format, "its end can't be read");
    }

    const std::atomic<bool>& cancelled_;
    const std::chrono::steady_clock::time_point open_until_ =
        std::chrono::steady_clock::now() + std::chrono::seconds(30);
    bool is_open_ = false;
    bool has_ended_ = false;
    int index_ = -1;
    Format format_;
    Codec codec_;
    Frame frame_{av_frame_alloc()};
    Packet packet_{av_packet_alloc()};
};

}  // namespace

struct FilmReader::State {
    Track track;
    int width = 0, height = 0;
    int64_t first_time = AV_NOPTS_VALUE;
    int64_t stamp = 0, end = 0;
    int format = -1;
    std::unique_ptr<SwsContext, decltype(&sws_freeContext)> painter{nullptr, &sws_freeContext};

    State(const std::string& source, const std::atomic<bool>& cancelled)
        : track(source, AVMEDIA_TYPE_VIDEO, cancelled) {}

    void MakePainter(const AVFrame& picture) {
        format = picture.format;
        // The quickest way leaves out columns behind the last eight.
        const int flags = SWS_BILINEAR | (picture.width % 8 != 0 ? SWS_ACCURATE_RND : 0);
        painter.reset(sws_getContext(picture.width, picture.height, static_cast<AVPixelFormat>(format),
                                     picture.width, picture.height, AV_PIX_FMT_BGRA, flags, nullptr, nullptr,
                                     nullptr));
        if (!painter) Throw(ErrorKind::NotSupported, "pictures of an unknown kind");
        const int* const colours = sws_getCoefficients(
            picture.colorspace == AVCOL_SPC_UNSPECIFIED ? SWS_CS_DEFAULT : picture.colorspace);
        constexpr int one = 1 << 16;
        sws_setColorspaceDetails(painter.get(), colours, picture.color_range == AVCOL_RANGE_JPEG,
                                 sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, one, one);
    }

    int64_t LengthOfPicture() const {
        const int64_t length = av_rescale_q(track.Current().pkt_duration, track.Stream().time_base, ticks);
        return length > 0 && length < longest_pause ? length : 10'000'000 / 30;
    }
};

FilmReader::FilmReader(const std::string& source, const std::atomic<bool>& cancelled) {
    av_log_set_level(AV_LOG_QUIET);  // what matters is thrown
    state_ = std::make_unique<State>(source, cancelled);
    if (!state_->track.IsThere()) Throw(ErrorKind::Format, "it has no pictures");
}

FilmReader::~FilmReader() = default;

bool FilmReader::Next() {
    State& state = *state_;
    if (!state.track.Next()) return false;
    const AVFrame& picture = state.track.Current();
    Track::CheckSize(picture.width, picture.height);
    if (state.width == 0) {
        state.width = picture.width;
        state.height = picture.height;
    }
    if (picture.width != state.width || picture.height != state.height)
        Throw(ErrorKind::Format, "its pictures change their size");
    const int64_t time = picture.best_effort_timestamp;
    if (state.first_time == AV_NOPTS_VALUE) state.first_time = time;
    // Rounded up: the time of picture 1 must not count as the last moment of picture 0.
    int64_t stamp = state.end;
    if (time != AV_NOPTS_VALUE)
        stamp = av_rescale_q_rnd(time - state.first_time, state.track.Stream().time_base, ticks, AV_ROUND_UP);
    if (stamp < state.stamp || stamp > state.end + longest_pause) stamp = state.end;
    state.stamp = stamp;
    state.end = stamp + state.LengthOfPicture();
    return true;
}

int64_t FilmReader::End() const {
    return state_->end;
}

void FilmReader::Paint(FilmFrame& frame) const {
    State& state = *state_;
    const AVFrame& picture = state.track.Current();
    frame.width = picture.width;
    frame.height = picture.height;
    frame.stamp = state.stamp;
    frame.pixels.resize(static_cast<size_t>(picture.width) * picture.height);
    if (!state.painter || state.format != picture.format) state.MakePainter(picture);
    // From the last row on, upwards.
    const int stride = picture.width * 4;
    uint8_t* const top = reinterpret_cast<uint8_t*>(frame.pixels.data()) +
                         static_cast<ptrdiff_t>(stride) * (picture.height - 1);
    uint8_t* const rows[] = {top, nullptr, nullptr, nullptr};
    const int strides[] = {-stride, 0, 0, 0};
    sws_scale(state.painter.get(), picture.data, picture.linesize, 0, picture.height, rows, strides);
}

void FilmReader::Rewind() {
    state_->track.Rewind();
    state_->stamp = state_->end = 0;
}

std::shared_ptr<const Sound> FilmReader::ReadSound(const std::string& source,
                                                   const std::atomic<bool>& cancelled) {
    constexpr int rate = 48000;
    constexpr size_t most_samples = size_t{rate} * 2 * 120;
    constexpr int lowest_rate = 7350;  // that AAC knows; of less, a piece would fill minutes
    Track track(source, AVMEDIA_TYPE_AUDIO, cancelled);
    if (!track.IsThere()) return nullptr;
    auto sound = std::make_shared<Sound>(Sound{rate, 2, {}});
    Resampler resampler;
    AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
    const auto kind = [&] {
        const AVFrame& piece = track.Current();
        return std::tuple(piece.format, piece.sample_rate, piece.ch_layout.nb_channels);
    };
    decltype(kind()) first_kind;
    while (sound->samples.size() < most_samples && track.Next()) {
        const AVFrame& piece = track.Current();
        if (piece.sample_rate < lowest_rate) Throw(ErrorKind::Format, "its sound has no such rate");
        if (resampler && kind() != first_kind) break;
        if (!resampler) {
            first_kind = kind();
            AVChannelLayout layout = piece.ch_layout;  // only read
            SwrContext* made = nullptr;
            Check(
                swr_alloc_set_opts2(&made, &stereo, AV_SAMPLE_FMT_S16, rate, &layout,
                                    static_cast<AVSampleFormat>(piece.format), piece.sample_rate, 0, nullptr),
                "its sound");
            resampler.reset(made);
            Check(swr_init(made), "its sound");
        }
        const int room = swr_get_out_samples(resampler.get(), piece.nb_samples);
        if (room <= 0) continue;
        const size_t before = sound->samples.size();
        sound->samples.resize(before + static_cast<size_t>(room) * 2);
        auto* to = reinterpret_cast<uint8_t*>(&sound->samples[before]);
        const int made = swr_convert(resampler.get(), &to, room,
                                     const_cast<const uint8_t**>(piece.extended_data), piece.nb_samples);
        sound->samples.resize(before + static_cast<size_t>(std::max(0, made)) * 2);
    }
    sound->samples.resize(std::min(sound->samples.size(), most_samples));
    return sound->samples.empty() ? nullptr : sound;
}

}  // namespace engine
