// For --screen: faces, covers, ornaments and emojis, of which the player lacks some.
#include "app/feature.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/question.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "config/managers/items/item_config_manager.h"
#include "net/messages/profile.h"
#include "ui/cosmetics/user_emoji_ui.h"
#include "ui/cosmetics/user_icon_ui.h"

namespace game {

namespace {

void ShowTabs(UserIconUI& window, OrnamentType tabs) {
    window.Open();
    window.SetPage(tabs);
}
template <OrnamentType tabs, OrnamentType page>
void ShowPage(UserIconUI& window) {
    ShowTabs(window, tabs);
    window.CallLater(0.1f, [&window] {
        if (tabs == OrnamentType::ROOMALL) window.roomallUI->SetPage(page);
        if (tabs == OrnamentType::OTHER) window.otherUI->SetPage(page);
    });
}
// Opens an ornament that the player lacks, with the way to it.
void ShowLacking(UserIconUI& window) {
    constexpr int32_t of_a_higher_level = 400502;
    ShowTabs(window, OrnamentType::ROOMALL);
    window.CallLater(0.1f, [&window] { window.roomallUI->iconFrameUI->ChooseItem(of_a_higher_level); });
}
template <OrnamentType page>
void ShowPhotos(UserIconUI& window) {
    ShowTabs(window, page);
    window.CallLater(0.1f, [] {
        // The window has asked for the faces first, whichever page is wanted.
        for (int asked = Question::OnTheirWay(C2S_MESSAGE_TYPE::USER_IMAGE_LIST); asked > 0; --asked) {
            Hear(S2C_MESSAGE_TYPE::USER_IMAGE_LIST,
                 {.images = {{.id = "a", .state = 0}, {.id = "b", .state = 2}}});
        }
    });
}

// Opens the editor for a player who lacks some emojis, and has three of one that is used up.
void ShowEmojis(UserEmojiUI& editor) {
    constexpr int32_t fireworks = 100701;
    std::vector<int32_t> owned = ItemConfigManager::Instance().GetEmojiIdsByType(1);
    owned.resize(owned.size() - 3);
    Offers& offers = Store<Offers>();
    Store<Backpack>().UpdatePackageBase({.item_package = {{.pid = fireworks, .num = 3}}});
    offers.UpdateEmoji({.expression_list = owned});
    offers.UpdateEmojiConfig(
        {.gve_expression_config_info = {.manual_expression_list = {owned[1], owned[0], 0, owned[4]}}});
    editor.Open(true);
}

using enum OrnamentType;
constexpr TrialRow trials[] = {
    Trial<UserIconUI, ShowPhotos<ICON>>("test/faces"),
    Trial<UserIconUI, ShowPhotos<COVER>>("test/covers"),
    Trial<UserIconUI, ShowPage<ROOMALL, ICONFRAME>>("test/ornaments"),
    Trial<UserIconUI, ShowLacking>("test/ornaments/lacking"),
    Trial<UserIconUI, ShowPage<ROOMALL, ROOM>>("test/ornaments/rooms"),
    Trial<UserIconUI, ShowPage<ROOMALL, SHOW>>("test/ornaments/room_shows"),
    Trial<UserIconUI, ShowPage<ROOMALL, ACHIEVE>>("test/ornaments/titles"),
    Trial<UserIconUI, ShowPage<ROOMALL, BORDER>>("test/ornaments/boards"),
    Trial<UserIconUI, ShowPage<OTHER, INDIVIDUAL_BG>>("test/ornaments/backgrounds"),
    Trial<UserIconUI, ShowPage<OTHER, VISITINGCARD>>("test/ornaments/cards"),
    Trial<UserIconUI, ShowPage<OTHER, NAME>>("test/ornaments/names"),
    Trial<UserIconUI, ShowPage<OTHER, CHAT_BG>>("test/ornaments/bubbles"),
    Trial<UserIconUI, ShowPage<OTHER, RANK_BG>>("test/ornaments/ranks"),
    Trial<UserIconUI, ShowPage<OTHER, BATTLE_FLAG>>("test/ornaments/flags"),
    Trial<UserEmojiUI, ShowEmojis>("test/emojis"),
};

}  // namespace

namespace features {
extern const Feature cosmetics_trials{.trials = trials};
}

}  // namespace game
