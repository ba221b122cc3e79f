#pragma once

#include <functional>
#include <memory>
#include <stop_token>
#include <string>

#include "engine/video/video_player.h"
#include "video/alpha_sequence_player.h"
#include "video/avpk_loader.h"
#include "video/avpk_source.h"

namespace game {

// A film that a player can open: a packed one, which the local server serves, or else a plain file of the
// same name. Its masks, or its second half, make it transparent.
class Clip {
  public:
    struct Wish {
        std::string path;                            // relative
        std::shared_ptr<IAvpkSource> custom_source;  // of packed films
        std::string base_path;                       // of all films, before those that came with the client
    };
    // May wait for the disk. Null when there is none, or it isn't wanted any more.
    static std::shared_ptr<Clip> Open(const Wish& wish, const std::stop_token& cancelled);
    // The file of this path, below the folder if it's there, else of those that came with the client. Throws
    // for one that leads elsewhere.
    static std::string FileOf(const std::string& base_path, const std::string& path);

    Clip() = default;
    ~Clip();
    Clip(const Clip&) = delete;

    // What the player plays from now on, as long as this lives. Main thread only, as all that follows.
    void PutOn(engine::VideoPlayer& player, const std::string& name);

  private:
    void ReadTransparency(const Wish& wish);

    AvpkLoader packed_;
    std::string file_;  // of a plain one
    std::string name_;  // on the server
    std::function<void(engine::FilmFrame&)> finish_;
};

// Opens clips for one player. The latest wish counts.
class ClipLoad {
  public:
    ~ClipLoad() { Cancel(); }

    // `done` hears in a later frame of the clip, or of null.
    void Begin(Clip::Wish wish, std::function<void(std::shared_ptr<Clip>)> done);
    void Cancel() { latest_.request_stop(); }

  private:
    std::stop_source latest_;
};

}  // namespace game
