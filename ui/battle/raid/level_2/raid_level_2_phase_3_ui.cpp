#include "ui/battle/raid/level_2/raid_level_2_phase_3_ui.h"

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/level_2/dragons.h"
#include "battle/raid/raid_events.h"
#include "engine/scene/runtime.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/level_2/token_color.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;

FIELDS(RaidLevel2Phase3UI, bossHpUI, roomEnemies,
       Hidden(In(state_gob, change_state_text, In(countdown_text, countdown_bar))), Hidden(swap_button),
       authenticatingObjectSwapUI);

namespace {

constexpr int32_t dragons = 1;  // step

// The weaker dragon gets as much health as the other one has, which would look like a fault.
void TellWhyOneHeals(const BigInt& healed) {
    if (healed > 0) UIUtils::ShowTip("RAID_DRAGONS_SHARE");
}

}  // namespace

void RaidLevel2Phase3UI::OnCreate() {
    RaidPhaseUI::OnCreate();
    using namespace EVENT_DEFINE;
    ListenForLife(RAID_UPDATE_PHASE_3_INDEX, Bind<&RaidLevel2Phase3UI::SetStep>(this));
    ListenForLife(RAID_PHASE_THREE_STEP_CHANGE, Bind<&RaidLevel2Phase3UI::ChangeStep>(this));
    ListenForLife(RAID_UPDATE_ELITE_ENEMY_HP, Bind<&RaidLevel2Phase3UI::UpdateEnemyHp>(this));
    ListenForLife(RAID_UPDATE_KILL_ENEMY, Bind<&RaidLevel2Phase3UI::UpdateKillEnemy>(this));
    ListenForLife(RAID_GET_PLAYER_COLOR, Bind<&RaidLevel2Phase3UI::GetedAuthenticatingObject>(this));
    ListenForLife(RAID_UPDATE_PLAYER_COLOR, Bind<&RaidLevel2Phase3UI::AuthenticatingObjectSwapSuccess>(this));
    ListenForLife(RAID_CHANGE_PLAYER_COLOR_EFFECT, Bind<&RaidLevel2Phase3UI::SwapEffect>(this));
    ListenForLife(RAID_L2_P3_SET_DRAGON_ICON_STATE, Bind<&RaidLevel2Phase3UI::ChangeBossHp>(this));
    ListenForLife(L2_P3_CREATE_BOSS, Bind<&RaidLevel2Phase3UI::CreateBossHp>(this));
    ListenForLife(RAID_PHASE_THREE_MAKE_BOSS, Bind<&RaidLevel2Phase3UI::MakeStep2Boss>(this));
    ListenForLife(L2_P3_UPDATE_DRAGON_BOSS_HP, Bind<&RaidLevel2Phase3UI::UpdateBossHp>(this));
    ListenForLife(RAID_PHASE_THREE_DRAGON_LEAVE, Bind<&RaidLevel2Phase3UI::Step2BossLeave>(this));
    ListenForLife(RAID_L2_P3_3_CREATE_BOSS_HP, Bind<&RaidLevel2Phase3UI::CreateBossHp>(this));
    ListenForLife(RAID_L2_P3_3_UPDATE_BOSS_HP, Bind<&RaidLevel2Phase3UI::UpdateStep3BossHp>(this));
    ListenForLife(RAID_L2_P3_3_BOSS_ADD_HP_EFFECT, Bind<&TellWhyOneHeals>());
    ListenForLife(RAID_UPDATE_TIME_OVER_TIME_INDEX, Bind<&RaidLevel2Phase3UI::SetEnd>(this));
    ListenForLife(RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX,
                  Bind<&RaidLevel2Phase3UI::SetNextChange>(this));
}

void RaidLevel2Phase3UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(swap_button, [this] { authenticatingObjectSwapUI->Open(); });
}

void RaidLevel2Phase3UI::InitData() {
    FrameCountdown::On(countdown_text)->share = countdown_bar;
    for (const Widget<DragonBossHpUI>& bar : bossHpUI) bar->Close();
    ShowOwnToken();
}

// ---- steps

void RaidLevel2Phase3UI::ChangeStep() {
    for (const Widget<DragonBossHpUI>& bar : bossHpUI) bar->Close();
    roomEnemies->EnemyReset();
    is_dead_ = {};
    state_gob.SetActive(false);
    if (current_step_ == dragons) ShowState("SYSTEM_TIPS_1265");
    ShowOwnToken();
}

void RaidLevel2Phase3UI::ShowState(std::string_view key) {
    state_gob.SetActive(true);
    change_state_text->SetValue(TextOf(key));
    countdown_text.SetActive(false);
}

// ---- scales

void RaidLevel2Phase3UI::ShowOwnToken() {
    const int32_t color = TokenColor::Own();
    swap_button.SetActive(color > 0);
    swap_button->SetLabel(TokenColor::NameOf(color));
    for (size_t place = 0; place < bossHpUI.size(); ++place)
        bossHpUI[place]->SetInvincible(color != static_cast<int32_t>(place) + 1);
}

// Opens the panel for changing scales a moment after the player has got one.
void RaidLevel2Phase3UI::GetedAuthenticatingObject(int32_t session_id, int32_t color) {
    constexpr double looked_at = 1;
    if (session_id != BattleUserDBManager::Instance().current_session_id) return;
    ShowOwnToken();
    UIUtils::ShowTip(color == 1 ? "RAID_DRAGONS_GOT_BLACK" : "RAID_DRAGONS_GOT_WHITE");
    opens_swap_at_ = engine::Runtime::Current().Clock().total + looked_at;
}

void RaidLevel2Phase3UI::AuthenticatingObjectSwapSuccess() {
    ShowOwnToken();
}
void RaidLevel2Phase3UI::SwapEffect(int32_t, int32_t) {
    ShowOwnToken();
    UIUtils::ShowTip("SYSTEM_TIPS_1257");
}

void RaidLevel2Phase3UI::OnStep() {
    if (opens_swap_at_ == 0 || engine::Runtime::Current().Clock().total < opens_swap_at_) return;
    opens_swap_at_ = 0;
    authenticatingObjectSwapUI->Open();
}

// ---- dragons

size_t RaidLevel2Phase3UI::DragonIn(int32_t room) const {
    const auto own = static_cast<size_t>(own_dragon_);
    return room == RaidRooms::Own() ? own : 1 - own;
}

void RaidLevel2Phase3UI::ChangeBossHp(int32_t color) {
    own_dragon_ = color == 2 ? 1 : 0;
    ShowRooms();
}

void RaidLevel2Phase3UI::CreateBossHp(int32_t room, const BigInt& total_hp) {
    static constexpr std::array names = {"RAID_DRAGON_BLACK", "RAID_DRAGON_WHITE"};
    static constexpr std::array pictures = {"hero/601000", "hero/603200"};
    const size_t place = DragonIn(room);
    bossHpUI[place]->Open(total_hp);
    bossHpUI[place]->SetBoss(TextOf(names[place]), pictures[place]);
    is_dead_[place] = false;
    step_2_end_ = false;
    state_gob.SetActive(false);
    ShowOwnToken();
    ShowRooms();
}

void RaidLevel2Phase3UI::MakeStep2Boss(int32_t) {
    roomEnemies->EnemyReset();
    state_gob.SetActive(false);
}

void RaidLevel2Phase3UI::UpdateBossHp(int32_t room, const BigInt& hp, const BigInt& total_hp) {
    if (!step_2_end_) UpdateStep3BossHp(room, hp, total_hp);
}
void RaidLevel2Phase3UI::UpdateStep3BossHp(int32_t room, const BigInt& hp, const BigInt&) {
    const size_t place = DragonIn(room);
    bossHpUI[place]->UpdateBossHp(hp);
    is_dead_[place] = hp <= 0;
    ShowRooms();
}

void RaidLevel2Phase3UI::Step2BossLeave() {
    step_2_end_ = true;
    game_over_time_index_ = 0;
    for (const Widget<DragonBossHpUI>& bar : bossHpUI) bar->Close();
    ShowState("SYSTEM_TIPS_1266");
}

void RaidLevel2Phase3UI::SetNextChange(int32_t frame) {
    next_change_ = frame;
    // Until they come back.
    if (step_2_end_) FrameCountdown::On(countdown_text)->Until(frame, PhaseArg(DragonArguments::pause));
    ShowRooms();
}

// Tells in which room each dragon is, and how long the one in this room stays.
void RaidLevel2Phase3UI::ShowRooms() {
    const int32_t interval = PhaseArg(current_step_ == dragons ? DragonArguments::change_interval
                                                               : DragonArguments::healing_change_interval);
    for (const int32_t room : RaidRooms::Fighting()) {
        const size_t place = DragonIn(room);
        if (is_dead_[place]) {
            bossHpUI[place]->SetState(TextOf("RAID_DRAGON_DEAD"));
        } else if (room == RaidRooms::Own()) {
            bossHpUI[place]->SetState(TextOf("RAID_DRAGON_HERE"), next_change_, interval);
        } else {
            bossHpUI[place]->SetState(TextOf("RAID_DRAGON_AWAY", {RaidRooms::NameOf(room)}));
        }
    }
}

}  // namespace game
