#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/audio/audio_source.h"
#include "engine/core/signal.h"
#include "engine/render/film_frame.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

class FilmDecoder;

// Shows a film on a texture, by real time. A film that can't be played raises `failed` in a later frame, upon
// which screens show their still picture and go on. One that is hidden stops.
class VideoPlayer : public Component {
  public:
    VideoPlayer();
    // A copy has the same settings, and shows nothing.
    VideoPlayer(const VideoPlayer& other);
    ~VideoPlayer() override;

    // For pictures that are to be the same each time: the game waits for its films.
    static inline bool game_waits = false;

    std::string source;  // an MP4 file, or its URL
    bool play_on_show = false;
    bool looping = false;
    // Null until there is a first picture. Then it's one of the player's own, unless somebody has put another
    // one here.
    Ref<Texture> target;
    Ref<AudioSource> audio;  // without one the film is silent
    // Has the last word on each picture. It's called on another thread, even for a moment after Stop, and so
    // owns what it needs.
    std::function<void(FilmFrame&)> finish;

    // Opens the film and shows its first picture.
    void Prepare();
    // From the beginning.
    void Play();
    void Rewind();  // once it has ended: shows the first picture again
    void Stop();    // nothing is raised any more
    bool IsPlaying() const { return playing_; }
    double Time() const;  // seconds since the beginning

    Signal<> prepared;
    Signal<> started;
    Signal<> first_frame;
    Signal<> ended;  // at each end of a looping film
    Signal<const std::string&> failed;

    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

  private:
    void Open();
    void Begin();
    void PlaySound();
    void Show(std::shared_ptr<const FilmFrame> frame);
    void GoOn(int64_t now);

    std::shared_ptr<FilmDecoder> film_;
    std::string opened_;  // the source of that one
    std::unique_ptr<Texture> texture_;
    std::unique_ptr<AudioClip> sound_;
    bool is_wanted_ = false;  // as soon as it's prepared
    bool is_prepared_ = false;
    bool has_begun_ = false;
    bool playing_ = false;
    double start_ = 0;  // by the clock's real time
    int64_t rounds_ = 0;
};

}  // namespace engine
