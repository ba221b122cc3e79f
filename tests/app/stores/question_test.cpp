#include "app/stores/question.h"

#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/trials/hear.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/line_ups.h"
#include "tests/ui/hearing_screen_test.h"
#include "tests/ui/let_server_answer.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Pages that ask for the places of a level. The number of places tells the answers apart.
class QuestionTest : public HearingScreenTest {
  protected:
    struct Page : engine::Component {
        void Ask(int32_t level) {
            question.Ask(*this, ask::GVE_RANK_LIST, {.chapter = level}, answer::GVE_RANK_LIST,
                         [this, level](const S2C_GVERankListInfo& ranks) { Take(level, ranks); },
                         {answer::GVE_RANK_LIST_ERROR, [this] { taken.emplace_back(0, 0); }});
        }
        void AskOnce(int32_t level) {
            Question::AskOnce(*this, ask::GVE_RANK_LIST, {.chapter = level}, answer::GVE_RANK_LIST,
                              [this, level](const S2C_GVERankListInfo& ranks) { Take(level, ranks); });
        }
        void Take(int32_t level, const S2C_GVERankListInfo& ranks) {
            taken.emplace_back(level, ranks.self_ranking);
        }

        Question question;
        std::vector<std::pair<int32_t, int32_t>> taken;  // what was asked, and the answer
    };

    static void Tell(int32_t number) { game::Hear(answer::GVE_RANK_LIST, {.self_ranking = number}); }
    std::vector<int32_t> Asked() {
        std::vector<int32_t> levels;
        for (const C2S_GameRank& wanted : Sent(ask::GVE_RANK_LIST)) levels.push_back(wanted.chapter);
        messages.clear();
        return levels;
    }

    Page& one = engine::SceneObject::Make("one", root).Add<Page>();
    Page& other = engine::SceneObject::Make("other", root).Add<Page>();
};

using Taken = std::pair<int32_t, int32_t>;

TEST_F(QuestionTest, EachAnswerReachesWhoeverHasAsked) {
    one.Ask(1);
    Server::Send(ask::GVE_RANK_LIST, {.chapter = 2});
    other.Ask(3);
    other.AskOnce(4);
    other.AskOnce(5);
    other.Object().SetActive(false);
    for (int32_t number = 1; number <= 5; ++number) Tell(number);
    EXPECT_THAT(one.taken, ElementsAre(Taken(1, 1)));
    EXPECT_THAT(other.taken, ElementsAre(Taken(4, 4), Taken(5, 5))) << "the page doesn't show it any more";
    EXPECT_TRUE(other.question.IsOpen());
    EXPECT_FALSE(one.question.IsOpen());
    Tell(6);  // unasked
    EXPECT_EQ(one.taken.size() + other.taken.size(), 3);
}

TEST_F(QuestionTest, OnlyTheLastOneOfAPageCounts) {
    one.Ask(1);
    one.Ask(2);
    one.Ask(3);
    Tell(1);
    game::Hear(answer::GVE_RANK_LIST_ERROR, {.error_code = 1});
    EXPECT_THAT(one.taken, IsEmpty());
    Tell(3);
    EXPECT_THAT(one.taken, ElementsAre(Taken(3, 3)));
    one.Ask(4);
    one.question.Forget();
    Tell(4);
    one.Ask(5);
    game::Hear(answer::GVE_RANK_LIST_ERROR, {.error_code = 1});
    EXPECT_THAT(one.taken, ElementsAre(Taken(3, 3), Taken(0, 0)));
}

// Some numbers stand for a request and for news that have nothing to do with it.
TEST_F(QuestionTest, NewsWithTheNumberOfARequestDoesntAnswerIt) {
    ASSERT_EQ(ask::IS_NEED_RECONNECT_BATTLE.id, answer::RESOURCES_CHANGE.id);
    int answers = 0;
    Question::AskOnce(one, ask::IS_NEED_RECONNECT_BATTLE, {}, answer::DO_NOT_NEED_RECONNCET_BATTLE,
                      [&answers] { ++answers; });
    game::Hear(answer::RESOURCES_CHANGE, {});
    EXPECT_EQ(answers, 0);
    game::Hear(answer::DO_NOT_NEED_RECONNCET_BATTLE);
    EXPECT_EQ(answers, 1);
}

// The reply has another name than the request, and the first one has no taker.
TEST_F(QuestionTest, WhatWasSentBeforeAnybodyWaitedTakesNoAnswer) {
    Server::Send(ask::GVE_BAN_POOL_INFO, {});
    game::Hear(answer::GVE_BAN_CARD_POOL_INFO, {});
    int answers = 0;
    Question::AskOnce(one, ask::GVE_BAN_POOL_INFO, {}, answer::GVE_BAN_CARD_POOL_INFO,
                      [&answers] { ++answers; });
    game::Hear(answer::GVE_BAN_CARD_POOL_INFO, {});
    EXPECT_EQ(answers, 1);
}

TEST_F(QuestionTest, WhatIsNeverAnsweredIsInNobodysWay) {
    one.Ask(1);
    EXPECT_EQ(Question::OnTheirWay(ask::GVE_RANK_LIST), 1);
    LetServerAnswer();
    EXPECT_EQ(Question::OnTheirWay(ask::GVE_RANK_LIST), 0);
    other.Ask(2);
    Tell(2);
    EXPECT_THAT(one.taken, IsEmpty());
    EXPECT_THAT(other.taken, ElementsAre(Taken(2, 2)));
}

TEST_F(QuestionTest, WhatIsNeverAnsweredHoldsNobodyUp) {
    one.Ask(1);
    one.Ask(2);
    LetServerAnswer();
    other.Ask(3);
    Tell(3);
    EXPECT_THAT(other.taken, ElementsAre(Taken(3, 3)));
}

TEST_F(QuestionTest, AfterALostConnectionPagesAskAgain) {
    one.AskOnce(1);
    one.Ask(2);
    one.Ask(3);
    other.Ask(4);
    other.Object().SetActive(false);
    Asked();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_THAT(Asked(), ElementsAre(3));
    Tell(3);
    EXPECT_THAT(one.taken, ElementsAre(Taken(3, 3)));
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_THAT(Asked(), IsEmpty()) << "it's there";

    Question order{Question::IfLost::Forget};
    order.Ask(one, ask::GVE_RANK_LIST, {.chapter = 5}, answer::GVE_RANK_LIST, [] {});
    Asked();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_THAT(Asked(), IsEmpty());
}

}  // namespace
}  // namespace game
