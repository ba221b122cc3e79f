#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"

namespace engine {

// Where the player's own files live, and where those that came with the client. Both end without a slash.
// Set before anything reads or writes: at start, or by a test.
const std::string& PersistentFolder();
const std::string& PackagedFolder();
void SetPersistentFolder(std::string folder);
void SetPackagedFolder(std::string folder);

// Paths may hold doubled slashes; "/" joins everywhere. None of these throw: a failure is the answer, and
// is logged with its reason except where the thing is merely absent.
bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
std::optional<int64_t> FileSize(const std::string& path);
std::optional<Bytes> ReadFile(const std::string& path);
std::optional<std::string> ReadTextFile(const std::string& path);

// The whole new content or the whole old one, whatever happens: a temporary file in the same folder is
// flushed and renamed. Makes missing folders. Several writers at once: one of them wins.
bool WriteFile(const std::string& path, ByteView content);
bool WriteTextFile(const std::string& path, std::string_view content);

bool MoveFile(const std::string& from, const std::string& to);  // replaces
bool DeleteFile(const std::string& path);                       // true when it is gone
bool DeleteFolder(const std::string& path);                     // with all it holds
bool MakeFolder(const std::string& path);                       // with its parents
// Names of the files (not folders) directly inside, sorted. Temporary files of WriteFile are left out.
std::vector<std::string> ListFiles(const std::string& folder);
std::optional<int64_t> FreeSpace(const std::string& folder);

// Whether a name from outside is a plain file name: not empty, no separator, no NUL, neither "." nor "..".
bool IsPlainFileName(std::string_view name);

}  // namespace engine
