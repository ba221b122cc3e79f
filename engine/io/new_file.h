#pragma once

#include <string>
#include <string_view>

#include "engine/core/bytes.h"

namespace engine {

// A file that appears whole or not at all. Until Commit it grows under a temporary name in the same folder,
// and whoever looks at the path sees the old file or none; this also holds when the process is killed or the
// power fails. Leftovers of killed processes go when somebody next begins to write into their folder.
// One thread at a time. Failures are answers and are logged once.
class NewFile {
  public:
    // Makes missing folders.
    explicit NewFile(std::string path);
    // Drops what was not committed.
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    bool Append(ByteView bytes);
    // Takes the place of the old file. Waits until the disk has the content: from a millisecond up to seconds
    // when it is busy. A power cut in the next few seconds may still bring the old file back.
    bool Commit();

    static bool IsTemporaryName(std::string_view name);

  private:
    bool Create(const std::string& folder);
    bool Fail();
    void Drop();

    std::string path_;
    std::string temporary_;
    int descriptor_ = -1;
};

}  // namespace engine
