#include "app/settlement/settlement_state.h"

#include <algorithm>

#include "app/battles/clear_battle.h"
#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_sender.h"
#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/scenes/scene_dialogs.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/define.h"
#include "engine/scene/runtime.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/refusal_of.h"
#include "net/messages/rooms.h"
#include "net/messages/shared_records.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/hall_events.h"
#include "ui/main/level_up_tips.h"
#include "ui/rewards/reward_tips.h"
#include "ui/settlement/settlement_events.h"
#include "ui/settlement/settlement_final_damage_rank_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

using engine::Routine;
using engine::Until;

namespace {

// Seconds.
constexpr double banner_stays = 5, brief_banner_stays = 1.5;
constexpr double finale_stays = 5;
constexpr double notice_stays = 5;
constexpr double field_stays = 3;  // for who sees no banner
constexpr double skipped_stays = 0.5;
constexpr double lobby_patience = 5;  // then the player may go on without it

double Now() {
    return engine::Runtime::Current().Clock().total;
}

void SendHeroTutorialFinish() {
    const UserDBManager& player = UserDBManager::Instance();
    const bool is_learned = BattleUserDBManager::Instance().is_hero_tutorial_finish;
    if (is_learned && !player.IsTutorialFinish(TutorialType::HERO_TUTORIAL))
        player.SendTutorialFinish(TutorialType::HERO_TUTORIAL);
}

bool FoughtAlone() {
    return StatisticsManager::Instance().GetPlayerStaisSmids().size() < 2;
}

void TellOfRankUp(const S2C_GVERankUpListInfo& ranking) {
    const std::vector<int32_t> seats = StatisticsManager::Instance().GetPlayerStaisSmids();
    auto players = std::ranges::count_if(seats, [](int32_t player) { return player > 0; });
    // Robots have no rank, but whoever stands in for a mate makes it the list of those who fight together.
    for (const S2C_GVERankUpPlayerInfo& one : ranking.info_list)
        players = std::max<ptrdiff_t>(players, std::ssize(one.player_arr));
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::GVE_RANK_UP,
                                   .pop_value = static_cast<int32_t>(players),
                                   .getGveRankUp = ranking});
}

std::vector<PlayerFinalBossDamageRankVO> FinalDamageRanking() {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    std::vector<PlayerFinalBossDamageRankVO> ranking;
    for (const int32_t player : statistics.GetPlayerStaisSmids())
        ranking.push_back(statistics.GetPlayerFinalBossDamageRankVO(player));
    std::stable_sort(ranking.begin(), ranking.end(),
                     [](const auto& a, const auto& b) { return a.current_damage > b.current_damage; });
    return ranking;
}

}  // namespace

const SettlementRow& SettlementState::RowOfBattle() const {
    const bool is_practice = mode_row_.practice && game.battle_server_ip_address.empty();
    return is_practice ? *mode_row_.practice : mode_row_;
}

std::string SettlementState::NameOf(const BattleEnd& end) const {
    const SettlementRow& row = RowOfBattle();
    return row.level_name ? row.level_name(end) : std::string();
}

void SettlementState::InitWith(const tolvi::StateData& data) {
    end_ = data.Get<BattleEnd>(0);
    row_ = &RowOfBattle();
    end_.counts_as_won = end_.IsWon() || row_->always_won;
    end_.level_name = NameOf(end_);
    if (!end_.why_lost.empty()) end_.headline = TextOf(end_.why_lost);
    if (row_->headline) row_->headline(end_);
}

void SettlementState::Enter() {
    BaseGameState::Enter();
    static_cast<SettlementCourse&>(*this) = {};
    room_ = Rooms::Present().room_id;
    is_end_told_ = game.battle_server_ip_address.empty();
    if (!is_end_told_) {
        Store<Rooms>().is_away = Rooms::Current() != nullptr;
        if (row_->finish) row_->finish(end_);
        Listen(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY, [this] {
            is_end_told_ = true;
            game.BackToLobby();
            UnlockBanner();
        });
    }
    Listen(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR, [this] { RecreateRoomError(); });
    Listen(S2C_MESSAGE_TYPE::GVE_RANK_UP_LIST, engine::Bind<&TellOfRankUp>());
    Listen(EVENT_DEFINE::POP_TIPUI_CLOSE, engine::Callback<void()>([this] { is_told_ = true; }));
    if (IsShown() && row_->report) row_->report(*this);
    ChatDataManager& chats = ChatDataManager::Instance();
    IsMode(end_.mode, ModeFamily::versus) ? chats.JoinPvpCommonRoomChannel() : chats.JoinBattleChannel(0);
    LocalServerManager::Instance().Stop();
    BattleUserDBManager::Instance().ClearButtonFunction();
    routine_ = game.StartRoutine(StayOnField());
}

void SettlementState::Exit() {
    game.StopRoutine(routine_);
    game.scenes.CloseResult();
    game.BackToLobby();
    ChatDataManager::Instance().QuitBattleChannel();
    ChatDataManager::Instance().QuitPvpCommonRoomChannel();
    BaseGameState::Exit();
    std::erase_if(Store<PopUpQueue>().anyUp_PopList,
                  [](const AnyUpPopData& pop) { return pop.pop_type == AnyUpPop_Type::GVE_RANK_UP; });
    // With an accepted offer the player is in the next battle already.
    if (offer_ != Offer::Taken) StatisticsManager::Instance().Clear();
    ForgetMode();
    end_ = {};
    pictures_.clear();
    game.ShowWhatWaited();
}

void SettlementState::TakeOffer(bool goes_on) {
    offer_ = goes_on ? Offer::Taken : Offer::Declined;
    if (!goes_on) return;
    ClearBattle();
    StatisticsManager::Instance().Clear();
    ForgetMode();
}

void SettlementState::CloseUI() {
    HallScreens::Close<SettlementUI>();
}

bool SettlementState::IsShown() const {
    switch (row_->shown) {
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

// The next one may be over at once, and somebody else's be there.
void SettlementState::GoOnWith(Routine next) {
    const int64_t before = routine_, started = game.StartRoutine(std::move(next));
    if (routine_ == before) routine_ = started;
}

Routine SettlementState::StayOnField() {
    const bool is_shown = IsShown();
    const BattleCanvasUI* field = BattleCanvasUI::Instance();
    const Widget<BattleResultUI> banner = field ? field->battleResultUI : Widget<BattleResultUI>();
    if (field && row_->ranks_final_damage && end_.IsWon() && !FoughtAlone()) {
        const Widget<SettlementFinalDamageRankUI> ranking = field->settlementFinalDamageRankUI;
        ranking->Open(FinalDamageRanking());
        co_await Until([&ranking] { return !ranking.Active(); });
    }
    if (field && row_->finale && is_shown && !end_.is_skipped && row_->finale(end_))
        co_await GoesOn(finale_stays);
    Listen(EVENT_DEFINE::BUTTON_CONTINUE_PLAY_ANIMATION_OVER, engine::Callback<void()>([this] {
               is_banner_in_ = true;
               UnlockBanner();
           }));
    if (is_shown) {
        banner->Open(end_.HasWon());
        if (!row_->is_brief) FetchPictures();
    } else if (field) {
        field->obj_loading.SetActive(true);
    }
    Listen(banner->btn_close, engine::Bind<&SettlementState::GoOn>(this));
    co_await GoesOn(StaysOnField(is_shown));
    const bool has_panel = is_shown && !row_->is_brief;
    // The result takes its place.
    if (!has_panel || row_->notice || row_->offer_next) banner.SetActive(false);
    game.BackToLobby();
    if (field && row_->notice && is_shown) {
        if (const engine::Ref<engine::Button> next = row_->notice(end_)) {
            Listen(next, engine::Bind<&SettlementState::GoOn>(this));
            co_await GoesOn(notice_stays);
        }
    }
    GoOnWith(Return(has_panel));
}

Routine SettlementState::Return(bool has_panel) {
    if (row_->offer_next && end_.IsWon()) {
        offer_ = Offer::Open;
        row_->offer_next(*this);
        co_await Until([this] { return offer_ != Offer::Open; });
        if (offer_ == Offer::Taken) co_return;
    }

    const auto shown = has_panel ? std::make_shared<const BattleEnd>(end_) : nullptr;
    const auto left = game.scenes.LeaveBattle(shown);
    co_await Finished(left);
    stands_in_hall_ = true;
    TeachInHall();
    if (has_room_ && has_panel) {
        OpenScreen();
        co_await Until([this] { return screen_ != Screen::Loads; });
        for (int frame = 0; frame < BattleCleanUI::frames_to_fill; ++frame) co_await engine::NextFrame();
    }
    game.scenes.CloseResult();
    GoOnWith(ReadResult());
}

Routine SettlementState::ReadResult() {
    const bool has_screen = has_room_ && screen_ == Screen::Stands;
    if (row_->report && (has_screen || (row_->is_brief && IsShown()))) {
        co_await Until([until = Now() + lobby_patience] {
            return UDPNetManager::Instance().IsConnected() || Now() >= until;
        });
        SendHeroTutorialFinish();
        for (int ask = 0; !has_result_ && refusal_.empty() && ask < row_->asks; ++ask) {
            if (row_->ask) {
                if (!is_end_told_ && row_->finish) row_->finish(end_);  // it was lost with a connection
                row_->ask();
            } else if (ask > 0) {
                LobbyReports::Instance().SendAgain();
            }
            co_await HasResult(row_->ask_again_after);
        }
    }
    if (has_screen) {
        const Widget<SettlementUI> screen = HallScreens::Held<SettlementUI>();
        ShowResult(*screen);
        co_await GoesOn();
        CheckAnyUpPop();
        for (bool has_table = row_->open_result && has_result_;; has_table = false) {
            // The room that he comes back to tells nothing of it.
            while (row_->ask && ShowPopTips()) {
                is_told_ = false;
                co_await Until([this] { return is_told_; });
            }
            if (!has_table) break;
            row_->open_result(*screen, *this);
            co_await GoesOn();
        }
        TellOthers();
    } else {
        TellProblems();
    }
    if (FollowsInvitation()) {
        Rooms::ComeBack();
        LeadTo(Rooms::Current()->prepare);
    } else if (row_->leave && has_room_) {
        row_->leave(*this);
    } else {
        LeadTo("GAME_STATE_MAIN");
    }
}

// While he reads the banner, so that the result stands there at once.
void SettlementState::FetchPictures() {
    for (const std::string& address : BattleCleanUI::PicturesOf(end_))
        pictures_.emplace_back(address).Want({});
}

double SettlementState::StaysOnField(bool is_shown) const {
    if (end_.is_skipped) return skipped_stays;
    if (row_->shown == SettlementRow::Shown::ToNobody) return 0;
    if (!is_shown) return field_stays;
    return row_->is_brief && !row_->report ? brief_banner_stays : banner_stays;
}

// Not before the battle's server has heard of its end.
void SettlementState::UnlockBanner() {
    const BattleCanvasUI* field = BattleCanvasUI::Instance();
    if (field && is_banner_in_ && game.battle_server_ip_address.empty())
        field->battleResultUI->btn_close->SetInteractable(true);
}

Routine::Wait SettlementState::GoesOn(double seconds) {
    goes_on_ = false;
    return Until([this, until = Now() + seconds] { return goes_on_ || Now() >= until; });
}

Routine::Wait SettlementState::HasResult(double seconds) {
    return Until(
        [this, until = Now() + seconds] { return has_result_ || !refusal_.empty() || Now() >= until; });
}

// What the hall teaches may begin over the result, or on the page that it leads to.
void SettlementState::TeachInHall() const {
    TutorialMainManager& lesson = TutorialMainManager::Instance();
    const bool is_taught = TutorialDBManager::Instance().GetIsOpenTutorial(TutorialType::MAIN, false);
    if (!is_taught || lesson.IsFinish()) return;
    lesson.MainInit();
    EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise(StateName());
}

void SettlementState::OpenScreen() {
    HallScreens::OpenPage<SettlementUI>(
        [this](SettlementUI& screen) {
            screen.OpenWaiting(end_);
            screen_ = Screen::Stands;
        },
        {}, [this] { screen_ = Screen::IsMissing; });
}

// What there is to press, once there's nothing more to wait for.
void SettlementState::ShowResult(SettlementUI& screen) {
    BattleCleanUI& panel = *screen.battleCleanUI;
    is_result_open_ = true;
    RewardTips::Instance().CheckRewardTips();  // of what came while he was still on the field
    ShowGain();
    const std::string_view hint = row_->advice ? row_->advice(end_) : "";
    if (!hint.empty()) panel.Advise(TextOf(hint));
    panel.SetContinue(true);
    for (const Widget<Button>& button : {panel.btn_continue, screen.ok_button})
        Listen(button, engine::Bind<&SettlementState::GoOn>(this));
}

// Again when the server answers late.
void SettlementState::ShowGain() {
    BattleGain gain;
    if (has_result_ && row_->gain) gain = row_->gain(result_);
    if (has_result_ && row_->why_nothing && gain.rewards.empty())
        gain.why_nothing = TextOf(row_->why_nothing(end_));
    if (row_->open_rewards) gain.rewards.clear();
    HallScreens::Held<SettlementUI>()->battleCleanUI->UpdateReward(gain);
    if (has_result_ && row_->open_rewards && !std::exchange(has_seen_rewards_, true))
        row_->open_rewards(result_, end_.mode);
    TellProblems();
}

void SettlementState::TellProblems() {
    if (!refusal_.empty()) SceneDialogs::ShowError(std::exchange(refusal_, {}));
    if (std::exchange(is_outdated_, false)) AskForUpdate();  // in its place
}

// Once: the next battle may begin before the player has left this one.
void SettlementState::ForgetMode() {
    if (std::exchange(is_forgotten_, true)) return;
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.current_game_mode = GameMode::no_in_game;
    battle.battle_level = 1;
    battle.is_other_room_lose = false;
    battle.room_index = battle.phase = battle.lobby_room_id = -1;
    battle.raid_all_players.Clear();
}

void SettlementState::HearRefusal(int32_t request) {
    Listen(RefusalOf(request),
           engine::Callback<void(const S2C_MessageVO&)>([this](const S2C_MessageVO& told) {
               const bool has_reason = told.data.Is<S2C_Lobby_Error>();
               refusal_ = ErrorCodeUtils::GetErrorCodeTips(has_reason ? told.GetData<S2C_Lobby_Error>()
                                                                      : S2C_Lobby_Error());
               if (is_result_open_) ShowGain();
           }));
}

// Tells others who have fought in this battle, and may still look at the result. Nobody waits for those who
// have fought in a siege: it leads to the hall.
void SettlementState::TellOthers() const {
    if (!row_->ask || IsMode(end_.mode, ModeFamily::bsyz)) return;
    const std::string& name = Store<UserCurrentDBVO>().name;
    ChatSender::SendSystemMessage(IsMode(end_.mode, ModeFamily::versus)
                                      ? ChatChannelType::Chat_Channel_Pvp_Common_Room
                                      : ChatChannelType::Chat_Channel_Team,
                                  TextOf("ESC_02", {name}));
}

void SettlementState::GettedResult(Payload result) {
    result_ = std::move(result);
    has_result_ = true;
    if (is_result_open_) ShowGain();
}

// Without a hall there is nowhere to go yet.
void SettlementState::RecreateRoomError() {
    has_room_ = false;
    if (stands_in_hall_) LeadTo("GAME_STATE_MAIN");
}

// He is in another room than the one that he has fought from.
bool SettlementState::FollowsInvitation() const {
    return Rooms::Current() && Rooms::Present().room_id != room_;
}

bool SettlementState::IsCalledAway(std::string_view state) const {
    return FollowsInvitation() && Rooms::Current()->prepare != state;
}

// At once: news of the room that come before lead there, too, and for its server he would still read his
// result.
void SettlementState::WaitForRoom(std::string_view state) {
    if (!self.GetState<tolvi::BasicState>(state)) return WayBack::To(self, state);
    const UDPNetManager& server = UDPNetManager::Instance();
    const int64_t asked_on = server.IsConnected() ? server.ConnectionNumber() : 0;
    Rooms::ComeBack();
    routine_ = game.StartRoutine(HearOfRoom(state, asked_on));
}
// A connection that breaks meanwhile takes the answer along, and is known to be cut only after six seconds.
Routine SettlementState::HearOfRoom(std::string_view state, int64_t asked_on) {
    constexpr double patience = 8;  // seconds
    const UDPNetManager& server = UDPNetManager::Instance();
    while (true) {
        co_await Until([this, &server, state, asked_on, until = Now() + patience] {
            return IsCalledAway(state) || server.ConnectionNumber() != asked_on || Now() >= until;
        });
        if (IsCalledAway(state)) {
            LeadTo(Rooms::Current()->prepare);
            co_return;
        }
        if (server.ConnectionNumber() == asked_on || !server.IsWanted()) break;
        co_await Until([&server] { return server.IsConnected() || !server.IsWanted(); });
        asked_on = server.ConnectionNumber();
        Rooms::ComeBack();
    }
    Rooms::Forget();
    WayBack::To(self, state);
}

void SettlementState::LeadTo(std::string_view state, const tolvi::StateData& data) {
    if (!self.GetState<tolvi::BasicState>(state)) {
        self.SetState("GAME_STATE_MAIN");
    } else if (data.Count() > 0) {
        self.SetState(state, data);
    } else {
        self.SetState(state);
    }
}

void SettlementState::GetedGameVersion(const S2C_GameParams& params) {
    const auto& accepted = params.client_version;
    const bool is_current =
        (params.res_version == -1 || params.res_version == DEFINE::RES_VERSION) &&
        std::find(accepted.begin(), accepted.end(), DEFINE::CLIENT_VERSION) != accepted.end();
    is_outdated_ = !is_current;
}

void SettlementState::AskForUpdate() {
    SceneDialogs::ShowError(TextOf("SYSTEM_TIPS_453"), [] {
        if (Game* game = Game::Instance()) game->Restart();
    });
}

}  // namespace game
