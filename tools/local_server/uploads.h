#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "net/messages/shared_records.h"

namespace game {

// Files that players send in pieces. When a file is complete, the content host serves it.
class Uploads {
  public:
    // Called for each new file, with what reads it whenever somebody wants it. A file without content was
    // deleted.
    using Read = std::function<std::string()>;
    using Host = std::function<void(const std::string& path, Read read)>;

    // Sets the address before all paths, and the folder in which files are saved. Without a folder they are
    // lost when the server ends.
    void Serve(std::string address, std::string folder, Host host);
    const std::string& Address() const { return address_; }

    // Takes a piece. Returns the file's path with the last one; empty before, and if the file is too large or
    // a piece is missing.
    std::string Take(int32_t player, const C2S_SegmentFile& piece);
    // The same in two steps, for files that must be checked first: Collect returns the complete file, and
    // Keep its path.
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

    Read FromFolder(const std::string& path) const;

    std::string address_, folder_;
    Host host_ = [](const std::string&, const Read&) {};
    std::map<int32_t, Unfinished> unfinished_;  // by player, as each sends one file at a time
};

}  // namespace game
