#include <map>

#include "app/feature.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

// Two families with the same one would hide each other.
template <class Row, class Key>
void CheckOnce(std::string_view kind, std::span<const Row> Feature::*rows, Key Row::*key,
               std::span<const Feature* const> features) {
    std::map<Key, const Feature*> known;
    for (const Feature* feature : features) {
        for (const Row& row : feature->*rows) {
            if (known.emplace(row.*key, feature).second) continue;
            engine::Throw(
                engine::ErrorKind::Argument,
                engine::Concat(kind, ' ', row.*key, " stands in two rows of the families of screens"));
        }
    }
}

}  // namespace

void CheckFeatures(std::span<const Feature* const> features) {
    CheckOnce("the state", &Feature::states, &StateRow::name, features);
    CheckOnce("the address", &Feature::screens, &HallScreenRow::address, features);
    CheckOnce("the root", &Feature::screens, &HallScreenRow::root, features);
    CheckOnce("the trial", &Feature::trials, &TrialRow::address, features);
    CheckOnce("the message", &Feature::handlers, &MessageHandler::type, features);
}

}  // namespace game
