#include <algorithm>
#include <cstdint>
#include <memory>
#include <vorbis/vorbisenc.h>

#include "engine/audio/audio_clip.h"
#include "engine/core/error.h"

namespace engine {

namespace {

void Append(Bytes& file, const ogg_page& page) {
    file.insert(file.end(), page.header, page.header + page.header_len);
    file.insert(file.end(), page.body, page.body + page.body_len);
}

// All parts of an encoder, which end in this order.
struct Encoder {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;

    Encoder(int rate, int channels) {
        constexpr float quality = 0.1f;
        constexpr int number = 1;  // of the only stream in the file
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, channels, rate, quality) != 0) {
            vorbis_info_clear(&info);
            Throw(ErrorKind::Argument, "no voice has such a rate");
        }
        vorbis_comment_init(&comment);
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, number);
    }
    ~Encoder() {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }
    Encoder(const Encoder&) = delete;

    // The headers have pages of their own.
    void WriteHeaders(Bytes& file) {
        ogg_packet headers[3];
        vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
        ogg_page page;
        while (ogg_stream_flush(&stream, &page) != 0) Append(file, page);
    }
    // What has become whole by now.
    void Write(Bytes& file) {
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet) != 0) ogg_stream_packetin(&stream, &packet);
            ogg_page page;
            while (ogg_stream_pageout(&stream, &page) != 0) Append(file, page);
        }
    }
};

}  // namespace

Bytes EncodeVoice(const Sound& voice) {
    constexpr size_t piece = 4096;  // frames
    Bytes file;
    Encoder encoder(voice.rate, voice.channels);
    encoder.WriteHeaders(file);
    const auto channels = static_cast<size_t>(voice.channels);
    for (size_t at = 0; at < voice.Frames(); at += piece) {
        const size_t count = std::min(piece, voice.Frames() - at);
        float** const room = vorbis_analysis_buffer(&encoder.state, static_cast<int>(count));
        for (size_t i = 0; i < count * channels; ++i)
            room[i % channels][i / channels] = static_cast<float>(voice.samples[at * channels + i]) / 32768;
        vorbis_analysis_wrote(&encoder.state, static_cast<int>(count));
        encoder.Write(file);
    }
    vorbis_analysis_wrote(&encoder.state, 0);  // the end
    encoder.Write(file);
    return file;
}

}  // namespace engine
