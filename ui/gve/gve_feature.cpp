#include "app/feature.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/stores/belongings/pet_collection.h"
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

// What the automatic player presses: he opens a room, and waits there.
constexpr Way ways[] = {
    {.widget = "creat_room_button", .towards = "GAME_STATE_GVE_PREPAER"},
    {.widget = "creatRoomButton", .towards = "GAME_STATE_GVE_PREPAER"},
    {.widget = "ready_button", .towards = "GAME_STATE_PLAYING"},
};

}  // namespace

namespace features {
extern const Feature gve{
    .screens = screens, .states = states, .handlers = handlers, .rooms = rooms, .ways = ways};
}

}  // namespace game
