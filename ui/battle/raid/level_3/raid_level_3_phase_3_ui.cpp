#include "ui/battle/raid/level_3/raid_level_3_phase_3_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_3/shields_room.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_battle_canvas.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(RaidShieldRoomItem, Hidden(turn_gob), name_text, state_text, wait_text, shield_icons,
       Hidden(strike_icon), damage_bar, damage_text);
FIELDS(RaidLevel3Phase3UI,
       Hidden(In(dragon_gob, black_hp_gobs, white_hp_gobs, white_power_bars,
                 In(black_cd_text, black_cd_bar))),
       rooms, Hidden(trans_shield_button), Hidden(In(trans_cd_left_text, trans_cd_img)), Hidden(bossHpUI),
       enemy_hp_items, Hidden(dispel_button), Hidden(disple_effect_gob),
       Hidden(In(black_attack_tip_gob, black_attack_tip_text)), Hidden(open_challenge_vote_button),
       Hidden(votingUI), transVotingUI, dispelUI, illustrationUI);

namespace {

constexpr int32_t shields = 1, rest = 2, finale = 3;  // steps
constexpr float charge_is_full = 0.5f;                // seconds, before it strikes

int32_t LengthOfTurn() {
    return PhaseArg(phase_3_2_kill_boss_limit_time) + PhaseArg(phase_3_2_choose_limit_time);
}

}  // namespace

// ---- a room

void RaidShieldRoomItem::SetRoom(int32_t room) {
    RaidRooms::ShowName(name_text, room);
    wait_text->SetValue(TextOf("SYSTEM_TIPS_1498"));
    FrameCountdown::On(state_text)->text = [](int64_t seconds) {
        return TextOf("SYSTEM_TIPS_1497", {Concat(seconds)});
    };
    SetShields(0);
    SetTurn(0, 0);
    damage_bar->SetValue(0);
}

void RaidShieldRoomItem::SetShields(int32_t count) {
    for (size_t shield = 0; shield < shield_icons.size(); ++shield)
        shield_icons[shield].SetActive(shield < static_cast<size_t>(std::max(count, 0)));
}

void RaidShieldRoomItem::SetTurn(int32_t end, int32_t length) {
    turn_gob.SetActive(end > 0);
    wait_text.SetActive(end <= 0);
    FrameCountdown::On(state_text)->Until(end, length);
}

void RaidShieldRoomItem::SetHp(const BigInt& hp, const BigInt& total_hp) {
    const BigInt damage = total_hp - std::max<BigInt>(hp, 0);
    damage_bar->SetValue(total_hp > 0 ? static_cast<float>(damage.ToDouble() / total_hp.ToDouble()) : 0);
    ShowHealth(damage_text, damage, total_hp);
}

// ---- the phase

void RaidLevel3Phase3UI::OnCreate() {
    using Self = RaidLevel3Phase3UI;
    RaidPhaseUI::OnCreate();
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, Bind<&Self::UpdatePhase3Index>(this));
    ListenForLife(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE, Bind<&Self::ChangeStep>(this));

    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UDPATE_BLACK_HP, Bind<&Self::UpdateBlackHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_WHITE_HP, Bind<&Self::UpdateWhiteHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_CHARGE, Bind<&Self::UpdateWhitePower>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UDPATE_SHIELD_STATE, Bind<&Self::UpdateShield>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_ATTACK_TIME_IDNEX,
                  Bind<&Self::UpdateAttackTimeIndex>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_ATTACK_TIP, Bind<&Self::BlackAttackTips>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_CREATE_HP, Bind<&Self::CreateCannonHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UDPATE_HP, Bind<&Self::SetCannonHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_ROOM_STATE, Bind<&Self::UpdateRoomState>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_ATTACK_EFFECT, Bind<&Self::OpenIllustrationUI>(this));

    ListenForLife(EVENT_DEFINE::RAID_L3_P3_VOTE_START, Bind<&Self::StartVote>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_VOTE_UPDATE, Bind<&Self::UpdateVote>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_START_SHIELD_VOTE, Bind<&Self::StartShieldVote>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_SHIELD_VOTE_RESULT, Bind<&Self::ShieldVoteResult>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_SHIELD_VOTE, Bind<&Self::UpdateShieldVote>(this));

    ListenForLife(EVENT_DEFINE::RAID_L3_P3_CREATE_BOSS_HP, Bind<&Self::CreateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_BOSS_HP, Bind<&Self::UpdateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_3_UPDATE_PHASE, Bind<&Self::UpdateStep3Phase>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_NEXT_PHASE_TIME_INDEX,
                  Bind<&Self::UpdateNextPhaseTimeIndex>(this));
    ListenForLife(EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP, Bind<&Self::UpdateEnemyHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_UPDATE_DISPEL, Bind<&Self::UpdateDispel>(this));
    ListenForLife(EVENT_DEFINE::RAID_UPATE_DISPEL_ITEM, Bind<&Self::UpdateDispleItem>(this));
    ListenForLife(EVENT_DEFINE::RAID_CREATE_DISPLE_ENEMY(BattleUserDBManager::Instance().current_session_id),
                  Bind<&Self::ShowDispleEnemy>(this));
    ListenForLife(EVENT_DEFINE::RAID_L3_P3_DRAGON_STATE, Bind<&Self::UpdateDragonState>(this));
}

void RaidLevel3Phase3UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(trans_shield_button, Bind<&RaidLevel3Phase3UI::OpenShieldVoteUI>(this));
    Listen(dispel_button, [this] { dispelUI->Open(); });
    Listen(open_challenge_vote_button, [this] { votingUI->Open(Vote()); });
}

void RaidLevel3Phase3UI::InitData() {
    for (int32_t room = 0; room < static_cast<int32_t>(rooms.size()); ++room) RoomOf(room)->SetRoom(room);
    black_hp_gobs->SetTotal(PhaseArg(phase_3_2_black_drogan_hp));
    white_hp_gobs->SetTotal(PhaseArg(phase_3_2_blue_drogan_hp));
    ShowCharge(0);
    FrameCountdown::On(black_cd_text)->text = [](int64_t seconds) { return Concat(seconds); };
    FrameCountdown::On(black_cd_text)->share = black_cd_bar;
    FrameCountdown::On(trans_cd_left_text)->share = trans_cd_img;
    trans_cd_img->SetBlocksTouches(false);  // it lies on the button
    RaidDragons::Instance().Show(0, RaidDragons::black);
    RaidDragons::Instance().Show(1, RaidDragons::white, RaidDragons::Side::Helps);
    ChangeStep();
}

int32_t RaidLevel3Phase3UI::EndFrame() const {
    return RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex();
}

void RaidLevel3Phase3UI::ChangeStep() {
    const bool has_shields = current_step_ == shields, is_finale = current_step_ == finale;
    dragon_gob.SetActive(has_shields);
    trans_shield_button.SetActive(has_shields);
    for (const auto& room : rooms) room.SetActive(has_shields);
    dispel_button.SetActive(is_finale);
    if (!is_finale) {
        bossHpUI->Close();
        disple_effect_gob.SetActive(false);
        dispelUI->Close();
    }
    for (const auto& item : enemy_hp_items) item->Close();
    if (current_step_ >= rest) RaidDragons::Instance()[0].SetState(DragonState::LEAVE);
    if (has_shields) return;
    FrameCountdown::On(trans_cd_left_text)->Until(0);
    black_attack_tip_gob.SetActive(false);
    votingUI->Close();
    transVotingUI->Close();
    vote_end_time_index_ = -1;
}

void RaidLevel3Phase3UI::OnStep() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const bool is_voting = vote_end_time_index_ != -1 && now < vote_end_time_index_;
    if (!is_voting && std::exchange(vote_end_time_index_, -1) != -1) {
        votingUI->Close();
        CloseQuestion();
    }
    open_challenge_vote_button.SetActive(is_voting && !votingUI.Active());
}

void RaidLevel3Phase3UI::ShowTip(const std::string& text) {
    black_attack_tip_text->SetValue(text);
    black_attack_tip_gob.SetActive(true);
    ++tip_;
}

void RaidLevel3Phase3UI::ShowTip(const std::string& text, float seconds) {
    ShowTip(text);
    CallLater(seconds, [this, tip = tip_] {
        if (tip == tip_) black_attack_tip_gob.SetActive(false);
    });
}

// ---- shields and charges

Widget<RaidShieldRoomItem> RaidLevel3Phase3UI::RoomOf(int32_t room) const {
    const auto place = static_cast<size_t>(room);
    return place < rooms.size() ? rooms[place] : Widget<RaidShieldRoomItem>();
}

void RaidLevel3Phase3UI::UpdateBlackHp(int32_t hearts, bool is_hit) {
    if (!is_hit) return black_hp_gobs->Lower(hearts);
    RaidDragons::Instance()[0].Hit();
    CallLater(charge_is_full, [this, hearts] { black_hp_gobs->Lower(hearts); });
}

void RaidLevel3Phase3UI::UpdateWhiteHp(int32_t hearts) {
    if (hearts < white_hp_gobs->Count()) RaidDragons::Instance()[1].Hit();
    white_hp_gobs->Lower(hearts);
}

// After a hit the charge starts anew; the full one is shown for a moment before.
void RaidLevel3Phase3UI::UpdateWhitePower(int32_t charge, bool has_hit) {
    if (!has_hit) return ShowCharge(charge);
    ShowCharge(PhaseArg(phase_3_2_charge_num));
    CallLater(charge_is_full, [this, charge] { ShowCharge(charge); });
}

void RaidLevel3Phase3UI::ShowCharge(int32_t charge) {
    const int32_t needed = PhaseArg(phase_3_2_charge_num);
    for (int32_t i = 0; i < static_cast<int32_t>(white_power_bars.size()); ++i) {
        const Widget<Picture>& bar = white_power_bars[static_cast<size_t>(i)];
        bar.SetActive(i < needed);
        bar->SetTint(i < charge ? engine::look::gold : engine::look::line);
    }
}

void RaidLevel3Phase3UI::UpdateShield(int32_t room, int32_t count) {
    shield_num_dict_[room] = count;
    RoomOf(room)->SetShields(count);
}

void RaidLevel3Phase3UI::UpdateAttackTimeIndex(int32_t room, int32_t frame) {
    for (int32_t i = 0; i < static_cast<int32_t>(rooms.size()); ++i) RoomOf(i)->SetStruck(i == room);
    // The first strike comes sooner, and its bar isn't full.
    FrameCountdown::On(black_cd_text)
        ->Until(frame, LengthOfTurn() * PhaseArg(phase_3_2_black_drogan_attack_interval));
    black_attack_tip_gob.SetActive(false);
    transVotingUI->tips_text->SetValue("");  // it was about the strike before
}

// Stays until the dragon strikes: so long, shields can still be sent there.
void RaidLevel3Phase3UI::BlackAttackTips(int32_t room, int32_t strength) {
    const std::string text = TextOf("SYSTEM_TIPS_1501", {RaidRooms::NameOf(room), Concat(strength)});
    RaidDragons::Instance()[0].SetState(DragonState::ROAR);
    transVotingUI->tips_text->SetValue(text);
    ShowTip(text);
}

void RaidLevel3Phase3UI::CreateCannonHp(int32_t room, const BigInt& total_hp) {
    if (static_cast<size_t>(room) >= total_dragons_.size()) return;
    total_dragons_[static_cast<size_t>(room)] = total_hp;
    RoomOf(room)->SetHp(total_hp, total_hp);
}

void RaidLevel3Phase3UI::SetCannonHp(int32_t room, const BigInt& hp) {
    if (static_cast<size_t>(room) < total_dragons_.size())
        RoomOf(room)->SetHp(hp, total_dragons_[static_cast<size_t>(room)]);
}

void RaidLevel3Phase3UI::UpdateRoomState(int32_t room, int32_t end) {
    for (int32_t i = 0; i < static_cast<int32_t>(rooms.size()); ++i)
        RoomOf(i)->SetTurn(i == room ? end : 0, LengthOfTurn());
}

void RaidLevel3Phase3UI::OpenIllustrationUI(int32_t outcome) {
    struct Outcome {
        std::string_view text, icon;
    };
    constexpr Outcome outcomes[] = {{"RAID_STRIKE_LOST", "broken-heart"},
                                    {"RAID_STRIKE_WON", "dragon-head"},
                                    {"RAID_STRIKE_HELD", "bordered-shield"}};
    if (outcome < 0 || static_cast<size_t>(outcome) >= std::size(outcomes)) return;
    const Outcome& shown = outcomes[outcome];
    illustrationUI->Open(TextOf(shown.text), std::string(shown.icon));
}

// ---- votes

void RaidLevel3Phase3UI::StartVote(int32_t end, bool can_vote) {
    if (current_step_ != shields) return;  // a boss that falls later brings nothing
    vote_end_time_index_ = end;
    is_can_vote_ = can_vote;
    vote_list_.clear();
    votingUI->Open(Vote());
}

void RaidLevel3Phase3UI::UpdateVote(int32_t session_id) {
    if (Has(vote_list_, session_id)) return;
    vote_list_.push_back(session_id);
    UpdateVoteList();
}

void RaidLevel3Phase3UI::UpdateVoteList() {
    votingUI->Update(Vote());
}

// A player who doesn't vote counts as one for a charge.
RaidVote RaidLevel3Phase3UI::Vote() const {
    RaidVote vote{.title = TextOf("SYSTEM_TIPS_1253"),
                  .note = TextOf(is_can_vote_ ? "RAID_SHIELD_VOTE_NOTE" : "RAID_SHIELD_VOTE_FULL"),
                  .icon = "bordered-shield",
                  .end = vote_end_time_index_,
                  .length = PhaseArg(phase_3_2_choose_limit_time),
                  .counts_missing = false};
    vote.sides[0] = {.name = TextOf("RAID_SHIELD_CHARGE"), .is_silence = true};
    vote.sides[1] = {.name = TextOf("RAID_SHIELD_TAKE"), .players = vote_list_};
    if (is_can_vote_) vote.sides[1].choose = AskForShield;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return vote;
    vote.voters = players->GetInGamePlayerCount();
    for (const int32_t session_id : players->player_session_ids.GetReadOnlyArray()) {
        if (!Has(vote_list_, session_id)) vote.sides[0].players.push_back(session_id);
    }
    return vote;
}

// Asks for a confirmation first; false, as no command is on its way yet.
bool RaidLevel3Phase3UI::AskForShield() {
    const auto choose = [] { return SendCommand(command::raid_set_choose_shield); };
    RaidBattleSceneCanvasUI* canvas = RaidBattleSceneCanvasUI::Instance();
    if (!canvas) return choose();
    canvas->raidBattleConfirmUI->ShowConfirm(
        TextOf("SYSTEM_TIPS_1520"), Callback<void()>([choose] { choose(); }), TextOf("SYSTEM_TIPS_8"));
    return false;
}

// Closes that question when the vote ends before the player has answered.
void RaidLevel3Phase3UI::CloseQuestion() {
    const RaidBattleSceneCanvasUI* canvas = RaidBattleSceneCanvasUI::Instance();
    if (!canvas || !canvas->raidBattleConfirmUI.Active()) return;
    MainConfirmUI& question = *canvas->raidBattleConfirmUI;
    if (question.txt_content->Value() == TextOf("SYSTEM_TIPS_1520")) question.Close();
}

void RaidLevel3Phase3UI::OpenShieldVoteUI() {
    if (transVotingUI.Active()) return;  // the room votes already
    if (shield_num_dict_[RaidRooms::Own()] < 1) return UIUtils::ShowTip("SYSTEM_TIPS_1519");
    SendCommand(command::raid_start_change_shield);
}

void RaidLevel3Phase3UI::StartShieldVote(int32_t end) {
    FrameCountdown::On(trans_cd_left_text)->Until(end, PhaseArg(phase_3_3_change_shield_choose_time));
    transVotingUI->Open(end, PhaseArg(phase_3_3_change_shield_choose_time));
    if (votingUI.Active()) votingUI->Open(Vote());  // stays in front: only that one can be put away
}

void RaidLevel3Phase3UI::UpdateShieldVote(const std::map<int32_t, int32_t>& votes) {
    transVotingUI->UpateVote(votes);
}

void RaidLevel3Phase3UI::ShieldVoteResult(int32_t next) {
    FrameCountdown::On(trans_cd_left_text)->Until(next, PhaseArg(phase_3_3_change_shield_cd));
    transVotingUI->Close();
}

// ---- the finale

void RaidLevel3Phase3UI::CreateBossHp(const BigInt& total_hp) {
    bossHpUI->Open(total_hp);
    bossHpUI->SetBoss(TextOf("RAID_BLACK_DRAGON"), "hero/601000");
}

void RaidLevel3Phase3UI::UpdateBossHp(const BigInt& hp, const BigInt&) {
    bossHpUI->UpdateBossHp(hp);
}

void RaidLevel3Phase3UI::UpdateStep3Phase(const std::vector<int32_t>& roles) {
    constexpr float stays = 6;  // seconds
    for (const auto& item : enemy_hp_items) item->Close();
    if (std::exchange(roles_, roles) == roles || roles.empty()) return;
    ShowScales();
    const bool fights_dragon = roles[0] == RaidRooms::Own();
    ShowTip(TextOf(fights_dragon ? "RAID_ROUND_DRAGON" : "RAID_ROUND_GUARDS", {RaidRooms::NameOf(roles[0])}),
            stays);
}

void RaidLevel3Phase3UI::UpdateNextPhaseTimeIndex(int32_t frame) {
    const int32_t length = PhaseArg(phase_3_3_kill_boss_limit_time) + PhaseArg(phase_3_3_rest_limit_time);
    if (!roles_.empty()) bossHpUI->SetState(RaidRooms::NameOf(roles_[0]), frame, length);
}

void RaidLevel3Phase3UI::UpdateEnemyHp(int32_t room, const BigInt& hp, const BigInt& total_hp) {
    for (size_t i = 0; i < enemy_hp_items.size() && i + 1 < roles_.size(); ++i) {
        if (roles_[i + 1] != room) continue;
        const Widget<RaidEnemyHpItem>& item = enemy_hp_items[i];
        if (!item.Active()) {
            item->Init(total_hp);
            RaidRooms::ShowName(item->name_text, room);
        }
        item->SetHp(hp, total_hp);
    }
}

void RaidLevel3Phase3UI::UpdateDispel(int32_t count) {
    dispel_item_count_ = count;
    dispelUI->UpdateInfo(count);
    ShowScales();
}

// The label tells what the player can do with scales now: give his own away, take one, or only see how many
// there are.
void RaidLevel3Phase3UI::ShowScales() {
    const bool holds_one = RaidDispelUI::HoldsOne();
    const bool fights_dragon = !roles_.empty() && roles_[0] == RaidRooms::Own();
    const std::string_view key = holds_one && !roles_.empty() && !fights_dragon          ? "RAID_SCALES_GIVE"
                                 : !holds_one && fights_dragon && dispel_item_count_ > 0 ? "RAID_SCALES_TAKE"
                                                                                         : "RAID_SCALES";
    dispel_button->SetLabel(TextOf(key, {Concat(dispel_item_count_)}));
    disple_effect_gob.SetActive(current_step_ == finale && holds_one);
}

void RaidLevel3Phase3UI::ShowDispleEnemy() {
    constexpr float stays = 5;  // seconds
    ShowTip(TextOf("SYSTEM_TIPS_1516"), stays);
}

void RaidLevel3Phase3UI::UpdateDragonState(int32_t room, int32_t state) {
    constexpr int32_t of_this_phase = 2;
    if (room != RaidRooms::Own()) return;
    RaidDragons::Instance()[0].SetState(static_cast<DragonState>(state));
    EVENT_DEFINE::RAID_L2_P3_DRAGON_CHAGNE_STATE.Raise(of_this_phase, state);
}

}  // namespace game
