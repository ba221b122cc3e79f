#pragma once

#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "config/records/mode_campaigns.h"
#include "tools/local_server/game_service.h"
#include "tools/pack_content/sample_content.h"

namespace game {

inline constexpr int64_t second = 1000;  // of the server's clock

// What a client sends, as the server gets it.
inline far_end::GameServer::Message RequestOf(int32_t type, const Payload& data, std::string token = {},
                                              int connection = 1) {
    const C2S_Message_VO request{.token = std::move(token), .type = type, .data = data};
    tolvi::ByteBuf buffer(request.bit_length());
    request.write(buffer);
    const engine::ByteView bytes = buffer.GetRaw();
    return {.content = {bytes.begin(), bytes.end()}, .connection = connection};
}

inline S2C_MessageVO ReplyOf(const far_end::GameServer::Bytes& bytes) {
    tolvi::ByteBuf buffer(bytes, tolvi::ByteBuf::Content::Borrowed);
    int32_t type = 0;
    int64_t time = 0;
    buffer.Read(type);
    buffer.Read(time);
    return S2C_MessageVO(type, time, buffer);
}

// As if the present season were the one after it.
inline void BeginNextSeason(GameService& service) {
    for (const PvpSeason& season : service.tables.Get<PVPLevelCampaignConfigVO>().pvp_season)
        ++const_cast<PvpSeason&>(season).season_id;
}

inline NewPlayer SampleStart() {
    return NewPlayer(SampleContent().Resource("new_player.bytes"));
}

// A server with the sample tables, whom Anna asks.
class ServerTest : public testing::Test {
  protected:
    ServerTest() {
        players.BeginWith(SampleStart());
        anna = *players.Register("anna", "secret");
        service.tables = ServerTables(SampleContent());
        service.rooms.wants_time = false;
    }

    Player Anna() const { return *players.Find(anna); }
    std::vector<S2C_MessageVO> AskAll(int32_t type, const Payload& data) {
        std::vector<S2C_MessageVO> replies;
        for (const Said& message : service.Answer(RequestOf(type, data, players.PassFor(anna))))
            replies.push_back(ReplyOf(message));
        return replies;
    }
    // What the last message with such a record says. News about other things may follow it.
    template <class Told>
    Told Ask(int32_t type, const Payload& data = C2S_EmptyVO()) {
        std::vector<S2C_MessageVO> told = AskAll(type, data);
        while (told.size() > 1 && !told.back().data.Is<Told>()) told.pop_back();
        return told.back().GetData<Told>();
    }

    Players players{""};
    GameService service{players, [](int, const Said&) {}};
    int32_t anna = 0;
};

}  // namespace game
