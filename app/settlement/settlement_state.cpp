#include "app/settlement/settlement_state.h"

#include <algorithm>

#include "app/battles/clear_battle.h"
#include "app/game.h"
#include "app/services/lobby_reports.h"
#include "base/string_data.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/define.h"
#include "engine/scene/runtime.h"
#include "net/messages/rooms.h"
#include "net/messages/shared.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

using engine::Routine;
using engine::Until;

namespace {

// Seconds.
constexpr double banner_stays = 5;
constexpr double field_stays = 3;  // for who sees no banner
constexpr double skipped_stays = 0.5;
constexpr double ask_again_after = 3;
constexpr int asks = 5;  // then the player may go on without an answer

double Now() {
    return engine::Runtime::Current().Clock().total;
}

}  // namespace

void SettlementState::InitWith(const tolvi::StateData& data) {
    end_ = data.Get<BattleEnd>(0);
}

void SettlementState::Enter() {
    BaseGameState::Enter();
    result_ = {};
    has_result_ = stands_in_hall_ = false;
    has_room_ = true;
    offer_ = Offer::None;
    screen_ = Screen::Loads;
    // From here on the player belongs to the lobby again.
    game.battle_server_ip_address.clear();
    Listen(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR, [this] { LoseRoom(); });
    if (row_.report && IsShown()) row_.report(*this);
    LocalServerManager::Instance().Stop();
    routine_ = game.StartRoutine(Run());
}

void SettlementState::Exit() {
    game.StopRoutine(routine_);
    BaseGameState::Exit();
    if (offer_ != Offer::Taken) ForgetBattle();  // else the next one is there already
    end_ = {};
    const Settlement* settlement = FindSettlement(StateName());
    if (settlement && settlement->holds_captcha_back) game.CheckCaptcha();
}

void SettlementState::ForgetBattle() {
    StatisticsManager::Instance().Clear();
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.current_game_mode = GameMode::no_in_game;
    battle.battle_level = 1;
}

void SettlementState::TakeOffer(bool goes_on) {
    offer_ = goes_on ? Offer::Taken : Offer::Declined;
    if (!goes_on) return;
    ClearBattle();
    ForgetBattle();
}

void SettlementState::CloseUI() {
    HallScreens::Held<SettlementUI>().SetActive(false);
}

bool SettlementState::IsShown() const {
    switch (row_.shown) {
        case SettlementRow::Shown::ToAll:
            return true;
        case SettlementRow::Shown::ToWhoStayed:
            return end_.exit != ExitGameType::Exit;
        case SettlementRow::Shown::ToWinners:
            return end_.IsWon();
        case SettlementRow::Shown::ToNobody:
            break;
    }
    return false;
}

Routine SettlementState::Run() {
    const bool is_shown = IsShown();
    const BattleCanvasUI* field = BattleCanvasUI::Instance();
    const Widget<BattleResultUI> banner = field ? field->battleResultUI : Widget<BattleResultUI>();
    if (is_shown) banner->Open(end_.IsWon());
    co_await Pressed(banner->btn_close, end_.is_skipped ? skipped_stays
                                        : is_shown      ? banner_stays
                                                        : field_stays);
    banner.SetActive(false);

    if (row_.offer_next && end_.IsWon()) {
        offer_ = Offer::Open;
        row_.offer_next(*this);
        co_await Until([this] { return offer_ != Offer::Open; });
        if (offer_ == Offer::Taken) co_return;
    }

    // On lines of their own: g++ 12 destroys twice what is only made for a wait.
    const auto shown = is_shown ? std::make_shared<const BattleEnd>(end_) : nullptr;
    const auto left = game.scenes.LeaveBattle(shown);
    co_await Finished(left);
    stands_in_hall_ = true;
    if (has_room_ && is_shown) {
        OpenScreen();
        co_await Until([this] { return screen_ != Screen::Loads; });
    }
    if (has_room_ && screen_ == Screen::Stands) {
        const Widget<SettlementUI> screen = HallScreens::Held<SettlementUI>();
        if (row_.report) co_await HasResult(ask_again_after);
        for (int ask = 1; row_.report && !has_result_ && ask < asks; ++ask) {
            LobbyReports::Instance().SendAgain();
            co_await HasResult(ask_again_after);
        }
        screen->battleCleanUI->SetContinue(true);
        co_await Pressed(screen->battleCleanUI->btn_continue);
        if (row_.open_result && has_result_) {
            row_.open_result(*screen, result_);
            co_await Pressed(screen->ok_button);
        }
    }
    if (row_.leave && has_room_) {
        row_.leave(*this);
    } else {
        LeadTo("GAME_STATE_MAIN");
    }
}

Routine::Wait SettlementState::Pressed(const engine::Ref<engine::Button>& button, double seconds) {
    is_pressed_ = false;
    if (button) Listen(button, [this] { is_pressed_ = true; });
    return Until([this, until = Now() + seconds] { return is_pressed_ || Now() >= until; });
}

Routine::Wait SettlementState::HasResult(double seconds) {
    return Until([this, until = Now() + seconds] { return has_result_ || Now() >= until; });
}

void SettlementState::OpenScreen() {
    HallScreens::Open<SettlementUI>(
        [this](SettlementUI& screen) {
            if (self.CurrentState() != this) return;
            screen.OpenWaiting(end_);
            screen_ = Screen::Stands;
        },
        {}, [this] { screen_ = Screen::IsMissing; });
}

void SettlementState::TakeResult(Payload result) {
    result_ = std::move(result);
    has_result_ = true;
}

// Without a hall there is nowhere to go yet.
void SettlementState::LoseRoom() {
    has_room_ = false;
    if (stands_in_hall_) LeadTo("GAME_STATE_MAIN");
}

void SettlementState::LeadTo(std::string_view state, const tolvi::StateData& data) {
    if (!self.GetState<tolvi::BasicState>(state)) state = "GAME_STATE_MAIN";
    if (data.Count() > 0 && state != "GAME_STATE_MAIN") {
        self.SetState(state, data);
    } else {
        self.SetState(state);
    }
}

void SettlementState::CheckVersion(const S2C_GameParams& params) {
    const auto& accepted = params.client_version;
    const bool is_current =
        (params.res_version == -1 || params.res_version == DEFINE::RES_VERSION) &&
        std::find(accepted.begin(), accepted.end(), DEFINE::CLIENT_VERSION) != accepted.end();
    if (is_current) return;
    UIUtils::ShowError(tolvi::StringData::Instance().GetString("SYSTEM_TIPS_453"), [] {
        if (Game* game = Game::Instance()) game->Restart();
    });
}

}  // namespace game
