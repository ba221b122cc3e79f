#include "app/feature.h"
#include "app/rooms/room_invites.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/text/player_texts.h"
#include "net/messages/account.h"
#include "net/messages/gve.h"
#include "net/messages/rooms.h"
#include "ui/base/ui_utils.h"
#include "ui/gve/chapter_download.h"
#include "ui/gve/filter_room_ui.h"
#include "ui/gve/room_level_ui.h"
#include "ui/gve/room_list_ui.h"
#include "ui/gve/room_player_ui.h"
#include "ui/gve/room_vote_ui.h"
#include "ui/rooms/room_password_ui.h"

// The rooms in which players meet to fight waves side by side.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

RoomLevel LevelOf(int32_t id) {
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(id);
    if (!level) return {};
    const bool has_own = Is(level, GVELevelType::HALL) && PlayerTexts::IsTold(level->difficulty_bkg_icon);
    return {.seats = level->room_player_num,
            .name = level->name,
            .chapter = level->chapters_name,
            .hall_type = static_cast<GVELevelType>(level->hall_type),
            .energy = level->energy,
            .landscape = has_own ? level->difficulty_bkg_icon : "backdrop/gve"};
}

std::string_view IsCanCreatRoom(int32_t id, RoomWay way) {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const LevelCampaignConfigManager& levels = LevelCampaignConfigManager::Instance();
    const bool is_week_over = Is(levels.GetLevelInfo(id), GVELevelType::WEEKCHALLENGE) &&
                              progress.gveLevelInfo.week_challenge_times >= levels.GetWeekChallengeCount();
    if (way == RoomWay::Invite) {
        if (is_week_over) return "SYSTEM_TIPS_1034";
        return Is(levels.GetLevelInfo(id), GVELevelType::HALL) ? "SYSTEM_TIPS_806" : "";
    }
    const bool has_prologue = progress.IsHasPrologue();
    const bool is_first = id == Store<UserCurrentDBVO>().normalLevelStartID;
    if (has_prologue && is_first) return way == RoomWay::Join ? "SYSTEM_TIPS_509" : "SYSTEM_TIPS_882";
    if (!progress.GveIsOpenLevel(id)) return "SYSTEM_TIPS_509";
    const bool is_prologue_over = Is(levels.GetLevelInfo(id), GVELevelType::PROLOGUE) && !has_prologue;
    if (is_prologue_over && way == RoomWay::Join) return "SYSTEM_TIPS_509";
    if (!is_week_over || way == RoomWay::Create) return "";
    return way == RoomWay::Join ? "SYSTEM_TIPS_1034" : "SYSTEM_TIPS_991";
}

// Asked before the player starts a weekly level alone, as he would probably waste one of his attempts.
std::string_view QuestionIn(const RoomView& room) {
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(room.level);
    return room.members.size() == 1 && Is(level, GVELevelType::WEEKCHALLENGE) ? "SYSTEM_TIPS_1496" : "";
}

// Remembers the room's level, so that the lobby shows it next time.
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
    .chat_page = ChatFromUI::ROOM,
    .has_practice = true,
    .level = LevelOf,
    .why_not = IsCanCreatRoom,
    .files =
        [](int32_t level) {
            return ChapterDownload::LabelOf(LevelCampaignConfigManager::Instance().getChapterByLevel(level));
        },
    .start_question = QuestionIn,
    .join = JoinBy<ask::JOIN_ROOM, &PetCollection::gve_player_skill_id>,
    .quit = AskOfRoom<ask::QUIT_ROOM>,
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = AskOfRoom<ask::START_BATTLE>,
    .kick = AskOfMember<ask::KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .change_sites = ChangeSitesBy<ask::CHANGE_SITE>,
    .modify = {ModifyBy<ask::MODIFY_GVE_ROOM_INFO>, answer::MODIFY_GVE_ROOM_INFO,
               answer::MODIFY_GVE_ROOM_INFO_ERROR},
    .speed_up = SpeedUpBy<ask::GVE_ROOM_SELECT_SPEED_UP>,
    .invite = InviteBy<ask::INVITE_FRIEND_JOINROOM>,
    .waiting = {[] { Server::Send(ask::GET_ROOM_LIST, {.count = 1}); }, answer::GET_ROOM_LIST,
                FirstOpenIn<S2C_GetGveRoomList>},
    .invites_guild = true,
    .invites_by_card = true,
    .has_company = true,
    .has_guild_bonus = true,
    .is_called_by_level = true,
    .entered = [] { Server::Send(ask::GVE_INFO); },
    .taken = SelectLevel,
    .tells_kick = true,
    .calls = {.as = RecordChatGameMode::gve, .by_leader = true},
    .voice = true,
    .reminders = true,
    .idle_timers = true,
};
constexpr const RoomRules* rooms[] = {&gve_room};

constexpr MessageHandler handlers[] = {
    On<answer::ROOM_INFO, &Rooms::Take<gve_room, S2C_RoomInfo>>(),
    On<answer::QUIT_ROOM_FINISH, &Rooms::Leave<gve_room>>(),
    On<answer::PLAYER_BE_KICKED, &Rooms::BeKicked<gve_room>>(),
    On<answer::CREATOR_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::ROOM_INFO_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::GVE_JOIN_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::GVE_ROOM_SELECT_SPEED_UP_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::JOIN_ROOM_FAILED, &RoomPasswordUI::JoinRefused>(),
    On<answer::JOIN_ROOM_FINISH, &RoomPasswordUI::JoinFinished>(),
};
constexpr StateRow states[] = {
    GameState<RoomState<gve_room, RoomPlayerUI, S2C_RoomInfo>>("GAME_STATE_GVE_PREPAER"),
};
constexpr HallScreenRow screens[] = {
    HallScreen<RoomPlayerUI>("mainui/gve_room_info_ui", "roomPlayerUIRoot"),
    HallScreen<FilterRoomUI>("mainui/filter_room_ui", "filterRoomUIRoot"),
    HallScreen<RoomLevelUI>("mainui/room_level_ui", "roomLevelUIRoot"),
    HallScreen<RoomVoteUI>("mainui/room_vote_ui", "roomVoteUIRoot"),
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
        player.is_allow_speed_up = true;
        player.ornament_map[3] = {.id = 400301 + static_cast<int32_t>(seat) * 5, .type = 3};
        player.ornament_map[OrnamentKind::title] = {.id = 401101, .type = OrnamentKind::title};
        room.player_state_list.push_back(player);
    }
    const RoomRules& rules = *Rooms::RulesOf(GameMode::gve);
    static_cast<RoomsData&>(Store<Rooms>()) = {.current = &rules, .room = ViewOf(room)};
    Store<Friends>().SetFriends(
        {.friend_list = {{.pannel = {.session_id = 2, .name = "云归处", .level = 61}, .state = 1},
                         {.pannel = {.session_id = 4, .name = "阿檀", .level = 52}, .state = 1},
                         {.pannel = {.session_id = 5, .name = "长安故里", .level = 29}, .state = 1},
                         {.pannel = {.session_id = 6, .name = "老山", .level = 45}, .state = 2},
                         {.pannel = {.session_id = 7, .name = "小满", .level = 24}, .state = 1},
                         {.pannel = {.session_id = 8, .name = "墨大夫", .level = 18}, .state = 0}}});
    Store<Invitations>().isJoinAnyRoom = true;
    Store<Invitations>().UpdateInviteGveList(
        {.room_info = {.room_id = 9, .level = 4, .player_state_list = {{.session_id = 9, .name = "飞白"}}},
         .invite_session_id = 9});
    screen.Open(rules);
    screen.roomUI->inviteUI->Open();
    screen.UpdatePlayerUI(ViewOf(room), false);
    RoomInvites::Instance().Invite(5);
    RoomInvites::Instance().Refuse(S2C_RefuseInviteJoinRoom{.refuse_session_id = 7});
}
void ShowRooms(RoomListUI& list) {
    const auto somebody = [](const char* name, bool is_leader) {
        return S2C_LobbyRoomMember{.name = name, .level = 12, .is_leader = is_leader, .is_ready = true};
    };
    list.Object().SetActive(true);
    list.InitData(4, 1, true);
    list.GetRoomListFinish(
        {.room_list = {
             {.room_id = 12,
              .has_password = true,
              .level = 4,
              .player_count = 3,
              .members = {somebody("晨星", false), somebody("云归处", true), somebody("阿檀", false)},
              .select_speed_up_arr = {1, 1}},
             {.room_id = 48213,
              .room_name = "三缺一，来人",
              .level = 4,
              .player_count = 1,
              .members = {somebody("北辰有酒", true)},
              .is_new_room = true},
             {.room_id = 7, .level = 3, .player_count = 1, .members = {somebody("飞白", true)}}}});
}
void ShowLevel(RoomLevelUI& screen) {
    screen.Open({.level_infos = {{.level = 4, .max_stage = 12}}}, 4);
}
void ShowFilter(FilterRoomUI& screen) {
    screen.Open(true);
}
void ShowVote(RoomVoteUI& screen) {
    screen.Open();
    for (size_t seat = 0; seat < screen.votes.size(); ++seat)
        screen.votes[seat]->SetState(static_cast<int>(seat) - 1);
}
constexpr TrialRow trials[] = {
    Trial<RoomPlayerUI, ShowFour>("test/room"),          Trial<RoomVoteUI, ShowVote>("test/room_vote"),
    Trial<RoomListUI, ShowRooms>("test/room_list"),      Trial<RoomLevelUI, ShowLevel>("test/room_level"),
    Trial<FilterRoomUI, ShowFilter>("test/filter_room"),
};

// What the automatic player presses: he opens a room, and waits there.
constexpr Way ways[] = {
    {.widget = "creat_room_button", .towards = "GAME_STATE_GVE_PREPAER"},
    {.widget = "creatRoomButton", .towards = "GAME_STATE_GVE_PREPAER"},
    {.widget = "ready_button", .towards = "GAME_STATE_PLAYING"},
};

}  // namespace

namespace features {
extern const Feature gve{.screens = screens,
                         .states = states,
                         .handlers = handlers,
                         .trials = trials,
                         .rooms = rooms,
                         .ways = ways};
}

}  // namespace game
