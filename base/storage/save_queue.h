#pragma once

#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>

#include "base/ordered_map.h"
#include "base/singleton.h"

namespace tolvi {

// Saves what belongs to the player without a wait for the disk, for threads that must not stall. Of one thing
// that is saved again and again, only the latest is written. What the disk refuses stays here, and is tried
// again with the next save and at the end of the program. From any thread.
class SaveQueue : public Singleton<SaveQueue> {
  public:
    SaveQueue();

    // As FileSystem::SaveEncryptionDB and ReadEncryptionDB, which know nothing of what waits here.
    void SaveEncryptionDB(const std::string& key, std::string text);
    std::optional<std::string> ReadEncryptionDB(const std::string& key);
    // The same for plain texts.
    void SaveText(const std::string& path, std::string text);
    std::optional<std::string> ReadText(const std::string& path);

    // Returns when the disk has it all, or has refused: false. What nobody has begun to write is written
    // here.
    bool Finish();
    // True once after the disk has begun to refuse.
    bool TakeRefusal();

  private:
    enum class Form { Text, Enciphered };
    struct Saved {
        std::string text;
        Form form = Form::Text;
        int version = 0;
        bool is_due = true;  // not refused since it came
        bool is_being_written = false;
    };

    void Save(const std::string& name, std::string text, Form form);
    std::optional<std::string> FindWaiting(const std::string& name, Form form);
    void Revive();
    // What is due and isn't being written.
    void Write(std::unique_lock<std::mutex>& lock);

    std::mutex mutex_;
    std::condition_variable written_;
    OrderedMap<std::string, Saved> waiting_;
    int version_ = 0;
    bool is_posted_ = false;  // a worker will look what there is
    enum class Disk { Takes, Refuses, RefusesAndTold } disk_ = Disk::Takes;
};

}  // namespace tolvi
