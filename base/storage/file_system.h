#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/io/files.h"

namespace tolvi {

// Files by the names that the client uses for them, and its private records: texts by key, each in an
// enciphered file of its own. Any thread; may wait for the disk.
class FileSystem {
  public:
    // Replaces the record, which is the old or the new one whatever happens. Answers whether it's the new
    // one. Throws when the text is empty, or when the key cannot be a file name.
    static bool SaveEncryptionDB(const std::string& key, std::string_view data);
    // Nothing when there is no such record, or it is damaged.
    static std::optional<std::string> ReadEncryptionDB(const std::string& key);

    // Its file.
    static std::string PathOfRecord(const std::string& key);

    static bool IsDirectoryExists(const std::string& path) { return engine::FolderExists(path); }
    static bool IsFileExists(const std::string& path) { return engine::FileExists(path); }
    // Answers whether it is new.
    static bool MakeDirectory(const std::string& path) {
        return !engine::FolderExists(path) && engine::MakeFolder(path);
    }
    // The paths of all files directly inside. This and the next two throw when there is no such thing.
    static std::vector<std::string> GetFiles(const std::string& folder);
    static engine::Bytes ReadAllBytes(const std::string& path);
    static std::string ReadAllText(const std::string& path);
    static bool WriteToFile(const std::string& path, engine::ByteView data) {
        return engine::WriteFile(path, data);
    }
    static bool WriteToFile(const std::string& path, std::string_view text) {
        return engine::WriteTextFile(path, text);
    }
    // Replaces what is there. Does nothing when there is nothing to move.
    static void MoveFile(const std::string& from, const std::string& to) { engine::MoveFile(from, to); }
    static void DeleteFile(const std::string& path) { engine::DeleteFile(path); }
    static void DeleteDirectory(const std::string& path) { engine::DeleteFolder(path); }
};

}  // namespace tolvi
