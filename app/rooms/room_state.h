#pragma once

#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/states/screen_state.h"
#include "app/stores/people/people_events.h"
#include "config/constants/chat_from_ui.h"

namespace game {

// Whoever wants to be the player's friend is seen over rooms, and where one looks for them.
void ShowFriendApplications();

namespace detail {

// What isn't on the room's screen: the pet sets off, scripts close.
void ShowRoomAround(const RoomRules& rules);
void LeaveRoomScreen();
void QuitToMain();

}  // namespace detail

// In a room, from its first record until the battle begins or the player leaves. The screen is a BasicRoomUI.
//
//     constexpr StateRow states[] = {GameState<RoomState<gve_room, RoomPlayerUI, S2C_RoomInfo>>(
//         "GAME_STATE_GVE_PREPAER")};
template <const RoomRules& rules, class Screen, class Record>
class RoomState : public ScreenState<Screen>, public IRoomState {
  public:
    using ScreenState<Screen>::ScreenState;

    void RefreshRoomInfo(const Payload& room) override { Refresh(room.Get<Record>(), false); }
    void CloseUI() override { HallScreens::Held<Screen>()->Close(); }

  protected:
    void OnScreen(Screen& screen) override {
        this->LeadToPlayers();
        this->TakeTempChats(ChatFromUI::MAIN);
        this->Listen(EVENT_DEFINE::ROOMPLAYER_QUIT_MAIN, engine::Bind<&detail::QuitToMain>());
        this->Listen(EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS, engine::Bind<&ShowFriendApplications>());
        screen.Open(rules);
        Refresh(Rooms::Of<Record>(), true);
        detail::ShowRoomAround(rules);
        this->TellGuides();
        if constexpr (constexpr auto entered = rules.entered; entered != nullptr) entered();
    }
    void Exit() override {
        detail::LeaveRoomScreen();
        ScreenState<Screen>::Exit();
    }

  private:
    // A record that comes before the screen is there is drawn with it.
    void Refresh(const Record& room, bool is_delay) {
        if (const auto screen = HallScreens::Held<Screen>(); screen && screen->Visible())
            screen->UpdatePlayerUI(ViewOf(room), is_delay);
    }
};

}  // namespace game
