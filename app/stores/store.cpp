#include "app/stores/store.h"

#include "app/feature.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/world.h"

namespace game {

void* detail::MakeStore(std::string_view name) {
    for (const Feature* feature : Features()) {
        for (const StoreRow& row : feature->stores) {
            if (row.name != name) continue;
            // Whichever battle asks first, it belongs to none.
            const engine::WorldScope process(nullptr);
            return row.make();
        }
    }
    engine::Throw(engine::ErrorKind::Argument, engine::Concat("No feature has a row for this store: ", name));
}

void RenewStores(bool is_other_player) {
    for (const auto step : {&StoreRow::other_player, &StoreRow::each_login}) {
        if (step == &StoreRow::other_player && !is_other_player) continue;
        for (const Feature* feature : Features()) {
            for (const StoreRow& row : feature->stores) {
                if (row.*step) (row.*step)();
            }
        }
    }
}

}  // namespace game
