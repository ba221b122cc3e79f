#include "app/accounts/login_events.h"
#include "app/feature.h"
#include "app/states/current_state.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "base/game_event_manager.h"
#include "net/messages/message_catalogue.h"
#include "net/udp_net_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {

namespace features {
extern const Feature trouble;  // fills no store
}

namespace {

std::vector<MessageHandler> StoreHandlers() {
    std::vector<MessageHandler> rows;
    for (const Feature* feature : Features()) {
        if (feature != &features::trouble)
            rows.insert(rows.end(), feature->handlers.begin(), feature->handlers.end());
    }
    return rows;
}

class StoreHandlersTest : public StoreTest, protected engine::Referable {
  protected:
    StoreHandlersTest() {
        static const std::vector<MessageHandler> rows = StoreHandlers();
        RegisterHandlers(UDPNetManager::Instance(), rows, *this);
    }
    ~StoreHandlersTest() override { CurrentState::Set(""); }

    static void Push(int32_t type, Payload data) {
        S2C_MessageVO message;
        message.type = type;
        message.data = std::move(data);
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }
};

// A reply that says nothing is valid: it stands for a record of default values.
TEST_F(StoreHandlersTest, TakeWhatTheirMessagesCarry) {
    for (const MessageHandler& row : StoreHandlers()) {
        tolvi::ByteBuf nothing(engine::Bytes{1}, tolvi::ByteBuf::Content::Copied);
        S2C_MessageVO message(row.type, now, nothing);
        EXPECT_NO_THROW(row.handle(message)) << row.type;
    }
}

TEST_F(StoreHandlersTest, FillTheStoreAndTellTheScreens) {
    struct {
        int32_t type;
        Payload data;
        tolvi::Event<> event;
        bool (*is_there)();
    } const cases[] = {
        {425, S2C_BasePackage{.item_package = {{.pid = 7, .num = 3}}},
         EVENT_DEFINE::REFRESH_USER_CARDBACKPACK,
         []() { return Store<Backpack>().GetItemNumByConfigyID(7) == 3; }},
        {436, S2C_GveEquipPackage{.equip_combine_list = {{.id = 4, .level = 2}}},
         EVENT_DEFINE::REFRESH_USER_GVE_PET_EQUIP,
         []() { return Store<PetCollection>().equip_formula_dict.At(4) == 2; }},
        {246, S2C_BattleSkillInfoShow{.map = {{3, {.count = 2}}}, .now_skill_id = 3},
         EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL,
         []() {
             return Store<PetCollection>().pvp_player_skill_id == 3 &&
                    Store<PetCollection>().GetPetSkill(3)->count == 2;
         }},
        {5, S2C_UserInfo{.session_id = 812, .name = "Lin", .is_init_finish = true},
         EVENT_DEFINE::CLOSE_SET_USER_INFO, []() { return Store<UserCurrentDBVO>().name == "Lin"; }},
        {1651, S2C_LuckyBox{.boxes = {{.index = 1}}}, EVENT_DEFINE::LUCKY_BOX_UPDATE,
         []() { return Store<Offers>().GetLuckyBoxList().size() == 1; }},
        {1651, S2C_LuckyBox{}, EVENT_DEFINE::LUCKY_BOX_UPDATE,
         []() { return Store<Offers>().GetLuckyBoxList().empty(); }},
        {79,
         S2C_UserExpressionInfo{
             .gve_expression_config_info = {.is_automatic = true, .manual_expression_list = {5}}},
         EVENT_DEFINE::EMOJI_CONFIG_UPDATE,
         []() {
             return Store<Offers>().gve_emoji_config_is_manual &&
                    Store<Offers>().gve_emoji_config_manual_list == std::vector{5};
         }},
        {2832, S2C_WealthWarehouseInfo{.level = 4}, EVENT_DEFINE::CAISHEN_INFO_UPDATE,
         []() { return Store<UserCurrentDBVO>().god_level == 4; }},
    };
    for (const auto& [type, data, event, is_there] : cases) {
        Heard heard(event);
        Push(type, data);
        EXPECT_EQ(heard.count, 1) << type;
        EXPECT_TRUE(is_there()) << type;
    }
}

TEST_F(StoreHandlersTest, FinishTheLoginOnlyWhileItRuns) {
    Heard finished(EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH);
    for (const auto& [state, count] : {std::pair("GAME_STATE_MAIN", 0), {"GAME_STATE_LOGO", 2}}) {
        CurrentState::Set(state);
        Push(435, S2C_GvePetPackage{.now_pet_id = 900007});
        Push(1443, S2C_FunctionOpenMap{});
        EXPECT_EQ(finished.count, count) << state;
    }
    EXPECT_EQ(UserDBManager::Instance().current_use_pet_id, 900007);
}

TEST_F(StoreHandlersTest, AskForTheMembersOfAGuild) {
    Push(400, S2C_GetGuildInformation{.joined = false});
    EXPECT_TRUE(sent.empty());
    Push(416, S2C_GetGuildInformation{.joined = true, .guild_info = {.guild_id = 4}});
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].type, 1698);
    Push(417, {});
    EXPECT_FALSE(Store<Guild>().HasGuild());
}

TEST_F(StoreHandlersTest, LeaveNewRanksToTheSettlement) {
    const S2C_PVPRankInfo rank{.drawn_rank = 3};
    CurrentState::Set("GAME_STATE_PVP_SETTLEMENT");
    Push(213, rank);
    EXPECT_EQ(Store<HeldRecords>().getPVPRankInfo, rank);
    EXPECT_EQ(Store<PvpRanks>().pvp_rank_info.drawn_rank, 0);
    CurrentState::Set("GAME_STATE_MAIN");
    Push(213, rank);
    EXPECT_EQ(Store<PvpRanks>().pvp_rank_info.drawn_rank, 3);
}

TEST_F(StoreHandlersTest, CollectNewVisitors) {
    Push(63, S2C_NewVisitors{.visitor_session_ids = {1, 2}});
    Push(63, S2C_NewVisitors{.visitor_session_ids = {2, 3}});
    EXPECT_EQ(Store<Friends>().visitor_session_ids.Items(), (std::vector{1, 2, 3}));
}

TEST_F(StoreHandlersTest, AnnounceNewLevelsLater) {
    tolvi::GameEventManager::Instance().MainThreadUpdate();  // what other tests have left
    Heard refresh(EVENT_DEFINE::LEVELUP_REFRESH);
    Push(101, S2C_UserLevelInfo{.level = 9});
    EXPECT_EQ(refresh.count, 0);
    tolvi::GameEventManager::Instance().MainThreadUpdate();
    EXPECT_EQ(refresh.count, 1);
    ASSERT_EQ(Store<PopUpQueue>().anyUp_PopList.size(), 1u);
    EXPECT_EQ(Store<PopUpQueue>().anyUp_PopList[0].levelupData.level, 9);

    TutorialMainManager::Instance().current_step_id = 3;
    Store<PopUpQueue>().anyUp_PopList.clear();
    Push(101, S2C_UserLevelInfo{.level = 10});
    TutorialMainManager::Instance().current_step_id = -1;
    EXPECT_TRUE(Store<PopUpQueue>().anyUp_PopList.empty());
}

TEST_F(StoreHandlersTest, KeepRewardsThatNobodySees) {
    Push(1760, S2C_MGVEAllServerRewards{.rank = 4});
    S2C_MGVEAllServerRewards rewards;
    EXPECT_TRUE(UserDBManager::Instance().LoadMGveRankReward(rewards));
    EXPECT_EQ(rewards.rank, 4);
}

}  // namespace
}  // namespace game
