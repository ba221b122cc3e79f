#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <gtest/gtest.h>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/local_server.h"

namespace game {

// A player of the local server without a client: he speaks messages, and remembers what he is told. All that
// comes of a request has been told when Ask is back, to him and to others.
//
//     Guest anna(service, players, "anna"), ben(service, players, "ben");
//     const S2C_CreatorRoomFinish room =
//         anna.Ask(C2S_MESSAGE_TYPE::CREATOR_ROOM, S2C_MESSAGE_TYPE::CREATOR_ROOM, {.level = 4});
//     ben.Ask(C2S_MESSAGE_TYPE::JOIN_ROOM, {.room_id = room.room_id});
//     EXPECT_EQ(anna.Told(S2C_MESSAGE_TYPE::ROOM_INFO).player_state_list.size(), 2);
class Guest {
  public:
    // On a service that only the test asks.
    Guest(GameService& service, Players& players, const std::string& name)
        : Guest(service, players, name, [](const std::function<void()>& work) { work(); }) {}
    // Beside clients, on a server that runs.
    Guest(LocalServer& server, const std::string& name)
        : Guest(server.Service(), server.GetPlayers(), name,
                [&server](const std::function<void()>& work) { server.Game().Do(work); }) {}
    ~Guest() { Part(); }
    Guest(const Guest&) = delete;
    Guest& operator=(const Guest&) = delete;

    const int32_t id;

    template <class Record>
    void Ask(Request<Record> request, const std::type_identity_t<Record>& data = {}) {
        AskById(request, data);
    }
    // The answer.
    template <class Record, class Answer>
    Answer Ask(Request<Record> request, Reply<Answer> reply, const std::type_identity_t<Record>& data = {}) {
        AskById(request, data);
        return Told(reply);
    }
    void AskById(int32_t request, const Payload& data = C2S_EmptyVO()) { Send(request, data, token_); }

    // The latest of these messages.
    template <class Record>
    Record Told(Reply<Record> reply) const {
        Record record;
        do_([&] {
            const auto last = std::find_if(told_.rbegin(), told_.rend(), [&](const S2C_MessageVO& message) {
                return message.type == reply;
            });
            if (last == told_.rend()) {
                ADD_FAILURE() << "nobody has told " << reply.id;
            } else {
                record = last->template GetData<Record>();
            }
        });
        return record;
    }
    // What one of them packs.
    template <class Record>
    Record ToldPacked(Reply<S2C_GzipCompressedData> reply) const {
        const auto bytes = tolvi::Utils::GZipToByteArray(Told(reply).data);
        Record record;
        if (!bytes) {
            ADD_FAILURE() << "what " << reply.id << " packs is broken";
            return record;
        }
        tolvi::ByteBuf buffer(*bytes, tolvi::ByteBuf::Content::Borrowed);
        record.read(buffer);
        return record;
    }
    // The types of all that he has been told since he last listened.
    std::vector<int32_t> Listen() {
        std::vector<int32_t> types;
        do_([&] {
            for (; heard_ < told_.size(); ++heard_) types.push_back(told_[heard_].type);
        });
        return types;
    }
    // The frames of his battle, as far as he has heard them, without the first ones.
    std::vector<D2D_SyncFrameAction> Frames(size_t known = 0) const {
        std::vector<D2D_SyncFrameAction> frames;
        do_([&] {
            for (const S2C_MessageVO& message : told_) {
                if (message.type != S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION) continue;
                if (known == 0) frames.push_back(message.GetData<D2D_SyncFrameAction>());
                if (known > 0) --known;
            }
        });
        return frames;
    }
    void Command(std::vector<int32_t> numbers) {
        Ask(C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION, {.action = {.cmds = {.args = std::move(numbers)}}});
    }

    // To the start screen, as after a restart or on another device.
    void SignIn() { Send(C2S_MESSAGE_TYPE::LOGIN, C2S_ChannelLoginVO{.token = pass_}, "empty"); }
    // From there into the hall.
    void Start() {
        token_ = Ask(C2S_MESSAGE_TYPE::GAME_LOGIN, S2C_MESSAGE_TYPE::GAME_LOGIN, {.user_id = id}).token;
        AskById(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo());
    }
    void ComeIn() {
        SignIn();
        Start();
    }
    // With this another connection speaks for him.
    const std::string& Token() const { return token_; }
    // He loses his connection, and comes back on a new one with his next request.
    void Reconnect() {
        Part();
        Connect();
    }
    // He speaks over this connection from now on, or over a new one, and nobody notices that the other is
    // gone. Answers that one.
    int TurnTo(int connection = 0) {
        const int before = connection_;
        if (connection == 0) Connect();
        if (connection != 0) connection_ = connection;
        return before;
    }
    void Part() {
        do_([&] { service_.Part(connection_); });
    }

  private:
    using Do = std::function<void(const std::function<void()>& work)>;

    Guest(GameService& service, Players& players, const std::string& name, Do run)
        : id(Register(players, name)), service_(service), do_(std::move(run)), pass_(players.PassFor(id)) {
        players.Change(id, [&](Player& player) {
            player.character.name = name;
            player.character.is_init_finish = true;
        });
        Connect();
        ComeIn();
        Listen();
    }

    // Or comes back.
    static int32_t Register(Players& players, const std::string& name) {
        const std::optional<int32_t> id = players.Register(name, "");
        return id ? *id : players.SignIn(name, "").value();
    }
    void Send(int32_t request, const Payload& data, const std::string& token) {
        const C2S_Message_VO message{.token = token, .type = request, .data = data};
        tolvi::ByteBuf buffer(message.bit_length());
        message.write(buffer);
        const engine::ByteView bytes = buffer.GetRaw();
        do_([&] {
            for (const Said& answer :
                 service_.Answer({.content = {bytes.begin(), bytes.end()}, .connection = connection_}))
                Hear(answer);
        });
    }
    void Connect() {
        do_([&] { connection_ = service_.Connect([this](const Said& message) { Hear(message); }); });
    }
    void Hear(const Said& bytes) {
        tolvi::ByteBuf buffer(bytes, tolvi::ByteBuf::Content::Borrowed);
        int32_t type = 0;
        int64_t time = 0;
        buffer.Read(type);
        buffer.Read(time);
        told_.emplace_back(type, time, buffer);
    }

    GameService& service_;
    const Do do_;
    const std::string pass_;
    std::string token_;
    int connection_ = 0;
    std::vector<S2C_MessageVO> told_;
    size_t heard_ = 0;
};

}  // namespace game
