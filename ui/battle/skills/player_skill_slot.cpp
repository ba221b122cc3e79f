#include "ui/battle/skills/player_skill_slot.h"

#include <algorithm>

#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/player_skill_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/records/campaign.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/base/long_press.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/to_fixed.h"

namespace game {

namespace {

const PlayerSkillVO* Skill() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    return me && !me->player_skill.IsNone() && me->player_skill.playerSkillConfigVO ? &me->player_skill
                                                                                    : nullptr;
}

// Duels have no skills of players, and sieges only those that work by themselves.
bool IsAllowed(PlayerSkillSlot::Kind kind) {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const bool works =
        kind == PlayerSkillSlot::Kind::Shown || CommandsOf(mode).Find(command::player_use_skill);
    return works && !IsMode(mode, ModeFamily::versus) && Store<FunctionOpening>().ArePlayerSkillsOpen();
}

int32_t CurrentWave() {
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    return battle ? battle->current_wave() : 0;
}

RangeMarker MarkerOf(int32_t damage_type) {
    return damage_type == 0 ? RangeMarker::HelpingSkill : RangeMarker::HarmingSkill;
}

}  // namespace

void PlayerSkillSlot::ListFields(engine::FieldList& list) {
    SkillSlot::ListFields(list);
    list.Add(NAMED_FIELDS(player_skill_name, Hidden(In(can_change_gob, tishi))));
}

void PlayerSkillSlot::OnShow() {
    SkillSlot::OnShow();
    LongPress::On(skill_button)->after = LongPress::soon;
}

void PlayerSkillSlot::InitData() {
    const PlayerSkillVO* skill = Skill();
    if (skill) kind_ = static_cast<Kind>(skill->playerSkillConfigVO->skill_type);
    Object().SetActive(skill && IsAllowed(kind_));
    if (!Object().Active()) return;
    engine::ShowAsset(icon, FieldOf(skill->playerSkillLvUpVO, &PlayerSkillLvUpVO::icon));
    player_skill_name->SetValue(TextOf(skill->playerSkillConfigVO->name));
}

void PlayerSkillSlot::SetLent(const GvePlayerSkillVO* skill) {
    gve_player_skill_ = skill;
    Object().SetActive(skill != nullptr);
    if (!skill) return;
    engine::ShowAsset(icon, skill->icon);
    player_skill_name->SetValue(TextOf(skill->name));
    ShowShare(1);
}

void PlayerSkillSlot::OnStep() {
    SkillSlot::OnStep();
    if (gve_player_skill_) return;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const PlayerSkillVO* skill = Skill();
    if (!me || !skill) return;
    const int32_t length = FieldOf(skill->playerSkillLvUpVO, &PlayerSkillLvUpVO::cd);
    const int32_t spared = (length * me->GetGuildSkillLevelEffect("guild_skill_6")).ToInt();
    ShowRest(skill->next_can_use_time_index, length - spared);
}

void PlayerSkillSlot::Use() {
    const PlayerSkillVO* skill = Skill();
    if (gve_player_skill_) return Explain();
    if (!skill) return;
    if (kind_ != Kind::Used) return Explain();
    if (!Rests()) SendCommand(CommandFor(-1));
}

void PlayerSkillSlot::Explain() {
    const PlayerSkillVO* skill = Skill();
    const BattleHud* hud = BattleHud::Current();
    if (hud && gve_player_skill_) {
        return hud->Explain(TextOf(gve_player_skill_->name), TextOf(gve_player_skill_->desc),
                            gve_player_skill_->icon, skill_button);
    }
    if (!skill || !hud) return;
    hud->Explain(TextOf(skill->playerSkillConfigVO->name),
                 TextOf(FieldOf(skill->playerSkillLvUpVO, &PlayerSkillLvUpVO::desc)),
                 FieldOf(skill->playerSkillLvUpVO, &PlayerSkillLvUpVO::icon), skill_button);
}

std::optional<PlayerSkillSlot::Aim> PlayerSkillSlot::WhatIsAimed() const {
    if (const GvePlayerSkillVO* lent = gve_player_skill_) return Aim{lent->damage_type, lent->skill_range};
    const PlayerSkillVO* skill = Skill();
    if (!skill || kind_ != Kind::Aimed) return {};
    return Aim{skill->playerSkillConfigVO->damage_type, skill->playerSkillConfigVO->skill_range};
}

void PlayerSkillSlot::Over(const BoardPoint& board) {
    const std::optional<Aim> aim = WhatIsAimed();
    if (!aim) return;
    if (!board.ground) return RangeMarkers::Instance().Hide(MarkerOf(aim->damage_type));
    const float range = BattleField::Instance().ToWorld(engine::Fixed(aim->range));
    RangeMarkers::Instance().Show(MarkerOf(aim->damage_type), {.place = *board.ground, .range = range});
}

void PlayerSkillSlot::Drop(const BoardPoint& board) {
    const std::optional<Aim> aim = WhatIsAimed();
    if (!aim || !board.ground) return;
    const engine::FixedVec3 at = BattleField::Instance().ToBattle(*board.ground);
    const int32_t x = Hundredths(at.x), z = Hundredths(at.z);
    if (gve_player_skill_) {
        SendCommand(command::gve_use_player_skill, gve_player_skill_->id, x, z);
    } else {
        SendCommand(command::player_use_skill, 0, x, z);
    }
}

void PlayerSkillSlot::EndDrag() {
    RangeMarkers::Instance().Hide(RangeMarker::HelpingSkill);
    RangeMarkers::Instance().Hide(RangeMarker::HarmingSkill);
}

bool PlayerSkillSlot::Takes(const BoardPoint& point, PlayerSkillVO::SKILL_TYPE kind) const {
    const PlayerSkillVO* skill = Skill();
    return skill && kind_ == Kind::Given && skill->skill_type == static_cast<int32_t>(kind) &&
           point.IsOn(Object());
}

void PlayerSkillSlot::ShowTaking(bool is_taking) {
    can_change_gob.SetActive(is_taking);
    if (is_taking) tishi->SetColor(Rests() ? engine::look::bad : engine::look::gold);
}

bool PlayerSkillSlot::Rests() {
    const PlayerSkillVO* skill = Skill();
    return skill && TimeUtils::GetCurrentTimeIndex() < skill->next_can_use_time_index;
}

void PlayerSkillSlot::UseOn(int32_t target) {
    if (Skill() && !Rests()) SendCommand(CommandFor(target));
}

D2D_CommondVO PlayerSkillSlot::CommandFor(int32_t target) {
    return command::player_use_skill(CurrentWave(), target, -1);
}

}  // namespace game
