#include "ui/base/entered.h"

#include <algorithm>

#include "engine/render/display.h"

namespace game {

bool HasEntered() {
    return std::ranges::count(engine::Display::Current().CurrentInput().keys, engine::Key::Enter,
                              &engine::KeyPress::key) > 0;
}

}  // namespace game
