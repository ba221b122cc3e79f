#include "ui/battle/raid/level_4/raid_level4_phase3_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/raid/level_4/finale.h"
#include "battle/raid/raid_events.h"
#include "config/constants/battle_notice.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/level_4/raid_level4_boss.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;

FIELDS(RaidLevel4Phase3UI, bossHpUI, countdown_title_text, countdown_bar, team_buttons,
       In(hp_title_gob, hp_title_text), hpItems, Hidden(task_button), Hidden(task_red_gob),
       Hidden(open_vote_button), taskMainUI, voteUI, taskResultUI,
       Hidden(In(vote_result_gob, vote_result_text)));

namespace {

const BattleUserDB& Battle() {
    return BattleUserDBManager::Instance().userDB;
}

// The players of a room by their seats, of which some may be free. There are two rooms, so all who aren't in
// the own one are in the other.
std::vector<int32_t> PlayersOf(int32_t room_index) {
    const std::vector<int32_t>& own = Battle().sites;
    if (room_index == RaidRooms::Own()) return own;
    std::vector<int32_t> players;
    std::ranges::copy_if(Battle().raid_all_players.Keys(), std::back_inserter(players),
                         [&](int32_t id) { return std::ranges::count(own, id) == 0; });
    return players;
}

std::string PlayerNameOf(int32_t session_id) {
    const S2C_SimpleUserInfo* player = RaidRooms::FindPlayer(session_id);
    return player ? PlayerNameText(player->name, 0) : std::string();
}

}  // namespace

void RaidLevel4Phase3UI::OnCreate() {
    RaidPhaseUI::OnCreate();
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_CHANGE_STEP, Bind<&RaidLevel4Phase3UI::ChangeStep>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_2_END, Bind<&RaidLevel4Phase3UI::Step2End>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_UPDATE_ENEMY_HP,
                  Callback<void(bool)>([this](bool) { DrawBars(false); }));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_UPDATE_TASK_PLAYER_COMPLETED,
                  Callback<void(int32_t, int32_t)>([this](int32_t, int32_t) { DrawBars(false); }));
    ListenForLife(
        EVENT_DEFINE::L4_P3_UPDATE_CURRENT_HP,
        Callback<void(int32_t, int32_t, int32_t)>([this](int32_t, int32_t, int32_t) { DrawBars(false); }));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_VOTE_START, Bind<&RaidLevel4Phase3UI::OnVoteStart>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_VOTE_UPDATE,
                  Callback<void(int32_t, int32_t)>([this](int32_t session_id, int32_t choice) {
                      voteUI->UpdateVoter(session_id, choice);
                  }));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_VOTE_RESULT, Bind<&RaidLevel4Phase3UI::OnVoteResult>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP, Bind<&RaidLevel4Phase3UI::CreateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP, Bind<&RaidLevel4Phase3UI::UpdateBossHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_UPDATE_BOSS_STATE, Bind<&RaidLevel4Phase3UI::ShowKing>(this));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_TASK_PLAYER_COMPLETED_TIPS,
                  Callback<void(int32_t, bool)>(
                      [this](int32_t task_id, bool is_reward) { taskResultUI->Open(task_id, is_reward); }));
    ListenForLife(EVENT_DEFINE::RAID_L4_P3_TASK_OPEN_SYSTEM,
                  Bind<&RaidLevel4Phase3UI::OnClickTaskButton>(this));
}

void RaidLevel4Phase3UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(task_button, Bind<&RaidLevel4Phase3UI::OnClickTaskButton>(this));
    Listen(open_vote_button, [this] { voteUI->Reopen(); });
    for (int32_t room = 0; room < 2; ++room)
        Listen(team_buttons[static_cast<size_t>(room)], [this, room] { ChooseRoomIndex(room); });
}

void RaidLevel4Phase3UI::OnHide() {
    RaidPhaseUI::OnHide();
    ShowFaces(false);
}

void RaidLevel4Phase3UI::InitData() {
    FrameCountdown::On(countdown_bar)->share = countdown_bar;
    task_button->SetLabel(TextOf("RAID_L4_TASKS"));
    open_vote_button->SetLabel(TextOf("RAID_L4_VOTE"));
    TellStep("SYSTEM_TIPS_1718", finale::TASKS_BEGIN);
    ChooseRoomIndex(RaidRooms::Own());
}

int32_t RaidLevel4Phase3UI::EndFrame() const {
    return RaidRooms::Decisions()->GetRemainedTimeIndex();
}

// Closes the panel on the left, as the clones that are still to come are shown there.
void RaidLevel4Phase3UI::OnClickTaskButton() {
    if (BattleHud* hud = BattleHud::Current()) hud->CloseLeftPanel();
    taskMainUI->Open();
}

// Tells what the countdown is for. Its whole time is this argument of the phase.
void RaidLevel4Phase3UI::TellStep(std::string_view key, int32_t length) {
    countdown_title_text->SetValue(TextOf(key));
    length_ = PhaseArg(length);
}

void RaidLevel4Phase3UI::ChangeStep(int32_t step) {
    if (step == current_step_) return;
    current_step_ = step;
    task_button.SetActive(true);
    if (step == TASKS) {
        TellStep("SYSTEM_TIPS_1719", finale::TASKS_LENGTH);
        EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get())
            .Queue(BattleNotice::tasks_begin);
    } else {
        TellStep("SYSTEM_TIPS_1721", finale::BOSS_LENGTH);
        taskMainUI->SetButtonState();
    }
    ChooseRoomIndex(RaidRooms::Own());
}

void RaidLevel4Phase3UI::Step2End() {
    TellStep("SYSTEM_TIPS_1720", finale::FIRST_VOTE);
    current_step_ = READY;
    ChooseRoomIndex(RaidRooms::Own());
}

void RaidLevel4Phase3UI::OnStep() {
    constexpr double interval = 0.5;
    const bool is_voting = vote_end_ > TimeUtils::GetCurrentTimeIndex();
    open_vote_button.SetActive(is_voting && !voteUI.Active());
    FrameCountdown::On(countdown_bar)->Until(EndFrame(), length_);
    const double now = engine::Runtime::Current().Clock().total;
    if (now < next_look_) return;
    next_look_ = now + interval;
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    const auto held = RaidGameDataInBattleManager::Instance().Tasks().GetPlayerTasks(own).size();
    task_red_gob.SetActive(current_step_ == TASKS && held < RaidTaskInBattleManager::MAX_TASK_PER_PLAYER);
}

// ---- what players have before them

void RaidLevel4Phase3UI::ChooseRoomIndex(int32_t room_index) {
    choose_room_index_ = room_index;
    hp_title_gob.SetActive(current_step_ != READY);
    hp_title_text->SetValue(TextOf(current_step_ == TASKS ? "RAID_L4_CLONES_HP" : "RAID_L4_CRYSTALS_HP"));
    for (int32_t room = 0; room < 2; ++room) {
        Button& tab = *team_buttons[static_cast<size_t>(room)];
        tab.Object().SetActive(current_step_ != READY);
        tab.SetLabel(RaidRooms::NameOf(room));
        tab.SetStyle(room == room_index ? Button::Style::Chosen : Button::Style::Quiet);
    }
    DrawBars(true);
    ShowFaces(current_step_ != READY);
}

// The bars name their players themselves, and those of the other room have no faces here.
void RaidLevel4Phase3UI::ShowFaces(bool has_bars) const {
    const BattleHud* hud = BattleHud::Current();
    if (!hud || !hud->userEmojiShowUI) return;
    hud->userEmojiShowUI.SetActive(!has_bars || choose_room_index_ == RaidRooms::Own());
    hud->userEmojiShowUI->ShowNames(!has_bars);  // once they are there: they come with their titles
}

void RaidLevel4Phase3UI::DrawBars(bool is_new) {
    const std::vector<int32_t> players = PlayersOf(choose_room_index_);
    const bool is_own = choose_room_index_ == RaidRooms::Own();
    for (size_t place = 0; place < hpItems.size(); ++place) {
        RaidEnemyHpItem& bar = *hpItems[place];
        bar.name_text->SetColor(is_own ? engine::look::good : engine::look::text);
        if (place >= players.size() || players[place] <= 0 || current_step_ == READY) {
            bar.Close();
        } else if (current_step_ == TASKS) {
            DrawClone(bar, players[place], is_new);
        } else {
            DrawCrystal(bar, players[place], is_new);
        }
    }
}

// Shows a player's clone. One that is still to come is shown with the health that it would have now.
void RaidLevel4Phase3UI::DrawClone(RaidEnemyHpItem& bar, int32_t session_id, bool is_new) const {
    const auto raid = RaidRooms::Decisions();
    const auto previews = raid->GetPreviewCloneInitHps();
    const auto tasks = raid->GetPlayerTaskCompleted();
    const auto done = tasks.find(session_id);
    // The tasks first: a long name ends in an ellipsis.
    bar.name_text->SetValue(engine::Concat(done == tasks.end() ? 0 : done->second, '/',
                                           PhaseArg(finale::TASK_COUNT), ' ', PlayerNameOf(session_id)));
    if (const auto preview = previews.find(session_id); preview != previews.end()) {
        bar.Open();
        return bar.SetCurrentHp(preview->second, preview->second, raid->GetPreviewCloneShield());
    }
    const std::vector<P3EnemyVO> clones = raid->GetCurrentPhase3EnemyCloneHp();
    const auto clone = std::ranges::find(clones, session_id, &P3EnemyVO::session_id);
    if (clone == clones.end()) return bar.Close();
    bar.Open();
    if (is_new) {
        bar.SetCurrentHp(clone->current_hp, clone->total_hp, clone->current_shield);
    } else {
        bar.SetHp(clone->current_hp, clone->total_hp, clone->current_shield);
    }
}

void RaidLevel4Phase3UI::DrawCrystal(RaidEnemyHpItem& bar, int32_t session_id, bool is_new) const {
    const int32_t total = FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
    const auto room = RaidGameDataInBattleManager::Instance().GetVo<RaidLevel4Phase3VO>();
    const int32_t hp = choose_room_index_ == RaidRooms::Own() && room
                           ? room->GetPlayerBlueHp(session_id)
                           : RaidRooms::Decisions()->GetL4P3PlayerBlueHp(session_id);
    bar.Open();
    bar.enemy_icon->SetSprite({.name = "crystal-cluster"});
    bar.enemy_icon->SetTint(engine::Hex(0x7fd0ff));
    bar.name_text->SetValue(PlayerNameOf(session_id));
    if (is_new) {
        bar.SetCurrentHp(hp, total);
    } else {
        bar.SetHp(hp, total);
    }
}

// ---- the king

void RaidLevel4Phase3UI::CreateBossHp(const BigInt& total_hp) {
    RaidLevel4Boss::Open(*bossHpUI, total_hp);
    UpdateBossHp(total_hp);
}

void RaidLevel4Phase3UI::UpdateBossHp(const BigInt& hp) {
    const auto room = RaidGameDataInBattleManager::Instance().GetVo();
    RaidLevel4Boss::ShowHp(*bossHpUI, hp, room ? room->Arg(finale::BOSS_HP) : 0);
}

// Shows where the king is. His last fall isn't shown here but in the settlement.
void RaidLevel4Phase3UI::ShowKing(bool is_there) {
    const int32_t room = RaidRooms::Decisions()->GetKingRoom();
    if (!is_there || room == -1) return;
    const bool is_here = room == RaidRooms::Own();
    is_here ? RaidLevel4Boss::Come() : RaidDragons::Instance()[0].SetState(DragonState::LEAVE);
    countdown_title_text->SetValue(
        TextOf(is_here ? "RAID_L4_KING_HERE" : "RAID_L4_KING_THERE", {RaidRooms::NameOf(room)}));
}

void RaidLevel4Phase3UI::OnVoteStart(int32_t exit_time_index, int32_t vote_type) {
    if (exit_time_index == vote_end_) return;  // a player who joins late gets the event again
    vote_end_ = exit_time_index;
    countdown_title_text->SetValue(TextOf("SYSTEM_TIPS_1721"));
    voteUI->Open(exit_time_index, vote_type);
}

void RaidLevel4Phase3UI::OnVoteResult() {
    constexpr float stays = 6;  // seconds
    vote_end_ = -1;
    voteUI->Close();
    const std::string perks = RaidLevel4VoteUI::TextOfPerks(RaidRooms::Decisions()->GetVotedPerks());
    vote_result_gob.SetActive(!perks.empty());
    vote_result_text->SetValue(TextOf("RAID_L4_VOTE_RESULT", {perks}));
    CallLater(stays, [this] { vote_result_gob.SetActive(false); });
}

}  // namespace game
