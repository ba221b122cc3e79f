#include "app/feature.h"
#include "app/stores/people/home_db_manager.h"

namespace game {

namespace {

constexpr StoreRow home_stores[] = {StoreOf<HomeDBManager>()};

}  // namespace

namespace features {
extern const Feature home_store{.stores = home_stores};
}

}  // namespace game
