#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/states/way_back.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "net/messages/account.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_mode.h"
#include "ui/scripts/hosted_state.h"
#include "ui/ylqy/ylqy_room_player_ui.h"

// Rooms for small teams. Their battles don't exist yet, so the hall only names the mode.
namespace game {

namespace EVENT_DEFINE {
EVENT(YLQY_CLEAR_ROOM_SUCCESS)  // the player stands in a room
}

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

RoomLevel LevelOf(int32_t id) {
    const YLQYLevelInfo* level = YLQYLevelCampaignConfigManager::Instance().GetLevelInfo(id);
    if (!level) return {};
    return {.seats = level->room_player_num,
            .name = level->name,
            .chapter = "SYSTEM_TIPS_1213",
            .landscape = "backdrop/season"};
}

void JoinRoom(int32_t room, const std::string& password) {
    Server::Send(ask::YING_LING_JOIN_ROOM, {.room_id = room, .password = password});
}

void Modify(const C2S_ModifyGVERoomInfo& wanted) {
    Server::Send(ask::YING_LING_MODIFY_ROOM_INFO, {.name = wanted.name,
                                                   .password = wanted.password,
                                                   .difficulty = wanted.level,
                                                   .password_modifyed = wanted.password_modifyed});
}

constexpr RoomRules ylqy_room{
    .mode = GameMode::ylqy,
    .chat = RecordChatGameMode::ylqy,
    .prepare = "GAME_STATE_YLQY_PREPARE",
    .entry = "GAME_STATE_YLQY_CREATEROOM",
    .chat_page = ChatFromUI::YLQY_ROOM,
    .has_practice = true,
    .level = LevelOf,
    .files = [](int32_t) -> std::string { return "ylqy"; },
    .join = JoinRoom,
    .quit = [](int32_t) { Server::Send(ask::YING_LING_QUIT_ROOM); },
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = [](int32_t) { Server::Send(ask::YING_LING_START_BATTLE); },
    .kick = AskOfMember<ask::YING_LING_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .change_sites = ChangeSitesBy<ask::CHANGE_SITE>,
    .modify = {Modify, answer::YING_LING_MODIFY_ROOM_INFO, answer::YING_LING_MODIFY_ROOM_INFO_ERROR},
    .invite = InviteBy<ask::YING_LING_INVITE>,
    .shows_pets = true,
    .has_plain_names = true,
    .hides_applications = true,
    .taken = [](const RoomView&) { EVENT_DEFINE::YLQY_CLEAR_ROOM_SUCCESS.Raise(); },
    .calls = {.as = RecordChatGameMode::ylqy},
    .voice = true,
};
constexpr const RoomRules* rooms[] = {&ylqy_room};

// The player chooses the level of his room.
class GameStateYLQYCreateRoom final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    void Enter() override {
        HostedState::Enter();
        YVKBridgeManager::Instance().OpenYLQYMainUI();
    }
    HostedPage Page() const override {
        HostedPage page{.title = TextOf("SYSTEM_TIPS_1213"), .backdrop = "backdrop/season"};
        for (const YLQYLevelInfo& level : YLQYLevelCampaignConfigManager::Instance().GetLevelInfos()) {
            page.rows.push_back({.picture = "enemy/ghost",
                                 .name = TextOf(level.name),
                                 .note = TextOf("YLQY_SEATS", {std::to_string(level.room_player_num)}),
                                 .desc = TextOf("YLQY_LEVEL_DESC"),
                                 .start_text = "创建房间",
                                 .start = [number = level.level] {
                                     Server::Send(ask::YING_LING_JOIN_ROOM, {.activity_id = number});
                                 }});
        }
        return page;
    }
};
using GameStateYLQYPrepare = RoomState<ylqy_room, YLQYRoomPlayerUI, S2C_YingLingRoomInfo>;

constexpr StateRow states[] = {
    GameState<GameStateYLQYCreateRoom>("GAME_STATE_YLQY_CREATEROOM"),
    GameState<GameStateYLQYPrepare>("GAME_STATE_YLQY_PREPARE"),
};
constexpr MessageHandler handlers[] = {
    On<answer::YING_LING_ROOM_INFO, &Rooms::Take<ylqy_room, S2C_YingLingRoomInfo>>(),
    On<answer::YING_LING_QUIT_ROOM, &Rooms::Leave<ylqy_room>>(),
    On<answer::YING_LING_PLAYER_BE_KICKED, &Rooms::BeKicked<ylqy_room>>(),
    On<answer::YING_LING_START_BATTLE_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::YING_LING_CHANGE_GEZIWEIZHAN_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::YING_LING_KICK_PLAYER_ERROR, &UIUtils::ShowRefusal>(),
};
constexpr HallScreenRow screens[] = {
    HallScreen<YLQYRoomPlayerUI>("mainui/ying_ling_qi_yue_room_info_ui", "yLQYRoomPlayerUIRoot"),
};

constexpr HallMode card{.order = 90,
                        .state = "GAME_STATE_YLQY_CREATEROOM",
                        .function = static_cast<int32_t>(GameMode::ylqy),
                        .name = "SYSTEM_TIPS_1213",
                        .note = "HALL_YLQY_NOTE",
                        .landscape = "backdrop/season",
                        .figure = "enemy/ghost",
                        .icon = "three-friends",
                        .color = engine::Hex(0x8fd0ff),
                        .kind = HallMode::Kind::Together};
constexpr BattleMode modes[] = {
    {.mode = GameMode::ylqy, .hear = [](GameStateRenderInstance&) {}, .card = &card}};

constexpr DeveloperRow developer[] = {{"关卡", "英灵奇缘的房间", [](const std::string&) {
                                           WayBack::To(*Game::Instance(), "GAME_STATE_YLQY_CREATEROOM");
                                       }}};

constexpr Way ways[] = {
    {.widget = "start_button", .towards = "GAME_STATE_YLQY_PREPARE", .in = "GAME_STATE_YLQY_CREATEROOM"},
};

}  // namespace

namespace features {
extern const Feature ylqy{.screens = screens,
                          .states = states,
                          .handlers = handlers,
                          .modes = modes,
                          .rooms = rooms,
                          .ways = ways,
                          .developer = game::developer};
}

}  // namespace game
