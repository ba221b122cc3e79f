#include "app/states/leave_room.h"

#include "app/handlers/listener.h"
#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "base/invoke_delegate_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms_records.h"

namespace game {

namespace {

using engine::Callback;

// On the way out of a room.
class Leaving : Listener {
  public:
    void Begin(const Callback<void()>& jump, const Callback<void()>& stays) {
        constexpr float patience = 20;  // seconds
        EndListening();
        const int64_t attempt = ++attempt_;
        const auto end = [this, attempt](const Callback<void()>& then) {
            if (attempt != attempt_) return;
            ++attempt_;
            EndListening();
            if (then) then();
        };
        const auto left = [end, jump] {
            BattleReadyManager::Instance().room_id = -1;
            end(jump);
        };
        Listen(EVENT_DEFINE::ROOM_LEFT, engine::Callback<void()>(left));
        Listen(S2C_MESSAGE_TYPE::PVP_QUIT_ROOM_FINISH, left);
        tolvi::InvokeDelegateManager::Instance().InvokeDelegate(
            Callback<void()>([end, stays] { end(stays); }), patience);
    }

  private:
    int64_t attempt_ = 0;
};

}  // namespace

void LeaveRoomThen(const Callback<void()>& jump, const Callback<void()>& stays) {
    static Leaving& leaving = *new Leaving;
    const int32_t room = BattleReadyManager::Instance().room_id;  // below 0 are battles on this machine
    if (const RoomRules* rules = Rooms::Current()) {
        leaving.Begin(jump, stays);
        return rules->quit(room);
    }
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const bool is_pvp = battle.is_pvp() || battle.is_angle_and_demon();
    if (room <= 0 || !is_pvp) return jump();
    leaving.Begin(jump, stays);
    Server::Send(C2S_MESSAGE_TYPE::PVP_QUIT_ROOM, {.room_id = room});
}

}  // namespace game
