// From the hall into a battle, through it and back, whatever stands in the way.
#include "net/messages/battle.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <gmock/gmock.h>
#include <memory>
#include <mutex>
#include <thread>

#include "app/scripts/script_events.h"
#include "app/states/base_game_state.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/auto_fighter.h"
#include "app/tutorials/story_dialogue_events.h"
#include "base/game_event_manager.h"
#include "base/string_data.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/mode_type.h"
#include "engine/core/text.h"
#include "engine/scene/scene.h"
#include "net/connection_events.h"
#include "net/messages/developer.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "tests/app/road/client_test.h"
#include "tests/support/allocations.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/main_ui.h"
#include "ui/scripts/hosted_screen_ui.h"
#include "ui/settlement/settlement_ui.h"
#include "ui/story/story_dialogue_ui.h"
#include "ui/story/story_next_level_ui.h"
#include "ui/world_boss/pve_new_max_damage_ui.h"

namespace game {
namespace {

using test::GameServer;

// What happens to a request on its way, so many times.
enum class Fate { Answered, Lost, CutOff, Refused, AnsweredTwice, AnsweredLate };
// One row of the tables below: requests with this number meet this fate, as many times as given,
// and later ones are answered as usual.
struct Trouble {
    const char* name;
    int32_t request;
    Fate fate;
    int times;
    bool counts = true;  // the victory
};

// Starts battles, spoils chosen requests on their way and plays until the client is back where it
// belongs. The server's handler notes what it has to do to the connection in cut_ and late_, and
// the waiting loops carry it out through Meddle().
struct BattleRoadTest : ClientTest {
    // The servers outlast the test, so their handler is replaced by one that lets requests
    // through: an empty Trouble has zero times.
    ~BattleRoadTest() override { Spoil({}); }

    // Replaces the handler for the whole server, so a second call ends the trouble of the first.
    // The handler holds its own shares of the state it needs and may still run when the fixture is
    // gone.
    void Spoil(const Trouble& trouble) {
        LocalServer& servers = Servers();
        // Copies of the handler share one counter, so a copied handler doesn't start counting
        // anew.
        const auto left = std::make_shared<std::atomic<int>>(trouble.times);
        servers.Game().AnswerWith(
            [&servers, trouble, left, cut = cut_, late = late_](const GameServer::Message& message) {
                tolvi::ByteBuf bytes(message.content, tolvi::ByteBuf::Content::Borrowed);
                C2S_Message_VO request;
                request.read(bytes);
                Messages messages;
                // The counter goes down only for the chosen request. With times = 1 the first one
                // finds 1 and meets its fate, the second finds 0 and is answered. Fate::Lost has
                // no branch of its own: the messages stay empty, and the service never hears of
                // the request.
                if (request.type != trouble.request || left->fetch_sub(1) <= 0) {
                    messages = servers.Service().Answer(message);
                } else if (trouble.fate == Fate::CutOff) {
                    *cut = true;
                } else if (trouble.fate == Fate::Refused) {
                    // The reply to a request carries its number plus 1'000'000. The service isn't
                    // asked here either, so a refused request has changed nothing on the server.
                    messages = {SayById(request.type + 1'000'000, S2C_Lobby_Error{.error_code = 1})};
                } else if (trouble.fate == Fate::AnsweredTwice) {
                    messages = servers.Service().Answer(message);
                    // The service handles the request twice and doesn't just repeat its reply. So
                    // a reward paid twice on the server would show, too.
                    const Messages again = servers.Service().Answer(message);
                    messages.insert(messages.end(), again.begin(), again.end());
                } else if (trouble.fate == Fate::AnsweredLate) {
                    // The service acts at once and only its answer waits. DeliverLate() sends it
                    // from the test's own loop, hence the lock.
                    const std::lock_guard lock(late->mutex);
                    late->messages = servers.Service().Answer(message);
                }
                return messages;
            });
    }

    // Like a player who only wants to get on.
    bool PlayBattle(const char* mode) { return Fight(mode) && ComeBack(); }
    // Brings the client into a running battle and speeds it up. It returns false when the battle
    // doesn't begin in time, so callers assert on it.
    bool Fight(const char* mode) {
        Servers().Service().rooms.relay.speed = 60;
        StartBattle({mode, 1});
        const auto is_there = [this] {
            // Faults of the start have to take effect while it is awaited: a late answer that
            // nobody delivers would hold it up for good.
            Meddle();
            return CurrentState::Is("GAME_STATE_PLAYING");
        };
        if (!Await(is_there)) return false;
        LocalServerManager::Instance().SetFrameDelay(30);
        BattleStage::Instance().Clear();  // nobody looks, so frames need no time
        return true;
    }
    // Plays on until the client has reached the given state: closes the result when it shows, and
    // makes a move on every fourth frame while connected. The watch is called on each frame and
    // sees things that are gone again by the time this returns.
    bool ComeBack(std::string_view state = "GAME_STATE_MAIN", const std::function<void()>& watch = {}) {
        int frame = 0;
        return Await(
            [&] {
                // Comes before the check of the state, so the last frame is watched as well.
                if (watch) watch();
                if (IsThere(state)) return true;
                Meddle();
                // There is no field before and after a battle, and its result page has a button
                // that shows only at the end.
                const BattleCanvasUI* field = BattleCanvasUI::Instance();
                if (field && field->battleResultUI->btn_close->Visible())
                    TapOn(*field->battleResultUI->btn_close);
                // Frames run ahead of the network, so somebody who doesn't wait would give up too early.
                if (++frame % 4 == 0 && UDPNetManager::Instance().IsConnected()) MakeMove();
                return false;
            },
            120);
    }
    // Until the connection is back, frames take as long as for a player: they would run ahead of it.
    void Meddle() {
        // Belongs into each loop that waits while a trouble is set: it sends late answers and cuts
        // the connection.
        DeliverLate();
        // The exchange takes the mark away, so one cut-off request closes the connection once and
        // not on every frame.
        if (cut_->exchange(false)) Servers().Game().Disconnect();
        if (!UDPNetManager::Instance().IsConnected())
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    // The ways on are there, and what the lobby has told.
    static bool HasResult() {
        const Widget<SettlementUI> result = HallScreens::Held<SettlementUI>();
        return result.Active() && result->battleCleanUI->data_button.Active();
    }
    // As soon as the battle lets him.
    void GiveUp() {
        // Touches the exit on each frame until the battle is no longer the current state, because
        // early touches may come before leaving is possible.
        BattleStage::Instance().Clear();
        EXPECT_TRUE(Await([this] {
            if (!CurrentState::Is("GAME_STATE_PLAYING")) return true;
            TapOn(*BattleCanvasUI::Instance()->battleUI->btn_exit_battle);
            return false;
        }));
    }
    // Taps the place on the screen where the widget's middle is, as a pointer would, rather than
    // calling the button.
    void TapOn(const engine::Component& widget) {
        Tap(engine::Area::Of(widget.Object())->ScreenRect().Center());
    }
    int64_t Silver() const { return Store<UserCurrentDBVO>().resources[0]; }

  private:
    void DeliverLate() {
        // Counts calls, one for each waiting frame. The first 89 calls after an answer was kept
        // return early, and the 90th sends it. While nothing is kept the count stands still,
        // because the first half of the condition already returns.
        constexpr int delay = 90;  // frames
        const std::lock_guard lock(late_->mutex);
        if (late_->messages.empty() || ++late_->frames < delay) return;
        // The exchange empties the store before anything is sent, and setting the count to zero
        // lets the next late answer wait its full time.
        for (const GameServer::Bytes& message : std::exchange(late_->messages, {}))
            Servers().Game().Send(message);
        late_->frames = 0;
    }

    // Set by the server's handler and read by the test, so it is atomic. Both own it, whichever
    // goes first.
    const std::shared_ptr<std::atomic<bool>> cut_ = std::make_shared<std::atomic<bool>>(false);
    struct Late {
        // Guards the two fields below, which the handler and the waiting loop both use.
        std::mutex mutex;
        Messages messages;
        // Calls of DeliverLate() since there has been something to deliver.
        int frames = 0;
    };
    const std::shared_ptr<Late> late_ = std::make_shared<Late>();
};

TEST_F(BattleRoadTest, LeadsBackIntoTheHallAndCountsOnce) {
    // The tower is the measure here: a victory that counts pays 120 silver. The start and the
    // result are spoiled in turn, and the sum has to be right after each row.
    constexpr int32_t start = C2S_MESSAGE_TYPE::TOWER_START_CHALLENGE;
    constexpr int32_t result = C2S_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT;
    const Trouble troubles[] = {
        {"nothing", 0, Fate::Answered, 0},
        {"the start is never answered", start, Fate::Lost, 100, false},
        {"the start is cut off", start, Fate::CutOff, 1},
        {"the start is refused", start, Fate::Refused, 1, false},
        {"the start is answered twice", start, Fate::AnsweredTwice, 1},
        {"the start is answered late", start, Fate::AnsweredLate, 1},
        {"the result is lost once", result, Fate::Lost, 1},
        {"the result is cut off", result, Fate::CutOff, 1},
        {"the result is refused", result, Fate::Refused, 1, false},
        {"the result is answered twice", result, Fate::AnsweredTwice, 1},
        {"the result is answered late", result, Fate::AnsweredLate, 1},
        {"the result is never answered", result, Fate::Lost, 100, false},  // it counts after this test
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    // Rows that cut the connection need the client to notice it, and this timeout decides how soon
    // it does.
    UDPNetManager::Instance().PING_TIMEOUT_TIME = 200;
    for (const Trouble& trouble : troubles) {
        SCOPED_TRACE(trouble.name);
        // Worked out before the battle from what the player has now, so no row depends on the sum
        // of the others. A reward that comes twice would give 240 more and fail.
        const int64_t silver = Silver() + (trouble.counts ? 120 : 0);
        Spoil(trouble);
        ASSERT_TRUE(PlayBattle("tower"));
        EXPECT_TRUE(Settle());
        // The client may be back in the hall before its new balance is, so the sum is awaited and
        // not just compared.
        EXPECT_TRUE(Await([&] { return Silver() == silver; })) << Silver() << " and not " << silver;
        EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
        EXPECT_FALSE(BattleCanvasUI::Instance());
    }
}

// Before it begins: the player reads why, and the next try works.
TEST_F(BattleRoadTest, ABattleThatNobodyPreparesIsTold) {
    // Each row names a request that has to be answered before its battle can begin. The room for
    // gve_room needs two, one to open it and one to start, so it stands here twice.
    const struct {
        const char* mode;
        int32_t request;
    } cases[] = {
        {"tower", C2S_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO},
        {"stone", C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO},
        {"story", C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK},
        {"pve", C2S_MESSAGE_TYPE::WORLD_BOSS_START_MQ_CHECK},
        {"single_prologue", C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK},
        {"jskp", C2S_MESSAGE_TYPE::ZOMBIE_START_MQ_CHECK},
        {"gve_room", C2S_MESSAGE_TYPE::CREATOR_ROOM},
        {"gve_room", C2S_MESSAGE_TYPE::START_BATTLE},
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const auto& prepared : cases) {
        for (const Fate fate : {Fate::Lost, Fate::Refused}) {
            SCOPED_TRACE(engine::Concat(prepared.mode, ' ', prepared.request, ' ', static_cast<int>(fate)));
            // One time only: the next battle in the loop finds a server that answers.
            Spoil({"", prepared.request, fate, 1});
            StartBattle({prepared.mode, 1});
            EXPECT_TRUE(Await([] { return !Message().empty(); }));
            // The text of a refusal comes from the error that the server sent, so only the
            // client's own message for silence is compared.
            if (fate == Fate::Lost) {
                EXPECT_EQ(Message(), "战斗无法开始，请重试");
            }
            EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
            // Closing the message matters for the next round as well, which would otherwise take
            // the old one for its own.
            Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        }
    }
    // After sixteen failed starts a battle can still be fought to its end.
    EXPECT_TRUE(PlayBattle("tower"));
}

// Either it begins all the same, once, or the player reads in the hall why it doesn't.
TEST_F(BattleRoadTest, WhateverHappensToAStartLeadsOn) {
    constexpr int32_t floor = C2S_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO;
    constexpr int32_t room = C2S_MESSAGE_TYPE::START_BATTLE;
    constexpr int32_t players = C2S_MESSAGE_TYPE::READY_FINISH;
    // The last field says which of the two endings is right: the battle runs, or there is a
    // message. Answers that come twice or late still begin it, while a cut-off start doesn't.
    const struct {
        const char* mode;
        Trouble trouble;
        bool begins;
    } cases[] = {
        {"tower", {"its floor is cut off", floor, Fate::CutOff, 1}, false},
        {"tower", {"its floor is told twice", floor, Fate::AnsweredTwice, 1}, true},
        {"tower", {"its floor is told late", floor, Fate::AnsweredLate, 1}, true},
        {"gve_room", {"it is cut off", room, Fate::CutOff, 1}, false},
        {"gve_room", {"it begins twice", room, Fate::AnsweredTwice, 1}, true},
        {"gve_room", {"it begins late", room, Fate::AnsweredLate, 1}, true},
        {"gve_room", {"its players never come", players, Fate::Lost, 100}, false},
        {"gve_room", {"its players come twice", players, Fate::AnsweredTwice, 1}, true},
        {"gve_room", {"its players come late", players, Fate::AnsweredLate, 1}, true},
    };
    Start();
    ASSERT_EQ(Play(), "");
    UDPNetManager::Instance().PING_TIMEOUT_TIME = 200;
    for (const auto& start : cases) {
        SCOPED_TRACE(start.trouble.name);
        ASSERT_TRUE(Settle());
        Spoil(start.trouble);
        StartBattle({start.mode, 1});
        // Ends at whichever comes first. Meddle() has to run here, or the late rows would wait for
        // an answer that stays in its store.
        ASSERT_TRUE(Await([&] {
            Meddle();
            return CurrentState::Is("GAME_STATE_PLAYING") || !Message().empty();
        }));
        // A battle that began must have no message, and one that didn't must have one. Both are
        // checked by this line.
        EXPECT_EQ(Message().empty(), start.begins) << Message();
        if (start.begins) {
            // The mode is read here and captured by copy, before the work is handed over to the
            // battle. Ending it in defeat saves playing it through.
            RunInBattle([mode = BattleUserDBManager::Instance().userDB.current_game_mode] {
                BattleData::Of(mode)->Gameover(false);
            });
        }
        ASSERT_TRUE(ComeBack());
        while (!Message().empty()) Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
    }
}

// What is lost with a connection is said again on the next one.
TEST_F(BattleRoadTest, EveryModeGetsOverALostConnection) {
    // Each row cuts the connection at a request that its mode sends. The battle has to go on to
    // the hall regardless, which needs the client to connect again and repeat what was lost.
    const struct {
        const char* mode;
        int32_t request;
    } modes[] = {
        {"stone", C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_RESULT},
        {"story", C2S_MESSAGE_TYPE::STORY_START_CHALLENGE},
        {"pve", C2S_MESSAGE_TYPE::WORLD_BOSS_START_CHALLENGE},
        {"single_prologue", C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE},
        {"jskp", C2S_MESSAGE_TYPE::ZOMBIE_CHALLENGE_RESULT},
    };
    Start();
    ASSERT_EQ(Play(), "");
    UDPNetManager::Instance().PING_TIMEOUT_TIME = 200;
    for (const auto& mode : modes) {
        SCOPED_TRACE(mode.mode);
        ASSERT_TRUE(Settle());
        // Only the first request is cut off, so the repeated one gets through.
        Spoil({"", mode.request, Fate::CutOff, 1});
        ASSERT_TRUE(PlayBattle(mode.mode));
        EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
    }
}

// They come back to where their levels are, the story only when the player wants no other one.
TEST_F(BattleRoadTest, StoryAndBossesLeadBackToTheirLevels) {
    const struct {
        const char* mode;
        const char* state;
        int64_t silver;  // at least: bosses pay by damage
    } modes[] = {{"story", "GAME_STATE_STORY_PREPAER", 200}, {"pve", "GAME_STATE_WORLD_BOSS_PREPAER", 300}};
    Start();
    ASSERT_EQ(Play(), "");
    for (const auto& mode : modes) {
        SCOPED_TRACE(mode.mode);
        ASSERT_TRUE(Settle());
        int64_t silver = Silver();
        ASSERT_TRUE(Fight(mode.mode));
        ASSERT_TRUE(ComeBack(mode.state));
        EXPECT_TRUE(Await([&] { return Silver() >= silver + mode.silver; })) << Silver() - silver;
        // Taken again after the victory was paid, since the battle that follows is abandoned and
        // must pay nothing.
        silver = Silver();

        // There the next one begins. Who leaves it comes back, too.
        const auto start = [] { return HallScreens::Held<HostedScreenUI>()->start_button; };
        ASSERT_TRUE(Await([&] { return start()->Visible(); }));
        TapOn(*start());
        ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
        GiveUp();
        ASSERT_TRUE(ComeBack(mode.state));
        // Whoever gives up has exactly as much as before, neither a reward nor a loss.
        EXPECT_EQ(Silver(), silver);
        ASSERT_TRUE(ComeBack());
    }
    // Winning level 1 marks it as passed and opens level 2, even though the attempt after it was
    // given up.
    EXPECT_TRUE(StoryDBManager::Instance().StoryIsPassLevel(1));
    EXPECT_TRUE(StoryDBManager::Instance().StoryIsOpenLevel(2));
}

TEST_F(BattleRoadTest, CitiesAreChosenWhereTheirBattlesLeadBack) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    // Goes straight to the state by its event and leaves out the way through the hall.
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_JSKP_PREPAER");
    const auto start = [] { return HallScreens::Held<HostedScreenUI>()->start_button; };
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_JSKP_PREPAER") && start()->Visible(); }));
    TapOn(*start());
    // The hud alone may be there before the battle moves. An index above 0 shows that its frames
    // have begun to run.
    const auto is_fighting = [] { return BattleHud::Current() && TimeUtils::GetCurrentTimeIndex() > 0; };
    ASSERT_TRUE(Await(is_fighting));
    RunInBattle([] { BattleData::Of(GameMode::jskp)->QuitGame(); });
    EXPECT_TRUE(ComeBack("GAME_STATE_JSKP_PREPAER"));
}

// Nothing moves until he takes one of them or leaves, whatever else he does.
TEST_F(BattleRoadTest, ABattleForCitiesWaitsForWhoeverDrawsHeroes) {
    Start();
    ASSERT_EQ(Play(), "");
    // Asks the local server itself, because a battle that only looks still could go on behind the
    // cards.
    const auto is_waiting = [] { return LocalServerManager::Instance().IsPause(); };
    for (const bool takes_one : {true, false}) {
        SCOPED_TRACE(takes_one);
        ASSERT_TRUE(Settle());
        constexpr int32_t hero = 603800;  // besides those of the level
        S2C_MeZombieStartMqCheck& prepared = BattleReadyManager::Instance().jskp_battle_info;
        // Emptied first, so that a battle_level other than 0 can only come from the new answer and
        // not from the round before.
        prepared = {};
        StartBattle({"jskp", 1});
        ASSERT_TRUE(Await([&] { return prepared.battle_level != 0; }));
        // The hero is added between the server's answer and the moment the battle uses it.
        // Earlier, the answer would overwrite it.
        prepared.hero_infos[hero] = {.id = hero, .level = 1};
        prepared.season_heroes.push_back(hero);
        // Waits until the player has heroes on the field, because the hud is used without a check
        // right after.
        ASSERT_TRUE(Await([] { return OwnPlayer::Vo() && OwnPlayer::Vo()->heroInBattleSMID.Count() > 0; }));
        const BattleHud& hud = *BattleHud::Current();
        TapOn(*hud.shopRefreshButton);
        ASSERT_TRUE(Await([&] { return hud.shop_new_ui->cards_gob.Active() && is_waiting(); }));
        // A command sent during the choice must not set the battle going again.
        SendCommand({static_cast<int32_t>(FrameSyncActionType::population_level_up)});
        EXPECT_TRUE(is_waiting());
        if (takes_one) {
            // Taking a card ends the pause at once, which is why the next check doesn't wait. The
            // hero itself comes with a later frame.
            TapOn(*hud.shop_new_ui->shopItems[0]);
            EXPECT_FALSE(is_waiting());
            EXPECT_TRUE(Await([&] { return OwnPlayer::Vo()->hero_backpack.Contains(hero); }));
        }
        // In the second round the battle is still paused here, and leaving has to work from there,
        // too.
        SendCommand({static_cast<int32_t>(FrameSyncActionType::quit_game)});
        EXPECT_TRUE(ComeBack());
    }
}

TEST_F(BattleRoadTest, OnlyANewBestAgainstTheBossIsTold) {
    // Bosses have a canvas of their own, which is gone once the battle is over, hence the check
    // for null.
    const auto is_told = [] {
        const auto* canvas = PveBattleSceneCanvasUI::Instance();
        return canvas && canvas->pveNewMaxDamageUI.Active();
    };
    Start();
    ASSERT_EQ(Play(), "");
    BattleReadyManager& ready = BattleReadyManager::Instance();
    for (const bool is_best : {true, false}) {
        SCOPED_TRACE(is_best);
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(Fight("pve"));
        bool was_told = false;
        // The window closes again before the way back ends, so every frame is looked at and one
        // sighting is enough.
        ASSERT_TRUE(ComeBack("GAME_STATE_WORLD_BOSS_PREPAER", [&] { was_told |= is_told(); }));
        EXPECT_EQ(was_told, is_best);
        EXPECT_GT(ready.pve_current_day_max_damage, 0);
        // A best of a thousand times the damage just done can't be beaten by the next battle, so
        // in the second round nothing may be told.
        ready.SaveBossDamage(ready.pve_current_day_max_damage * 1000, Store<UserCurrentDBVO>().session_id);
        ASSERT_TRUE(ComeBack());
    }
}

TEST_F(BattleRoadTest, NoblePlayersSkipBattlesOfTheStory) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    // Raises the player's rank by a message for developers. The battle starts only after the
    // client knows that skipping is allowed.
    Server::Send(C2S_MESSAGE_TYPE::ADD_VIP_LEVEL);
    ASSERT_TRUE(Await([] { return StoryDBManager::Instance().IsCanPassFight(); }));
    StartBattle({"story", 1});
    // Gives an empty widget while there is no field, so the callers check it before they look
    // inside.
    const auto skip = [] {
        const BattleCanvasUI* field = BattleCanvasUI::Instance();
        return field ? field->battleUI->btn_skip_battle : Widget<Button>();
    };
    // While somebody speaks it can't be touched.
    ASSERT_TRUE(Await([&] {
        if (CurrentState::Is("GAME_STATE_PLAYING")) MakeMove();
        // Being visible isn't enough: something may lie over the button and catch the tap, so it
        // has to be reached as well.
        return skip() && skip()->Visible() && IsReached(skip()->Object());
    }));
    TapOn(*skip());
    // The cover shows at once after the tap, before the result of the skipped battle is there.
    EXPECT_TRUE(BattleCanvasUI::Instance()->obj_loading.Active());
    EXPECT_TRUE(ComeBack("GAME_STATE_STORY_PREPAER"));
}

// Modes of rooms, fought alone.
TEST_F(BattleRoadTest, PracticeLeadsBackIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    for (const char* mode : {"endless", "bsyz"}) {
        SCOPED_TRACE(mode);
        ASSERT_TRUE(Settle());
        EXPECT_TRUE(PlayBattle(mode));
    }

    // Who watches an old battle again sees it at double speed.
    ASSERT_TRUE(Settle());
    BattleReadyManager& ready = BattleReadyManager::Instance();
    // These values and the replay data below stand in for what the lobby would have told of the
    // old battle. They have to be there before the start is sent.
    ready.SetStoryBossData(3, 7);
    ready.gve_replay_data = {.battle_level = 3, .players = {{.player = {.session_id = 1}}}, .sites = {1}};
    // The local server is set up by hand, since this start doesn't go through StartBattle().
    LocalServerManager::Instance().Init();
    LocalServerManager::Instance().SendById(C2S_MESSAGE_TYPE::REPLAY_START_BATTLE, C2S_StartBattle());
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_EQ(BattleUserDBManager::Instance().game_speed, 2);
    // A replay isn't played to its end here: the event asks for the result right away.
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

// They are fought on a server, which the lobby hears the result from.
TEST_F(BattleRoadTest, RoomsLeadBackIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    for (const char* mode :
         {"gve_room", "mgve_room", "endless_room", "bsyz_room", "pvp_room", "pvp_rank", "pvp_team_room"}) {
        SCOPED_TRACE(mode);
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(Fight(mode));
        // A room is fought on a server, so its address is known during the battle. It has to be
        // empty again afterwards, or the next battle could take it for its own.
        EXPECT_FALSE(Game::Instance()->battle_server_ip_address.empty());
        bool has_result = false;
        // ComeBack() closes the result itself, so afterwards there would be nothing left to see.
        // The watch remembers that it was there.
        ASSERT_TRUE(ComeBack("GAME_STATE_MAIN", [&] { has_result |= HasResult(); }));
        EXPECT_TRUE(has_result);
        EXPECT_TRUE(Game::Instance()->battle_server_ip_address.empty());
    }
}

// Stands in for a room, or for where one opens.
class Place final : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    // RegisterState can't be called from outside the state machine. Door makes its name public,
    // and the pointer taken through it still belongs to StateMachine, so it can be used on the
    // game, which is one.
    static void Make(const char* name) {
        struct Door : tolvi::StateMachine {
            using StateMachine::RegisterState;
        };
        Game& game = *Game::Instance();
        (game.*&Door::RegisterState)(std::make_unique<Place>(name, game));
    }

  protected:
    // Entering the state without exactly one piece of data fails the test, so it also checks that
    // the record is passed on.
    void InitWith(const tolvi::StateData& data) override { EXPECT_EQ(data.Count(), 1); }  // the room's record
};

// Who stays in his room fights on from there. When nobody tells of it, he looks for another.
TEST_F(BattleRoadTest, RoomsAreOpenAfterTheirBattles) {
    // The column is_told decides whether the question about the room is answered. The same battle
    // then leads to its room or to the place where one is looked for.
    const struct {
        const char* battle;
        GameMode mode;
        bool is_told;
        const char* place;
    } rooms[] = {
        {"gve_room", GameMode::gve, true, "GAME_STATE_GVE_PREPAER"},
        {"gve_room", GameMode::gve, false, "GAME_STATE_GVE_CREATROOM"},
        {"mgve_room", GameMode::mgve, true, "GAME_STATE_MGVE_PREPAER"},
        {"endless_room", GameMode::endless, true, "GAME_STATE_ENDLESS_PREPARE"},
        {"pvp_room", GameMode::pvp_1v1, true, "GAME_STATE_PVP_PREPAER"},
        {"pvp_room", GameMode::pvp_1v1, false, "GAME_STATE_RANK_PVP_PREPAER"},
    };
    Start();
    ASSERT_EQ(Play(), "");
    for (const auto& room : rooms) Place::Make(room.place);
    // In the hall frames take as long as for a player: they would run ahead of the server's answer.
    const auto wait_for_server = [] {
        // During the battle itself there is no pause, so only the way back takes real time.
        if (!BattleCanvasUI::Instance()) std::this_thread::sleep_for(std::chrono::milliseconds(16));
    };
    for (const auto& room : rooms) {
        SCOPED_TRACE(room.place);
        ASSERT_TRUE(Settle());
        // Zero times lets the first question through, while a hundred outlast every repetition.
        Spoil({"", C2S_MESSAGE_TYPE::OBTAIN_ROOM_INFO, Fate::Lost, room.is_told ? 0 : 100});
        ASSERT_TRUE(Fight(room.battle));
        // A defeat ends the battle at once. The test cares about the way back, not about who wins.
        RunInBattle([&] { BattleData::Of(room.mode)->Gameover(false); });
        ASSERT_TRUE(ComeBack(room.place, wait_for_server)) << CurrentState::Name();
        Game::Instance()->SetState("GAME_STATE_MAIN");
        ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    }
}

// A room for two in which somebody is left alone is no place to fight from.
TEST_F(BattleRoadTest, WhoHasLostHisPartnerChoosesAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    // The room exists as a state, so going there by mistake would be possible. ComeBack() below
    // waits for the hall instead.
    Place::Make("GAME_STATE_PVP_2V2_PREPAER");
    ASSERT_TRUE(Settle());
    auto opened = EModType::None;
    // Kept in a variable because Ignore() needs the same callback that Listen() got. It writes to
    // opened, which has to live until then.
    const engine::Callback<void(int32_t, int32_t)> listen = [&](int32_t, int32_t mode) {
        opened = static_cast<EModType>(mode);
    };
    EVENT_DEFINE::YVK_OPEN_UI.Listen(listen);
    ASSERT_TRUE(Fight("pvp_team_room"));
    RunInBattle([] { BattleData::Of(GameMode::pvp_nvn)->Gameover(false); });
    EXPECT_TRUE(ComeBack());
    EVENT_DEFINE::YVK_OPEN_UI.Ignore(listen);
    // Being back in the hall is not all: the window for duels of two has been opened there for a
    // new choice.
    EXPECT_EQ(opened, EModType::PVP2V2);
}

TEST_F(BattleRoadTest, AVictoryInARoomCountsOnce) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int64_t silver = Silver();
    // The service is asked for the result twice, so both the server and the client have the chance
    // to count it again.
    Spoil({"the result is told twice", C2S_MESSAGE_TYPE::GET_BATTLE_RESULT, Fate::AnsweredTwice, 1});
    ASSERT_TRUE(Fight("gve_room"));
    RunInBattle([] { BattleData::Of(GameMode::gve)->Gameover(true); });
    ASSERT_TRUE(ComeBack());
    EXPECT_TRUE(Settle());
    // The reward of one victory is 200. Counted twice, it would be 400.
    EXPECT_EQ(Silver(), silver + 200);
}

// A result that this client can't read as it is meant: it says so, and shows what there is.
TEST_F(BattleRoadTest, AStrangeResultIsShownAllTheSame) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Fight("gve_room"));
    GiveUp();
    // Made up by the test and sent without being asked for: six players and a client version of 1
    // for a battle that was left.
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::GET_BATTLE_RESULT,
                              {.players = {1, 2, 3, 4, 5, 6}, .game_params = {.client_version = {1}}}));
    ASSERT_TRUE(Await([] { return HasResult(); }));
    EXPECT_EQ(Message(), tolvi::StringData::Instance().GetString("SYSTEM_TIPS_453"));
    // Raised directly and not tapped, as the message from above is still open. The details must
    // open even for this result.
    HallScreens::Held<SettlementUI>()->battleCleanUI->data_button->clicked.Raise();
    EXPECT_TRUE(HallScreens::Held<SettlementUI>()->result.Active());
}

// Client and server draw the same event from the number of a battle.
TEST_F(BattleRoadTest, EventsOfRankedDuelsChangeTheField) {
    // The event of a ranked duel decides its mode and its level, and both are compared with what
    // the client has drawn for itself.
    const struct {
        int32_t event;
        GameMode mode;
        int32_t level;
    } cases[] = {{4, GameMode::angle_and_demon, 20}, {6, GameMode::pvp_1v1_rank, 22}};
    Start();
    ASSERT_EQ(Play(), "");
    for (const auto& duel : cases) {
        SCOPED_TRACE(duel.event);
        ASSERT_TRUE(Settle());
        // Uses up seeds until one leaves event - 1 when divided by 7: 3 for event 4, 5 for event
        // 6. The call itself moves on, so the loop needs no body, and the battle takes its number
        // after the one found here.
        while (Servers().Service().rooms.NextSeed() % 7 != duel.event - 1) {
        }
        ASSERT_TRUE(Fight("pvp_rank"));
        const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
        EXPECT_EQ(battle.current_game_mode, duel.mode);
        EXPECT_EQ(battle.battle_level, duel.level);
        EXPECT_TRUE(ComeBack());
    }
}

// Whoever leaves is the quickest way through.
TEST_F(BattleRoadTest, WhateverHappensToARoomLeadsBack) {
    // A room is spoiled at its beginning, in the middle, on leaving and at its result. In each
    // case the player has to end up in the hall with no battle left over.
    constexpr int32_t ready = C2S_MESSAGE_TYPE::READY_FINISH;
    constexpr int32_t leave = C2S_MESSAGE_TYPE::QUIT_GAME;
    constexpr int32_t result = C2S_MESSAGE_TYPE::GET_BATTLE_RESULT;
    constexpr int32_t command = C2S_MESSAGE_TYPE::FRAME_VERIFY;
    const Trouble troubles[] = {
        {"its players are cut off", ready, Fate::CutOff, 1},
        {"it is cut off", command, Fate::CutOff, 1},
        {"its end is lost", leave, Fate::Lost, 1},
        {"its end is cut off", leave, Fate::CutOff, 1},
        {"its result is lost once", result, Fate::Lost, 1},
        {"its result is never told", result, Fate::Lost, 100},
        {"its result is cut off", result, Fate::CutOff, 1},
        {"its result is refused", result, Fate::Refused, 100},
        {"its result is told late", result, Fate::AnsweredLate, 1},
    };
    Start();
    ASSERT_EQ(Play(), "");
    UDPNetManager::Instance().PING_TIMEOUT_TIME = 200;
    for (const Trouble& trouble : troubles) {
        SCOPED_TRACE(trouble.name);
        ASSERT_TRUE(Settle());
        Spoil(trouble);
        ASSERT_TRUE(Fight("gve_room"));
        // Two seconds of battle have to pass first, counted in its frames, so there are commands
        // on their way which the second row can cut off.
        const int32_t begun = TimeUtils::GetCurrentTimeIndex();
        ASSERT_TRUE(Await([&] {
            // The connection may be gone already, and without this call it would not be cut at all
            // while waiting.
            Meddle();
            return TimeUtils::GetCurrentTimeIndex() > begun + 2 * BATTLE_DEFINE::FRAME_RATE;
        }));
        GiveUp();
        ASSERT_TRUE(ComeBack());
        // Mode and field are both checked, because a player in the hall could still be held by a
        // battle that was not cleared away.
        EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
        EXPECT_FALSE(BattleCanvasUI::Instance());
    }
}

// The server has ended a battle that goes on here, or seen another one.
TEST_F(BattleRoadTest, WhoFightsOnAloneIsTold) {
    // Hands the message to the client as if it had come from a server, since nothing makes the
    // real one send it during a practice battle.
    const auto push = [](int32_t reply) {
        S2C_MessageVO message;
        message.type = reply;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    };
    // Looked up through the canvas on each call, because the second battle has a canvas of its
    // own.
    const auto dialog = [] { return BattleCanvasUI::Instance()->syncErrorUI; };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"endless", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    push(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY);
    ASSERT_TRUE(Await([&] { return dialog()->Visible(); }));
    TapOn(*dialog()->close_button);
    // The way back has to be finished before the second battle begins, or the dialog of the first
    // could be taken for the new one.
    ASSERT_TRUE(ComeBack());
    ASSERT_TRUE(Settle());

    StartBattle({"endless", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    push(S2C_MESSAGE_TYPE::RELOAD_GVE_ROOM_DATA);
    ASSERT_TRUE(Await([&] { return dialog()->Visible(); }));
    EXPECT_EQ(dialog()->desc_text->Value(), "战斗数据与服务器不一致，游戏将重新启动");
    // Reads the mark and clears it in one step. The game is shared, and the restart which the
    // message speaks of must not reach into what follows.
    EXPECT_TRUE(std::exchange(Game::Instance()->battle_data_exception, false));
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

// Its people speak before the battle, and when it's won. The next level begins on the same field, and whoever
// is tired of it there leaves without a result.
TEST_F(BattleRoadTest, TheStoryGoesOnOnTheSameField) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"story", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    LocalServerManager::Instance().SetFrameDelay(30);
    // Collects the names of the steps as they start. Only their presence is checked later, not
    // their order.
    std::vector<std::string> steps;
    const engine::Callback<void(std::string)> listen = [&](const std::string& step) {
        steps.push_back(step);
    };
    EVENT_DEFINE::STORYDIALOGUE_STEP_START.Listen(listen);
    const auto next = [] {
        const auto* canvas = StoryBattleSceneCanvasUI::Instance();
        return canvas ? canvas->storyNextLevelUI->button_next : Widget<Button>();
    };
    // Stops at the settlement and not in the hall, because the next level is chosen while the
    // field still stands.
    ASSERT_TRUE(ComeBack("GAME_STATE_STORY_SETTLEMENT"));
    // The callback refers to local variables, so it is taken off again as soon as the steps have
    // been collected.
    EVENT_DEFINE::STORYDIALOGUE_STEP_START.Ignore(listen);
    for (const char* step : {"1_fog", "1_won", "1_dawn"}) EXPECT_THAT(steps, testing::Contains(step));
    EXPECT_FALSE(BattleCanvasUI::Instance()->storyDialogueUI.Active());
    ASSERT_TRUE(Await([&] { return next() && next()->Visible(); }));
    // The next level opens with the server's answer, which may come after the button is there.
    ASSERT_TRUE(Await([] { return StoryDBManager::Instance().StoryIsOpenLevel(2); }));
    // Only the address is kept. If it is the same after the next start, the field was used again
    // and not built anew.
    const SceneObject* field = &BattleCanvasUI::Instance()->Object();
    TapOn(*next());
    // The state was the settlement a moment ago, so this can only be the new battle.
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_EQ(field, &BattleCanvasUI::Instance()->Object());
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.battle_level, 2);
    // The field was not rebuilt, yet the new level must have brought its own heroes.
    EXPECT_TRUE(Await([] { return OwnPlayer::Vo() && OwnPlayer::Vo()->heroInBattleSMID.Count() > 0; }));
    GiveUp();
    EXPECT_TRUE(ComeBack("GAME_STATE_STORY_PREPAER"));
}

// The connection has given up while a battle went on that needs none: the player comes back to the lobby.
TEST_F(BattleRoadTest, ALostLobbyIsFoundAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int64_t silver = Silver();
    StartBattle({"tower", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    // Closing the connection and raising the error together put the client where it is after it
    // has given up trying.
    UDPNetManager::Instance().CloseConnect();
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Raise("nobody answers");
    EXPECT_TRUE(Await([] { return UDPNetManager::Instance().IsConnected(); }));
    // Sped up only now, so the battle can't be over before the connection is back.
    LocalServerManager::Instance().SetFrameDelay(30);
    ASSERT_TRUE(ComeBack());
    // The result is sent on the new connection, and the victory pays its 120 as if nothing had
    // happened.
    EXPECT_TRUE(Await([&] { return Silver() == silver + 120; }));
}

// The player reads why, in the hall, and the next try works.
TEST_F(BattleRoadTest, WhatIsMissingIsTold) {
    // Two rows take away a file that a battle needs. The last asks for a level that doesn't exist
    // and so gets another message.
    const struct {
        const char* file;
        int32_t level;
        const char* message;
    } cases[] = {
        {"battle_spawns", 1, "战斗数据加载失败，请重试"},
        {"map/m1", 1, "战斗数据加载失败，请重试"},
        {"nothing", 999, "这场战斗还没有开放"},
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const auto& missing : cases) {
        SCOPED_TRACE(missing.file);
        // Files fetched before would be taken from the cache, and the missing one would go
        // unnoticed.
        tolvi::DownLoadManager::Instance().ClearAllDownloadCache();
        Servers().Http().Spoil(missing.file, [](test::HttpServer::Reply& reply) { reply = {.status = 404}; });
        StartBattle({"tower", missing.level});
        EXPECT_TRUE(Await([] { return !Message().empty(); }));
        EXPECT_EQ(Message(), missing.message);
        EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
        // The files are whole again before the next row, which should fail for its own reason
        // only.
        Servers().Http().Mend();
        Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
    }
    EXPECT_TRUE(PlayBattle("tower"));
}

// The room that the player could come back to is gone, and he hears of it while there is no hall.
TEST_F(BattleRoadTest, AClosedRoomLeadsIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Fight("tower"));
    // Stops at the settlement, where there is no hall yet that could receive the news.
    ASSERT_TRUE(ComeBack("GAME_STATE_TOWER_SETTLEMENT"));
    // Sent by the server of its own accord: the client has to leave for the hall without a touch.
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR));
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    EXPECT_TRUE(Settle());
    EXPECT_FALSE(BattleCanvasUI::Instance());
}

// Its scene stands, and then nobody comes.
TEST_F(BattleRoadTest, ABattleThatCannotBeginLeadsBack) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    // A reference to the function that the local server calls for a battle. Its value is copied,
    // so it can be put back.
    auto& prepared = LocalServerManager::Instance().prepared_battle;
    const auto working = prepared;
    StartBattle({"tower", 1});
    // Exchanged only once the scene is being entered. Before that, the battle would fail at an
    // earlier point than the one meant here.
    ASSERT_TRUE(Await([] { return Game::Instance()->scenes.IsEnteringBattle(); }));
    prepared = []() -> PreparedBattle { throw std::runtime_error("no player"); };
    EXPECT_TRUE(Await([] { return !Message().empty(); }));
    // Put back before the checks, as the battle at the end needs it.
    prepared = working;
    EXPECT_EQ(Message(), "战斗无法开始，请重试");
    EXPECT_TRUE(Settle());
    Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
    EXPECT_TRUE(PlayBattle("tower"));
}

// Counts the objects with all that hangs below them: a root with two childless children makes 3.
int CountObjects(std::span<SceneObject* const> objects) {
    int count = 0;
    for (const SceneObject* object : objects) count += 1 + CountObjects(object->Children());
    return count;
}

TEST_F(BattleRoadTest, LeavesNothingBehind) {
    const auto count = [&] {
        // On Linux this folder has one entry for each thread of the process.
        const std::filesystem::directory_iterator threads("/proc/self/task");
        // Named numbers, so that a failed comparison shows which of them has grown.
        return std::map<std::string, int64_t>{
            {"threads", std::distance(begin(threads), end(threads))},
            {"objects of the hall", CountObjects(runtime.FindScene("main")->Roots())},
            {"objects that stay", CountObjects(runtime.KeptScene().Roots())},
            {"handled messages", UDPNetManager::Instance().HandledTypes()},
            {"heard events", tolvi::GameEventManager::Instance().HeardEvents()}};
    };
    constexpr int battles = 6, first = 3;  // what is kept for the next one is there by then
    constexpr size_t most = 30'000;        // bytes a battle, with what this test remembers of it
    // Without levels, each of which would open more of the hall. Other tests need them.
    struct WithoutLevels {
        // Gives the levels back even when an assertion leaves the test early, since the players
        // belong to servers that other tests use.
        ~WithoutLevels() { players.BeginWith(players.Start(), levels); }

        Players& players;
        // Read when the object is made, and so before the call below starts the players without
        // them.
        const std::vector<PlayerLevel> levels = players.Levels();
    } const without_levels{Servers().GetPlayers()};
    without_levels.players.BeginWith(without_levels.players.Start());
    Start();
    ASSERT_EQ(Play(), "");
    std::map<std::string, int64_t> before;
    size_t held = 0;
    for (int battle = 1; battle <= battles; ++battle) {
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(PlayBattle("stone"));
        ASSERT_TRUE(Settle());
        // The numbers after the third battle are the measure, and three more follow. What is made
        // once and then kept is not counted as left behind.
        if (battle == first) {
            before = count();
            held = test::HeldMemory();
        }
    }
    // The outcome of the wait is not used, because the comparison after it names the difference.
    Await([&] { return count() == before; }, 5);  // threads take a moment to end
    EXPECT_EQ(count(), before);
    // Three battles lie between the two measurements, so at most 90'000 bytes may have been added.
    EXPECT_LT(test::HeldMemory(), held + (battles - first) * most);
}

// Start, the banner and the result: all of it without a pointer.
TEST_F(BattleRoadTest, EnterLeadsThroughABattle) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"tower", 1});
    const auto start = [] {
        const BattleCanvasUI* field = BattleCanvasUI::Instance();
        return field ? field->battleUI->btn_start_battle : Widget<Button>();
    };
    const auto result = [] { return HallScreens::Held<SettlementUI>().Active(); };
    // Strikes Enter on each frame until the condition holds. It is asked first, so that no stroke
    // goes to whatever comes next.
    const auto strike_until = [&](const std::function<bool()>& done) {
        return Await([&] {
            if (!done()) Strike(engine::Key::Enter);
            return done();
        });
    };
    ASSERT_TRUE(Await([&] { return start() && start()->Visible(); }));
    ASSERT_TRUE(strike_until([&] { return !start()->Visible(); }));
    // Set after the start, so the battle that is now running is quick while the strokes go on.
    LocalServerManager::Instance().SetFrameDelay(30);
    ASSERT_TRUE(strike_until(result));
    // The same key closes the result, too, and the screen has to be gone by then.
    EXPECT_TRUE(strike_until([&] { return !result(); }));
}

TEST_F(BattleRoadTest, TheSameBattleCanBeFoughtAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    // Empty until the result is shown, so the loop below can ask for it during the battle.
    const auto again = [] {
        const Widget<SettlementUI> result = HallScreens::Held<SettlementUI>();
        return result.Active() ? result->battleCleanUI->btn_again : Widget<Button>();
    };
    for (const char* mode : {"tower", "stone", "single_prologue"}) {
        SCOPED_TRACE(mode);
        StartBattle({mode, 1});
        // The first round ends with the button for another try, the second with the way back into
        // the hall.
        for (int round = 1; round <= 2; ++round) {
            ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
            // Fighting again means the same level, not the next one.
            EXPECT_EQ(BattleUserDBManager::Instance().userDB.battle_level, 1);
            // Has to be done in both rounds, because the second one is a new battle.
            LocalServerManager::Instance().SetFrameDelay(30);
            BattleStage::Instance().Clear();
            ASSERT_TRUE(Await(
                [&] {
                    if (CurrentState::Is("GAME_STATE_PLAYING")) MakeMove();
                    return again() && again()->Visible();
                },
                120));
            if (round == 1) TapOn(*again());
        }
        ASSERT_TRUE(ComeBack());
    }
}

TEST_F(BattleRoadTest, HeroesAreDrawnAndBoughtByHand) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    TapOn(*MainSceneCanvasUI::Instance()->mainUI->start_button);
    ASSERT_TRUE(Await([] {
        // The hud is there before the battle has caught up with its frames. Only in the normal
        // state is a draw by hand tried.
        return BattleHud::Current() && BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL;
    }));
    const BattleHud& hud = *BattleHud::Current();
    TapOn(*hud.shopRefreshButton);
    ASSERT_TRUE(Await([&] { return hud.shop_new_ui->cards_gob.Active(); }));
    // Remembered before the tap, as the card may be gone afterwards. The first place in the
    // backpack must then hold this very hero.
    const int32_t offered = hud.shop_new_ui->shopItems[0]->face->Skin();
    TapOn(*hud.shop_new_ui->shopItems[0]);
    EXPECT_TRUE(Await([&] { return OwnPlayer::Vo()->hero_backpack[0] == offered; }));
    SendCommand({static_cast<int32_t>(FrameSyncActionType::quit_game)});  // its button comes later
    EXPECT_TRUE(ComeBack());
    // The hud goes with its battle, so nothing in the hall can still use it.
    EXPECT_FALSE(BattleHud::Current());
}

}  // namespace
}  // namespace game
