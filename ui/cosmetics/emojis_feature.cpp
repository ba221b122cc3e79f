#include "app/feature.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "config/managers/items/item_config_manager.h"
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

// Opens the editor for a player who lacks two emojis.
void ShowEmojis(UserEmojiUI& editor) {
    std::vector<int32_t> owned = ItemConfigManager::Instance().GetEmojiIdsByType(1);
    owned.resize(owned.size() - 2);
    Offers& offers = Store<Offers>();
    offers.UpdateEmoji({.expression_list = owned});
    offers.UpdateEmojiConfig(
        {.gve_expression_config_info = {.manual_expression_list = {owned[1], owned[0], 0, owned[4]}}});
    editor.Open(true);
}
constexpr TrialRow emoji_trials[] = {Trial<UserEmojiUI, ShowEmojis>("test/emojis")};

}  // namespace

namespace features {
extern const Feature emojis{.screens = emoji_screens, .trials = emoji_trials, .events = events};
}

}  // namespace game
