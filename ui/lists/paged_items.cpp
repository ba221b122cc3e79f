#include "ui/lists/paged_items.h"

#include "app/states/state_events.h"
#include "app/stores/answer_patience.h"
#include "app/stores/question.h"

namespace game {

void PageRequests::Restart(int64_t first) {
    next_ = first;
    count_ = 0;
    // The answer to the old request has to come first, and is dropped.
    if (waits_ == Waits::ForNothing) {
        Ask();
    } else {
        waits_ = Waits::ForOldPage;
    }
}

void PageRequests::More() {
    if (waits_ == Waits::ForNothing && next_ != 0) Ask();
}

void PageRequests::OnDrawn(int row) {
    constexpr size_t rows_before_end = 10;
    if (static_cast<size_t>(row) + rows_before_end >= count_) More();
}

void PageRequests::Drop() {
    waits_ = Waits::ForNothing;
    AnswerPatience::Instance().Cancel(engine::Bind<&PageRequests::StopWaiting>(this));
}

void PageRequests::Ask() {
    waits_ = Waits::ForPage;
    AnswerPatience::Instance().CallWhenOver(engine::Bind<&PageRequests::StopWaiting>(this));
    EndListening();
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, engine::Bind<&PageRequests::AskAgain>(this));
    const int64_t before = Question::Latest();
    if (ask) ask(next_);
    own_ = Question::Latest() == before ? 0 : Question::Latest();
}

void PageRequests::AskAgain() {
    Drop();
    Ask();
}

void PageRequests::StopWaiting() {
    const bool is_due = waits_ == Waits::ForOldPage;
    Drop();
    if (is_due) Ask();
}

bool PageRequests::Accept(int64_t next, size_t count) {
    const int64_t answered = Question::Answered();
    if (own_ != 0 && answered != 0 && answered != own_) return false;  // others send the same request
    if (waits_ != Waits::ForPage) {
        if (waits_ == Waits::ForOldPage) StopWaiting();
        return false;
    }
    Drop();
    EndListening();
    next_ = next;
    count_ = count;
    return true;
}

}  // namespace game
