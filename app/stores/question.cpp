#include "app/stores/question.h"

#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "app/stores/server.h"
#include "engine/scene/component.h"
#include "net/messages/refusal_of.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

// A request that is on its way, or lost.
struct Asked {
    int64_t since = 0;              // a moment of the connection
    MessageCallback take, refused;  // none, if nobody wants to know
    // Of a page's question:
    bool is_of_page = false;
    engine::Ref<const engine::Component> page;
    std::weak_ptr<bool> is_open;
    Payload again;  // none, if it mustn't be sent twice

    bool IsWanted() const { return page && page->Visible() && !is_open.expired(); }
};

// By their requests: those whose answers anybody has ever waited for.
std::map<int32_t, std::deque<Asked>>& Waiting() {
    static auto& waiting = *new std::map<int32_t, std::deque<Asked>>;
    return waiting;
}
std::optional<Asked> being_sent;

// Some requests never get an answer.
bool IsOverdue(const Asked& asked) {
    return UDPNetManager::Instance().HasHadTime(asked.since);
}
void DropUnanswered(std::deque<Asked>& waiting) {
    while (waiting.size() > 1 && IsOverdue(waiting[0]) && !IsOverdue(waiting.back())) waiting.pop_front();
}

void TakeAnswer(int32_t request, const S2C_MessageVO& answer, MessageCallback Asked::*taker) {
    std::deque<Asked>& waiting = Waiting()[request];
    DropUnanswered(waiting);
    if (waiting.empty()) return;  // the server tells it unasked
    const Asked asked = std::move(waiting.front());
    waiting.pop_front();
    if (asked.is_of_page) {
        if (!asked.IsWanted()) return;
        *asked.is_open.lock() = false;
    }
    (asked.*taker)(answer);
}

void HearAnswers(int32_t request, int32_t reply, int32_t refusal) {
    if (!Waiting().try_emplace(request).second) return;
    INetManager& connection = UDPNetManager::Instance();
    connection.RegCallBack(reply, engine::Callback<void(const S2C_MessageVO&)>([request](const auto& answer) {
                               TakeAnswer(request, answer, &Asked::take);
                           }));
    for (const int32_t id : std::set{RefusalOf(request), refusal == 0 ? RefusalOf(request) : refusal})
        connection.RegCallBack(
            id, engine::Callback<void(const S2C_MessageVO&)>(
                    [request](const auto& answer) { TakeAnswer(request, answer, &Asked::refused); }));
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

void Question::NoteSent(int32_t request) {
    Asked asked = std::exchange(being_sent, std::nullopt).value_or(Asked());
    const auto waiting = Waiting().find(request);
    if (waiting == Waiting().end()) return;
    asked.since = UDPNetManager::Instance().Moment();
    waiting->second.push_back(std::move(asked));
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
