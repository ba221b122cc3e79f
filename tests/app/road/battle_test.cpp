// From the hall into a battle, through it and back, whatever stands in the way.
#include <atomic>
#include <memory>

#include "app/trials/auto_fighter.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "net/messages/tower.h"
#include "tests/app/road/client_test.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/main_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

using test::GameServer;

// What happens to a request on its way, so many times.
enum class Fate { Answered, Lost, CutOff, Refused, AnsweredTwice };
struct Trouble {
    const char* name;
    int32_t request;
    Fate fate;
    int times;
    bool counts = true;  // the victory
};

struct BattleRoadTest : ClientTest {
    ~BattleRoadTest() override { Spoil({}); }

    void Spoil(const Trouble& trouble) {
        LocalServer& servers = Servers();
        const auto left = std::make_shared<std::atomic<int>>(trouble.times);
        servers.Game().AnswerWith([&servers, trouble, left, cut = cut_](const GameServer::Message& message) {
            tolvi::ByteBuf bytes(message.content, tolvi::ByteBuf::Content::Borrowed);
            C2S_Message_VO request;
            request.read(bytes);
            Messages messages;
            if (request.type != trouble.request || left->fetch_sub(1) <= 0) {
                messages = servers.Service().Answer(message);
            } else if (trouble.fate == Fate::CutOff) {
                *cut = true;
            } else if (trouble.fate == Fate::Refused) {
                messages = {SayById(request.type + 1'000'000, S2C_Lobby_Error{.error_code = 1})};
            } else if (trouble.fate == Fate::AnsweredTwice) {
                messages = servers.Service().Answer(message);
                const Messages again = servers.Service().Answer(message);
                messages.insert(messages.end(), again.begin(), again.end());
            }
            return messages;
        });
    }

    // Like a player who only wants to get on.
    bool PlayBattle(const char* mode) {
        StartBattle({mode, 1});
        if (!Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); })) return false;
        LocalServerManager::Instance().SetFrameDelay(30);
        BattleStage::Instance().Clear();  // nobody looks, so frames need no time
        return ComeBack();
    }
    bool ComeBack() {
        int frame = 0;
        return Await(
            [&] {
                if (cut_->exchange(false)) Servers().Game().Disconnect();
                const BattleCanvasUI* field = BattleCanvasUI::Instance();
                if (field && field->battleResultUI->btn_close->Visible())
                    TapOn(*field->battleResultUI->btn_close);
                // Frames run ahead of the network, so somebody who doesn't wait would give up too early.
                if (++frame % 4 == 0 && UDPNetManager::Instance().IsConnected()) MakeMove();
                return IsThere("GAME_STATE_MAIN");
            },
            120);
    }
    void TapOn(const engine::Component& widget) {
        Tap(engine::Area::Of(widget.Object())->ScreenRect().Center());
    }
    int64_t Silver() const { return store.current_user_vo.resources[0]; }

  private:
    const std::shared_ptr<std::atomic<bool>> cut_ = std::make_shared<std::atomic<bool>>(false);
};

TEST_F(BattleRoadTest, LeadsBackIntoTheHallAndCountsOnce) {
    constexpr int32_t start = C2S_MESSAGE_TYPE::TOWER_START_CHALLENGE;
    constexpr int32_t result = C2S_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT;
    const Trouble troubles[] = {
        {"nothing", 0, Fate::Answered, 0},
        {"the start is never answered", start, Fate::Lost, 100, false},
        {"the start is cut off", start, Fate::CutOff, 1},
        {"the start is refused", start, Fate::Refused, 1, false},
        {"the start is answered twice", start, Fate::AnsweredTwice, 1},
        {"the result is lost once", result, Fate::Lost, 1},
        {"the result is cut off", result, Fate::CutOff, 1},
        {"the result is refused", result, Fate::Refused, 1, false},
        {"the result is answered twice", result, Fate::AnsweredTwice, 1},
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    UDPNetManager::Instance().PING_TIMEOUT_TIME = 200;
    for (const Trouble& trouble : troubles) {
        SCOPED_TRACE(trouble.name);
        const int64_t silver = Silver() + (trouble.counts ? 120 : 0);
        Spoil(trouble);
        ASSERT_TRUE(PlayBattle("tower"));
        EXPECT_TRUE(Settle());
        EXPECT_TRUE(Await([&] { return Silver() == silver; })) << Silver() << " and not " << silver;
        EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
        EXPECT_FALSE(BattleCanvasUI::Instance());
    }
}

TEST_F(BattleRoadTest, TheSameBattleCanBeFoughtAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto again = [] {
        const Widget<SettlementUI> result = HallScreens::Held<SettlementUI>();
        return result.Active() ? result->battleCleanUI->btn_again : Widget<Button>();
    };
    for (const char* mode : {"tower", "single_prologue"}) {
        SCOPED_TRACE(mode);
        StartBattle({mode, 1});
        for (int round = 1; round <= 2; ++round) {
            ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
            EXPECT_EQ(BattleUserDBManager::Instance().userDB.battle_level, 1);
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
        return BattleHud::Current() && BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL;
    }));
    const BattleHud& hud = *BattleHud::Current();
    TapOn(*hud.shopRefreshButton);
    ASSERT_TRUE(Await([&] { return hud.shop_new_ui->cards_gob.Active(); }));
    const int32_t offered = hud.shop_new_ui->shopItems[0]->face->Skin();
    TapOn(*hud.shop_new_ui->shopItems[0]);
    EXPECT_TRUE(Await([&] { return OwnPlayer::Vo()->hero_backpack[0] == offered; }));
    TapOn(*BattleCanvasUI::Instance()->battleUI->btn_exit_battle);
    EXPECT_TRUE(ComeBack());
    EXPECT_FALSE(BattleHud::Current());
}

}  // namespace
}  // namespace game
