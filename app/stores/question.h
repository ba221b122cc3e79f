#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "engine/core/ref.h"
#include "net/message_callback.h"
#include "net/messages/payload.h"

namespace engine {
class Component;
}

namespace game {

struct S2C_Lobby_Error;

// Who hears of it when the server refuses a question:
// {S2C_MESSAGE_TYPE::GVE_RANK_LIST_ERROR, &SceneDialogs::ShowRefusal}.
struct IfRefused {
    IfRefused() = default;
    template <Hears<S2C_Lobby_Error> Take>
    IfRefused(Reply<S2C_Lobby_Error> reply, const Take& take) : id(reply), taken(reply, take) {}

    int32_t id = 0;
    MessageCallback taken;
};

// What a page asks the server. Answers don't tell what they are about, but those of one kind come in the
// order of their requests: so each reaches whoever has asked for it, also while others send the same request.
// Only what was asked last counts, and only while the page is shown. What a lost connection has left without
// an answer is asked again when it's back.
//
//     Question ranks_;
//
//     ranks_.Ask(*this, C2S_MESSAGE_TYPE::TOWER_RANK_LIST, {.int_value = board},
//                S2C_MESSAGE_TYPE::TOWER_RANK_LIST, Bind<&TowerHomeRankUI::TakeRanks>(this));
class Question {
  public:
    // What pays or changes something is never sent again by itself.
    enum class IfLost { AskAgain, Forget };
    explicit Question(IfLost if_lost = IfLost::AskAgain) : if_lost_(if_lost) {}
    Question(const Question& other) : if_lost_(other.if_lost_) {}  // a copied page has asked nothing
    Question& operator=(const Question&) = delete;

    template <class Record, class... Answer, Hears<Answer...> Take>
    void Ask(const engine::Component& page, Request<Record> request,
             const std::type_identity_t<Record>& record, Reply<Answer...> reply, const Take& take,
             const IfRefused& refusal = {}) {
        Ask(page, request.id, Payload(record), reply.id, MessageCallback(reply, take), refusal);
    }
    // Whether the answer is still to come; or it came while the page was hidden, which has to ask again. What
    // is never sent again ends with the connection.
    bool IsOpen() const { return is_open_ && *is_open_; }
    // Nobody wants the answer any more.
    void Forget() { is_open_ = nullptr; }

    // For what changes several things, one after the other: each answer counts, wherever the player is by
    // then, as long as who has asked is there.
    //
    //     Question::AskOnce(*this, C2S_MESSAGE_TYPE::IMAGE_LIKE, {.image_id = id},
    //                       S2C_MESSAGE_TYPE::IMAGE_LIKE, [this, id](const S2C_LikeResult& likes) {...});
    template <class Record, class... Answer, Hears<Answer...> Take>
    static void AskOnce(const engine::Referable& who, Request<Record> request,
                        const std::type_identity_t<Record>& record, Reply<Answer...> reply, const Take& take,
                        const IfRefused& refusal = {}) {
        AskOnce(who, request.id, Payload(record), reply.id, MessageCallback(reply, take), refusal);
    }

    // How many requests of this kind are still to be answered. 0 if nobody knows what answers them.
    static int OnTheirWay(int32_t request);
    // Each request that is sent has a number. For who only waits for an answer, or hears it with others:
    // note Latest() when yours has gone out, and compare it with Answered() when a message comes, which is 0
    // if the server tells it unasked.
    static int64_t Latest() { return latest_; }
    static int64_t Answered();
    // Whether it answers one request, and another of the same kind, up to this number, is still on its way.
    static bool IsForEarlier(int64_t number);
    // The server has refused something without a word of what it was: probably the last request of this kind
    // up to this number. An answer that comes all the same is for whoever has asked since.
    static void GiveUp(int32_t request, int64_t number);

    // Server tells each request that it sends.
    static void NoteSent(int32_t request);
    // The connection is back: what was on its way is lost.
    static void AskAgain();
    static void ForgetAll();

  private:
    void Ask(const engine::Component& page, int32_t request, Payload record, int32_t reply,
             MessageCallback take, const IfRefused& refusal);
    static void AskOnce(const engine::Referable& who, int32_t request, Payload record, int32_t reply,
                        MessageCallback take, const IfRefused& refusal);

    static inline int64_t latest_ = 0;

    std::shared_ptr<bool> is_open_;  // of what was asked last
    const IfLost if_lost_;
};

}  // namespace game
