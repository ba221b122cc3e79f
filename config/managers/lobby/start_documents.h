#pragma once

#include <cstdint>
#include <string_view>

#include "config/records/downloads.h"

// What the documents mean that the client reads at start.
namespace game {

// Which part of the client a file of the manifest is for: its folder tells. Files of none of them are tables,
// or fetched when they are needed.
bool IsStringFile(const FileVO& file);
bool IsMapPointPath(const FileVO& file);
bool IsBattleConfigPath(const FileVO& file);
bool IsActivityPath(const FileVO& file);
bool IsBehaviorPath(const FileVO& file);

// Without its folder.
std::string_view GetFileName(const FileVO& file);
// The same without what stands behind its last dot.
std::string_view GetFileKey(const FileVO& file);

// In ms.
int32_t GetReconnectTime(const ServerCustomConfigVO& config);

}  // namespace game
