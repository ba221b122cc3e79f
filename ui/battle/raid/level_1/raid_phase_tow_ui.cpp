#include "ui/battle/raid/level_1/raid_phase_tow_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/constants/battle_define.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/picture_loader.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/raid/phase_arg.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(RaidCannonIconItem, name_text, progress_img, Hidden(active_gob));
FIELDS(RaidCannonBigIcon, items, line_gob);
FIELDS(RaidPhaseTowUI, boss_icon, name_text, hp_gobs, Hidden(cannonBossHpUI), Hidden(tow_team_icon),
       Hidden(three_team_icon), cannon_icon_items, Hidden(cannoning_gob), Hidden(connon_finish_gob),
       Hidden(In(cannon_finish_tip_gob, cannon_finish_tip_text)), cannonVoteUI);

// ---- A cannon

void RaidCannonIconItem::SetRoomIndex(int32_t room_index) {
    RaidRooms::ShowName(name_text, room_index);
    const engine::Color color = RaidRooms::ColorOf(room_index);
    progress_img->SetColors(color, color);
}

void RaidCannonIconItem::Init() {
    state_ = State::Idle;
    progress_img->SetValue(0);
    active_gob.SetActive(false);
}

void RaidCannonIconItem::SetState(State state) {
    state_ = state;
    active_gob.SetActive(state == State::Loaded);
    if (state == State::Loaded) SlideBar::On(progress_img)->SlideTo(1);
}

void RaidCannonIconItem::SetHp(const BigInt& hp, const BigInt& total_hp) {
    if (state_ != State::Loading) return;
    const double share = total_hp > 0 ? 1 - std::max<BigInt>(hp, 0).ToDouble() / total_hp.ToDouble() : 0;
    SlideBar::On(progress_img)->SlideTo(std::clamp(static_cast<float>(share), 0.0f, 1.0f));
}

void RaidCannonBigIcon::Init(size_t rooms) {
    Object().SetActive(true);
    for (size_t place = 0; place < items.size(); ++place) items[place].SetActive(place < rooms);
    line_gob.SetActive(true);
}

void RaidCannonBigIcon::SetIconActive(size_t place) {
    if (place < items.size()) items[place].SetActive(false);
}

// ---- The phase

void RaidPhaseTowUI::OnCreate() {
    using Me = RaidPhaseTowUI;
    RaidPhaseUI::OnCreate();
    ListenForLife(EVENT_DEFINE::UPDATE_CURRENT_HP, Bind<&Me::UpdateHp>(this));
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_CANNON_START, Bind<&Me::StartChongneng>(this));
    ListenForLife(EVENT_DEFINE::L1_P2_UPDATE_CANNON_BOSS_HP, Bind<&Me::UpdateChongnengProgress>(this));
    ListenForLife(EVENT_DEFINE::RAID_CREATE_CANNON_HP, Bind<&Me::CreateCannonHp>(this));
    ListenForLife(EVENT_DEFINE::L1_P2_CANNON_FINISH, Bind<&Me::CannonFinish>(this));
    ListenForLife(EVENT_DEFINE::RAID_CANNON_RESET_CANNON, Bind<&Me::CannonReset>(this));
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_COUNT, Bind<&Me::SetReadyCount>(this));
    ListenForLife(EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX,
                  Bind<&Me::SetFailTimeIndex>(this));
}

void RaidPhaseTowUI::InitData() {
    cannonVoteUI->InitData({.wait = PhaseArg(0),
                            .short_wait = PhaseArg(1),
                            .vote = PhaseArg(2),
                            .name = "RAID_CANNON_LOAD",
                            .title = "RAID_CANNON_QUESTION",
                            .note = "RAID_CANNON_NOTE",
                            .failed = "RAID_CANNON_REFUSED"});
    room_index_list_ = RaidRooms::Fighting();
    EVENT_DEFINE::RAID_CANNON_EFFECT_INIT.Raise(room_index_list_);
    for (size_t i = 0; i < cannon_icon_items.size(); ++i) {
        const bool is_there = i < room_index_list_.size();
        cannon_icon_items[i].SetActive(is_there);
        if (is_there) cannon_icon_items[i]->SetRoomIndex(room_index_list_[i]);
    }
    CannonReset();
    engine::ShowAsset(boss_icon, "hero/601100/icon");
    UpdateHp(FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp));
    RaidDragons::Instance().Show(0, RaidDragons::red);
}

int32_t RaidPhaseTowUI::EndFrame() const {
    return RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex();
}

RaidCannonIconItem* RaidPhaseTowUI::IconOf(int32_t room_index) const {
    const auto room = std::ranges::find(room_index_list_, room_index);
    const auto place = static_cast<size_t>(room - room_index_list_.begin());
    return place < std::min(room_index_list_.size(), cannon_icon_items.size())
               ? cannon_icon_items[place].Get()
               : nullptr;
}

void RaidPhaseTowUI::UpdateHp(int32_t hp) {
    int32_t hit = 0;
    for (const Widget<Picture>& icon : hp_gobs) icon.SetActive(hit++ < hp);
}

void RaidPhaseTowUI::StartChongneng(int32_t room_index) {
    RaidCannonIconItem* icon = IconOf(room_index);
    if (!icon) return;
    icon->SetState(RaidCannonIconItem::State::Loading);
    if (room_index != RaidRooms::Own()) cannon_start_room_index_ = room_index;
}

void RaidPhaseTowUI::UpdateChongnengProgress(int32_t room_index, const BigInt& hp, const BigInt& total_hp) {
    if (RaidCannonIconItem* icon = IconOf(room_index)) icon->SetHp(hp, total_hp);
}

void RaidPhaseTowUI::CreateCannonHp(int32_t smid, const BigInt& total_hp) {
    cannonBossHpUI->Open(smid, total_hp);
    cannonBossHpUI->SetBoss(TextOf("RAID_CANNON_GUARD"), "enemy/yeti");
    cannonBossHpUI->SetState(TextOf("RAID_CANNON_GUARD_NOTE"));
}

void RaidPhaseTowUI::CannonFinish(int32_t room_index) {
    if (RaidCannonIconItem* icon = IconOf(room_index)) {
        icon->SetState(RaidCannonIconItem::State::Loaded);
        const auto place = std::ranges::find(room_index_list_, room_index) - room_index_list_.begin();
        CannonIcon()->SetIconActive(static_cast<size_t>(place));
        const bool is_all = std::ranges::all_of(
            room_index_list_, [&](int32_t room) { return (current_cannon_ready_count_ >> room & 1) != 0; });
        if (is_all) CannonIcon()->CannonFinishScucess();
    }
    if (room_index == RaidRooms::Own()) cannonBossHpUI->Close();
    const bool is_first = cannon_finish_room_index_ == -1;
    if (is_first) cannon_finish_room_index_ = room_index;
}

void RaidPhaseTowUI::CannonReset() {
    for (const Widget<RaidCannonIconItem>& icon : cannon_icon_items) icon->Init();
    if (room_index_list_.size() > 1) CannonIcon()->Init(room_index_list_.size());
    cannonBossHpUI->Close();
    current_cannon_ready_count_ = 0;
    current_cannon_ready_fail_time_index_ = cannon_finish_room_index_ = cannon_start_room_index_ = -1;
}

// Once a cannon is loaded, shows how long the other rooms have to load theirs. Before that, tells a room that
// hasn't begun that another one has.
void RaidPhaseTowUI::ShowWindow() {
    const int32_t left = current_cannon_ready_fail_time_index_ - TimeUtils::GetCurrentTimeIndex();
    const bool is_open = cannon_finish_room_index_ != -1 && left > 0 && room_index_list_.size() > 1;
    const bool is_called = cannon_start_room_index_ != -1 && !cannonVoteUI->IsDecided();
    cannon_finish_tip_gob.SetActive(is_open || is_called);
    if (is_open) {
        cannon_finish_tip_text->SetValue(
            TextOf("SYSTEM_TIPS_1125",
                   {Concat(cannon_finish_room_index_ + 1), Concat(left / BATTLE_DEFINE::FRAME_RATE, 's')}));
    } else if (is_called) {
        cannon_finish_tip_text->SetValue(
            TextOf("RAID_CANNON_OTHERS", {Concat(cannon_start_room_index_ + 1)}));
    }
}

void RaidPhaseTowUI::OnStep() {
    const int32_t own = RaidRooms::Own();  // below 0: no raid is played
    const bool is_loaded = own >= 0 && (current_cannon_ready_count_ >> own & 1) != 0;
    const bool is_under_way = cannonVoteUI && cannonVoteUI->IsDecided();
    cannoning_gob.SetActive(is_under_way && !is_loaded);
    connon_finish_gob.SetActive(is_under_way && is_loaded);
    ShowWindow();
}

}  // namespace game
