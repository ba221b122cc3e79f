#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <string_view>

#include "base/ordered_map.h"

struct sqlite3;
struct sqlite3_stmt;

namespace game {

// Texts in an SQLite database, each with an owner and a name. Several servers can share the file.
class RecordFile {
  public:
    using Texts = tolvi::OrderedMap<std::string, std::string>;  // by name
    // Gets all texts of an owner.
    using Reader = std::function<void(int32_t owner, const Texts& texts)>;

    // With an empty path nothing is saved. Throws if the file is something else, or of a newer version.
    RecordFile(const std::string& path, Reader reader);
    ~RecordFile();

    // Tells the reader each owner of whom another server has changed something since the last call. The first
    // call tells all, by their numbers.
    void ReadNews();

    // While this lives, no other server writes. It begins with the news. Without Commit nothing has changed.
    class Writing {
      public:
        explicit Writing(RecordFile& file);
        ~Writing();
        Writing(const Writing&) = delete;
        Writing& operator=(const Writing&) = delete;

        void Put(int32_t owner, std::string_view name, std::string_view text);
        // Returns when the disk has it.
        void Commit();

      private:
        RecordFile& file_;
        bool is_changed_ = false;
    };

  private:
    struct Close {
        void operator()(sqlite3* database) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Close>;
    class Run;

    void Open();
    Statement Prepare(std::string_view text) const;
    void Do(std::string_view text) const;
    int64_t Number(std::string_view text) const;
    // What has been written since the last commit.
    void Forget() const;
    void ShortenLog();
    [[noreturn]] void Fail() const;

    const std::string path_;
    const Reader reader_;
    std::unique_ptr<sqlite3, Close> database_;
    Statement begin_, commit_, rollback_, version_, news_, put_;
    int64_t seen_version_ = -1;  // changes when another server has written
    int64_t seen_ = 0;           // the last change
    int log_pages_ = 0;          // that changes wait in until the database has them
    std::future<void> shortening_;
};

}  // namespace game
