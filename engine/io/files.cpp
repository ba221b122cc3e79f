#include "engine/io/files.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/io/new_file.h"

namespace engine {

namespace {

std::string DefaultPersistentFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data == '/') return Concat(data, "/client");
    const char* home = std::getenv("HOME");
    return home && *home == '/' ? Concat(home, "/.local/share/client") : "./client";
}

std::string DefaultPackagedFolder() {
    std::error_code problem;
    return (std::filesystem::read_symlink("/proc/self/exe", problem).parent_path() / "content").native();
}

std::string& PersistentSlot() {
    static std::string& folder = *new std::string(DefaultPersistentFolder());
    return folder;
}

std::string& PackagedSlot() {
    static std::string& folder = *new std::string(DefaultPackagedFolder());
    return folder;
}

std::string WithoutEndSlash(std::string folder) {
    while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    return folder;
}

// Logs why it failed unless the thing is merely absent. Always false.
bool Failed(std::string_view what, const std::string& path, const std::error_code& problem) {
    if (problem != std::errc::no_such_file_or_directory && problem != std::errc::not_a_directory) {
        LogError("could not ", what, ' ', path, ": ", problem.message());
    }
    return false;
}

std::error_code LastError() {
    return {errno, std::generic_category()};
}

bool IsKind(const std::string& path, mode_t kind) {
    struct stat facts;
    return stat(path.c_str(), &facts) == 0 && (facts.st_mode & S_IFMT) == kind;
}

bool ReadInto(int file, auto& content) {
    struct stat facts;
    if (fstat(file, &facts) != 0) return false;
    content.resize(static_cast<size_t>(facts.st_size));
    size_t filled = 0;
    while (filled < content.size()) {
        const ssize_t count = read(file, content.data() + filled, content.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return false;
        if (count == 0) break;
        filled += static_cast<size_t>(count);
    }
    content.resize(filled);
    return true;
}

template <class Content>
std::optional<Content> Read(const std::string& path) {
    std::optional<Content> content(std::in_place);
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0 || !ReadInto(file, *content)) {
        Failed("read", path, LastError());
        content.reset();
    }
    if (file >= 0) close(file);
    return content;
}

}  // namespace

const std::string& PersistentFolder() {
    return PersistentSlot();
}
const std::string& PackagedFolder() {
    return PackagedSlot();
}
void SetPersistentFolder(std::string folder) {
    PersistentSlot() = WithoutEndSlash(std::move(folder));
}
void SetPackagedFolder(std::string folder) {
    PackagedSlot() = WithoutEndSlash(std::move(folder));
}

bool FileExists(const std::string& path) {
    return IsKind(path, S_IFREG);
}
bool FolderExists(const std::string& path) {
    return IsKind(path, S_IFDIR);
}

std::optional<int64_t> FileSize(const std::string& path) {
    struct stat facts;
    if (stat(path.c_str(), &facts) != 0 || !S_ISREG(facts.st_mode)) return std::nullopt;
    return facts.st_size;
}

std::optional<Bytes> ReadFile(const std::string& path) {
    return Read<Bytes>(path);
}

std::optional<std::string> ReadTextFile(const std::string& path) {
    std::optional<std::string> text = Read<std::string>(path);
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}

bool WriteFile(const std::string& path, ByteView content) {
    NewFile file(path);
    return file.Append(content) && file.Commit();
}

bool WriteTextFile(const std::string& path, std::string_view content) {
    return WriteFile(path, AsBytes(content));
}

bool MoveFile(const std::string& from, const std::string& to) {
    return rename(from.c_str(), to.c_str()) == 0 || Failed("move", from, LastError());
}

bool DeleteFile(const std::string& path) {
    if (unlink(path.c_str()) == 0 || errno == ENOENT || errno == ENOTDIR) return true;
    return Failed("delete", path, LastError());
}

bool DeleteFolder(const std::string& path) {
    if (!FolderExists(path)) return !FileExists(path);
    std::error_code problem;
    std::filesystem::remove_all(path, problem);
    return !problem || Failed("delete", path, problem);
}

bool MakeFolder(const std::string& path) {
    std::error_code problem;
    std::filesystem::create_directories(path, problem);
    if (FolderExists(path)) return true;
    LogError("could not make the folder ", path, ": ", problem.message());
    return false;
}

std::vector<std::string> ListFiles(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code problem;
    std::filesystem::directory_iterator entry(folder, problem);
    for (; !problem && entry != std::filesystem::directory_iterator(); entry.increment(problem)) {
        std::error_code ignored;
        std::string name = entry->path().filename().native();
        if (entry->is_regular_file(ignored) && !NewFile::IsTemporaryName(name))
            names.push_back(std::move(name));
    }
    if (problem) Failed("list", folder, problem);
    std::sort(names.begin(), names.end());
    return names;
}

std::optional<int64_t> FreeSpace(const std::string& folder) {
    std::error_code problem;
    const std::filesystem::space_info space = std::filesystem::space(folder, problem);
    if (problem) {
        Failed("measure", folder, problem);
        return std::nullopt;
    }
    return static_cast<int64_t>(space.available);
}

bool IsPlainFileName(std::string_view name) {
    constexpr std::string_view separators("/\\\0", 3);
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(separators) == std::string_view::npos && !NewFile::IsTemporaryName(name);
}

}  // namespace engine
