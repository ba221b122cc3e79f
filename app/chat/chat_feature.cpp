#include "app/chat/chat_data_manager.h"
#include "app/feature.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {StoreOf<ChatDataManager>()};

}  // namespace

namespace features {
extern const Feature chat{.stores = stores};
}

}  // namespace game
