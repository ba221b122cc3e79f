#include "battle/local_server/local_server_manager.h"

#include <gmock/gmock.h>
#include <map>
#include <thread>

#include "base/async_action_manager.h"
#include "base/game_event_manager.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/commands/waves_commands.h"
#include "battle/game_state_logic_instance.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/ready_battle.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/rooms_records.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::Field;
using ::testing::Pair;

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

PreparedBattle SampleBattle() {
    PreparedBattle battle{.session_id = 5,
                          .name = "Ann",
                          .image = {.imageurl = "ann.png"},
                          .level = 12,
                          .battle_level = 1,
                          .random_seed = 7,
                          .season_heroes = {600100}};
    battle.jskp = {.battle_level = 31};
    // Its own copies of these do not count.
    battle.tower = {.random_seed = 99, .session_id = 98, .hp = 19, .tower_level = 1, .battle_id = 97};
    for (const int32_t hero : {600100, 600200}) {
        battle.tower.battle_array[hero].id = hero;
        battle.tower.battle_array[hero].star = 3;
    }
    return battle;
}

class LocalServer : public ::testing::Test {
  protected:
    ~LocalServer() override { server.Stop(); }

    std::vector<S2C_MessageVO> Delivered() {
        std::vector<S2C_MessageVO> messages;
        server.MainThreadUpdate([&](const S2C_MessageVO& message) { messages.push_back(message); });
        return messages;
    }
    void SendAction(int32_t code) {
        server.Send(ask::SYNC_PLAYER_ACTION,
                    C2S_SyncAction{.action = {.session_id = 5, .cmds = {.args = {code}}}});
    }
    // The numbers of the frames delivered since the last call, with their commands.
    std::vector<std::pair<int32_t, std::vector<int32_t>>> Frames() {
        std::vector<std::pair<int32_t, std::vector<int32_t>>> frames;
        for (const S2C_MessageVO& message : Delivered()) {
            if (message.type != answer::SYNC_PLAYER_ACTION) continue;
            const auto& frame = message.GetData<D2D_SyncFrameAction>();
            auto& codes = frames.emplace_back(frame.frame_index, std::vector<int32_t>()).second;
            for (const D2D_PlayerActionsVO& action : frame.actions) codes.push_back(action.cmds.args[0]);
        }
        return frames;
    }

    const engine::WorldScope world{std::make_shared<engine::World>()};
    LocalServerManager& server = LocalServerManager::Instance();
};

TEST_F(LocalServer, AnswersWhatStartsABattle) {
    server.prepared_battle = SampleBattle;
    server.Init(LocalServerManager::Runs::ByHand);
    const std::map<int32_t, int32_t> levels = {{120, 1},       {141, 1},       {142, 1},      {143, 1},
                                               {144, 1},       {145, 31},      {146, 1},      {1892, 1},
                                               {100000120, 1}, {100001892, 1}, {200000144, 1}};
    for (const auto& [type, level] : levels) {
        server.SendById(type, C2S_StartBattle{.room_id = -999});
        const std::vector<S2C_MessageVO> messages = Delivered();
        ASSERT_EQ(messages.size(), 1u) << type;
        EXPECT_EQ(messages[0].type, type);
        EXPECT_EQ(messages[0].GetData<S2C_StartBattleInfo>(),
                  (S2C_StartBattleInfo{
                      .battle_room_id = -999, .ip_address = "empty", .port = 99999, .battle_level = level}));
    }
    server.SendById(1602, C2S_StartBattle{.room_id = 3});
    EXPECT_THAT(Delivered(), ElementsAre(Field(&S2C_MessageVO::type, 188)));
    for (const int32_t result : {204, 211}) {
        server.SendById(result, C2S_EmptyVO());
        const std::vector<S2C_MessageVO> messages = Delivered();
        ASSERT_EQ(messages.size(), 1u);
        EXPECT_EQ(messages[0].type, 206);
        EXPECT_FALSE(messages[0].data);
    }
    for (const int32_t unknown : {203, 205, 210, 218, 219, 190, 1878})
        server.SendById(unknown, C2S_EmptyVO());
    server.MakeFrame();
    EXPECT_TRUE(Delivered().empty());
    EXPECT_TRUE(server.IsPause());
}

TEST_F(LocalServer, SaysWhoClimbsTheTowerBeforeTheFirstFrame) {
    server.prepared_battle = SampleBattle;
    server.Init(LocalServerManager::Runs::ByHand);
    for (const int32_t type : {answer::TOWER_READY_FINISH, answer::STONE_READY_FINISH}) {
        server.SendById(type, C2S_EmptyVO());
        server.MakeFrame();
        const std::vector<S2C_MessageVO> messages = Delivered();
        ASSERT_EQ(messages.size(), 2u);
        EXPECT_EQ(messages[0].type, type);
        EXPECT_EQ(messages[1].type, answer::SYNC_PLAYER_ACTION);
        const auto& ready = messages[0].GetData<S2C_TowerReadyFinishData>();
        const PreparedBattle battle = SampleBattle();
        const S2C_TowerBattlePlayerInfo player{.session_id = 5,
                                               .name = "Ann",
                                               .image = battle.image,
                                               .level = 12,
                                               .tower_level = 1,
                                               .battle_array = battle.tower.battle_array,
                                               .hp = 19};
        EXPECT_EQ(ready, (S2C_TowerReadyFinishData{.random_seed = 7,
                                                   .players = {player},
                                                   .battle_id = 1,
                                                   .season_heroes = {600100},
                                                   .battle_speed = 1}));
    }
}

TEST_F(LocalServer, SaysWhoDefendsTheLastStandForTraining) {
    server.prepared_battle = SampleBattle;
    server.Init(LocalServerManager::Runs::ByHand);
    server.SendById(ask::BSYZ_READY_FINISH, C2S_EmptyVO());
    server.MakeFrame();
    const std::vector<S2C_MessageVO> messages = Delivered();
    ASSERT_EQ(messages.size(), 2u);
    const auto& ready = messages[0].GetData<S2C_WinOrDieReadyFinishData>();
    EXPECT_EQ(ready.reandom_seed, 7);
    EXPECT_EQ(ready.sites, std::vector{5});
    ASSERT_EQ(ready.players.size(), 1u);
    EXPECT_EQ(ready.players[0].name, "Ann");
    EXPECT_EQ(messages[1].type, answer::SYNC_PLAYER_ACTION);
}

// A boss is fought with what pets wear, the story with souls; the next level begins like the first.
TEST_F(LocalServer, SaysWhoFightsBossesAndInTheStory) {
    PreparedBattle battle = SampleBattle();
    battle.room_id = -999;
    battle.hero_infos[600100] = {.id = 600100, .level = 3};
    battle.total_quality = 4;
    battle.pet_equips = {{.id = 8}};
    battle.combined_equips = {{.id = 9, .level = 2}};
    battle.hero_soul_unlock = true;
    battle.hero_souls[600100] = {};
    server.prepared_battle = [&] { return battle; };
    server.Init(LocalServerManager::Runs::ByHand);
    const auto ready = [&](int32_t type) {
        server.SendById(type, C2S_EmptyVO());
        const std::vector<S2C_MessageVO> messages = Delivered();
        EXPECT_EQ(messages.at(0).type, type);
        return messages.at(0).GetData<S2C_ReadyFinishData>();
    };
    const S2C_ReadyFinishData boss = ready(231), story = ready(232);
    EXPECT_EQ(ready(233), story);
    for (const S2C_ReadyFinishData* start : {&boss, &story}) {
        ASSERT_EQ(start->players.size(), 1u);
        const S2C_RoomPlayerState& player = start->players[0].player;
        EXPECT_EQ(start->sites, std::vector<int32_t>{5});
        EXPECT_EQ(start->reandom_seed, 7);
        EXPECT_TRUE(start->all_frame.empty());
        EXPECT_EQ(player.gve_hero_list, battle.hero_infos);
        EXPECT_EQ(player.total_quality, 4);
        const bool is_story = start == &story;
        EXPECT_EQ(player.hero_soul_unblock, is_story);
        EXPECT_EQ(player.hero_soul_map.Count() > 0, is_story);
        EXPECT_EQ(player.equips.empty(), is_story);
        EXPECT_EQ(player.equip_combine_list.empty(), is_story);
    }
    EXPECT_FALSE(server.IsPause());
}

// Training has copies of the player in all seats, a tutorial a companion beside him.
TEST_F(LocalServer, SeatsOthersBesideThePlayer) {
    PreparedBattle battle = SampleBattle();
    battle.hero_infos[600100] = {.id = 600100, .level = 3};
    battle.hero_infos[600200] = {.id = 600200};  // not of this season
    battle.alchemy = {{11, 2}};
    battle.formulas = {{.id = 9, .level = 2}};
    battle.hero_soul_unlock = true;
    battle.hero_souls[600100] = {};
    battle.endless_talents = {{3, 1}};
    battle.endless_data = {.triggers = {501}, .equip_combine_info = battle.formulas};
    battle.gve_replay = {.reandom_seed = 3, .battle_level = 4, .sites = {8}};
    server.prepared_battle = [&] { return battle; };
    server.Init(LocalServerManager::Runs::ByHand);
    const auto ready = [&]<class Ready>(GameMode mode, int32_t type, Ready) {
        BattleConfigManager::Instance().SetBattle(mode, 1);
        server.SendById(type, C2S_EmptyVO());
        return Delivered().at(0).GetData<Ready>();
    };
    const auto lesson = ready(GameMode::tutorial, ask::TRAIN_READY_FINISH, S2C_ReadyFinishData());
    EXPECT_THAT(lesson.sites, ElementsAre(5, first_companion, 0, 0));
    ASSERT_EQ(lesson.players.size(), 2u);
    EXPECT_FALSE(lesson.players[1].player.is_leader);
    EXPECT_EQ(lesson.players[1].player.gve_hero_list, battle.hero_infos);
    EXPECT_NE(lesson.players[1].player.name, "Ann");

    const auto training = ready(GameMode::train, ask::TRAIN_READY_FINISH, S2C_ReadyFinishData());
    EXPECT_THAT(training.sites, ElementsAre(5, 6, 7, 8));
    EXPECT_EQ(training.players[3].player.name, "Ann3");
    EXPECT_EQ(training.season_heroes, battle.season_heroes);
    const auto has_all = [&](const S2C_ReadyFinishPlayerState& entry) {
        const S2C_RoomPlayerState& player = entry.player;
        return player.equip_combine_list == battle.formulas && player.hero_soul_unblock &&
               player.hero_soul_map.Count() == 1 && player.endless_talent_skill_map == battle.endless_talents;
    };
    EXPECT_TRUE(has_all(training.players[0]));
    const auto endless =
        ready(GameMode::endless_train, ask::TRAIN_ENDLESS_READY_FINISH, S2C_EndlessGVEReadyFinishData());
    EXPECT_EQ(endless.sites, training.sites);
    EXPECT_TRUE(has_all(endless.players[0]));
    EXPECT_THAT(endless.players[3].player.triggers, ElementsAre(501));
    EXPECT_EQ(endless.alchemy_infos.At(8).id_to_times, battle.alchemy);
    const auto alone =
        ready(GameMode::endless, ask::TRAIN_ENDLESS_READY_FINISH, S2C_EndlessGVEReadyFinishData());
    EXPECT_THAT(alone.sites, ElementsAre(5));

    EXPECT_EQ(ready(GameMode::gve_replay, ask::REPLAY_READY_FINISH, S2C_ReadyFinishData()),
              battle.gve_replay);
}

// Levels of the prologue bring team mates along, who sit where the level says.
TEST_F(LocalServer, SeatsTeamMatesOfTheLevel) {
    const struct {
        const char* level;
        std::vector<int32_t> sites;
        std::vector<std::string> names;
    } cases[] = {
        {R"("playernum": 1, "room_player_num": 4)", {5}, {"Ann"}},
        {R"("playernum": 3, "room_player_num": 4, "playerpos": [2, 1], "playername": ["Bo", "Cy"])",
         {5, first_companion + 1, first_companion, 0},
         {"Ann", "Bo", "Cy"}},
        {R"("playernum": 3, "room_player_num": 2, "playerpos": [1, 1], "playername": ["Bo", "Cy"])",
         {5, first_companion + 1},
         {"Ann", "Bo", "Cy"}},
        // There is no such seat, or none is named.
        {R"("playernum": 3, "room_player_num": 2, "playerpos": [7], "playername": ["Bo"])",
         {5, 0},
         {"Ann", "Bo", ""}},
    };
    PreparedBattle battle = SampleBattle();
    battle.hero_infos[600100] = {.id = 600100, .level = 3};
    server.prepared_battle = [&] { return battle; };
    server.Init(LocalServerManager::Runs::ByHand);
    for (const auto& [level, sites, names] : cases) {
        SCOPED_TRACE(level);
        const TestTable<SinglePrologueLevelCampaignConfigManager, PrologueLevelCampaignConfigVO> table{
            "prologue_level_campaign", engine::Concat(R"({"level_info": [{"level": 1, )", level, "}]}")};
        server.SendById(ask::SINGLE_PROLOGUE_READY_FINISH, C2S_EmptyVO());
        const auto ready = Delivered().at(0).GetData<S2C_ReadyFinishData>();
        EXPECT_EQ(ready.sites, sites);
        ASSERT_EQ(ready.all_frame.size(), 1u);
        EXPECT_EQ(ready.all_frame[0].frame_index, 1);
        std::vector<std::string> told;
        for (const auto& [player] : ready.players) {
            told.push_back(player.name);
            EXPECT_EQ(player.is_leader, player.session_id == 5);
            EXPECT_TRUE(player.is_ready && player.is_blue_team);
            EXPECT_EQ(player.gve_hero_list, battle.hero_infos);
        }
        EXPECT_EQ(told, names);
    }
}

TEST_F(LocalServer, PutsCommandsIntoNumberedFrames) {
    server.Init(LocalServerManager::Runs::ByHand);
    SendAction(1);  // waits for the end of the pause
    server.MakeFrame();
    EXPECT_TRUE(Frames().empty());

    // The frame 1 of a recording that is late holds up those behind it.
    const D2D_PlayerActionsVO recorded{.session_id = 5, .cmds = {.args = {100}}};
    server.InitReplayData(S2C_ReplayData{.battle_count_frame = 90, .replay_data = {{2, {recorded}}}});
    EXPECT_EQ(server.RePlayerTotalFrame(), 90);
    server.InitReplayData({{3, {recorded}}, {5, {recorded}}, {1, {}}, {6, {recorded}}});
    EXPECT_EQ(server.RePlayerTotalFrame(), 6);
    server.SetPause(false);
    server.MakeFrame();
    SendAction(2);
    for (int frame = 2; frame <= 6; ++frame) server.MakeFrame();
    EXPECT_THAT(Frames(),
                ElementsAre(Pair(1, ElementsAre(1)), Pair(2, ElementsAre(2, 100)), Pair(3, ElementsAre(100)),
                            Pair(4, ElementsAre()), Pair(5, ElementsAre(100)), Pair(6, ElementsAre())));
    std::vector<int32_t> with_commands;
    for (const D2D_SyncFrameAction& frame : server.GetAction()) with_commands.push_back(frame.frame_index);
    EXPECT_THAT(with_commands, ElementsAre(1, 2, 3, 5));

    server.Init(LocalServerManager::Runs::ByHand);  // goes on, from the first frame again
    server.MakeFrame();
    EXPECT_THAT(Frames(), ElementsAre(Pair(1, ElementsAre())));
    EXPECT_TRUE(server.GetAction().empty());

    server.MakeFrame();
    server.Stop();
    EXPECT_TRUE(Frames().empty());
    SendAction(3);  // the battle's thread may not have heard of its end
    server.Init(LocalServerManager::Runs::ByHand);
    EXPECT_TRUE(Frames().empty());
    EXPECT_TRUE(server.IsPause());
    EXPECT_EQ(server.RePlayerTotalFrame(), 0);
    server.SetPause(false);
    server.MakeFrame();
    EXPECT_THAT(Frames(), ElementsAre(Pair(1, ElementsAre()))) << "the next battle begins without it";
}

// What the application does with the server's messages.
class TowerClient {
  public:
    TowerClient() { EVENT_DEFINE::TOWER_BATTLE_RESULT.Listen(engine::Bind<&TowerClient::Decide>(this)); }
    ~TowerClient() {
        frames_.Stop();
        EVENT_DEFINE::TOWER_BATTLE_RESULT.Ignore(engine::Bind<&TowerClient::Decide>(this));
    }

    void Handle(const S2C_MessageVO& message) {
        if (message.type == answer::TOWER_START_BATTLE_INFO) {
            const int32_t level = message.GetData<S2C_StartBattleInfo>().battle_level;
            BeginBattle({.game_mode = GameMode::tower, .battle_level = level});
            BattleConfigManager::Instance().AddConfigData(TestBattle::SampleSpawns());
            LocalServerManager::Instance().Send(ask::TOWER_READY_FINISH);
        } else if (message.type == answer::TOWER_READY_FINISH) {
            ReadyTowerBattle(message.GetData<S2C_TowerReadyFinishData>(), 5);
            Enter();
        } else if (message.type == answer::SYNC_PLAYER_ACTION) {
            frames_.AddBattleFrame(message.GetData<D2D_SyncFrameAction>());
        }
    }
    void Command(D2D_CommondVO command) { frames_.SendPlayerAction(std::move(command)); }
    // One of the main thread. Answers whether the battle goes on.
    bool Frame() {
        LocalServerManager::Instance().MainThreadUpdate([this](const auto& message) { Handle(message); });
        frames_.MainThreadSync();
        tolvi::AsyncActionManager::Instance().MainThreadUpdate();
        tolvi::GameEventManager::Instance().MainThreadUpdate();
        return !decided_;
    }
    bool IsPlaying() const { return frames_.state() == SyncFrameState::NORMAL; }
    std::pair<ExitGameType, int32_t> Result() const { return {result_, hp_}; }

  private:
    void Enter() {
        logic_ = GameStateLogicInstance::Make(GameMode::tower);
        logic_->Enter();
        const BattleStart start{
            .game_mode = GameMode::tower, .battle_level = 1, .map = TestBattle::SampleMap()};
        frames_.InitData(true, LocalServerManager::Instance(), 5, logic_->Calls(start));
    }
    void Decide(ExitGameType result, int32_t hp) {
        result_ = result;
        hp_ = hp;
        decided_ = true;
    }

    BattleSyncFrameManager& frames_ = BattleSyncFrameManager::Instance();
    std::unique_ptr<GameStateLogicInstance> logic_;
    ExitGameType result_ = ExitGameType::Exit;
    int32_t hp_ = 0;
    std::atomic<bool> decided_{false};
};

// With all threads that it has in the client: from the request to the result.
class LocalServerThreads : public LocalServer {};

TEST_F(LocalServerThreads, RunsAWholeTowerBattle) {
    LoadSampleTables();
    for (const bool has_heroes : {true, false}) {
        TowerClient client;
        server.prepared_battle = [] {
            PreparedBattle battle = SampleBattle();
            battle.tower.hp = 6;  // less than all enemies take
            return battle;
        };
        server.Init();
        server.SetFrameDelay(30);
        server.Send(ask::TOWER_START_BATTLE, C2S_StartBattle{.room_id = -999});
        while (!client.IsPlaying()) client.Frame();
        if (has_heroes) {
            client.Command(command::shangzhen_by_skin(600100, 0));
            client.Command(command::shangzhen_by_skin(600200, 1));
        }
        client.Command(command::make_enemy());
        while (client.Frame()) std::this_thread::yield();
        EXPECT_EQ(client.Result().first, has_heroes ? ExitGameType::Win : ExitGameType::Lose);
        EXPECT_EQ(server.GetAction().empty(), false);
        server.Stop();
    }
}

TEST_F(LocalServerThreads, StartsAgainAtOnce) {
    const engine::LogCapture log;  // each thread tells that it is there
    for (int battle = 0; battle < 200; ++battle) {
        server.Init();
        server.SetFrameDelay(30);
        server.Send(ask::TOWER_START_BATTLE, C2S_StartBattle{.room_id = battle});
        const std::vector<S2C_MessageVO> messages = Delivered();
        ASSERT_EQ(messages.size(), 1u);
        ASSERT_EQ(messages[0].GetData<S2C_StartBattleInfo>().battle_room_id, battle);
        server.SetPause(false);
        for (int32_t next = 1; next <= 3;) {
            for (const auto& [frame, codes] : Frames()) ASSERT_EQ(frame, next++);
        }
        server.Stop();
    }
}

}  // namespace
}  // namespace game
