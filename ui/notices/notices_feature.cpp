#include "app/feature.h"
#include "app/services/notice_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/notice_events.h"
#include "net/messages/account.h"
#include "ui/canvases/hall_screens.h"
#include "ui/notices/game_notice_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<GameNoticeUI>("ui/notice/notice_main_new", "gameNoticeUIRoot"),
};

void OpenNotices() {
    HallScreens::Open<GameNoticeUI>([](GameNoticeUI& screen) { screen.Open(); });
}
constexpr HallButtonRow hall_buttons[] = {
    {.name = "notice_button", .order = 5, .press = OpenNotices, .icon = "scroll-unfurled", .has_news = [] {
         return GameNoticeManager::Instance().isHasRedPoint();
     }}};
void MarkRead(int32_t) {
    RedDotManager::LookAgain();
}
constexpr EventRow events[] = {
    When<EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH, RedDotManager::LookAgain>(),
    When<EVENT_DEFINE::GAMENOTICE_REMOVE_RED, MarkRead>()};

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::SYSTEM_NOTE, &NoticeManager::OnSendNoticeMessage>(),
};

constexpr StoreRow stores[] = {{.other_player = [] { NoticeManager::Instance().Clear(); }}};

}  // namespace

namespace features {
extern const Feature notices{.screens = screens,
                             .hall_buttons = hall_buttons,
                             .handlers = handlers,
                             .stores = stores,
                             .events = events};
}

}  // namespace game
