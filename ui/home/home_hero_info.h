#pragma once

#include <cstdint>

#include "base/event.h"
#include "net/messages/profile.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

namespace EVENT_DEFINE {
// The hero of this slot of the shelves stands in the view about him, or is back on his shelf.
EVENT(HOME_SHOW_HERO_INFO, int32_t, bool)
}  // namespace EVENT_DEFINE

// All about a hero who stands on somebody's shelves: what he can do, and what he wears.
class HomeHeroInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList&) override {}

    void Open(const S2C_OthersHomeHeroInfo&, int32_t /*slot*/, const S2C_HomeFunctionUnlockInfo&) {}
    // Once the shelves have made room for him.
    void ShowHeroPreview() {}
    void Close() { Object().SetActive(false); }
};

}  // namespace game
