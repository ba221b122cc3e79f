#include "ui/battle/raid/dragon_boss_detail_ui.h"

#include <string>
#include <vector>

#include "app/text/number_texts.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/target_follower.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(DragonBossDetalItem, name_text, damge_text, step_boss_gobs, step_enemy_gobs);
FIELDS(DragonBossDetailUI, team_1_item, team_2_item, cd_text, close_button);
FIELDS(DragonBuffItem, name_text);
FIELDS(DragonBuffList, dragon_buff_item);
FIELDS(RaidDebuffTipItem, desc_text);

namespace {

constexpr int32_t not_planned = -1;

}  // namespace

// ---- a room

void DragonBossDetalItem::Init(int32_t room_index) {
    room_index_ = room_index;
    RaidRooms::ShowName(name_text, room_index);
    if (room_index != RaidRooms::Own()) name_text->SetColor(engine::look::text);
}

void DragonBossDetalItem::SetData(bool is_boss, const BigInt& damage) {
    damge_text->SetValue(NumberTexts::GetSimpleValue(damage));
    SetState(is_boss, 0);
}

void DragonBossDetalItem::SetState(bool is_boss, int32_t state) {
    for (size_t step = 0; step < step_boss_gobs.size(); ++step) {
        const bool is_now = static_cast<int32_t>(step) == state;
        step_boss_gobs[step].SetActive(is_now && is_boss);
        step_enemy_gobs[step].SetActive(is_now && !is_boss);
    }
}

// ---- both of them

void DragonBossDetailUI::Init() {
    const std::vector<int32_t> rooms = RaidRooms::Fighting();
    if (!rooms.empty()) team_1_item->Init(rooms[0]);
    if (rooms.size() > 1) team_2_item->Init(rooms[1]);
}

void DragonBossDetailUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&DragonBossDetailUI::Close>(this));
}

void DragonBossDetailUI::OnHide() {
    close_time_index_ = not_planned;
    BasicUIScreen::OnHide();
}

void DragonBossDetailUI::Stay() {
    constexpr int32_t stays = 150;  // frames
    Object().SetActive(true);
    close_time_index_ = TimeUtils::GetCurrentTimeIndex() + stays;
    FrameCountdown::On(cd_text)->Until(close_time_index_);
}

void DragonBossDetailUI::Open(int32_t, int32_t max_room_index, const BigInt& damage_min,
                              const BigInt& damage_max) {
    Stay();
    change_time_index_ = not_planned;
    for (const Widget<DragonBossDetalItem>& team : {team_1_item, team_2_item}) {
        const bool is_boss = team && team->room_index() == max_room_index;
        team->SetData(is_boss, is_boss ? damage_max : damage_min);
    }
}

void DragonBossDetailUI::OpenChange(int32_t min_room_index, int32_t max_room_index) {
    constexpr int32_t waits = 60;  // frames
    Stay();
    change_time_index_ = TimeUtils::GetCurrentTimeIndex() + waits;
    change_max_room_index_ = max_room_index;
    for (const Widget<DragonBossDetalItem>& team : {team_1_item, team_2_item})
        team->SetState(team && team->room_index() == min_room_index, 1);
}

void DragonBossDetailUI::OnStep() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (change_time_index_ != not_planned && now >= change_time_index_) {
        change_time_index_ = not_planned;
        for (const Widget<DragonBossDetalItem>& team : {team_1_item, team_2_item})
            team->SetState(team && team->room_index() == change_max_room_index_, 2);
    }
    if (close_time_index_ != not_planned && now >= close_time_index_) Close();
}

// ---- what it withstands

void DragonBuffItem::SetData(const std::string& desc, int32_t total_value, int32_t value) {
    const std::string sign = value < 0 ? "" : "+";
    name_text->SetValue(TextOf(desc, {Concat(sign, total_value + value, '%')}));
}

void DragonBuffList::Show(const std::map<int32_t, int32_t>& added) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    std::vector<const BossDebuffVO*> shown;
    for (const BossDebuffVO& row : RaidBattleConfigManager::Instance().GetBossDebuffVOs(
             battle.level, battle.phase, battle.difficulty)) {
        shown.push_back(&row);
    }
    // The last row isn't shown, as its buff comes with each of the others.
    if (!shown.empty()) shown.pop_back();
    items_.Show(dragon_buff_item, shown, [&](DragonBuffItem& item, const BossDebuffVO* row) {
        const auto value = added.find(row->trigger_type);
        item.SetData(row->desc, row->total_buff_value, value == added.end() ? 0 : value->second);
    });
}

// ---- what was just done

void RaidDebuffTipItem::SetData(int32_t debuff, engine::Vec3 place) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BossDebuffVO* row = RaidBattleConfigManager::Instance().GetBossDebuffVO(battle.level, battle.phase,
                                                                                  battle.difficulty, debuff);
    if (row) Show(TextOf(row->desc, {Concat(row->buff_value, '%')}), place);
}

void RaidDebuffTipItem::SetAddHp(const BigInt& added, engine::Vec3 place) {
    Show(Concat('+', NumberTexts::GetSimpleValue(added)), place);
}

void RaidDebuffTipItem::Show(const std::string& text, engine::Vec3 place) {
    constexpr float stays = 1;
    desc_text->SetValue(text);
    Object().SetActive(true);
    TargetFollower::On(this)->Follow(place);
    CancelCall(Bind<&RaidDebuffTipItem::Close>(this));
    CallLater(stays, Bind<&RaidDebuffTipItem::Close>(this));
}

}  // namespace game
