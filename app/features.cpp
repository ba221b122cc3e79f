#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>

#include "app/feature.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "ui/main/hall_mode.h"

namespace game {

namespace {

std::string FileOf(const Feature& feature) {
    return std::filesystem::path(feature.file).filename().string();
}

// Two with the same key would hide each other. Rows without one don't count.
template <class Row, class KeyOf>
void CheckOnce(std::string_view kind, std::span<const Row> Feature::*rows, const KeyOf& key_of,
               std::span<const Feature* const> features) {
    using Key = std::remove_cvref_t<std::invoke_result_t<KeyOf, const Row&>>;
    std::map<Key, const Feature*> owners;
    for (const Feature* feature : features) {
        for (const Row& row : feature->*rows) {
            const Key key = std::invoke(key_of, row);
            if (key == Key()) continue;
            const auto [owner, is_new] = owners.emplace(key, feature);
            if (is_new) continue;
            engine::Throw(engine::ErrorKind::Argument,
                          engine::Concat(FileOf(*owner->second), " and ", FileOf(*feature), " both have the ",
                                         kind, ' ', key));
        }
    }
}

// Where it leads.
std::string_view CardKey(const BattleMode& mode) {
    if (!mode.card) return {};
    return mode.card->state.empty() ? mode.card->battle : mode.card->state;
}

}  // namespace

bool HasState(std::string_view name) {
    return std::ranges::any_of(Features(), [&](const Feature* feature) {
        return std::ranges::any_of(feature->states, [&](const StateRow& row) { return row.name == name; });
    });
}

const BattleRow* FindBattle(std::string_view name) {
    for (const Feature* feature : Features()) {
        const auto row = std::ranges::find(feature->battles, name, &BattleRow::name);
        if (row != feature->battles.end()) return &*row;
    }
    return nullptr;
}

const BattleMode* FindBattleMode(GameMode mode) {
    for (const Feature* feature : Features()) {
        const auto row = std::ranges::find(feature->modes, mode, &BattleMode::mode);
        if (row != feature->modes.end()) return &*row;
    }
    return nullptr;
}

void ListenForFeatures() {
    for (const Feature* feature : Features()) {
        for (const EventRow& row : feature->events) row.listen();
    }
}

void CheckFeatures(std::span<const Feature* const> features) {
    CheckOnce("state", &Feature::states, &StateRow::name, features);
    CheckOnce("address", &Feature::screens, &HallScreenRow::address, features);
    CheckOnce("root", &Feature::screens, &HallScreenRow::root, features);
    CheckOnce("hall button", &Feature::hall_buttons, &HallButtonRow::name, features);
    CheckOnce("address", &Feature::trials, &TrialRow::address, features);
    CheckOnce("scene", &Feature::scenes, &SceneRow::name, features);
    CheckOnce("mode", &Feature::modes, &BattleMode::mode, features);
    CheckOnce("card", &Feature::modes, CardKey, features);
    CheckOnce("battle", &Feature::battles, &BattleRow::name, features);
    CheckOnce("option", &Feature::options, &LaunchOption::name, features);
    CheckOnce("message", &Feature::handlers, &MessageHandler::type, features);
    CheckOnce("store", &Feature::stores, &StoreRow::name, features);
}

}  // namespace game
