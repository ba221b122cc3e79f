#include "app/tutorials/tutorial_db_manager.h"

#include <gmock/gmock.h>

#include "app/services/lobby_reports.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/messages/account.h"
#include "tests/app/stores/store_test.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using testing::ElementsAre;
using enum TutorialType;
using Words = std::vector<int32_t>;

struct TutorialDBManagerTest : StoreTest {
    // What the server was told, each time.
    std::vector<Words> Told() const {
        std::vector<Words> told;
        for (const Sent& one : sent) {
            if (one.type == C2S_MESSAGE_TYPE::UPDATE_TUTORIAL)
                told.push_back(one.data.Get<C2S_UpdateTutorial>().tutorial_steps);
        }
        return told;
    }
    // Another run of the client.
    void StartAgain() {
        for (const Feature* feature : Features()) {
            for (const StoreRow& row : feature->stores) {
                if (row.name == detail::StoreName<TutorialDBManager>()) row.renew();
            }
        }
    }

    TutorialDBManager& tutorials = TutorialDBManager::Instance();
};

TEST_F(TutorialDBManagerTest, HasAWordForEachTutorial) {
    tutorials.SetDataStep({1, 2, 4});
    EXPECT_EQ(tutorials.GetTutorialFinishValue(RAID), 0);
    EXPECT_TRUE(tutorials.IsFinishGroup(GVE, 2));
    EXPECT_FALSE(tutorials.IsFinishGroup(NONE, 2));
    tutorials.SetTutorialFinishValue(RAID, 4);
    tutorials.SetTutorialFinishValue(MAIN, 33);
    tutorials.SendUpdateTutorial();
    EXPECT_THAT(Told(), ElementsAre(ElementsAre(3, 2, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 16)));
}

TEST_F(TutorialDBManagerTest, ABattleTeachesNobodyElse) {
    const tolvi::Cell<TutorialType>& taught = BattleUserDBManager::Instance().curTutorial_type;
    BattleUserDBManager::Instance().curTutorial_type = GVE;
    RenewStores(false);
    EXPECT_EQ(taught, GVE) << "he was away for a moment";
    RenewStores(true);
    EXPECT_EQ(taught, NONE);
}

TEST_F(TutorialDBManagerTest, NothingIsToldOfWhoHasLeftHisAccount) {
    Store<UserCurrentDBVO>().session_id = 0;
    tutorials.SendUpdateTutorial();
    EXPECT_THAT(Told(), testing::IsEmpty());
}

// Whatever becomes of the connection and the client, the server has the same words in the end.
TEST_F(TutorialDBManagerTest, NothingIsTaughtTwice) {
    tutorials.SetDataStep({1});
    tutorials.SetTutorialFinishValue(BASE, 0);
    tutorials.SendUpdateTutorial();
    sent.clear();
    // A record that was already on its way; or the server has never heard of it.
    tutorials.UpDataStep({1});
    EXPECT_TRUE(tutorials.IsFinishGroup(BASE, 0));
    EXPECT_THAT(Told(), ElementsAre(ElementsAre(1, 1)));
    StartAgain();
    EXPECT_FALSE(tutorials.IsFinishGroup(BASE, 0));
    tutorials.SetDataStep({1});
    EXPECT_TRUE(tutorials.IsFinishGroup(BASE, 0));
    EXPECT_THAT(Told(), ElementsAre(ElementsAre(1, 1), ElementsAre(1, 1)));
    // It knows now, and may take it back.
    tutorials.UpDataStep({1, 1});
    tutorials.UpDataStep({1, 0});
    EXPECT_FALSE(tutorials.IsFinishGroup(BASE, 0));
    EXPECT_EQ(Told().size(), 2u);
    // Somebody else on this device has nothing of it.
    tutorials.SetTutorialFinishValue(GVE, 0);
    StartAgain();
    Store<UserCurrentDBVO>().session_id = 813;
    tutorials.SetDataStep({});
    EXPECT_FALSE(tutorials.IsFinishGroup(GVE, 0));
}

// He has learned more there since he finished a lesson here, without a connection.
TEST_F(TutorialDBManagerTest, AnotherDeviceMayKnowMore) {
    tutorials.SetDataStep({1});
    tutorials.SetTutorialFinishValue(BASE, 0);
    tutorials.SendUpdateTutorial();
    StartAgain();
    sent.clear();
    tutorials.SetDataStep({7, 1, 5});
    LobbyReports::Instance().SendAgain();
    EXPECT_TRUE(Told().empty());
}

TEST_F(TutorialDBManagerTest, NewerTablesTeachAnewOrCountAsKnown) {
    const TestTable<TutorialMainConfigManager, TutorialMainConfigVO> table{"tutorial_main_config", R"({
        "curver": 3, "verup": [0, 1, 2, 2, 7],
        "verupdata": [{"id": 0, "groud_id": 1, "act": 0, "target_id": [4, 5]},
                      {"id": 1, "groud_id": 6, "act": 0, "target_id": [7]},
                      {"id": 2, "groud_id": 2, "act": 1}]})"};
    const struct {
        Words before, after;
    } cases[] = {
        {{0b0110}, {0b110010, 0, 0, 0, 0, 0, 0, 0, 0, 3}},
        {{0}, {0, 0, 0, 0, 0, 0, 0, 0, 0, 3}},
        {{0b0110, 0, 0, 0, 0, 0, 0, 0, 0, 3}, {}},
    };
    for (const auto& [before, after] : cases) {
        sent.clear();
        StartAgain();
        engine::Preferences::Shared().DeleteAll();
        tutorials.SetDataStep(before);
        tutorials.CheckVerData();
        tutorials.CheckVerData();
        EXPECT_EQ(Told(), after.empty() ? std::vector<Words>() : std::vector<Words>{after});
    }
}

TEST_F(TutorialDBManagerTest, TellsOfEachStepOnce) {
    tutorials.SendRecordStep();
    EXPECT_TRUE(sent.empty());
    tutorials.AddRecordStep(BASE, 5, false);
    tutorials.AddRecordStep(BASE, 5, true);
    tutorials.SendRecordStep();
    tutorials.SendRecordStep();
    ASSERT_EQ(sent.size(), 1u);
    const auto& steps = sent[0].data.Get<C2S_TutorialSteps>().list;
    ASSERT_EQ(steps.size(), 1u);
    EXPECT_FALSE(steps[0].is_skip);
}

}  // namespace
}  // namespace game
