#include "tests/app/road/battles/battle_road_test.h"

#include <chrono>
#include <mutex>
#include <thread>

#include "app/trials/auto_fighter.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "net/messages/refusal_of.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

using test::GameServer;

struct BattleRoadTest::Late {
    std::mutex mutex;
    Messages messages;
    int frames = 0;
};

BattleRoadTest::BattleRoadTest() : late_(std::make_shared<Late>()) {}

void BattleRoadTest::TapOn(std::string_view name) {
    const SceneObject* part = BattleHud::Current()->BattleSceneFind(name);
    ASSERT_TRUE(part) << name;
    ASSERT_TRUE(Await([part] { return IsReached(*part); })) << name << " is covered";
    TapCalmly(engine::Area::Of(*part)->ScreenRect().Center());
}

void BattleRoadTest::Spoil(const Trouble& trouble) {
    LocalServer& servers = Servers();
    const auto left = std::make_shared<std::atomic<int>>(trouble.times);
    servers.Game().AnswerWith(
        [&servers, trouble, left, cut = cut_, late = late_](const GameServer::Message& message) {
            tolvi::ByteBuf bytes(message.content, tolvi::ByteBuf::Content::Borrowed);
            C2S_Message_VO request;
            request.read(bytes);
            Messages messages;
            if (request.type != trouble.request || left->fetch_sub(1) <= 0) {
                messages = servers.Service().Answer(message);
            } else if (trouble.fate == Fate::CutOff) {
                *cut = true;
            } else if (trouble.fate == Fate::Refused) {
                messages = {SayById(RefusalOf(request.type), S2C_Lobby_Error{.error_code = 1})};
            } else if (trouble.fate == Fate::AnsweredTwice) {
                messages = servers.Service().Answer(message);
                const Messages again = servers.Service().Answer(message);
                messages.insert(messages.end(), again.begin(), again.end());
            } else if (trouble.fate == Fate::AnsweredLate) {
                const std::lock_guard lock(late->mutex);
                late->messages = servers.Service().Answer(message);
            }
            return messages;
        });
}

bool BattleRoadTest::Fight(const char* mode, int32_t level) {
    Servers().Service().rooms.relay.speed = 30;  // a busy machine has to keep up
    StartBattle({mode, level});
    const auto is_there = [this] {
        Meddle();
        return CurrentState::Is("GAME_STATE_PLAYING");
    };
    if (!Await(is_there)) return false;
    LocalServerManager::Instance().SetFrameDelay(30);
    BattleStage::Instance().Clear();  // nobody looks, so frames need no time
    return true;
}

bool BattleRoadTest::ComeBack(std::string_view state, const std::function<void()>& watch) {
    return Await(
        [&] {
            if (watch) watch();
            if (IsThere(state)) return true;
            Meddle();
            const BattleCanvasUI* field = BattleCanvasUI::Instance();
            if (field && field->battleResultUI->btn_close->Visible())
                TapOn(*field->battleResultUI->btn_close);
            if (MayMove(state)) MakeMove();
            return false;
        },
        120);
}

void BattleRoadTest::Meddle() {
    DeliverLate();
    if (cut_->exchange(false)) LoseConnection();
    const bool is_fighting = CurrentState::Is("GAME_STATE_PLAYING");
    const bool is_in_hall = !BattleCanvasUI::Instance();
    if (is_in_hall || !UDPNetManager::Instance().IsConnected()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    } else if (is_fighting) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

bool BattleRoadTest::HasResult() {
    const Widget<SettlementUI> result = HallScreens::Held<SettlementUI>();
    return result.Active() && result->battleCleanUI->btn_continue.Active();
}

int64_t BattleRoadTest::WinInRoom() {
    const int64_t before = Silver();
    int64_t won = 0;
    bool has_read = false;
    EXPECT_TRUE(Fight("gve_room"));
    RunInBattle([] { BaseGameDataInBattleManager::Of(GameMode::gve)->Gameover(true); });
    EXPECT_TRUE(ComeBack("GAME_STATE_MAIN", [&] {
        has_read |= won != 0 && !HasResult();
        if (!has_read && HasResult()) won = Silver() - before;
    }));
    return won;
}

void BattleRoadTest::GiveUp() {
    BattleStage::Instance().Clear();
    EXPECT_TRUE(Await([this] {
        if (!CurrentState::Is("GAME_STATE_PLAYING")) return true;
        const BattleControlsUI& controls = *BattleCanvasUI::Instance()->battleUI;
        TapOn(controls.obj_exit.Active() ? *controls.obj_exit->btn_confirm : *controls.btn_exit_battle);
        return false;
    }));
}

void BattleRoadTest::DeliverLate() {
    constexpr int delay = 90;  // frames
    const std::lock_guard lock(late_->mutex);
    if (late_->messages.empty() || ++late_->frames < delay) return;
    for (const GameServer::Bytes& message : std::exchange(late_->messages, {}))
        Servers().Game().Send(message);
    late_->frames = 0;
}

}  // namespace game
