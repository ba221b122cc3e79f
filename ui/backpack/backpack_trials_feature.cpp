// For --screen: a backpack with more things than there is room for.
#include "app/feature.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/store.h"
#include "ui/backpack/backpack_ui.h"

namespace game {

namespace {

void ShowManyThings(BackpackUI& backpack) {
    constexpr int32_t ids[] = {100001, 100002, 100003, 100013, 100101, 100822};
    std::vector<PackageItemInfo>& items = Store<Backpack>().items;
    items.clear();
    for (int32_t count = 1; count < 4'000'000; count *= 3) {
        for (const int32_t id : ids) items.push_back({.pid = id, .num = count});
    }
    backpack.Open();
    EVENT_DEFINE::REFRESH_USER_CARDBACKPACK.Raise();
}

constexpr TrialRow trials[] = {
    Trial<BackpackUI, ShowManyThings>("test/backpack"),
};

}  // namespace

namespace features {
extern const Feature backpack_trials{.trials = trials};
}

}  // namespace game
