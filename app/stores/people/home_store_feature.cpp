#include "app/feature.h"
#include "app/stores/people/home_db_manager.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {StoreOf<HomeDBManager>()};

}  // namespace

namespace features {
extern const Feature home_store{.stores = stores};
}

}  // namespace game
