#include "tools/local_server/record_file.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <sqlite3.h>
#include <thread>
#include <utility>

#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

using std::chrono_literals::operator""s;

constexpr int64_t format = 1;
constexpr std::chrono::seconds patience = 5s;  // while another server writes

}  // namespace

void RecordFile::Close::operator()(sqlite3* database) const {
    sqlite3_close(database);
}

void RecordFile::Close::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

// One run of a statement, with these values in place of its question marks.
class RecordFile::Run {
  public:
    template <class... Values>
    Run(const RecordFile& file, const Statement& statement, const Values&... values)
        : file_(file), statement_(statement.get()) {
        int place = 0;
        (Bind(++place, values), ...);
    }
    ~Run() {
        sqlite3_reset(statement_);
        sqlite3_clear_bindings(statement_);
    }
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;

    // Returns whether there is a row.
    bool Next() {
        const int result = sqlite3_step(statement_);
        if (result != SQLITE_ROW && result != SQLITE_DONE) file_.Fail();
        return result == SQLITE_ROW;
    }
    int64_t Number(int column) const { return sqlite3_column_int64(statement_, column); }
    std::string Text(int column) const {
        const void* const text = sqlite3_column_blob(statement_, column);
        const auto size = static_cast<size_t>(sqlite3_column_bytes(statement_, column));
        return text ? std::string(static_cast<const char*>(text), size) : std::string();
    }

  private:
    // The values live longer than the run.
    void Bind(int place, int64_t value) { Check(sqlite3_bind_int64(statement_, place, value)); }
    void Bind(int place, std::string_view value) {
        const char* const text = value.empty() ? "" : value.data();  // null would be no text at all
        Check(sqlite3_bind_text64(statement_, place, text, value.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    void Check(int result) const {
        if (result != SQLITE_OK) file_.Fail();
    }

    const RecordFile& file_;
    sqlite3_stmt* const statement_;
};

RecordFile::RecordFile(const std::string& path, Reader reader) : path_(path), reader_(std::move(reader)) {
    if (!path.empty()) engine::MakeFolder(std::filesystem::absolute(path).parent_path());
    sqlite3* database = nullptr;
    const int result =
        sqlite3_open_v2(path.empty() ? ":memory:" : path.c_str(), &database,
                        SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
    database_.reset(database);
    if (result != SQLITE_OK) Fail();
    Open();
    begin_ = Prepare("BEGIN IMMEDIATE");
    commit_ = Prepare("COMMIT");
    rollback_ = Prepare("ROLLBACK");
    version_ = Prepare("PRAGMA data_version");
    news_ = Prepare(
        "SELECT owner, name, text, change FROM records "
        "WHERE owner IN (SELECT owner FROM records WHERE change > ?) ORDER BY owner");
    put_ = Prepare(
        "INSERT INTO records(owner, name, text, change) VALUES(?, ?, ?, ?) "
        "ON CONFLICT(owner, name) DO UPDATE SET text = excluded.text, change = excluded.change");
}

RecordFile::~RecordFile() = default;

void RecordFile::Open() {
    sqlite3_busy_timeout(database_.get(), static_cast<int>(std::chrono::milliseconds(patience).count()));
    Do("BEGIN IMMEDIATE");
    const int64_t found = Number("PRAGMA user_version");
    if (found == 0 && Number("SELECT count(*) FROM sqlite_master") == 0) {
        Do("CREATE TABLE records(owner INTEGER NOT NULL, name TEXT NOT NULL, text TEXT NOT NULL, "
           "change INTEGER NOT NULL, UNIQUE(owner, name))");
        Do("CREATE INDEX changes ON records(change)");
        Do(engine::Concat("PRAGMA user_version = ", format));
    } else if (found != format) {
        engine::Throw(engine::ErrorKind::Format,
                      engine::Concat(path_, found > format ? " is of a newer version" : " has no players"));
    }
    Do("COMMIT");
    // Where others are opening the file, too, this is refused at once.
    const auto end = std::chrono::steady_clock::now() + patience;
    while (sqlite3_exec(database_.get(), "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr) !=
           SQLITE_OK) {
        if (sqlite3_errcode(database_.get()) != SQLITE_BUSY || std::chrono::steady_clock::now() > end) Fail();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    Do("PRAGMA synchronous = FULL");
    const auto note = [](void* pages, sqlite3*, const char*, int count) {
        *static_cast<int*>(pages) = count;
        return SQLITE_OK;
    };
    sqlite3_wal_hook(database_.get(), note, &log_pages_);
}

RecordFile::Statement RecordFile::Prepare(std::string_view text) const {
    sqlite3_stmt* statement = nullptr;
    const int result = sqlite3_prepare_v3(database_.get(), text.data(), static_cast<int>(text.size()),
                                          SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
    if (result != SQLITE_OK) Fail();
    return Statement(statement);
}

void RecordFile::Do(std::string_view text) const {
    Run(*this, Prepare(text)).Next();
}

int64_t RecordFile::Number(std::string_view text) const {
    const Statement statement = Prepare(text);
    Run run(*this, statement);
    return run.Next() ? run.Number(0) : 0;
}

void RecordFile::Forget() const {
    // A commit ends the transaction, and so do some errors.
    if (!sqlite3_get_autocommit(database_.get())) sqlite3_step(rollback_.get());
    sqlite3_reset(rollback_.get());
}

void RecordFile::Fail() const {
    engine::Throw(engine::ErrorKind::Io, engine::Concat(path_, ": ", sqlite3_errmsg(database_.get())));
}

// Brings what is in the log into the database, after which the log begins anew. That waits for the disk for
// long, but whoever makes a change doesn't: he may have battles to go on with.
void RecordFile::ShortenLog() {
    constexpr int many = 1000, too_many = 10 * many;
    static constexpr const char* shorten = "PRAGMA wal_checkpoint";
    if (log_pages_ < many || (shortening_.valid() && shortening_.wait_for(0s) != std::future_status::ready))
        return;
    engine::Guard("shortening a log", [this] {
        // Changes without a pause have always added something meanwhile. That little is done here.
        if (std::exchange(log_pages_, 0) >= too_many) return Do(shorten);
        shortening_ = std::async(std::launch::async, [path = path_] {
            sqlite3* opened = nullptr;
            int result =
                sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
            const std::unique_ptr<sqlite3, Close> database(opened);
            if (result == SQLITE_OK) result = sqlite3_exec(opened, shorten, nullptr, nullptr, nullptr);
            if (result != SQLITE_OK) engine::LogWarning(path, " keeps a long log: ", sqlite3_errstr(result));
        });
    });
}

void RecordFile::ReadNews() {
    const auto version = [&] {
        Run run(*this, version_);
        return run.Next() ? run.Number(0) : 0;
    }();
    if (version == seen_version_) return;
    int64_t last = seen_;
    int32_t owner = 0;
    Texts texts;
    const auto tell = [&] {
        try {
            if (!texts.Empty()) reader_(owner, std::exchange(texts, {}));
        } catch (const engine::Error& error) {
            engine::Throw(error.Kind(), engine::Concat(path_, ", player ", owner, ": ", error.what()));
        }
    };
    for (Run run(*this, news_, seen_); run.Next();) {
        const auto next = static_cast<int32_t>(run.Number(0));
        if (next != owner) tell();
        owner = next;
        texts.Add(run.Text(1), run.Text(2));
        last = std::max(last, run.Number(3));
    }
    tell();
    seen_ = last;
    seen_version_ = version;
}

RecordFile::Writing::Writing(RecordFile& file) : file_(file) {
    file.ReadNews();  // much, the first time: till then others can still write
    Run(file, file.begin_).Next();
    try {
        file.ReadNews();
    } catch (...) {
        file.Forget();
        throw;
    }
}

RecordFile::Writing::~Writing() {
    file_.Forget();
}

void RecordFile::Writing::Put(int32_t owner, std::string_view name, std::string_view text) {
    Run(file_, file_.put_, int64_t{owner}, name, text, file_.seen_ + 1).Next();
    is_changed_ = true;
}

void RecordFile::Writing::Commit() {
    Run(file_, file_.commit_).Next();
    if (is_changed_) ++file_.seen_;
    file_.ShortenLog();
}

}  // namespace game
