#include "app/trials/company.h"

#include "app/handlers/listener.h"
#include "app/rooms/joining.h"
#include "app/rooms/rooms.h"
#include "app/states/current_state.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/auto_fighter.h"
#include "app/trials/auto_player.h"
#include "config/constants/game_mode.h"
#include "engine/scene/runtime.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

class Companion : Listener {
  public:
    Companion() {
        Listen(S2C_MESSAGE_TYPE::GET_ROOM_LIST,
               [](const S2C_GetGveRoomList& rooms) { JoinOne(GameMode::gve, rooms.room_list); });
        Listen(S2C_MESSAGE_TYPE::MGVE_GET_ROOM_LIST,
               [](const S2C_GetRoomList& rooms) { JoinOne(GameMode::mgve, rooms.room_list); });
        Listen(S2C_MESSAGE_TYPE::ENDLESS_GVE_GET_ROOM_LIST,
               [](const S2C_GetEGveRoomList& rooms) { JoinOne(GameMode::endless, rooms.room_list); });
        Listen(S2C_MESSAGE_TYPE::BSYZ_ROOM_LIST, [](const S2C_LobbyWinOrDiePageRoomInfos& rooms) {
            JoinOne(GameMode::bsyz, rooms.room_infos);
        });
    }

    void Move() {
        if (CurrentState::Is("GAME_STATE_PLAYING")) {
            if (!is_fighting_) HurryBattle();
            is_fighting_ = true;
            return FightOn();
        }
        is_fighting_ = false;
        // Whoever has brought him along has gone.
        const RoomRules* room = Rooms::Current();
        if (room && Rooms::Present().leader == Store<UserCurrentDBVO>().session_id)
            return room->quit(Rooms::Present().room_id);
        if (!MakeMove("GAME_STATE_PLAYING").empty() || !UDPNetManager::Instance().IsConnected()) return;
        const bool is_free =
            CurrentState::Is("GAME_STATE_MAIN") || CurrentState::Is("GAME_STATE_GVE_CREATROOM") ||
            CurrentState::Is("GAME_STATE_MGVE_CREATROOM") || CurrentState::Is("GAME_STATE_ENDLESS_MAIN") ||
            CurrentState::Is("GAME_STATE_BSYZ_CREATEROOM");
        if (!is_free || Rooms::Current()) return;
        Server::Send(C2S_MESSAGE_TYPE::GET_ROOM_LIST, {.count = 1});
        Server::Send(C2S_MESSAGE_TYPE::MGVE_GET_ROOM_LIST, {.count = 1});
        Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GVE_GET_ROOM_LIST, {.count = 1});
        Server::Send(C2S_MESSAGE_TYPE::BSYZ_ROOM_LIST, {.level = 0});
    }

  private:
    template <class Listed>
    static void JoinOne(GameMode mode, const std::vector<Listed>& rooms) {
        for (const Listed& room : rooms) {
            if (!Rooms::Current() && !room.has_password) return Join(mode, room.room_id);
        }
    }

    bool is_fighting_ = false;
};

}  // namespace

void PlayAlong() {
    constexpr double pause = 0.5;  // seconds between two moves
    Companion companion;
    engine::Runtime& runtime = engine::Runtime::Current();
    double next_move = 0;
    runtime.Run([&] {
        const double now = runtime.Clock().real_total;
        if (now < next_move) return false;
        next_move = now + pause;
        companion.Move();
        return false;
    });
}

}  // namespace game
