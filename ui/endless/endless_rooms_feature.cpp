#include "app/feature.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/text/labels.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/chat.h"
#include "net/messages/endless.h"
#include "net/messages/heroes.h"
#include "net/messages/rooms.h"
#include "ui/base/ui_utils.h"
#include "ui/endless/endless_room_player_ui.h"
#include "ui/rooms/room_password_ui.h"

// The rooms in which players meet before they go down into the abyss.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

RoomLevel LevelOf(int32_t id) {
    const EndlessLevelInfo* level = EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(id);
    if (!level) return {};
    return {.seats = level->room_player_num,
            .name = level->name,
            .chapter = "SYSTEM_TIPS_899",
            .landscape = "backdrop/endless"};
}
// The key of a room decides how many players it has.
int32_t SeatsIn(const RoomView& room) {
    const EndlessKeyInfo* key =
        EndlessLevelCampaignConfigManager::Instance().TryGetEndlessKeyVO(room.key_goods_id);
    return key ? key->room_player_num : LevelOf(room.level).seats;
}

// The number of its key; of a room on the mainland, that of its land.
std::string NumberOf(const RoomInfoVO& call) {
    constexpr int32_t mainland = 2;
    const EndlessLevelCampaignConfigManager& levels = EndlessLevelCampaignConfigManager::Instance();
    const EndlessLevelInfo* level = levels.GetLevelInfo(call.level);
    const int32_t number =
        FieldOf(level, &EndlessLevelInfo::endless_type) == mainland
            ? call.mainland_level
            : FieldOf(levels.TryGetEndlessKeyVO(call.key_goods_id), &EndlessKeyInfo::level);
    return level && number != 0 ? engine::Concat("・", Labels::GetChineseNum(number)) : "";
}

std::string_view WhyNotIn(int32_t level, RoomWay way) {
    const bool is_open = way == RoomWay::Invite || Store<CampaignProgress>().EndlessIsOpenLevel(level);
    return is_open ? "" : "SYSTEM_TIPS_509";
}

constexpr RoomRules endless_room{
    .mode = GameMode::endless,
    .chat = RecordChatGameMode::endless,
    .prepare = "GAME_STATE_ENDLESS_PREPARE",
    .entry = "GAME_STATE_ENDLESS_MAIN",
    .chat_page = ChatFromUI::ENDLESS_ROOM,
    .level = LevelOf,
    .seats = SeatsIn,
    .why_not = WhyNotIn,
    .files = [](int32_t) -> std::string { return "endless"; },
    .join = JoinBy<ask::ENDLESS_GVE_JOIN_ROOM, &PetCollection::endless_player_skill_id>,
    .quit = AskOfRoom<ask::ENDLESS_GVE_QUIT_ROOM>,
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = AskOfRoom<ask::ENDLESS_GVE_START_BATTLE>,
    .kick = AskOfMember<ask::ENDLESS_GVE_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .change_sites = ChangeSitesBy<ask::CHANGE_SITE>,
    .modify = {ModifyBy<ask::ENDLESS_GVE_MODIFY_ROOM_INFO>, answer::ENDLESS_GVE_MODIFY_ROOM_INFO,
               answer::ENDLESS_GVE_MODIFY_ROOM_INFO_ERROR},
    .speed_up = SpeedUpBy<ask::ENDLESS_GVE_ROOM_SELECT_SPEED_UP>,
    .invite = InviteBy<ask::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM>,
    .for_one = "SYSTEM_TIPS_1227",
    .waiting = {[] { Server::Send(ask::ENDLESS_GVE_GET_ROOM_LIST, {.count = 1}); },
                answer::ENDLESS_GVE_GET_ROOM_LIST, FirstOpenIn<S2C_GetEGveRoomList>},
    .invites_guild = true,
    .invites_by_card = true,
    .is_listed = true,
    .opens_by_password = true,
    .shows_pets = true,
    .has_guild_bonus = true,
    .taken = [](const RoomView& room) { Store<CampaignProgress>().current_endless_level = room.level; },
    .entry_level = [] { return Store<CampaignProgress>().current_endless_level; },
    .tells_kick = true,
    .calls = {.as = RecordChatGameMode::endless, .by_leader = true},
    .more_in_call = NumberOf,
    .voice = true,
    .reminders = true,
    .idle_timers = true,
};
constexpr const RoomRules* rooms[] = {&endless_room};

// The player has asked to come in, and the leader reads that now.
void EndlessApplySuc() {
    UIUtils::ShowTip("SYSTEM_TIPS_1599");
}

constexpr MessageHandler handlers[] = {
    On<answer::ENDLESS_GVE_ROOM_INFO, &Rooms::Take<endless_room, S2C_EndlessGVERoomInfo>>(),
    On<answer::ENDLESS_GVE_QUIT_ROOM_FINISH, &Rooms::Leave<endless_room>>(),
    On<answer::ENDLESS_GVE_PLAYER_BE_KICKED, &Rooms::BeKicked<endless_room>>(),
    On<answer::ENDLESS_GVE_JOIN_ROOM_FINISH, &RoomPasswordUI::JoinFinished>(),
    On<answer::ENDLESS_GVE_JOIN_ROOM_ERROR, &RoomPasswordUI::JoinRefused>(),
    On<answer::ENDLESS_GVE_CREATE_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::ENDLESS_GVE_QUICK_JOIN_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::ENDLESS_GVE_ROOM_SELECT_SPEED_UP_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::ENDLESS_GVE_SECRET_APPLY_ROOM, EndlessApplySuc>(),
    On<answer::ENDLESS_GVE_SECRET_APPLY_ROOM_ERROR, &UIUtils::ShowRefusal>(),
};
using GameStateEndlessPrepare = RoomState<endless_room, EndlessRoomPlayerUI, S2C_EndlessGVERoomInfo>;
constexpr StateRow room_states[] = {GameState<GameStateEndlessPrepare>("GAME_STATE_ENDLESS_PREPARE")};
constexpr HallScreenRow room_screens[] = {
    HallScreen<EndlessRoomPlayerUI>("mainui/gve_room_info_ui_wujin", "endlessRoomPlayerUIRoot"),
};

}  // namespace

namespace features {
extern const Feature endless_rooms{
    .screens = room_screens, .states = room_states, .handlers = handlers, .rooms = rooms};
}

}  // namespace game
