/*
 * Keeps battle set-ups by name through SaveQueue, each as JSON under a key made of a fixed prefix
 * and its name, with the list of names under the bare prefix. Saving and loading pass through
 * player_vo. The list is read from storage whenever it's needed, so no copy in memory has to be
 * kept in step.
 */
#include "app/stores/progress/battle_editor_db_manager.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"

namespace game {

namespace {

using tolvi::JsonManager;
using tolvi::SaveQueue;

const std::string names_key = "BATTLE_EDITOR_LABEL_LIST_KEY";
std::string KeyOf(const std::string& name) {
    return names_key + name;
}

template <class T>
std::optional<T> Read(const std::string& key) {
    const std::optional<std::string> saved = SaveQueue::Instance().ReadEncryptionDB(key);
    return saved ? JsonManager::ReadVO<T>(key, *saved) : std::nullopt;
}
template <class T>
void Save(const std::string& key, const T& value) {
    SaveQueue::Instance().SaveEncryptionDB(key, JsonManager::JsonVoToString(value));
}

}  // namespace

std::vector<std::string> BattleEditorDBManager::GetPlayerDBListKeys() const {
    return Read<std::vector<std::string>>(names_key).value_or(std::vector<std::string>());
}
void BattleEditorDBManager::SavetPlayerDBListKeys(const std::vector<std::string>& keys) const {
    Save(names_key, keys);
}

void BattleEditorDBManager::SavePlayerDB(const std::string& key) const {
    Save(KeyOf(key), player_vo);
    std::vector<std::string> keys = GetPlayerDBListKeys();
    // A name that is saved again keeps its place in the list; only its set-up is replaced.
    if (std::find(keys.begin(), keys.end(), key) != keys.end()) return;
    keys.push_back(key);
    SavetPlayerDBListKeys(keys);
}

void BattleEditorDBManager::LoadPlayerDB(const std::string& key) {
    std::optional<BattleEditorPlayerVO> found = Read<BattleEditorPlayerVO>(KeyOf(key));
    // A miss leaves current_load_key at the last name that was found, while player_vo still
    // becomes an empty set-up.
    if (found) current_load_key = key;
    player_vo = std::move(found).value_or(BattleEditorPlayerVO());
}

void BattleEditorDBManager::DeletePlayerDB(const std::string& key) const {
    std::vector<std::string> keys = GetPlayerDBListKeys();
    // std::erase tells how many names it removed, so an unknown name causes no write.
    if (std::erase(keys, key) > 0) SavetPlayerDBListKeys(keys);
}

}  // namespace game
