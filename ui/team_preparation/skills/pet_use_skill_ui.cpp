#include "ui/team_preparation/skills/pet_use_skill_ui.h"

#include <algorithm>

#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/mode_family.h"
#include "net/messages/battle.h"
#include "net/messages/pvp.h"
#include "ui/base/page_window.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"
#include "ui/team_preparation/skills/battle_skill.h"

namespace game {

FIELDS(RoomPlayerSkillItem, playerSkillUI, Hidden(choose_gob), icon, num_text, current_gob, choose_button);
FIELDS(PetUseSkillUI, item_template, name_text, desc, skill_left_time, close_button, choose_button,
       unload_skill_button, unlock_use_button, gain_way_text);

void RoomPlayerSkillItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { playerSkillUI->Choose(skill_id_); });
}

void RoomPlayerSkillItem::SetData(int32_t player_skill_id) {
    skill_id_ = player_skill_id;
    const BattleSkill skill(player_skill_id);
    SetAddressableRawImage(icon, skill.Icon());
    num_text->SetValue("x" + std::to_string(skill.Cards()));
    SetChoose();
}

void RoomPlayerSkillItem::SetChoose() {
    choose_gob.SetActive(skill_id_ == playerSkillUI->choose_skill_id);
    current_gob.SetActive(skill_id_ == playerSkillUI->open_skill_id);
}

void PetUseSkillUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&PetUseSkillUI::Close>(this));
    Listen(choose_button, [this] { Change(choose_skill_id); });
    Listen(unload_skill_button, [this] { Change(-1); });
    Listen(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL, Bind<&PetUseSkillUI::Refresh>(this));
}

void PetUseSkillUI::Open(GameMode mode) {
    game_mode_ = mode;
    choose_skill_id = BattleSkill::GetPlayerSkillID(mode);
    Object().SetActive(true);
    Refresh();
}

void PetUseSkillUI::CheckSkillItemNum(GameMode mode) {
    const BattleSkill skill(BattleSkill::GetPlayerSkillID(mode));
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    const bool has_run_out = skill.IsKnown() && skill.IsCard() && skill.Cards() == 0 &&
                             UserDBManager::Instance().LoadLastSkillCardNum() > 0;
    if (!has_run_out || !hall) return;
    UserDBManager::Instance().SaveLastSkillCardNum();
    const auto choose = [mode] {
        HallScreens::Open<RoomPrepareUI_V2>([mode](RoomPrepareUI_V2& screen) { screen.Open(mode); });
    };
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_624"), Callback<void()>(choose),
                                 TextOf("SYSTEM_TIPS_1"));
}

// Marks the skill that the server has stored as the one in use.
void PetUseSkillUI::Refresh() {
    open_skill_id = BattleSkill::GetPlayerSkillID(game_mode_);
    std::vector<int32_t> skills = BattleSkill::GetSkillList(game_mode_);
    std::ranges::sort(skills);
    if (!skills.empty() && !std::ranges::binary_search(skills, choose_skill_id))
        choose_skill_id = skills.front();
    roomPlayerSkillItems_.Show(item_template, skills, &RoomPlayerSkillItem::SetData);
    Choose(choose_skill_id);
}

void PetUseSkillUI::Choose(int32_t skill_id) {
    choose_skill_id = skill_id;
    for (int i = 0; i < roomPlayerSkillItems_.Count(); ++i) roomPlayerSkillItems_[i]->SetChoose();
    const BattleSkill skill(skill_id);
    const bool is_used = skill_id == open_skill_id;
    const bool is_card = skill.IsKnown() && skill.IsCard();  // others aren't chosen here
    choose_button.SetActive(is_card && skill.IsOwned() && !is_used);
    unload_skill_button.SetActive(is_card && is_used);
    unlock_use_button.SetActive(is_card && !skill.IsOwned() && !is_used);
    if (!skill.IsKnown()) return;
    name_text->SetValue(skill.Name());
    desc->SetValue(skill.Description());
    gain_way_text->SetValue(skill.Way());
    skill_left_time->SetValue(std::to_string(skill.Rest()) + "s");
}

void PetUseSkillUI::Change(int32_t skill_id) {
    if (skill_id == open_skill_id) return;
    const C2S_ChangePlayerSkill wanted{.room_id = BattleReadyManager::Instance().room_id,
                                       .skill_id = skill_id};
    if (IsMode(game_mode_, ModeFamily::versus)) {
        Server::Send(C2S_MESSAGE_TYPE::PVP_CHANGE_PLAYER_SKILL, wanted);
    } else {
        Server::Send(C2S_MESSAGE_TYPE::CHANGE_PLAYER_SKILL, wanted);
    }
}

}  // namespace game
