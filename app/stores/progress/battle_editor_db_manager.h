#pragma once

#include <string>
#include <vector>

#include "app/stores/store.h"
#include "config/records/battle_editor.h"

namespace game {

// Battles that somebody has put together to try them, by name. Main thread only.
class BattleEditorDBManager {
  public:
    static BattleEditorDBManager& Instance() { return Store<BattleEditorDBManager>(); }

    // In the order in which they were first saved.
    std::vector<std::string> GetPlayerDBListKeys() const;
    void SavetPlayerDBListKeys(const std::vector<std::string>& keys) const;

    // Saves or loads `player_vo`. A name must be one that a file can have; one that nobody has saved gives an
    // empty set-up.
    void SavePlayerDB(const std::string& key) const;
    void LoadPlayerDB(const std::string& key);
    // Only the name goes: whoever still knows it can load what it stood for.
    void DeletePlayerDB(const std::string& key) const;

    BattleEditorPlayerVO player_vo;
    std::string current_load_key;  // the last one that was found
};

}  // namespace game
