#include "ui/battle/raid/level_1/raid_phase_three_ui.h"

#include <algorithm>
#include <utility>

#include "app/text/text_of.h"
#include "base/storage/save_queue.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/raid_players.h"
#include "battle/raid/level_1/dragon_hunt.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "engine/core/text.h"
#include "engine/ui/area.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/level_1/dragon_effect.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;

FIELDS(RaidPhaseThreeChangeUI, enemy_gob, boss_gob, dragonBuffItems, cd_text, close_button);
FIELDS(RaidPhaseThreeUI, Hidden(bossHpUI), Hidden(boss2HpUI), elite_enemy_hp_items,
       Hidden(In(wait_tip_gob, wait_tip_text)), Hidden(active_dragon_button), Hidden(debuff_cost),
       Hidden(In(debuff_cd_gob, debuff_cd_img, debuff_cd_text)), Hidden(resistance_button),
       Hidden(dragonBuffItems), Hidden(tips_button), Hidden(debuff_tips), Hidden(bossDetailUI),
       threeChangeUI);

namespace {

const std::string shown_once = "RAID_SHOW_CHANGE_TIPS";

}  // namespace

// ---- Whose turn it is

void RaidPhaseThreeChangeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RaidPhaseThreeChangeUI::Close>(this));
}

void RaidPhaseThreeChangeUI::Open(bool is_boss, const std::map<int32_t, int32_t>& weakened) {
    constexpr int32_t stays = 150;  // frames
    Object().SetActive(true);
    boss_gob.SetActive(is_boss);
    enemy_gob.SetActive(!is_boss);
    dragonBuffItems->Show(weakened);
    close_time_index_ = TimeUtils::GetCurrentTimeIndex() + stays;
    FrameCountdown::On(cd_text)->Until(close_time_index_);
}

void RaidPhaseThreeChangeUI::OnStep() {
    if (TimeUtils::GetCurrentTimeIndex() >= close_time_index_) Close();
}

// ---- The phase

void RaidPhaseThreeUI::OnCreate() {
    using Me = RaidPhaseThreeUI;
    using namespace EVENT_DEFINE;
    RaidPhaseUI::OnCreate();
    ListenForLife(RAID_UPDATE_PHASE_3_INDEX, Bind<&Me::UpdatePhase3Index>(this));
    ListenForLife(RAID_PHASE_THREE_STEP_CHANGE, Bind<&Me::ChangeStep>(this));
    ListenForLife(RAID_UPDATE_DAMAGE_BOSS_SHOW, Bind<&Me::UpdateDamageBoss>(this));
    ListenForLife(RAID_PHASE_THREE_DAMGE_RESULT, Bind<&Me::DamageResult>(this));
    ListenForLife(RAID_PHASE_THREE_2_INDEX_CHANGE, Bind<&Me::Step2Change>(this));
    ListenForLife(L1_P3_UPDATE_ELITE_ENEMY_HP, Bind<&Me::UpdateEliteHp>(this));
    ListenForLife(L1_P3_CREATE_BOSS, Bind<&Me::CreateBossHp>(this));
    ListenForLife(L1_P3_UPDATE_DRAGON_BOSS_HP, Bind<&Me::UpdateBossHp>(this));
    ListenForLife(RAID_PHASE_THREE_UPDATE_BOSS_2_HP, Bind<&Me::UpdateBoss2Hp>(this));
    ListenForLife(RAID_PHASE_THREE_MAKE_BOSS, Bind<&Me::MakeBoss>(this));
    ListenForLife(RAID_PHASE_THREE_DRAGON_LEAVE, Bind<&Me::BossLeave>(this));
    ListenForLife(RAID_PHASE_THREE_GAME_OVER, Bind<&Me::GameOver>(this));
    ListenForLife(RAID_PHASE_THREE_3_INDEX_CHANGE_TIP, Bind<&Me::Step3ChangeTips>(this));
    ListenForLife(RAID_PHASE_THREE_3_CREATE_BOSS, Bind<&Me::CreateBoss2Hp>(this));
    ListenForLife(RAID_PHASE_THREE_3_INDEX_CHANGE, Bind<&Me::Step3Change>(this));
    ListenForLife(RAID_PHASE_THREE_CHANGE_MAKE_BOSS, Bind<&Me::ForgetClones>(this));
    ListenForLife(RAID_PHASE_THREE_DRAGON_ENTRY, Bind<&Me::DragonEntry>(this));
    ListenForLife(RAID_PHASE_UPDATE_DEBUFF, Bind<&Me::UpdateDebuff>(this));
    ListenForLife(RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX, Bind<&Me::SetNextChange>(this));
    ListenForLife(RAID_BALL_ATTACK_EFFECT, Bind<&Me::BallAttack>(this));
}

void RaidPhaseThreeUI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(active_dragon_button, Bind<&RaidPhaseThreeUI::ResistanceOnClick>(this));
    Listen(resistance_button, [this] {
        dragonBuffItems.SetActive(!dragonBuffItems.Active());
        if (dragonBuffItems.Active()) dragonBuffItems->Show(phase_3_boss_buff_list_);
    });
    Listen(tips_button, Bind<&RaidPhaseThreeUI::TipsClick>(this));
}

void RaidPhaseThreeUI::InitData() {
    debuff_cd_time_ = PhaseArg(DEBUFF_PAUSE);
    cost_count_ = PhaseArg(DEBUFF_PRICE);
    FrameCountdown::On(debuff_cd_text)->share = debuff_cd_img;
    bossDetailUI->Init();
    bossHpUI->SetBoss(TextOf("RAID_DRAGON_RED"), "hero/601100");
    boss2HpUI->SetBoss(TextOf("RAID_DRAGON_FROST"), "hero/603200");
    ChangeStep();
    show_change_step_tips_ = !tolvi::SaveQueue::Instance().ReadEncryptionDB(shown_once);
    if (show_change_step_tips_) tolvi::SaveQueue::Instance().SaveEncryptionDB(shown_once, "show_tip");
}

int32_t RaidPhaseThreeUI::EndFrame() const {
    return current_step_ == Step::Race ? 0 : RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex();
}

int32_t RaidPhaseThreeUI::OtherThan(int32_t room) const {
    const std::vector<int32_t> rooms = RaidRooms::Fighting();
    const auto other = std::ranges::find_if(rooms, [&](int32_t known) { return known != room; });
    return other == rooms.end() ? room : *other;
}
bool RaidPhaseThreeUI::IsOwn(int32_t room) {
    return room == RaidRooms::Own();
}

void RaidPhaseThreeUI::Say(std::string_view key, int32_t room) {
    wait_tip_gob.SetActive(!key.empty());
    if (!key.empty()) wait_tip_text->SetValue(TextOf(key, {engine::Concat(room + 1)}));
}

void RaidPhaseThreeUI::LookAtCrystal() const {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    const CrystalPos crystal = RaidGameDataInBattleManager::Instance().GetSelfCrystalPos(own);
    if (crystal.session_id == 0) return;
    EVENT_DEFINE::RAID_DRAGON_ATTACK_CAMERA_MOVE.Raise(
        true, BattleField::Instance().ToWorld(engine::Vec3(crystal.x, 0, crystal.z)));
}

void RaidPhaseThreeUI::ChangeStep() {
    const bool is_one = current_step_ == Step::TwoLives, are_two = current_step_ == Step::Twins;
    step_2_end_ = false;
    bossHpUI.SetActive(is_one || are_two);
    boss2HpUI.SetActive(are_two);
    tips_button.SetActive(is_one || are_two);
    resistance_button.SetActive(are_two);
    active_dragon_button.SetActive(false);
    dragonBuffItems.SetActive(false);
    Say("");
    ForgetClones();
}

// ---- One dragon

void RaidPhaseThreeUI::OpenDetails() {
    const int32_t room = make_min_enemy_room_index_, other = OtherThan(room);
    const auto least = damage_boss_dict_.find(room), most = damage_boss_dict_.find(other);
    if (least != damage_boss_dict_.end() && most != damage_boss_dict_.end())
        bossDetailUI->Open(room, other, least->second, most->second);
}

void RaidPhaseThreeUI::DamageResult(int32_t room) {
    make_min_enemy_room_index_ = room;
    if (show_change_step_tips_) OpenDetails();
}

// The clones change to this room, and the dragon waits until they have fallen.
void RaidPhaseThreeUI::Step2Change(int32_t room) {
    const int32_t other = OtherThan(room);
    const bool is_another = make_min_enemy_room_index_ != room || room_changes_ < 0;
    make_min_enemy_room_index_ = room;
    bossHpUI->SetInvincible(true);
    bossHpUI->SetState(TextOf("RAID_DRAGON_WAITS"));
    if (is_another) {
        if (IsOwn(room)) EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE.Raise(DragonState::LEAVE);
        if (room_changes_++ == 0 && show_change_step_tips_) bossDetailUI->OpenChange(room, other);
    }
    if (!IsOwn(other)) return Say("RAID_KILL_CLONES");
    Say("SYSTEM_TIPS_1151", other);
    RaidDragons::Instance().Show(0, RaidDragons::red);
    EVENT_DEFINE::RAID_DRAGON_EFFECT_INIT.Raise();
    LookAtCrystal();
}

void RaidPhaseThreeUI::CreateBossHp(const BigInt& total_hp) {
    bossHpUI->Open(total_hp);
}

void RaidPhaseThreeUI::UpdateBossHp(const BigInt& hp, const BigInt& total_hp) {
    if (step_2_end_) return;
    bossHpUI->SetTotalHp(total_hp);
    bossHpUI->UpdateBossHp(hp);
    SetFallen(0, hp <= 0);
}

void RaidPhaseThreeUI::MakeBoss(int32_t room) {
    bossHpUI->SetInvincible(false);
    bossHpUI->SetState(IsOwn(room) ? TextOf("RAID_DRAGON_HERE") : RaidRooms::NameOf(room));
    ForgetClones();
    Say("");
    if (!IsOwn(room)) return;
    RaidDragons::Instance().Show(0, RaidDragons::red);
    EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE.Raise(DragonState::STAND);
}

void RaidPhaseThreeUI::BossLeave() {
    ForgetClones();
    bossHpUI->UpdateBossHp(0);
    bossHpUI->Close();
    step_2_end_ = true;
    tips_button.SetActive(false);
    EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE.Raise(DragonState::LEAVE);
}

void RaidPhaseThreeUI::GameOver() {
    if (IsOwn(make_min_enemy_room_index_)) EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT.Queue();
}

// ---- Two dragons

void RaidPhaseThreeUI::CreateBoss2Hp(const BigInt& total_hp) {
    have_fallen_ = {};
    bossHpUI->Open(total_hp);
    bossHpUI->SetInvincible(false);
    boss2HpUI->Open(total_hp);
}

void RaidPhaseThreeUI::UpdateBoss2Hp(const BigInt& hp, const BigInt& total_hp) {
    boss2HpUI->SetTotalHp(total_hp);
    boss2HpUI->UpdateBossHp(hp);
    SetFallen(1, hp <= 0);
}

void RaidPhaseThreeUI::SetFallen(size_t dragon, bool has_fallen) {
    const bool is_new = std::exchange(have_fallen_[dragon], has_fallen) != has_fallen;
    if (is_new && current_step_ == Step::Twins) ShowWhere();
}

void RaidPhaseThreeUI::SetNextChange(int32_t frame) {
    next_change_boss_room_index_time_index_ = frame;
    if (current_step_ == Step::Twins) ShowWhere();
}

void RaidPhaseThreeUI::ShowWhere() {
    const int32_t room = OtherThan(make_min_enemy_room_index_);
    const std::string where = IsOwn(room) ? TextOf("RAID_DRAGON_HERE") : RaidRooms::NameOf(room);
    const std::array bars = {bossHpUI, boss2HpUI};
    for (size_t dragon = 0; dragon < bars.size(); ++dragon) {
        if (have_fallen_[dragon]) {
            bars[dragon]->SetState(TextOf("RAID_DRAGON_DEAD"));
        } else {
            bars[dragon]->SetState(where, next_change_boss_room_index_time_index_, PhaseArg(TURN));
        }
    }
}

void RaidPhaseThreeUI::Step3Change(int32_t room) {
    make_min_enemy_room_index_ = room;
    const bool are_here = !IsOwn(room);
    EVENT_DEFINE::RAID_CREATE_BALL_EFFECT.Raise(are_here);
    active_dragon_button.SetActive(are_here);
    ShowWhere();
    if (!are_here) return;
    if (!have_fallen_[0]) RaidDragons::Instance().Show(0, RaidDragons::red);
    if (!have_fallen_[1]) RaidDragons::Instance().Show(1, RaidDragons::white);
    LookAtCrystal();
}

void RaidPhaseThreeUI::Step3ChangeTips(int32_t room) {
    make_min_enemy_room_index_ = room;
    if (show_change_step_tips_) threeChangeUI->Open(!IsOwn(room), phase_3_boss_buff_list_);
}

void RaidPhaseThreeUI::DragonEntry(int32_t state) {
    // A dragon that enters can only be hurt if it has left before (DragonAnimator::SetState), so all are set
    // to LEAVE first.
    for (size_t place = 0; place < RaidDragons::most; ++place)
        RaidDragons::Instance()[place].SetState(DragonState::LEAVE);
    EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE.Raise(static_cast<DragonState>(state));
}

void RaidPhaseThreeUI::UpdateDebuff(const std::map<int32_t, int32_t>& added) {
    phase_3_boss_buff_list_ = added;
    if (dragonBuffItems.Active()) dragonBuffItems->Show(added);
}

void RaidPhaseThreeUI::BallAttack(int32_t session_id, int32_t debuff) {
    const size_t dragon = DragonEffect::DragonOf(session_id);
    debuff_tips[dragon]->SetData(debuff, RaidDragons::Instance().ChestOf(dragon));
}

void RaidPhaseThreeUI::ResistanceOnClick() {
    if (OwnPlayer::CanBuy({BattleCurrencyType::gold, cost_count_})) SendCommand(command::add_debuff_to_boss);
}

// ---- Clones

void RaidPhaseThreeUI::UpdateEliteHp(int32_t smid, const BigInt& hp, const BigInt& total_hp, int32_t seat) {
    if (seat < 0 || seat >= static_cast<int32_t>(elite_enemy_hp_items.size())) return;
    const Widget<RaidEnemyHpItem>& bar = elite_enemy_hp_items[static_cast<size_t>(seat)];
    if (elite_enemy_smid_dict_.emplace(smid, seat).second) bar->Init(total_hp);
    RaidRooms::ShowName(bar->name_text, make_min_enemy_room_index_);
    bar->SetHp(hp, total_hp);
}

void RaidPhaseThreeUI::ForgetClones() {
    elite_enemy_smid_dict_.clear();
    for (const Widget<RaidEnemyHpItem>& bar : elite_enemy_hp_items) bar->Close();
}

// ----

void RaidPhaseThreeUI::TipsClick() {
    if (current_step_ == Step::TwoLives) OpenDetails();
    if (current_step_ == Step::Twins)
        threeChangeUI->Open(!IsOwn(make_min_enemy_room_index_), phase_3_boss_buff_list_);
}

void RaidPhaseThreeUI::OnStep() {
    // At the left edge the bars of the clones lie where long names of players reach.
    const bool has_bars = std::ranges::any_of(elite_enemy_hp_items, [](const auto& bar) {
        return bar.Active() && engine::Area::Of(bar->Object())->Layout().anchor_min.x == 0;
    });
    if (const BattleHud* hud = BattleHud::Current(); hud && std::exchange(hides_names_, has_bars) != has_bars)
        hud->userEmojiShowUI->ShowNames(!has_bars);
    const bool is_there = active_dragon_button.Active();
    debuff_cost.SetActive(is_there);
    debuff_cd_gob.SetActive(false);
    const auto* me = dynamic_cast<const RaidPlayerInGameVO*>(OwnPlayer::Vo());
    if (!is_there || !me) return;
    const int32_t next = me->next_add_debuff_to_boss();
    const bool rests = TimeUtils::GetCurrentTimeIndex() < next;
    debuff_cost->Set({BattleCurrencyType::gold, cost_count_});
    debuff_cd_gob.SetActive(rests);
    if (rests) FrameCountdown::On(debuff_cd_text)->Until(next, debuff_cd_time_);
    active_dragon_button->SetInteractable(!rests);
}

}  // namespace game
