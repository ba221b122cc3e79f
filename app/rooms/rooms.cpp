#include "app/rooms/rooms.h"

#include <algorithm>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_events.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/scenes/scene_dialogs.h"
#include "app/states/current_state.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/question.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "battle/loop/mode_rows.h"
#include "config/constants/define.h"
#include "engine/scene/routine.h"
#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "ui/base/player_name.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

bool StandsInHall(const Game& game) {
    // On the way into a battle nobody turns round because somebody else has left the room.
    return game.scenes.current_scene() == GameScene::main_scene && !game.scenes.IsEnteringBattle();
}
// Before the room is shown without him: else there would only be an empty seat.
void TellWhoHasLeft(const RoomView& before, const RoomView& now) {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    const auto gone = std::ranges::find_if(
        before.members, [&now](const RoomMemberView& member) { return !now.Find(member.card.session_id); });
    if (!hall || gone == before.members.end()) return;
    constexpr float seconds = 2;
    const RoomMemberView* leader = before.leader == now.leader ? nullptr : now.Find(now.leader);
    const bool is_self = leader && leader->card.session_id == Store<UserCurrentDBVO>().session_id;
    const std::string_view text = is_self  ? "ROOM_LEFT_TO_YOU"
                                  : leader ? "ROOM_LEFT_TO_OTHER"
                                           : "ROOM_MATE_LEFT";
    const auto name = [](const RoomMemberView& member) { return PlayerNameText(member.card.name, 0); };
    hall->tipUI->ShowTipLabel(TextOf(text, {name(*gone), leader ? name(*leader) : ""}), seconds);
}
// The answer that he has left the last one may have come in the same frame.
bool IsBeingLedOut(const Game& game, const RoomRules& rules) {
    return game.IsState(rules.prepare) && game.NextState() && !rules.opens_anew;
}
// Also of a battle that he has fought elsewhere meanwhile.
bool ReadsResult(const Game& game) {
    return FindSettlement(game.CurrentStateName()) != nullptr;
}

engine::Routine ReturnFromBattle() {
    const Game& game = *Game::Instance();
    co_await engine::Until([&game] { return StandsInHall(game) && !ReadsResult(game); });
    if (Rooms::Current()) Rooms::ComeBack();
}

const RoomRules* FindRules(auto fits) {
    for (const Feature* feature : Features()) {
        const auto rules = std::ranges::find_if(feature->rooms, fits);
        if (rules != feature->rooms.end()) return *rules;
    }
    return nullptr;
}

}  // namespace

int32_t RoomRules::SeatsIn(const RoomView& room) const {
    return seats ? seats(room) : level(room.level).seats;
}

const RoomRules* Rooms::Current() {
    return Store<Rooms>().current;
}

const RoomRules* Rooms::RulesOf(GameMode mode) {
    return FindRules([mode](const RoomRules* rules) { return rules->mode == mode; });
}

const RoomRules* Rooms::CalledAs(RecordChatGameMode chat) {
    const auto fits = [chat](const RoomRules* rules) { return rules->calls.as == chat; };
    return chat == RecordChatGameMode::none ? nullptr : FindRules(fits);
}

const RoomRules* Rooms::PreparedIn(std::string_view state) {
    return FindRules([state](const RoomRules* rules) { return rules->prepare == state; });
}

const RoomRules* Rooms::Seen() {
    const Game* game = Game::Instance();
    const RoomRules* any = game ? PreparedIn(game->CurrentStateName()) : nullptr;
    const RoomRules* own = Current();
    return any && own && own->prepare == any->prepare ? own : any;
}

void Rooms::Keep(const RoomRules& rules, const Payload& record, const RoomView& view) {
    const Game* game = Game::Instance();
    if (!game || game->IsState("GAME_STATE_PLAYING") || game->IsBeforeHall()) return;
    // Where he is alone only its number has changed.
    const bool is_another =
        current ? rules.SeatsIn(view) != 1 && (current != &rules || room.room_id != view.room_id)
                : IsBeingLedOut(*game, rules);
    records[record.RecordType()] = record;
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.room_id = view.room_id;
    if (view.level > 0) ready.battle_level = view.level;
    if (game->IsState(rules.prepare) && current == &rules && room.room_id == view.room_id)
        TellWhoHasLeft(room, view);
    current = view.room_id > 0 ? &rules : nullptr;
    room = view;
    if (rules.taken) rules.taken(view);
    Show(rules, record, is_another);
}

void Rooms::Show(const RoomRules& rules, const Payload& record, bool is_another) const {
    Game& game = *Game::Instance();
    const bool is_room = room.room_id > 0 || (room.room_id == DEFINE::TRAIN_ROOM_ID && rules.has_practice);
    if (!is_room || !StandsInHall(game) || ReadsResult(game)) return;
    if (is_another && game.IsState(rules.prepare)) return game.ForceSetState(rules.prepare);
    if (game.IsState(rules.prepare)) {
        game.GetState<IRoomState>(rules.prepare)->RefreshRoomInfo(record);
    } else {
        Store<Invitations>().ClearInviteAll();
        game.SetState(rules.prepare);
        if (is_away) ComeBack();  // the battle has ended without a result
    }
}

void Rooms::ComeBack() {
    Store<Rooms>().is_away = false;
    Server::Send(C2S_MESSAGE_TYPE::OBTAIN_ROOM_INFO);
}

void Rooms::AskAgain() {
    const auto ask_for_known_one = [] {  // the server may have closed it
        if (Current()) Server::Send(C2S_MESSAGE_TYPE::OBTAIN_ROOM_INFO);
    };
    Question::AskOnce(*Game::Instance(), C2S_MESSAGE_TYPE::IS_NEED_RECONNECT_BATTLE, {},
                      S2C_MESSAGE_TYPE::DO_NOT_NEED_RECONNCET_BATTLE, ask_for_known_one);
}

void Rooms::FightElsewhere() {
    const RoomRules* rules = Current();
    const bool is_awaited = rules && rules->ready && rules->SeatsIn(Present()) > 1;
    if (is_awaited) rules->ready(false);
    // Nor are opponents looked for any longer.
    if (is_awaited || Present().is_match) Game::Instance()->StartRoutine(ReturnFromBattle());
}

void Rooms::Forget() {
    BattleReadyManager::Instance().room_id = -1;
    static_cast<RoomsData&>(Store<Rooms>()) = {};
}

void Rooms::Lose() {
    const Game* game = Game::Instance();
    const RoomRules* rules = Seen() ? Seen() : Current();
    // From the result of a battle its own state leads on.
    const bool is_led_out = rules && game && StandsInHall(*game) && !ReadsResult(*game);
    is_led_out ? Store<Rooms>().End(*rules, Ending::Lost) : Forget();
}

void Rooms::End(const RoomRules& rules, Ending ending) {
    // He has only been in that mode's lobby, and keeps his place elsewhere.
    if (ending == Ending::Left && current && current->prepare != rules.prepare) return;
    EnergyAndLimits& limits = Store<EnergyAndLimits>();
    RoomQuitTimeManager::Instance().Stop();
    // Each only when that is why.
    if (std::exchange(limits.isRoomStartTimeOverLeader_Quit, false))
        SceneDialogs::ShowError(TextOf("SYSTEM_TIPS_581"));
    if (std::exchange(limits.isRoomStartTimeOverPlayer_Quit, false))
        SceneDialogs::ShowError(TextOf("SYSTEM_TIPS_618"));
    if (ending == Ending::Kicked && rules.tells_kick) {
        const bool is_hall =
            rules.level(BattleReadyManager::Instance().battle_level).hall_type == GVELevelType::HALL;
        SceneDialogs::ShowError(TextOf(is_hall ? "SYSTEM_TIPS_826" : "SYSTEM_TIPS_580"));
    }
    if (ending == Ending::Lost) SceneDialogs::ShowError(TextOf("ROOM_LOST"));
    ChatDataManager::Instance().QuitLobbyRoomChannel(rules.chat);
    Forget();

    Game* game = Game::Instance();
    if (game && game->IsState(rules.prepare)) {
        if (limits.isRoomOverTime_Quit) {
            EVENT_DEFINE::ROOMPLAYER_QUIT_MAIN.Raise();  // the hall tells why
        } else if (ending == Ending::Lost) {
            game->SetState("GAME_STATE_MAIN");
        } else if (rules.entry_level) {
            game->SetState(rules.entry, {rules.entry_level()});
        } else {
            game->SetState(rules.entry);
        }
    }
    EVENT_DEFINE::ROOM_LEFT.Raise();  // who leads elsewhere has the last word
}

}  // namespace game
