#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "net/messages/shared.h"

namespace game {

// Files that players send in pieces. As soon as one is whole, the content host has it for everybody.
class Uploads {
  public:
    // An empty file: it's gone.
    using Host = std::function<void(const std::string& path, std::string file)>;

    // The address stands before all paths. In the folder they outlive the server; without one they don't.
    void Serve(std::string address, std::string folder, Host host);
    const std::string& Address() const { return address_; }

    // The path of the file when this is its last piece. Empty before that, and for one that is too large or
    // lacks a piece.
    std::string Take(int32_t player, const C2S_SegmentFile& piece);
    // The same in two steps, for files that are looked at in between: the whole one, and then its path.
    std::string Collect(int32_t player, const C2S_SegmentFile& piece);
    std::string Keep(const std::string& file);
    void Keep(const std::string& path, const std::string& file);
    void Remove(const std::string& path);

  private:
    struct Unfinished {
        std::string key;
        int32_t steps = 0;  // so far
        std::string file;
    };

    std::string address_, folder_;
    Host host_ = [](const std::string&, const std::string&) {};
    std::map<int32_t, Unfinished> unfinished_;  // by player, who sends one after the other
};

}  // namespace game
