#pragma once

#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/states/screen_state.h"
#include "app/stores/people/people_events.h"

namespace game {

// Whoever wants to be the player's friend is seen over rooms, and where one looks for them.
void ShowFriendApplications();

namespace detail {

// Before the room's screen: it may open those that scripts have for it.
void CloseScripts();
// What isn't on that screen.
void ShowRoomAround();
// The hall leads first to the modes that the player uses. Who was invited does that, too.
void NoteVisit(const RoomRules& rules);
void LeaveRoomScreen();
void QuitToMain();

}  // namespace detail

// In a room, from its first record until the battle begins or the player leaves. The screen is a RoomScreen.
// Where a mode has several kinds of rooms, one state serves all of them: these are the rules of any.
//
//     constexpr StateRow states[] = {GameState<RoomState<gve_room, RoomPlayerUI, S2C_RoomInfo>>(
//         "GAME_STATE_GVE_PREPAER")};
template <const RoomRules& rules, class Screen, class Record>
class RoomState : public ScreenState<Screen>, public IRoomState {
  public:
    using ScreenState<Screen>::ScreenState;

    void RefreshRoomInfo(const Payload&) override { Refresh(false); }
    void CloseUI() override { HallScreens::Held<Screen>()->Close(); }

  protected:
    void DelayEnter(Screen& screen) override {
        this->LeadToPlayers();
        this->TakeTempChats(rules.chat_page);
        this->Listen(EVENT_DEFINE::ROOMPLAYER_QUIT_MAIN, engine::Bind<&detail::QuitToMain>());
        detail::CloseScripts();
        screen.Close();  // it may still show another room
        const RoomRules* current = Rooms::Current();
        screen.Open(current && current->prepare == rules.prepare ? *current : rules);
        Refresh(true);
        detail::ShowRoomAround();
        if (!rules.hides_applications) {
            this->Listen(EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS, engine::Bind<&ShowFriendApplications>());
            ShowFriendApplications();
        }
        detail::NoteVisit(rules);
        this->TellGuides();
        if constexpr (constexpr auto entered = rules.entered; entered != nullptr) entered();
    }
    void Exit() override {
        detail::LeaveRoomScreen();
        ScreenState<Screen>::Exit();
    }

  private:
    // A record that comes before the screen is there is drawn with it.
    void Refresh(bool is_delay) {
        if (const auto screen = HallScreens::Held<Screen>(); screen && screen->Visible())
            screen->UpdatePlayerUI(Rooms::Present(), is_delay);
    }
};

}  // namespace game
