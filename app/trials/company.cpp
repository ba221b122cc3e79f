#include "app/trials/company.h"

#include <algorithm>
#include <vector>

#include "app/feature.h"
#include "app/handlers/listener.h"
#include "app/rooms/rooms.h"
#include "app/states/current_state.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/auto_fighter.h"
#include "app/trials/auto_player.h"
#include "engine/scene/runtime.h"
#include "net/messages/envelopes.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

class Companion : Listener {
  public:
    Companion() {
        for (const Feature* feature : Features()) {
            for (const RoomRules* rules : feature->rooms) {
                if (!rules->waiting.ask) continue;
                modes_.push_back(rules);
                Listen(rules->waiting.told,
                       engine::Callback<void(const S2C_MessageVO&)>(
                           [rules](const S2C_MessageVO& told) { JoinOne(*rules, told); }));
            }
        }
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
        const auto looks_for_one = [](const RoomRules* rules) { return CurrentState::Is(rules->entry); };
        const bool is_free =
            CurrentState::Is("GAME_STATE_MAIN") || std::ranges::any_of(modes_, looks_for_one);
        if (!is_free || Rooms::Current()) return;
        for (const RoomRules* rules : modes_) rules->waiting.ask();
    }

  private:
    static void JoinOne(const RoomRules& rules, const S2C_MessageVO& told) {
        const int32_t room = rules.waiting.first_open(told.data);
        if (room != 0 && !Rooms::Current()) rules.join(room, {});
    }

    std::vector<const RoomRules*> modes_;  // whose rooms he finds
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
