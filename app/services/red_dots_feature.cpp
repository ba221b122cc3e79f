#include "app/feature.h"
#include "app/services/red_dot_manager.h"

namespace game {

namespace {

constexpr StoreRow red_dot_stores[] = {{.each_login = [] {
    RedDotManager::Instance().Clear();
    RedDotManager::Instance().Init();
}}};

}  // namespace

namespace features {
extern const Feature red_dots{.stores = red_dot_stores};
}

}  // namespace game
