#include "app/feature.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/user_db_manager.h"
#include "config/constants/chat_from_ui.h"
#include "net/messages/account.h"
#include "net/messages/developer.h"
#include "net/messages/gve.h"
#include "net/messages/rooms.h"
#include "ui/base/ui_utils.h"
#include "ui/gve/gve_main_ui.h"
#include "ui/gve/room_player_ui.h"

// Where players meet who fight side by side against waves.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

RoomLevel LevelOf(int32_t id) {
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(id);
    if (!level) return {};
    return {.seats = level->room_player_num,
            .name = level->name,
            .chapter = level->chapters_name,
            .hall_type = level->hall_type,
            .energy = level->energy,
            .landscape = "backdrop/gve"};
}

std::string_view WhyNotIn(int32_t id, RoomWay way) {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const LevelCampaignConfigManager& levels = LevelCampaignConfigManager::Instance();
    constexpr std::string_view closed = "SYSTEM_TIPS_509";
    if (progress.IsHasPrologue() && id == Store<UserCurrentDBVO>().normalLevelStartID)
        return way == RoomWay::Join ? closed : "SYSTEM_TIPS_882";
    if (!progress.GveIsOpenLevel(id)) return closed;
    const bool is_week_over = Is(levels.GetLevelInfo(id), HallType::Week) &&
                              progress.gveLevelInfo.week_challenge_times >= levels.GetWeekChallengeCount();
    if (!is_week_over || way == RoomWay::Create) return "";
    return way == RoomWay::Join ? "SYSTEM_TIPS_1034" : "SYSTEM_TIPS_991";
}

void JoinRoom(int32_t room, const std::string& password) {
    Server::Send(ask::JOIN_ROOM, {.room_id = room,
                                  .pass_word = password,
                                  .player_skill_id = Store<PetCollection>().gve_player_skill_id,
                                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index});
}

// The lobby goes on with the level of the room.
void SelectLevel(const RoomView& room) {
    CampaignProgress& progress = Store<CampaignProgress>();
    if (progress.currentSelectLevel() == room.level) return;
    progress.currentSelectLevel() = room.level;
    progress.currentSelectChapter = LevelCampaignConfigManager::Instance().getChapterByLevel(room.level);
    progress.SaveGveData();
}

constexpr RoomRules gve_room{
    .mode = GameMode::gve,
    .chat = RecordChatGameMode::gve,
    .prepare = "GAME_STATE_GVE_PREPAER",
    .entry = "GAME_STATE_GVE_CREATROOM",
    .settlement = "GAME_STATE_GVE_SETTLEMENT",
    .has_practice = true,
    .level = LevelOf,
    .why_not = WhyNotIn,
    .join = JoinRoom,
    .quit = AskOfRoom<ask::QUIT_ROOM>,
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = AskOfRoom<ask::START_BATTLE>,
    .kick = AskOfMember<ask::KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .change_sites = ChangeSitesBy<ask::CHANGE_SITE>,
    .entered = [] { Server::Send(ask::GVE_INFO); },
    .taken = SelectLevel,
    .call_up = true,
    .voice = true,
    .reminders = true,
    .idle_timers = true,
};
constexpr const RoomRules* rooms[] = {&gve_room};

class GameStateGveCreatRoom final : public ScreenState<GveMainUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void OnScreen(GveMainUI& lobby) override {
        lobby.Open();
        Listen(lobby.close_button, [this] { self.SetState("GAME_STATE_MAIN"); });
        LeadToPlayers();
        TakeTempChats(ChatFromUI::MAIN);
        ShowRefusals({answer::BUY_ENERGY_HOT_ERROR});
        TellGuides();
        Server::Send(ask::GVE_INFO);
    }
};

constexpr MessageHandler handlers[] = {
    On<answer::ROOM_INFO, &Rooms::Take<gve_room, S2C_RoomInfo>>(),
    On<answer::QUIT_ROOM_FINISH, &Rooms::Leave<gve_room>>(),
    On<answer::PLAYER_BE_KICKED, &Rooms::BeKicked<gve_room>>(),
    On<answer::CREATOR_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::ROOM_INFO_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::GVE_JOIN_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::JOIN_ROOM_FAILED, &UIUtils::ShowRefusal>(),
};
constexpr StateRow states[] = {
    GameState<GameStateGveCreatRoom>("GAME_STATE_GVE_CREATROOM"),
    GameState<RoomState<gve_room, RoomPlayerUI, S2C_RoomInfo>>("GAME_STATE_GVE_PREPAER"),
};
constexpr HallScreenRow screens[] = {
    HallScreen<GveMainUI>("mainui/gve_creat_room_ui_new_vol2", "gveMainUIRoot"),
    HallScreen<RoomPlayerUI>("mainui/gve_room_info_ui", "roomPlayerUIRoot"),
};

// ---- to look at

void ShowFour(RoomPlayerUI& screen) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_RoomInfo room{.room_id = 48213, .level = 4, .has_password = true, .room_leader_session_id = 2};
    room.sites = {2, self, 3, 0};
    const char* const names[] = {"云归处", "晨星", "北辰有酒"};
    for (size_t seat = 0; seat < std::size(names); ++seat) {
        S2C_RoomPlayerInfo player{.session_id = room.sites[seat], .name = names[seat]};
        player.guild_name = seat < 2 ? "霜月公会" : "听潮阁";
        player.guild_id = seat < 2 ? 1 : 2;
        player.is_ready = seat != 1;
        player.skill_info.id = seat == 2 ? 3 : 7;
        player.ornament_map[3] = {.id = 400301 + static_cast<int32_t>(seat) * 5, .type = 3};
        player.ornament_map[OrnamentKind::title] = {.id = 401101, .type = OrnamentKind::title};
        room.player_state_list.push_back(player);
    }
    screen.Open(gve_room);
    screen.UpdatePlayerUI(ViewOf(room), false);
}
void ShowLobby(GveMainUI& screen) {
    Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b1111};
    screen.Open();
}
// For whoever hasn't come so far.
void OpenLobby(const std::string&) {
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_GVE_CREATROOM");
}
constexpr DeveloperRow developer[] = {{"关卡", "守护远征", OpenLobby}};
constexpr TrialRow trials[] = {Trial<RoomPlayerUI, ShowFour>("test/room"),
                               Trial<GveMainUI, ShowLobby>("test/gve")};

// By itself: opens a room, and waits there or leaves it again.
constexpr Way ways[] = {
    {.widget = "creat_room_button", .towards = "GAME_STATE_GVE_PREPAER"},
    {.widget = "creatRoomButton", .towards = "GAME_STATE_GVE_PREPAER"},
    {.widget = "ready_button", .towards = "GAME_STATE_PLAYING"},
    {.widget = "quit_button", .towards = "GAME_STATE_MAIN", .in = "GAME_STATE_GVE_PREPAER"},
};

}  // namespace

namespace features {
extern const Feature gve{.screens = screens,
                         .states = states,
                         .handlers = handlers,
                         .trials = trials,
                         .rooms = rooms,
                         .ways = ways,
                         .developer = game::developer};
}

}  // namespace game
