#include "app/stores/question.h"

#include <algorithm>
#include <deque>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "app/stores/server.h"
#include "engine/scene/component.h"
#include "net/messages/guild_war.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/profile.h"
#include "net/messages/refusal_of.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

constexpr int64_t long_ago = std::numeric_limits<int64_t>::min() / 2;

// A request that is on its way, or lost.
struct Asked {
    int32_t request = 0;
    int64_t number = 0;
    int64_t since = 0;              // a moment of the connection
    MessageCallback take, refused;  // none, if nobody wants to know
    // Of a page's question:
    bool is_of_page = false;
    engine::Ref<const engine::Component> page;
    std::weak_ptr<bool> is_open;
    Payload again;  // none, if it mustn't be sent twice

    bool IsWanted() const { return page && page->Visible() && !is_open.expired(); }
};

// By their requests.
std::map<int32_t, std::deque<Asked>>& Waiting() {
    static auto& waiting = *new std::map<int32_t, std::deque<Asked>>;
    return waiting;
}
// Most replies have the number of their request, or of the one that they refuse. Some numbers stand for two
// messages that have nothing to do with each other, which their names tell.
bool IsReplyTo(int32_t request, int32_t reply) {
    if (RequestBehind(reply) != request) return false;
    if (reply != request) return true;
    const MessageType* asked = MessageCatalogue::requests.Find(request);
    const MessageType* told = MessageCatalogue::replies.Find(reply);
    return asked && told && told->name.starts_with(asked->name);  // JOIN_ROOM, JOIN_ROOM_FINISH
}
// The requests of all other replies, as far as anybody has asked so.
std::map<int32_t, std::set<int32_t>>& OtherReplies() {
    static auto& replies = *new std::map<int32_t, std::set<int32_t>>{
        {S2C_MESSAGE_TYPE::GET_EXPRESSION_INFO, {C2S_MESSAGE_TYPE::SET_EXPRESSION_INFO}},
        {S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION, {C2S_MESSAGE_TYPE::GUILD_WAR_OPERATION}}};
    return replies;
}
// Whether its answer can be told from news.
bool HasKnownReply(int32_t request) {
    return IsReplyTo(request, request) || std::ranges::any_of(OtherReplies(), [request](const auto& reply) {
               return reply.second.contains(request);
           });
}
std::optional<Asked> being_sent;

// What the message that is being heard answers. Hearing it may bring another one.
struct Answering {
    explicit Answering(Asked asked) : asked(std::move(asked)), outer(std::exchange(current, this)) {}
    ~Answering() { current = outer; }
    Answering(const Answering&) = delete;

    static inline Answering* current = nullptr;

    Asked asked;
    Answering* const outer;
};

// Some requests never get an answer.
bool IsOverdue(const Asked& asked) {
    return UDPNetManager::Instance().HasHadTime(asked.since);
}
void DropUnanswered(std::deque<Asked>& waiting) {
    while (waiting.size() > 1 && IsOverdue(waiting[0]) && !IsOverdue(waiting.back())) waiting.pop_front();
}

// Answers come in the order of their requests.
std::shared_ptr<Answering> Witness(const S2C_MessageVO& message) {
    std::deque<Asked>* oldest = nullptr;
    const auto look = [&oldest](int32_t request) {
        const auto waiting = Waiting().find(request);
        if (waiting == Waiting().end()) return;
        DropUnanswered(waiting->second);
        if (waiting->second.empty()) return;
        if (!oldest || waiting->second.front().number < oldest->front().number) oldest = &waiting->second;
    };
    if (const int32_t request = RequestBehind(message.type); IsReplyTo(request, message.type)) look(request);
    const auto others = OtherReplies().find(message.type);
    if (others != OtherReplies().end()) std::ranges::for_each(others->second, look);
    Asked asked;
    if (oldest) {
        asked = std::move(oldest->front());
        oldest->pop_front();
    }
    return std::make_shared<Answering>(std::move(asked));
}

void TakeAnswer(const S2C_MessageVO& answer, MessageCallback Asked::*taker) {
    Asked& answered = Answering::current->asked;
    const Asked asked = std::exchange(answered, {.request = answered.request, .number = answered.number});
    if (asked.is_of_page) {
        if (!asked.IsWanted()) return;
        *asked.is_open.lock() = false;
    }
    (asked.*taker)(answer);
}

void HearAnswers(int32_t request, int32_t reply, int32_t refusal) {
    static auto& heard = *new std::set<int32_t>;
    const auto hear = [request](int32_t id, MessageCallback Asked::*taker) {
        if (!IsReplyTo(request, id)) OtherReplies()[id].insert(request);
        if (!heard.insert(id).second) return;
        UDPNetManager::Instance().RegCallBack(
            id, engine::Callback<void(const S2C_MessageVO&)>(
                    [taker](const S2C_MessageVO& answer) { TakeAnswer(answer, taker); }));
    };
    hear(reply, &Asked::take);
    hear(RefusalOf(request), &Asked::refused);
    if (refusal != 0) hear(refusal, &Asked::refused);
}

void Send(int32_t request, const Payload& record, Asked asked) {
    being_sent = std::move(asked);
    Server::SendById(request, record);
}

}  // namespace

void Question::Ask(const engine::Component& page, int32_t request, Payload record, int32_t reply,
                   MessageCallback take, const IfRefused& refusal) {
    HearAnswers(request, reply, refusal.id);
    is_open_ = std::make_shared<bool>(true);
    Send(request, record,
         {.take = std::move(take),
          .refused = refusal.taken,
          .is_of_page = true,
          .page = page,
          .is_open = is_open_,
          .again = if_lost_ == IfLost::AskAgain ? record : Payload()});
}

void Question::AskOnce(const engine::Referable& who, int32_t request, Payload record, int32_t reply,
                       MessageCallback take, const IfRefused& refusal) {
    HearAnswers(request, reply, refusal.id);
    Asked asked{.take = std::move(take), .refused = refusal.taken};
    for (MessageCallback* taker : {&asked.take, &asked.refused}) taker->Track(who.Life());
    Send(request, record, std::move(asked));
}

int Question::OnTheirWay(int32_t request) {
    const auto waiting = Waiting().find(request);
    if (waiting == Waiting().end()) return 0;
    return static_cast<int>(std::ranges::count(waiting->second, false, IsOverdue));
}

int64_t Question::Answered() {
    return Answering::current ? Answering::current->asked.number : 0;
}

bool Question::IsForEarlier(int64_t number) {
    if (Answered() == 0) return false;
    return std::ranges::any_of(Waiting()[Answering::current->asked.request], [&](const Asked& asked) {
        return asked.number <= number && !IsOverdue(asked);
    });
}

void Question::GiveUp(int32_t request, int64_t number) {
    std::deque<Asked>& waiting = Waiting()[request];
    const auto later =
        std::ranges::find_if(waiting, [&](const Asked& asked) { return asked.number > number; });
    if (later != waiting.begin()) std::prev(later)->since = long_ago;
}

void Question::NoteSent(int32_t request) {
    UDPNetManager::Instance().SetWitness(Witness);
    Asked asked = std::exchange(being_sent, std::nullopt).value_or(Asked());
    asked.request = request;
    asked.number = ++latest_;
    asked.since = UDPNetManager::Instance().Moment();
    if (!HasKnownReply(request)) return;  // nobody could say until when it's on its way
    std::deque<Asked>& waiting = Waiting()[request];
    waiting.push_back(std::move(asked));
    DropUnanswered(waiting);  // some are sent all the time
}

void Question::AskAgain() {
    std::vector<std::pair<int32_t, Asked>> lost;
    for (auto& [request, waiting] : Waiting()) {
        for (Asked& asked : std::exchange(waiting, {})) lost.emplace_back(request, std::move(asked));
    }
    for (auto& [request, asked] : lost) {
        const Payload record = asked.again;
        const auto is_open = asked.is_open.lock();
        if (!record && is_open) *is_open = false;
        if (record && asked.IsWanted()) Send(request, record, std::move(asked));
    }
}

void Question::ForgetAll() {
    for (auto& [request, waiting] : Waiting()) waiting.clear();
}

}  // namespace game
