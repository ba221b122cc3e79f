#include "tools/local_server/game_service.h"

#include <algorithm>

#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/shared.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

using Messages = GameService::Messages;

constexpr int32_t server_id = 1;
constexpr int32_t full_energy = 180;

S2C_ServerInfo LocalServer(const Player& player) {
    const bool has_character = player.character.is_init_finish;
    return {.server_id = server_id,
            .name = "本机",
            .state = 1,
            .show_state = 2,
            .game_name = has_character ? player.character.name : "empty",
            .game_level = has_character ? player.character.level : 0,
            .region_id = 1,
            .recommend = true};
}

// A message with its header and room for what follows.
tolvi::ByteBuf Header(int32_t type, int32_t room) {
    tolvi::ByteBuf buffer(4 + 8 + room);
    buffer.Write(type);
    buffer.Write(tolvi::Utils::GetCurrentMillisecond());
    return buffer;
}

test::GameServer::Bytes Whole(const tolvi::ByteBuf& buffer) {
    const engine::ByteView bytes = buffer.GetRaw();
    return {bytes.begin(), bytes.end()};
}

Messages Refused(int32_t request, int32_t error) {
    return {GameService::SayById(1'000'000 + request, S2C_Lobby_Error{.error_code = error})};
}

}  // namespace

const std::vector<GameService::Row>& GameService::Rows() {
    using namespace C2S_MESSAGE_TYPE;
    const auto nothing = [](const Asked&) { return Messages(); };
    static const std::vector<Row> rows = {
        {PING, [](const Asked&) -> Messages { return {Say(S2C_MESSAGE_TYPE::PONG)}; }},
        {LOGIN,
         [](const Asked& asked) -> Messages {
             const auto player =
                 asked.service.players_.Owner(asked.message.GetData<C2S_ChannelLoginVO>().token);
             if (!player) return Refused(LOGIN, 1);
             asked.service.accounts_[asked.connection] = *player;
             asked.service.LeadOutOthers(*player, asked.connection);
             const Player self = *asked.service.players_.Find(*player);
             S2C_LoginFinish finish{
                 .user_id = self.id, .pre_server_id = server_id, .verified = true, .age = asked.service.age};
             if (self.character.is_init_finish) finish.logged_servers = {LocalServer(self)};
             return {Say(S2C_MESSAGE_TYPE::LOGIN_FINISH, finish)};
         }},
        {GET_SERVER_LIST,
         [](const Asked& asked) -> Messages {
             return {Say(S2C_MESSAGE_TYPE::GET_SERVER_LIST,
                         S2C_ServerList{.servers = {LocalServer(asked.Self())},
                                        .regions = {{.region_id = 1, .region_name = "本机"}}})};
         }},
        {GAME_LOGIN,
         [](const Asked& asked) -> Messages {
             const auto& login = asked.message.GetData<C2S_GameLoginVO>();
             if (asked.player == 0 || login.user_id != asked.player) return Refused(GAME_LOGIN, 1);
             return {Say(S2C_MESSAGE_TYPE::GAME_LOGIN,
                         S2C_GameLogin{.session_id = asked.player,
                                       .server_id = server_id,
                                       .user_id = asked.player,
                                       .token = asked.service.players_.PassFor(asked.player),
                                       .create_time = asked.Self().character.create_time})};
         }},
        {GET_USER_DATA,
         [](const Asked& asked) -> Messages {
             const Player self = asked.Self();
             return {Say(S2C_MESSAGE_TYPE::GET_USER_DATA, S2C_GetUserInfoVO{.user = self.character}),
                     Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, self.pets)};
         }},
        {SET_USER_INFO,
         [](const Asked& asked) -> Messages {
             const auto& wanted = asked.message.GetData<C2S_SetUserInfomation>();
             asked.service.players_.Change(asked.player, [&](Player& player) {
                 player.character.name = wanted.name;
                 player.character.gender = wanted.gender;
                 player.character.image.imageurl = wanted.icon;
                 player.character.is_init_finish = true;
             });
             return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
         }},
        {GET_FUNCTION_OPEN_CONFIG,
         [](const Asked&) -> Messages {
             // Without a list, all functions would be off.
             return {Say(S2C_MESSAGE_TYPE::GET_FUNCTION_OPEN_CONFIG,
                         S2C_FunctionOpenMap{.client_param = R"({"FUNCTION_OFF":"[-1]","STORY_OPEN":1,)"
                                                             R"("STORY_OPEN_CHAPTERS":1,)"
                                                             R"("GUILD_WARFARE_REPORT_INTERVAL":5})"})};
         }},
        {GVE_INFO,
         [](const Asked&) -> Messages {
             return {Say(S2C_MESSAGE_TYPE::GVE_INFO, S2C_GVEInfo{.energy = full_energy})};
         }},
        {IS_NEED_RECONNECT_BATTLE,
         [](const Asked&) -> Messages { return {Say(S2C_MESSAGE_TYPE::DO_NOT_NEED_RECONNCET_BATTLE)}; }},
        {RECORD_TUTORIAL_STEP, nothing},
    };
    return rows;
}

const GameService::Row* GameService::FindRow(int32_t request) {
    const auto find = [&](std::span<const Row> rows) -> const Row* {
        const auto row = std::find_if(rows.begin(), rows.end(),
                                      [&](const Row& known) { return known.request == request; });
        return row == rows.end() ? nullptr : &*row;
    };
    for (const ServerFeature* feature : ServerFeatures()) {
        if (const Row* row = find(feature->answers)) return row;
    }
    return find(Rows());
}

Messages GameService::Answer(const test::GameServer::Message& message) {
    try {
        tolvi::ByteBuf buffer(message.content, tolvi::ByteBuf::Content::Borrowed);
        C2S_Message_VO request;
        request.read(buffer);
        // Who has reconnected shows a pass in place of signing in again.
        int32_t& player = accounts_[message.connection];
        if (player == 0) player = players_.Owner(request.token).value_or(0);
        if (const Row* row = FindRow(request.type))
            return row->answer({*this, message.connection, player, request});
        const MessageType* reply = MessageCatalogue::replies.Find(request.type);
        if (reply && reply->payloads[0]) return {SayDefault(request.type)};
    } catch (const engine::Error& error) {
        engine::LogWarning("a request that makes no sense: ", error.what());
    }
    return {};
}

void GameService::LeadOutOthers(int32_t player, int connection) {
    constexpr int32_t signed_in_elsewhere = 2;
    std::erase_if(accounts_, [&](const auto& account) {
        if (account.second != player || account.first == connection) return false;
        if (push_) {
            push_(account.first,
                  Say(S2C_MESSAGE_TYPE::KICK_ERROR, S2C_Lobby_Error{.error_code = signed_in_elsewhere}));
        }
        return true;
    });
}

test::GameServer::Bytes GameService::SayById(int32_t type, const Payload& data) {
    tolvi::ByteBuf buffer = Header(type, tolvi::ByteBuf::GET_BIT_SIZE(data));
    buffer.Write(data);
    return Whole(buffer);
}

test::GameServer::Bytes GameService::SayDefault(int32_t type) {
    tolvi::ByteBuf buffer = Header(type, 1);
    buffer.Write(true);  // the record is absent
    return Whole(buffer);
}

test::GameServer::Bytes GameService::Say(Reply<> reply) {
    return Whole(Header(reply, 0));
}

}  // namespace game
