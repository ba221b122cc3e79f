#include "app/stores/answer_patience.h"

#include "net/udp_net_manager.h"

namespace game {

void AnswerPatience::CallWhenOver(const engine::Callback<void()>& call) {
    Cancel(call);
    waiting_.push_back({call, UDPNetManager::Instance().Moment()});
}

void AnswerPatience::Cancel(const engine::Callback<void()>& call) {
    std::erase_if(waiting_, [&](const Waiting& one) { return one.call == call; });
}

void AnswerPatience::OnStep() {
    std::vector<engine::Callback<void()>> due;
    std::erase_if(waiting_, [&due](const Waiting& one) {
        const bool is_over = UDPNetManager::Instance().HasHadTime(one.since);
        if (is_over) due.push_back(one.call);
        return is_over;
    });
    for (const engine::Callback<void()>& call : due) call();
}

}  // namespace game
