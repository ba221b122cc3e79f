#include "config/constants/game_function.h"
#include "config/managers/lookup.h"
#include "config/records/player.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "tools/local_server/chat/chat_service.h"
#include "tools/local_server/chat/small_talk.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/login/account.h"
#include "tools/local_server/login/refusals.h"
#include "tools/local_server/names.h"
#include "tools/local_server/new_day.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/social/social.h"

// The login: signing in, the list of servers, and the player's own data.
namespace game {

namespace {

constexpr int32_t refused = 1;

S2C_ServerInfo ThisServer(const Player& player) {
    const bool has_character = player.character.is_init_finish;
    return {.server_id = this_server,
            .name = "本机",
            .state = 1,
            .show_state = 2,
            .game_name = has_character ? player.character.name : "empty",
            .game_level = has_character ? player.character.level : 0,
            .region_id = 1,
            .recommend = true};
}

}  // namespace

S2C_LoginFinish AccountOf(const Asked& asked, int32_t id) {
    const Player player = *asked.players.Find(id);
    S2C_LoginFinish account{.user_id = id,
                            .pre_server_id = this_server,
                            .verified = true,
                            .age = asked.service.age,
                            .recharged_money = SpentBy(asked.players, id)};
    if (player.character.is_init_finish) account.logged_servers = {ThisServer(player)};
    return account;
}

namespace {

Messages Pong(const Asked&) {
    return {Say(S2C_MESSAGE_TYPE::PONG)};
}

Messages SignIn(const Asked& asked, const C2S_ChannelLoginVO& login) {
    const std::optional<int32_t> id = asked.players.Owner(login.token);
    if (!id) return {Say(S2C_MESSAGE_TYPE::LOGIN_FINISH_ERROR, {.error_code = refused})};
    asked.service.SignIn(asked.connection, *id);
    return {Say(S2C_MESSAGE_TYPE::LOGIN_FINISH, AccountOf(asked, *id))};
}

Messages ListServers(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::GET_SERVER_LIST, {.servers = {ThisServer(asked.Self())},
                                                    .regions = {{.region_id = 1, .region_name = "本机"}}})};
}

Messages ChooseServer(const Asked& asked, const C2S_GameLoginVO& login) {
    if (asked.player == 0 || login.user_id != asked.player)
        return {Say(S2C_MESSAGE_TYPE::GAME_LOGIN_ERROR, {.error_code = refused})};
    return {Say(S2C_MESSAGE_TYPE::GAME_LOGIN,
                {.session_id = asked.player,
                 .server_id = this_server,
                 .user_id = asked.player,
                 .token = asked.service.StartOn(asked.connection),
                 .chat_url = asked.service.chat_url,
                 .create_time = asked.Self().character.create_time,
                 .lobby_chat_channel =
                     engine::Concat(SmallTalk::world, ChatService::TicketFor(asked.players, asked.player)),
                 .callup_chat_channel = std::string(SmallTalk::world)})};
}

Messages ComeIn(const Asked& asked) {
    asked.service.LetIn(asked.connection);
    asked.service.Remember<KnownDay>().IsNewFor(asked.player);  // which he hears of as he comes in
    Messages messages = {Say(S2C_MESSAGE_TYPE::GET_USER_DATA,
                             {.user = asked.Self().character, .domain = asked.service.uploads.Address()})};
    Messages welcome = asked.service.Welcome(asked);
    std::move(welcome.begin(), welcome.end(), std::back_inserter(messages));
    return messages;
}

Messages ComeBack(const Asked& asked) {
    return asked.service.WelcomeBack(asked);
}

// Sets name, portrait and sex of a new player, once, and asks who has invited him for friendship. A repeated
// request gets the same answer; changing the name later has a price.
Messages SetCharacter(const Asked& asked, const C2S_SetUserInfomation& wanted) {
    constexpr int32_t girl = 1;
    if (!asked.Self().character.is_init_finish) {
        const std::string name = NameIn(wanted.name, longest_player_name);
        const Refused why_not = WhyNotCalled(asked.players, name);
        if (why_not != Refused::No) return {Refuse(S2C_MESSAGE_TYPE::SET_USER_INFO_ERROR, why_not)};
        // The code of an invitation is the number of whoever has sent it.
        std::string code = wanted.invite_code;
        std::erase(code, ' ');
        int32_t inviter = 0;
        if (!code.empty() && !(engine::ParseNumber(code, inviter) && asked.players.Find(inviter)))
            return {Refuse(S2C_MESSAGE_TYPE::SET_USER_INFO_ERROR, refused::NoSuchInvitation)};
        const auto& faces = asked.service.tables.Get<PlayerConfigVO>().user_avatar;
        const bool is_face = FirstWhere(faces, &UserAvatarConfigVO::icon, wanted.icon) != nullptr;
        asked.players.Change(asked.player, [&](Player& player) {
            player.character.name = name;
            player.character.gender = wanted.gender == girl ? girl : 0;
            if (is_face) player.character.image.imageurl = wanted.icon;
            player.character.is_init_finish = true;
        });
        if (inviter != 0) AskToBeFriend(asked, {.session_id = inviter});
    }
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
}

// Saves which lessons and notices the player has seen, so that they aren't shown again.
Messages KeepTutorials(const Asked& asked, const C2S_UpdateTutorial& tutorials) {
    constexpr size_t most = 1000;  // clients know some dozens of kinds
    if (tutorials.tutorial_steps.size() > most) return {};
    asked.players.Change(asked.player,
                         [&](Player& player) { player.character.tutorial_steps = tutorials.tutorial_steps; });
    return {};
}

// Clients report their progress for statistics, which aren't made here.
Messages CountSteps(const Asked&) {
    return {};
}

Messages ListFunctions(const Asked&) {
    constexpr int32_t player_level = 1;
    const S2C_FunctionOpenList second_level{.list = {{.type = player_level, .value = "2"}},
                                            .show_key_str = "FUNCTION_14_TIPS"};
    const S2C_FunctionOpenList seventh_level{.list = {{.type = player_level, .value = "7"}},
                                             .show_key_str = "FUNCTION_35_TIPS"};
    // Without this list clients switch all functions off.
    return {Say(S2C_MESSAGE_TYPE::GET_FUNCTION_OPEN_CONFIG,
                {.open_map = {{GameFunction::illustrated_book, second_level},
                              {GameFunction::star_map, seventh_level}},
                 .client_param = R"({"FUNCTION_OFF":"[66,103]","STORY_OPEN":1,)"
                                 R"("STORY_OPEN_CHAPTERS":1,"GUILD_WARFARE_REPORT_INTERVAL":5,)"
                                 R"("FIRST_PAY_REWARD_BATTLE":1,"VIP_RESOURCE_BATTLE":1})"})};
}

namespace ask = C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<ask::PING, Pong>(Who::Anybody),
    On<ask::LOGIN, SignIn>(Who::Anybody),
    On<ask::GET_SERVER_LIST, ListServers>(),
    On<ask::GAME_LOGIN, ChooseServer>(Who::Anybody),
    On<ask::GET_USER_DATA, ComeIn>(),
    On<ask::LOAD_CACHE_MESSAGES, ComeBack>(),
    On<ask::SET_USER_INFO, SetCharacter>(),
    On<ask::UPDATE_TUTORIAL, KeepTutorials>(),
    On<ask::GET_FUNCTION_OPEN_CONFIG, ListFunctions>(),
    On<ask::RECORD_TUTORIAL_STEP, CountSteps>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature login{.answers = answers};
}

}  // namespace game
