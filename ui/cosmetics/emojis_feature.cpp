#include "app/feature.h"
#include "ui/canvases/hall_screens.h"
#include "ui/cosmetics/user_emoji_ui.h"
#include "ui/team_preparation/editors.h"

namespace game {

namespace {

void EditEmojis(bool is_gve) {
    HallScreens::Open<UserEmojiUI>([is_gve](UserEmojiUI& editor) { editor.Open(is_gve); });
}

constexpr EventRow events[] = {When<EVENT_DEFINE::EDIT_EMOJIS, EditEmojis>()};
constexpr HallScreenRow emoji_screens[] = {HallScreen<UserEmojiUI>("mainui/user_emoji", "userEmojiUIRoot")};

}  // namespace

namespace features {
extern const Feature emojis{.screens = emoji_screens, .events = events};
}

}  // namespace game
