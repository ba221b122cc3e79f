#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"

namespace engine {

// Where the player's own files live, and where those that came with the client. Both end without a slash.
// Set before anything reads or writes: at start, or by a test. Otherwise they are "client" in the user's data
// folder, and "content" beside the program.
const std::string& PersistentFolder();
const std::string& PackagedFolder();
void SetPersistentFolder(std::string folder);
void SetPackagedFolder(std::string folder);

// Paths may hold doubled slashes; "/" joins everywhere. None of these throw: a failure is the answer, and
// is logged with its reason except where the thing is merely absent. All may wait for the disk.
bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
std::optional<int64_t> FileSize(const std::string& path);
std::optional<Bytes> ReadFile(const std::string& path);
std::optional<std::string> ReadTextFile(const std::string& path);  // without its byte-order mark

// The whole new content or the whole old one, whatever happens: see NewFile, which also takes the content in
// pieces. Makes missing folders. Several writers at once: one of them wins. Returns when the disk has it,
// from a millisecond up to seconds later, so let another thread do it where the player would notice.
bool WriteFile(const std::string& path, ByteView content);
bool WriteTextFile(const std::string& path, std::string_view content);

bool MoveFile(const std::string& from, const std::string& to);  // replaces
bool DeleteFile(const std::string& path);                       // true when it is gone
bool DeleteFolder(const std::string& path);                     // with all it holds; true when it is gone
bool MakeFolder(const std::string& path);                       // with its parents; true when it is there
// Names of the files (not folders) directly inside, sorted. Unfinished files of NewFile are left out.
std::vector<std::string> ListFiles(const std::string& folder);
std::optional<int64_t> FreeSpace(const std::string& folder);

// Whether a name from outside may become a file: not empty, no separator, no NUL, neither "." nor "..", and
// not the name of an unfinished file.
bool IsPlainFileName(std::string_view name);

}  // namespace engine
