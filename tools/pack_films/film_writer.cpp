/*
 * Codes drawn pictures and perhaps a sound into an MP4 file on disk, then reads it back into
 * memory and deletes it. Write sets up a Track for each stream before the header is written, since
 * the header describes them all; then come the pictures, the sound and the trailer. Each Track
 * owns its encoder and one frame that is filled again and again. Failures of FFmpeg go through
 * Check and are thrown, and the destructors free what was opened.
 */
#include "tools/pack_films/film_writer.h"

#include <algorithm>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

namespace game {

using engine::Concat;
using engine::ErrorKind;

namespace {

int Check(int result, std::string_view what) {
    if (result < 0) engine::Throw(ErrorKind::Io, Concat("a film can't be written: ", what));
    return result;
}

// A stream of the film, whose pictures or pieces of sound are coded one after the other.
class Track {
  public:
    // One thread and the bitexact flag keep the output from depending on the machine's cores or
    // naming the library's version. The global header puts the coder's parameters into the
    // stream's description, where MP4 keeps them.
    Track(AVFormatContext& file, const char* encoder) : file_(file) {
        const AVCodec* const codec = avcodec_find_encoder_by_name(encoder);
        if (!codec) engine::Throw(ErrorKind::NotSupported, Concat("there is no encoder ", encoder));
        coder_ = avcodec_alloc_context3(codec);
        coder_->thread_count = 1;
        coder_->flags |= AV_CODEC_FLAG_BITEXACT | AV_CODEC_FLAG_GLOBAL_HEADER;
    }
    ~Track() {
        av_frame_free(&frame_);
        av_packet_free(&packet_);
        avcodec_free_context(&coder_);
    }
    Track(const Track&) = delete;

    // To be called once, after Coder() has been filled in and before the file's header is written.
    // It takes over the options, and frees them before Check can throw.
    void Begin(AVDictionary* options = nullptr) {
        const int opened = avcodec_open2(coder_, nullptr, &options);
        av_dict_free(&options);
        Check(opened, "its encoder");
        stream_ = avformat_new_stream(&file_, nullptr);
        // A wish: writing the header may choose another one, so Add converts the times of each
        // packet.
        stream_->time_base = coder_->time_base;
        // A coder of sound has no width.
        if (coder_->width > 0) stream_->avg_frame_rate = coder_->framerate;
        Check(avcodec_parameters_from_context(stream_->codecpar, coder_), "its stream");
    }
    // Null at the end.
    void Add(const AVFrame* frame) {
        Check(avcodec_send_frame(coder_, frame), "a frame");
        // One frame may give no packet or several, for the encoder looks ahead. A negative result
        // ends the loop, as when it wants another frame or has given out everything after the
        // null.
        while (avcodec_receive_packet(coder_, packet_) >= 0) {
            packet_->stream_index = stream_->index;
            // One tick of the coder, which is one picture in a track of pictures.
            if (packet_->duration == 0) packet_->duration = 1;
            av_packet_rescale_ts(packet_, coder_->time_base, stream_->time_base);
            // This takes over the packet's data and leaves it blank, so the same packet can be
            // used again. It also sorts the packets of both streams by time.
            Check(av_interleaved_write_frame(&file_, packet_), "a packet");
        }
    }

    AVCodecContext& Coder() { return *coder_; }
    AVFrame& Frame() { return *frame_; }

  private:
    AVFormatContext& file_;
    AVCodecContext* coder_ = nullptr;
    AVStream* stream_ = nullptr;
    AVFrame* frame_ = av_frame_alloc();
    AVPacket* packet_ = av_packet_alloc();
};

// Converts each picture from RGBA to YUV 4:2:0, which keeps one colour value for 2 x 2 pixels;
// hence the even size.
void AddPictures(Track& track, const FilmPlan& plan) {
    const std::unique_ptr<SwsContext, decltype(&sws_freeContext)> painter(
        sws_getContext(plan.width, plan.height, AV_PIX_FMT_RGBA, plan.width, plan.height, AV_PIX_FMT_YUV420P,
                       SWS_BICUBIC | SWS_ACCURATE_RND, nullptr, nullptr, nullptr),
        &sws_freeContext);
    AVFrame& frame = track.Frame();
    frame.format = AV_PIX_FMT_YUV420P;
    frame.width = plan.width;
    frame.height = plan.height;
    Check(av_frame_get_buffer(&frame, 0), "memory");
    for (int i = 0; i < plan.count; ++i) {
        const engine::Image picture = plan.draw(i);
        if (picture.width != plan.width || picture.height != plan.height)
            engine::Throw(ErrorKind::Argument, "a picture of a film has another size");
        // The encoder may still hold the last picture's buffer. Then the frame gets another one,
        // and the picture that waits isn't painted over.
        Check(av_frame_make_writable(&frame), "memory");
        // Their lowest row comes first.
        const int stride = plan.width * 4;
        // Begins at the last row and steps backwards. With 2 x 2 pixels a row has 8 bytes, so the
        // rows are read at 8 and then at 0.
        const uint8_t* const rows[] = {reinterpret_cast<const uint8_t*>(picture.pixels.data()) +
                                       ptrdiff_t{stride} * (plan.height - 1)};
        const int strides[] = {-stride};
        sws_scale(painter.get(), rows, strides, 0, plan.height, frame.data, frame.linesize);
        // In ticks of 1 / rate: at 30 a second, picture 45 is shown at 1.5 seconds.
        frame.pts = i;
        track.Add(&frame);
    }
    track.Add(nullptr);
}

// Takes the sound, whose channels alternate sample by sample, apart into a row of floats from -1
// to 1 for each channel. The encoder sets frame_size when it's opened, so Begin has to come first.
void AddSound(Track& track, const engine::Sound& sound) {
    AVFrame& frame = track.Frame();
    frame.format = AV_SAMPLE_FMT_FLTP;
    frame.nb_samples = track.Coder().frame_size;
    frame.sample_rate = sound.rate;
    Check(av_channel_layout_copy(&frame.ch_layout, &track.Coder().ch_layout), "its channels");
    Check(av_frame_get_buffer(&frame, 0), "memory");
    // The last piece is filled up with silence: 2500 samples a channel in pieces of 1024 make
    // three frames, the last with 572 zeros.
    for (size_t at = 0; at < sound.Frames(); at += static_cast<size_t>(frame.nb_samples)) {
        Check(av_frame_make_writable(&frame), "memory");
        for (int channel = 0; channel < sound.channels; ++channel) {
            auto* const samples = reinterpret_cast<float*>(frame.data[channel]);
            for (size_t i = 0; i < static_cast<size_t>(frame.nb_samples); ++i) {
                const size_t sample = (at + i) * sound.channels + channel;
                samples[i] = sample < sound.samples.size() ? sound.samples[sample] / 32768.0f : 0;
            }
        }
        // Counted in samples, as the coder's time base is 1 / rate.
        frame.pts = static_cast<int64_t>(at);
        track.Add(&frame);
    }
    track.Add(nullptr);
}

void Write(const FilmPlan& plan, AVFormatContext& file) {
    file.flags |= AVFMT_FLAG_BITEXACT;
    Track pictures(file, "libx264");
    AVCodecContext& coder = pictures.Coder();
    coder.width = plan.width;
    coder.height = plan.height;
    coder.pix_fmt = AV_PIX_FMT_YUV420P;
    coder.time_base = {1, plan.rate};
    coder.framerate = {plan.rate, 1};
    // At most two seconds lie between pictures that can be decoded on their own.
    coder.gop_size = plan.rate * 2;
    AVDictionary* options = nullptr;
    av_dict_set_int(&options, "crf", plan.quality, 0);
    av_dict_set(&options, "preset", "slow", 0);
    pictures.Begin(options);

    // Has to be begun before the header as well, although its samples come after all pictures.
    std::unique_ptr<Track> sound;
    if (plan.sound) {
        sound = std::make_unique<Track>(file, "aac");
        AVCodecContext& heard = sound->Coder();
        heard.sample_fmt = AV_SAMPLE_FMT_FLTP;
        heard.sample_rate = plan.sound->rate;
        heard.time_base = {1, plan.sound->rate};
        heard.bit_rate = 64000;
        av_channel_layout_default(&heard.ch_layout, plan.sound->channels);
        sound->Begin();
    }
    AVDictionary* order = nullptr;
    // Writing the trailer then moves the index to the front, for which the finished data is read
    // again and shifted. That needs a real file.
    av_dict_set(&order, "movflags", "+faststart", 0);
    const int begun = avformat_write_header(&file, &order);
    av_dict_free(&order);
    Check(begun, "its beginning");
    AddPictures(pictures, plan);
    if (sound) AddSound(*sound, *plan.sound);
    Check(av_write_trailer(&file), "its end");
}

}  // namespace

// The name on disk is fixed, so a folder serves one film at a time.
engine::Bytes WriteFilm(const FilmPlan& plan, const std::string& folder) {
    av_log_set_level(AV_LOG_QUIET);  // what matters is thrown
    engine::MakeFolder(folder);
    const std::string path = folder + "/unfinished.mp4";
    AVFormatContext* opened = nullptr;
    Check(avformat_alloc_output_context2(&opened, nullptr, "mp4", path.c_str()), path);
    const std::unique_ptr<AVFormatContext, decltype(&avformat_free_context)> file(opened,
                                                                                  &avformat_free_context);
    Check(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE), path);
    {
        // Closes the file at the end of this block, also when Write throws. What is buffered has
        // to be on disk before it's read below, and the context must outlive its pb.
        const std::unique_ptr<AVIOContext*, int (*)(AVIOContext**)> disk(&file->pb, &avio_closep);
        Write(plan, *file);
    }
    std::optional<engine::Bytes> film = engine::ReadFile(path);
    engine::DeleteFile(path);
    if (!film) engine::Throw(ErrorKind::Io, "a film has gone: " + path);
    return *std::move(film);
}

}  // namespace game
