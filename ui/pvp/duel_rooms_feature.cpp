#include <algorithm>

#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/services/sound_play_manager.h"
#include "app/states/game_state_main.h"
#include "app/states/leave_room.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/settings.h"
#include "config/constants/sound_define.h"
#include "net/messages/pvp.h"
#include "ui/base/ui_utils.h"
#include "ui/pvp/pvp_events.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/pvp/pvp_prepare_2v2_ui.h"
#include "ui/pvp/pvp_prepare_rank_ui.h"
#include "ui/pvp/pvp_requests.h"
#include "ui/rooms/room_password_ui.h"

// The rooms of duels: with a friend, in a team, and ranked ones.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

template <int32_t seats, bool is_team = false>
RoomLevel PlaceOf(int32_t) {
    return {.seats = seats,
            .name = seats == 1 ? "HALL_PVP"
                    : is_team  ? "HALL_PVP_TEAM"
                               : "HALL_PVP_FRIEND",
            .chapter = "PVP_DUEL",
            .landscape = "backdrop/pvp"};
}
void JoinDuel(int32_t room, const std::string&) {
    Server::Send(ask::PVP_JOIN_ROOM, {.room_id = room,
                                      .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index,
                                      .skill_id = Store<PetCollection>().pvp_player_skill_id});
}
void SetReady(bool is_ready) {
    Server::Send(ask::PVP_PLAYER_READY, {.room_id = Rooms::Present().room_id, .is_ready = is_ready});
}
template <GameMode mode>
void Invite(int32_t room, int32_t player) {
    Server::Send(ask::PVP_INVITE_FRIEND_JOINROOM,
                 {.pvp_room_id = room, .friend_session_id = player, .mode = static_cast<int32_t>(mode)});
}
void Kick(int32_t player) {
    Server::Send(ask::PVP_KICK_PLAYER, {.kick_player_smid = player});
}
void SearchOpponents(int32_t) {
    Server::Send(ask::PVP_START_MATCHING);
}
// Below a certain rank, players can't fight friends yet.
void FightFriend(int32_t) {
    constexpr auto least_rank = static_cast<SYSTEMCONFIG_ID>(10044);
    if (Store<PvpRanks>().pvp_rank_info.MaxRankLevel() < SettingOr(least_rank, INT32_MIN))
        return UIUtils::ShowTip("SYSTEM_TIPS_512");
    Server::Send(ask::PVP_START_BATTLE);
}

// Rules for rooms in which a player looks for opponents alone.
constexpr RoomRules Alone(GameMode mode, RecordChatGameMode chat, ChatFromUI chat_page,
                          std::string_view prepare, std::string_view entry) {
    return {.mode = mode,
            .chat = chat,
            .prepare = prepare,
            .entry = entry,
            .chat_page = chat_page,
            .level = PlaceOf<1>,
            .quit = AskOfRoom<ask::PVP_QUIT_ROOM>,
            .start = SearchOpponents,
            .hides_applications = true};
}
// Adds the rules for rooms to which a player can invite another one.
constexpr RoomRules ForTwo(RoomRules rules, void (*invite)(int32_t room, int32_t player)) {
    rules.level = PlaceOf<2>;
    rules.join = JoinDuel;
    rules.ready = SetReady;
    rules.kick = Kick;
    rules.invite = invite;
    return rules;
}

constexpr std::string_view for_friends = "GAME_STATE_PVP_PREPAER", for_teams = "GAME_STATE_PVP_2V2_PREPAER",
                           for_ranks = "GAME_STATE_RANK_PVP_PREPAER", choice = "GAME_STATE_PVP_CHOICE",
                           ranked_choice = "GAME_STATE_RANK_PVP_CHOICE";

constexpr RoomRules duel_room =
    Alone(GameMode::pvp_1v1, RecordChatGameMode::pvp_1v1, ChatFromUI::PVP_FRIEND_ROOM, for_friends, choice);
constexpr RoomRules friendly_room = [] {
    RoomRules rules = ForTwo(Alone(GameMode::pvp_1v1_friend, RecordChatGameMode::pvp_1v1_friend,
                                   ChatFromUI::PVP_FRIEND_ROOM, for_friends, choice),
                             Invite<GameMode::pvp_1v1_friend>);
    rules.kick = nullptr;
    rules.start = FightFriend;
    rules.invites_at_once = true;
    rules.needs_others = true;
    return rules;
}();
constexpr RoomRules team_room = [] {
    RoomRules rules = ForTwo(
        Alone(GameMode::pvp_nvn, RecordChatGameMode::pvp_2v2, ChatFromUI::PVP_2V2_ROOM, for_teams, for_teams),
        Invite<GameMode::pvp_nvn>);
    rules.level = PlaceOf<2, true>;
    rules.has_teams_of_two = true;
    rules.hides_applications = false;
    rules.calls = {.as = RecordChatGameMode::pvp,
                   .by_leader = true,
                   .to = CallChannel::Uncounted,
                   .to_all_levels = true};
    return rules;
}();
constexpr RoomRules ForRanks(GameMode mode) {
    RoomRules rules = Alone(mode, RecordChatGameMode::pvp, ChatFromUI::PVP_ROOM, for_ranks, ranked_choice);
    rules.opens_anew = true;
    return rules;
}
constexpr RoomRules ranked_room = ForRanks(GameMode::pvp_1v1_rank);
constexpr RoomRules fair_room = ForRanks(GameMode::pvp_fair);
constexpr const RoomRules* rooms[] = {&friendly_room, &duel_room, &team_room, &ranked_room, &fair_room};

// ---- what the server tells of them

// In rooms of friends the leader has the first seat.
S2C_PVPRoomInfo LeaderFirst(S2C_PVPRoomInfo room) {
    const auto leader = std::ranges::find(room.sites, room.room_leader_session_id);
    if (leader != room.sites.end()) std::iter_swap(room.sites.begin(), leader);
    return room;
}
void TakeRoom(const S2C_PVPRoomInfo& room) {
    const auto self = std::ranges::find(room.player_state_list, Store<UserCurrentDBVO>().session_id,
                                        &S2C_RoomPlayerInfo::session_id);
    if (self != room.player_state_list.end())
        Store<PetCollection>().pvp_player_skill_id = self->skill_info.id;
    switch (static_cast<GameMode>(room.mode)) {
        case GameMode::pvp_nvn:
            return Rooms::Take<team_room>(room);
        case GameMode::pvp_fair:
            return Rooms::Take<fair_room>(room);
        case GameMode::pvp_1v1_rank:
            return Rooms::Take<ranked_room>(room);
        default:
            if (room.is_rank) return Rooms::Take<ranked_room>(room);
            return room.friend_room ? Rooms::Take<friendly_room>(LeaderFirst(room))
                                    : Rooms::Take<duel_room>(room);
    }
}

// Also for a player whose room has never come.
void LeaveRoom() {
    const RoomRules* rules = Rooms::Current() ? Rooms::Current() : Rooms::Seen();
    Rooms::Leave(std::ranges::count(rooms, rules) > 0 ? *rules : ranked_room);
}
void BeKicked() {
    Rooms::Current() == &team_room ? Rooms::BeKicked<team_room>() : Rooms::BeKicked<friendly_room>();
}

// Also to a player who looks at somebody's page meanwhile.
void OfferMatch(const S2C_MatchSuccess& match) {
    const bool is_team = Rooms::Current() == &team_room;
    PvpMatchSuccessUI::Show(match, false, is_team);
    if (is_team) EVENT_DEFINE::PVP_2V2_MATCHING_SUCCESS.Raise();
}

// ---- in them

// Opens a room for a player who comes without one.
template <const RoomRules& rules, class Screen>
class DuelRoomState : public RoomState<rules, Screen, S2C_PVPRoomInfo> {
  public:
    using RoomState<rules, Screen, S2C_PVPRoomInfo>::RoomState;
    using RoomState<rules, Screen, S2C_PVPRoomInfo>::BackToChoice;

  protected:
    void DelayEnter(Screen& screen) override {
        RoomState<rules, Screen, S2C_PVPRoomInfo>::DelayEnter(screen);
        this->ShowRefusals({answer::PVP_CREATOR_ROOM_FINISH_ERROR, answer::PVP_START_BATTLE_INFO_ERROR,
                            answer::WPVP_START_MATCHING_ERROR});
        if (!HasRoom()) ComeAlone(screen);
    }
    void Exit() override {
        PvpMatchSuccessUI::End();
        RoomState<rules, Screen, S2C_PVPRoomInfo>::Exit();
    }
    static bool HasRoom() {
        const RoomRules* current = Rooms::Current();
        return current && current->prepare == rules.prepare;
    }
    virtual void ComeAlone(Screen&) { OpenDuelRoom(rules.mode); }
};

using GameStatePVPPrepare = DuelRoomState<friendly_room, PvpPrepare1v1UI>;

// Leads from a room into the hall, where scripts may have a page for its mode.
class GameStatePvpChoice final : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;

  protected:
    void Enter() override {
        self.GetState<GameStatePVPPrepare>(for_friends)
            ->BackToChoice({GameStateMain::back_to_mode, EModType::PVP});
    }
};

class GameStateRankPvpPrepare final : public DuelRoomState<ranked_room, PvpPrepareRankUI_V2> {
  public:
    using DuelRoomState::DuelRoomState;

  protected:
    void DelayEnter(PvpPrepareRankUI_V2& screen) override {
        DuelRoomState::DelayEnter(screen);
        Store<Invitations>().isJoinAnyRoom = false;  // here they have no button to wait behind
        Listen(EVENT_DEFINE::PVP_TO_RANKING, Bind<&GameStateRankPvpPrepare::OpenRank>(this));
        Listen(EVENT_DEFINE::PVP_2V2_BACK_MAIN_UI, engine::Callback<void()>([this] { BackToChoice(); }));
    }

  private:
    void OpenRank() {
        if (!HasState("GAME_STATE_RANK")) return UIUtils::ShowTip("SYSTEM_TIPS_13");
        LeaveRoomThen([] {
            constexpr int32_t page_of_duels = 10;
            Game::Instance()->SetState("GAME_STATE_RANK",
                                       {Store<UserCurrentDBVO>().session_id, page_of_duels});
        });
    }
};

class GameStateRankPvpChoice final : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;

  protected:
    void Enter() override { self.GetState<GameStateRankPvpPrepare>(for_ranks)->BackToChoice(); }
};

class GameStatePvp2v2Prepare final : public DuelRoomState<team_room, PvpPrepare2v2UI> {
  public:
    using DuelRoomState::DuelRoomState;
    void RefreshRoomInfo(const Payload& room) override {
        DuelRoomState::RefreshRoomInfo(room);
        GoOn();
    }

  protected:
    void DelayEnter(PvpPrepare2v2UI& screen) override {
        wants_ = Wants::Nothing;
        DuelRoomState::DelayEnter(screen);
        Listen(EVENT_DEFINE::PVP_2V2_OPEN_ROOM_UI,
               engine::Callback<void()>([this] { OpenRoomFor(Wants::Room); }));
        Listen(EVENT_DEFINE::PVP_2V2_START_MATCHING,
               engine::Callback<void()>([this] { OpenRoomFor(Wants::Opponents); }));
        Listen(EVENT_DEFINE::PVP_2V2_CANCEL_ROOM_UI,
               engine::Callback<void()>([] { Server::Send(ask::PVP_CANCEL_MATCHING); }));
        Listen(EVENT_DEFINE::PVP_2V2_BACK_MAIN_UI, Bind<&GameStatePvp2v2Prepare::Close>(this));
        Listen(answer::PVP_CREATOR_ROOM_FINISH_ERROR, [this] {
            if (std::exchange(wants_, Wants::Nothing) == Wants::Hall) Close();
        });
        Listen(EVENT_DEFINE::ROOM_LEFT, engine::Callback<void()>([this] {
                   has_run_behind_ ? HallScreens::Held<PvpPrepare2v2UI>()->Open(team_room) : BackToChoice();
               }));
        if (HasRoom() && self.LastStateName() == "GAME_STATE_HOME") screen.OpenRoom();
    }
    void ComeAlone(PvpPrepare2v2UI&) override {}  // until he chooses
    void Exit() override {
        has_run_behind_ = false;
        DuelRoomState::Exit();
    }

  private:
    enum class Wants : uint8_t { Nothing, Room, Opponents, Hall };

    void OpenRoomFor(Wants wants) {
        wants_ = wants;
        has_run_behind_ |= wants == Wants::Room;
        HasRoom() ? GoOn() : OpenPrepareRank2v2();
    }
    static void OpenPrepareRank2v2() { OpenDuelRoom(GameMode::pvp_nvn); }
    // Goes on with what the player wanted before the room was there; only once.
    void GoOn() {
        constexpr int32_t sound = SOUND_DEFINE::function_zhandoukaishi;
        const Wants wants = std::exchange(wants_, Wants::Nothing);
        if (wants == Wants::Room) HallScreens::Held<PvpPrepare2v2UI>()->OpenRoom();
        if (wants == Wants::Hall) Close();
        if (wants != Wants::Opponents) return;
        Server::Send(ask::PVP_START_MATCHING);
        SoundPlayManager::Instance().PlayFunctionSound(sound);
    }
    // Whatever the server still tells of the room would lead him back into it: so he leaves it first, also
    // one that is only on its way. Who presses again doesn't wait for that.
    void Close() {
        const bool is_awaited = !HasRoom() && wants_ != Wants::Nothing && wants_ != Wants::Hall;
        wants_ = is_awaited ? Wants::Hall : Wants::Nothing;
        if (is_awaited) return;
        // In a room of another mode he keeps his place.
        Rooms::Current() && !HasRoom() ? BackToChoice() : LeaveRoomThen([this] { BackToChoice(); });
    }

    Wants wants_ = Wants::Nothing;
    bool has_run_behind_ = false;  // he has opened the room there; any other one leads into the hall
};

constexpr MessageHandler handlers[] = {
    On<answer::PVP_UPDATE_ROOM_INFO, TakeRoom>(),
    On<answer::PVP_QUIT_ROOM_FINISH, LeaveRoom>(),
    On<answer::PVP_PLAYER_BE_KICKED, BeKicked>(),
    On<answer::PVP_MATCH_SUCCESS, OfferMatch>(),
    On<answer::PVP_CONFIRM_FAILED, &PvpMatchSuccessUI::Fail>(),
    On<answer::PVP_JOIN_ROOM_FINISH, &RoomPasswordUI::JoinFinished>(),
    On<answer::JOIN_ROOM_RETURN_ERROR, &RoomPasswordUI::JoinRefused>(),
};
constexpr StateRow states[] = {
    GameState<GameStatePvpChoice>(choice),
    GameState<GameStatePVPPrepare>(for_friends),
    GameState<GameStatePvp2v2Prepare>(for_teams),
    GameState<GameStateRankPvpPrepare>(for_ranks),
    GameState<GameStateRankPvpChoice>(ranked_choice),
};

// What the automatic player presses: he looks for an opponent and fights him.
constexpr Way ways[] = {
    {.widget = "confirm_button", .towards = "GAME_STATE_PLAYING", .in = "GAME_STATE_RANK_PVP_PREPAER"},
    {.widget = "start_match_button", .towards = "GAME_STATE_PLAYING"},
};

}  // namespace

namespace features {
extern const Feature duel_rooms{.states = states, .handlers = handlers, .rooms = rooms, .ways = ways};
}

}  // namespace game
