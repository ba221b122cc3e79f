/*
 * Checks how a file's path decides what the file is for, and how short reconnect times are raised.
 * Each path goes through all five predicates, and the names of those that accept it are joined, so
 * a path taken by two groups fails as surely as one taken by none.
 */
#include "config/managers/lobby/start_documents.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(StartDocuments, FoldersTellWhatFilesAreFor) {
    // "map" has to be the whole first folder, so "maps/" and "a/map/" don't count. "battle_spawns"
    // may be part of a folder's name further down, but not the file's name.
    const struct {
        std::string path, groups, name;
    } cases[] = {{"string/cn.json", "string", "cn.json"},
                 {"map/level_1.bytes", "map", "level_1.bytes"},
                 {"maps/level_1.bytes", "", "level_1.bytes"},
                 {"a/map/level_1.bytes", "", "level_1.bytes"},
                 {"x/battle_spawns_2/f.bytes", "spawns", "f.bytes"},
                 {"battle_spawns.bytes", "", "battle_spawns.bytes"},
                 {"activity/a.bytes", "activity", "a.bytes"},
                 {"behavior/b.bytes", "behavior", "b.bytes"},
                 {"map", "", "map"},
                 {"", "", ""}};
    for (const auto& one : cases) {
        const FileVO file{.path = one.path};
        std::string groups;
        if (IsStringFile(file)) groups += "string";
        if (IsMapPointPath(file)) groups += "map";
        if (IsBattleConfigPath(file)) groups += "spawns";
        if (IsActivityPath(file)) groups += "activity";
        if (IsBehaviorPath(file)) groups += "behavior";
        EXPECT_EQ(groups, one.groups) << one.path;
        EXPECT_EQ(GetFileName(file), one.name);
    }
}

TEST(StartDocuments, NobodyReconnectsTooSoon) {
    // 2000 is the least: 500 is raised to it and 3000 stays.
    EXPECT_EQ(GetReconnectTime({.reconnect_time = 500}), 2000);
    EXPECT_EQ(GetReconnectTime({.reconnect_time = 3000}), 3000);
}

}  // namespace
}  // namespace game
