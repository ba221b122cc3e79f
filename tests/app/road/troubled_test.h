#pragma once

#include <algorithm>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <ostream>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/text.h"
#include "net/messages/refusal_of.h"
#include "tests/app/road/client_test.h"

namespace game {

enum class Trouble { RequestLost, AnswerLost, Refused, AskedTwice };

// For a TEST_P: a request, and what happens to the first one of its kind.
struct TroubledStep {
    std::string name;
    int32_t request;
    Trouble trouble;

    friend void PrintTo(const TroubledStep& step, std::ostream* out) { *out << step.name; }
};
struct StepOfPlayer {
    const char* name;
    int32_t request;
    bool can_be_refused = true;
};
// Every trouble in each of the steps.
//
//     INSTANTIATE_TEST_SUITE_P(When, TroubledGuildRoadTest,
//                              TroublesIn({{"Founding", found}, {"Leaving", leave}}), NameOfStep);
inline auto TroublesIn(std::initializer_list<StepOfPlayer> steps) {
    constexpr std::pair<Trouble, const char*> troubles[] = {{Trouble::RequestLost, "IsLost"},
                                                            {Trouble::AnswerLost, "HasNoAnswer"},
                                                            {Trouble::Refused, "IsRefused"},
                                                            {Trouble::AskedTwice, "IsAskedTwice"}};
    std::vector<TroubledStep> all;
    for (const StepOfPlayer& step : steps) {
        for (const auto& [trouble, what] : troubles) {
            if (trouble != Trouble::Refused || step.can_be_refused)
                all.push_back({engine::Concat(step.name, what), step.request, trouble});
        }
    }
    return testing::ValuesIn(all);
}
inline std::string NameOfStep(const testing::TestParamInfo<TroubledStep>& info) {
    return info.param.name;
}

// The whole client, with a server that gets one answer wrong.
class TroubledTest : public ClientTest {
  protected:
    ~TroubledTest() override {
        Servers().Game().AnswerWith([](const auto& message) { return Servers().Service().Answer(message); });
    }

    // What the server has been asked since. It may still be answering when the test is over.
    class Asked {
      public:
        bool Has(int32_t request) const { return Times(request) > 0; }
        int Times(int32_t request) const {
            const std::lock_guard lock(mutex_);
            return static_cast<int>(std::count(requests_.begin(), requests_.end(), request));
        }
        void Add(int32_t request) {
            const std::lock_guard lock(mutex_);
            requests_.push_back(request);
        }

      private:
        mutable std::mutex mutex_;
        std::vector<int32_t> requests_;
    };

    // The next such request has this trouble.
    static std::shared_ptr<const Asked> Spoil(int32_t request, Trouble trouble) {
        const auto asked = std::make_shared<Asked>();
        Servers().Game().AnswerWith([asked, request, trouble](const test::GameServer::Message& message) {
            tolvi::ByteBuf buffer(message.content, tolvi::ByteBuf::Content::Borrowed);
            C2S_Message_VO wanted;
            wanted.read(buffer);
            GameService& service = Servers().Service();
            const bool is_first = wanted.type == request && !asked->Has(request);
            Messages answer;
            if (is_first && trouble == Trouble::Refused) {
                answer = {SayById(RefusalOf(request), S2C_Lobby_Error{.error_code = 2006})};
            } else if (!is_first || trouble != Trouble::RequestLost) {
                answer = service.Answer(message);
            }
            if (is_first && trouble == Trouble::AnswerLost) answer.clear();
            if (is_first && trouble == Trouble::AskedTwice) {
                const Messages again = service.Answer(message);
                answer.insert(answer.end(), again.begin(), again.end());
            }
            asked->Add(wanted.type);
            return answer;
        });
        return asked;
    }
};

}  // namespace game
