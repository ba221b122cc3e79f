#include "config/managers/lobby/start_documents.h"

#include <algorithm>

namespace game {

namespace {

std::string_view FolderOf(const FileVO& file) {
    const size_t end = file.path.rfind('/');
    return end == std::string::npos ? std::string_view() : std::string_view(file.path).substr(0, end);
}

}  // namespace

bool IsStringFile(const FileVO& file) {
    return FolderOf(file) == "string";
}
bool IsMapPointPath(const FileVO& file) {
    return FolderOf(file) == "map";
}
bool IsBattleConfigPath(const FileVO& file) {
    return FolderOf(file).find("battle_spawns") != std::string_view::npos;
}
bool IsActivityPath(const FileVO& file) {
    return FolderOf(file) == "activity";
}
bool IsBehaviorPath(const FileVO& file) {
    return FolderOf(file) == "behavior";
}

std::string_view GetFileName(const FileVO& file) {
    return std::string_view(file.path).substr(file.path.rfind('/') + 1);
}

std::string_view GetFileKey(const FileVO& file) {
    const std::string_view name = GetFileName(file);
    return name.substr(0, name.rfind('.'));
}

int32_t GetReconnectTime(const ServerCustomConfigVO& config) {
    return std::max(config.reconnect_time, 2000);
}

}  // namespace game
