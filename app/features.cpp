#include <algorithm>
#include <filesystem>
#include <map>

#include "app/feature.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

std::string FileOf(const Feature& feature) {
    return std::filesystem::path(feature.file).filename().string();
}

// Two with the same one would hide each other.
template <class Row, class Key>
void CheckOnce(std::string_view kind, std::span<const Row> Feature::*rows, Key Row::*key,
               std::span<const Feature* const> features) {
    std::map<Key, const Feature*> owners;
    for (const Feature* feature : features) {
        for (const Row& row : feature->*rows) {
            const auto [owner, is_new] = owners.emplace(row.*key, feature);
            if (is_new) continue;
            engine::Throw(engine::ErrorKind::Argument,
                          engine::Concat(FileOf(*owner->second), " and ", FileOf(*feature), " both have the ",
                                         kind, ' ', row.*key));
        }
    }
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

void CheckFeatures(std::span<const Feature* const> features) {
    CheckOnce("state", &Feature::states, &StateRow::name, features);
    CheckOnce("address", &Feature::screens, &HallScreenRow::address, features);
    CheckOnce("root", &Feature::screens, &HallScreenRow::root, features);
    CheckOnce("address", &Feature::trials, &TrialRow::address, features);
    CheckOnce("scene", &Feature::scenes, &SceneRow::name, features);
    CheckOnce("battle", &Feature::battles, &BattleRow::name, features);
    CheckOnce("option", &Feature::options, &LaunchOption::name, features);
    CheckOnce("message", &Feature::handlers, &MessageHandler::type, features);
}

}  // namespace game
