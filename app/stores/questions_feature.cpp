#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/stores/question.h"

namespace game {

namespace {

constexpr EventRow question_events[] = {When<EVENT_DEFINE::RECONNECT_SUCCESS, &Question::AskAgain>()};
constexpr StoreRow question_stores[] = {{.each_login = &Question::ForgetAll}};

}  // namespace

namespace features {
extern const Feature questions{.stores = question_stores, .events = question_events};
}

}  // namespace game
