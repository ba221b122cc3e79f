/*
 * Writes into a locked temporary file beside the target and renames it over the target at the end.
 * The constructor prepares the folder, clears leftovers once per folder and creates the file; then
 * come Append calls and one Commit. descriptor_ holds the state: when it is negative, after a
 * failure or a commit, Append and Commit return false and the destructor has nothing to drop.
 */
#include "engine/io/new_file.h"

#include <atomic>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <set>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/io/files.h"

namespace engine {

namespace {

constexpr std::string_view temporary_mark = ".unfinished-";

std::string FolderOf(const std::string& path) {
    const size_t slash = path.rfind('/');
    // "a/b.txt" gives "a/", "b.txt" gives ".". The temporary file must be in the target's folder
    // because rename doesn't cross file systems.
    return slash == std::string::npos ? "." : path.substr(0, slash + 1);
}

// A writer holds the lock of its temporary file, so one that can be locked has lost its writer.
void RemoveLeftovers(const std::string& folder) {
    std::error_code problem;
    std::filesystem::directory_iterator entry(folder, problem);
    for (; !problem && entry != std::filesystem::directory_iterator(); entry.increment(problem)) {
        if (!NewFile::IsTemporaryName(entry->path().filename().native())) continue;
        const char* path = entry->path().c_str();
        const int leftover = open(path, O_WRONLY | O_CLOEXEC);
        if (leftover < 0) continue;
        // Locks belong to the open file, not the process, so writers in other threads here are
        // spared too. The name goes before the lock does, which Create relies on.
        if (flock(leftover, LOCK_EX | LOCK_NB) == 0) unlink(path);
        close(leftover);
    }
}

void RemoveLeftoversOnce(const std::string& folder) {
    static std::mutex& mutex = *new std::mutex;
    static std::set<std::string>& seen = *new std::set<std::string>;
    {
        const std::lock_guard lock(mutex);
        // The mutex covers only the set, not the walk through the folder.
        if (!seen.insert(folder).second) return;
    }
    RemoveLeftovers(folder);
}

bool IsLinked(int descriptor) {
    struct stat facts;
    return fstat(descriptor, &facts) == 0 && facts.st_nlink > 0;
}

}  // namespace

NewFile::NewFile(std::string path) : path_(std::move(path)) {
    const std::string folder = FolderOf(path_);
    if (!FolderExists(folder) && !MakeFolder(folder)) return;
    RemoveLeftoversOnce(folder);
    if (!Create(folder)) Fail();
}

NewFile::~NewFile() {
    Drop();
}

bool NewFile::Create(const std::string& folder) {
    static std::atomic<uint32_t> next = 0;
    while (true) {
        // The third file of process 42 ends in ".unfinished-42-2".
        temporary_ = Concat(folder, '/', temporary_mark, getpid(), '-', next++);
        descriptor_ = open(temporary_.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (descriptor_ < 0) {
            // A killed process may have had our number.
            if (errno == EEXIST) continue;
            return false;
        }
        // Between the two calls another process may take the file for a leftover.
        const bool taken = flock(descriptor_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
        // If a cleaner had the lock and let it go, ours succeeds on a file without a name, which
        // could never be renamed; the next number is tried. Other failures of flock, as on a file
        // system without locks, don't stop the writing.
        if (!taken && IsLinked(descriptor_)) return true;
        close(descriptor_);
    }
}

bool NewFile::Append(ByteView bytes) {
    if (descriptor_ < 0) return false;
    while (!bytes.empty()) {
        const ssize_t written = write(descriptor_, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return Fail();
        // A write may take only part: 4 of 10 bytes leave 6 for the next round.
        bytes = bytes.subspan(static_cast<size_t>(written));
    }
    return true;
}

bool NewFile::Commit() {
    if (descriptor_ < 0) return false;
    // Data before name: after a power cut the new name must not lead to missing bytes.
    if (fdatasync(descriptor_) != 0) return Fail();
    if (rename(temporary_.c_str(), path_.c_str()) != 0) return Fail();
    close(descriptor_);
    descriptor_ = -1;
    return true;
}

bool NewFile::IsTemporaryName(std::string_view name) {
    return name.starts_with(temporary_mark);
}

bool NewFile::Fail() {
    // Comes straight after the failed call and before Drop, whose own calls may change errno.
    LogError("could not write ", path_, ": ", std::generic_category().message(errno));
    Drop();
    return false;
}

void NewFile::Drop() {
    if (descriptor_ < 0) return;
    unlink(temporary_.c_str());
    close(descriptor_);
    descriptor_ = -1;
}

}  // namespace engine
