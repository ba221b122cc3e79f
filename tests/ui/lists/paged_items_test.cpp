#include "ui/lists/paged_items.h"

#include <functional>
#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "engine/scene/runtime.h"
#include "tests/ui/let_server_answer.h"

namespace game {
namespace {

using testing::ElementsAre;

class PagedItemsTest : public testing::Test {
  protected:
    PagedItemsTest() {
        names.ask = [this](int64_t page) { asked.push_back(page); };
    }
    // A page of twenty; its number is that of the next one, 0 for the last.
    bool Answer(int64_t next) { return names.Take(std::vector<int64_t>(20, next), next); }
    void Wait() {
        LetServerAnswer();
        runtime.Frame();
    }

    engine::Runtime runtime;
    PagedItems<int64_t> names;
    std::vector<int64_t> asked;
};

TEST_F(PagedItemsTest, AsksForOnePageAtATimeUntilTheEnd) {
    names.Start();
    names.More();
    names.OnDrawn(0);
    EXPECT_THAT(asked, ElementsAre(1));
    EXPECT_TRUE(Answer(2));
    names.OnDrawn(9);
    EXPECT_THAT(asked, ElementsAre(1));
    names.OnDrawn(10);
    names.OnDrawn(11);
    EXPECT_THAT(asked, ElementsAre(1, 2));
    EXPECT_TRUE(Answer(0));
    EXPECT_FALSE(Answer(0)) << "it came twice";
    EXPECT_EQ(names.Items().size(), 40);
    names.OnDrawn(39);
    names.More();
    EXPECT_THAT(asked, ElementsAre(1, 2)) << "there is no more";
}

TEST_F(PagedItemsTest, AnOldAnswerIsNotTakenForANewOne) {
    const struct {
        const char* name;
        std::function<void()> between;
        std::vector<int64_t> asked;  // once the list has begun anew
        bool takes_next;
    } cases[] = {
        {"nothing came yet", [] {}, {1}, false},
        {"the old one came", [&] { EXPECT_FALSE(Answer(2)); }, {1, 7}, true},
        {"it never came", [&] { Wait(); }, {1, 7}, true},
        {"the connection was lost",
         [&] {
             names.Drop();
             names.Start(7);
         },
         {1, 7},
         true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        names.Drop();
        asked.clear();
        names.Start();
        names.Start(7);  // somebody searches for another name
        c.between();
        EXPECT_EQ(asked, c.asked);
        EXPECT_EQ(Answer(8), c.takes_next);
    }
}

TEST_F(PagedItemsTest, AsksAgainWhenNobodyHasAnswered) {
    names.Start();
    EXPECT_TRUE(Answer(2));
    names.More();
    Wait();
    names.More();
    EXPECT_THAT(asked, ElementsAre(1, 2, 2));
    names.Drop();
    EXPECT_FALSE(Answer(3));
    EXPECT_EQ(names.Items().size(), 20);
    names.More();
    EXPECT_TRUE(Answer(3));
    EXPECT_THAT(asked, ElementsAre(1, 2, 2, 2));
}

TEST_F(PagedItemsTest, AsksAgainForWhatALostConnectionHasTaken) {
    const auto reconnect = [] { EVENT_DEFINE::RECONNECT_SUCCESS.Raise(); };
    names.Start();
    reconnect();
    EXPECT_THAT(asked, ElementsAre(1, 1));
    Wait();
    reconnect();
    EXPECT_THAT(asked, ElementsAre(1, 1, 1)) << "it took longer than an answer may take";
    EXPECT_TRUE(Answer(2));
    reconnect();
    EXPECT_THAT(asked, ElementsAre(1, 1, 1)) << "nothing is missing";
}

TEST_F(PagedItemsTest, IsForgottenWhileItWaits) {
    auto gone = std::make_unique<PagedItems<int>>();
    gone->ask = [this](int64_t page) { asked.push_back(page); };
    gone->Start();
    gone->Start();
    gone.reset();
    Wait();
    EXPECT_THAT(asked, ElementsAre(1));
}

}  // namespace
}  // namespace game
