#include "ui/team_preparation/skills/pet_skill_select_ui.h"

#include <vector>

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"
#include "ui/team_preparation/skills/battle_skill.h"

namespace game {

FIELDS(PetSkillItem, icon);
FIELDS(PetSkillSelectItem, Hidden(choose_gob), icon, name_text, own_num_txt, lv_num, lock_gob, use_gob,
       choose_button);
FIELDS(PetSkillSelectUI, skill_list, skill_item, skill_item_name, skill_name, In(lv_gob, level_text),
       img_lvlFull, cd_time_text, skill_desc, gain_way_text, btn_use, btn_down);

void PetSkillItem::SetData(int32_t skill_id, int32_t skill_level, bool is_break) {
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    const bool is_there = heroes.GetPlayerSkillVOByID(skill_id) != nullptr;
    icon.SetActive(is_there);
    if (!is_there) return;
    SetAddressableRawImage(icon, FieldOf(heroes.GetPlayerSkillLvUpVO(skill_id, skill_level, is_break),
                                         &PlayerSkillLvUpVO::icon));
}

void PetSkillSelectItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { EVENT_DEFINE::OPEN_PET_SKILL_INFO.Raise(pet_skill_id_); });
}

void PetSkillSelectItem::SetData(const ListedSkill& shown) {
    pet_skill_id_ = shown.id;
    const BattleSkill skill(shown.id);
    SetAddressableRawImage(icon, skill.Icon());
    name_text->SetValue(skill.Name());
    const int32_t cards = skill.Cards();
    own_num_txt->SetValue(cards > 0 ? TextOf("SKILL_CARDS", {std::to_string(cards)}) : "");
    const bool has_level = skill.IsOwned() && !skill.IsCard();
    lv_num->SetValue(has_level ? TextOf("LEVEL_SHORT", {std::to_string(skill.Level())}) : "");
    lock_gob.SetActive(!skill.IsOwned());
    use_gob.SetActive(skill.IsUsedIn(shown.mode));
    choose_gob.SetActive(shown.is_chosen);
}

void PetSkillSelectUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_use, [this] { Change(choose_skill_id); });
    Listen(btn_down, [this] { Change(-1); });
    Listen(EVENT_DEFINE::OPEN_PET_SKILL_INFO, Bind<&PetSkillSelectUI::UpdateSkillInfo>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL, Bind<&PetSkillSelectUI::Refresh>(this));
    Listen(S2C_MESSAGE_TYPE::PET_USE_SKIN_ERROR, &UIUtils::ShowRefusal);
}

void PetSkillSelectUI::Open(GameMode mode) {
    game_mode = mode;
    all_skill_ids_ = BattleSkill::GetSkillList(mode);
    skill_list->SetNormalizedPosition(1);
    Object().SetActive(true);
    UpdateSkillInfo(all_skill_ids_.empty() ? 0 : all_skill_ids_.front());
}

// Keeps the order in which the skills were when the page was opened.
void PetSkillSelectUI::FillList() {
    std::vector<ListedSkill> shown;
    for (const int32_t id : all_skill_ids_) shown.push_back({id, game_mode, id == choose_skill_id});
    FillLater(skill_list, [this, shown] { skill_list->SetItems(shown); });
}

void PetSkillSelectUI::UpdateSkillInfo(int32_t skill_id) {
    choose_skill_id = skill_id;
    FillList();
    const BattleSkill skill(skill_id);
    const bool is_used = skill.IsUsedIn(game_mode);
    btn_use.SetActive(skill.IsOwned() && !is_used);
    btn_down.SetActive(is_used);
    lv_gob.SetActive(skill.IsKnown() && !skill.IsCard());
    img_lvlFull.SetActive(skill.IsOfHighestLevel());
    skill_item->SetData(skill_id, skill.StepNow(), skill.IsAwake());
    if (!skill.IsKnown()) return;
    skill_item_name->SetValue(skill.Name());
    skill_name->SetValue(skill.Kind());
    level_text->SetValue(TextOf("LEVEL_SHORT", {std::to_string(skill.Level())}));
    cd_time_text->SetValue(TextOf("SKILL_RESTS_FOR", {std::to_string(skill.Rest())}));
    skill_desc->SetValue(skill.Description());
    gain_way_text->SetValue(skill.Way().empty() ? "" : TextOf("SKILL_WAY", {skill.Way()}));
}

// Asks for another skill. The page is redrawn when the server answers.
void PetSkillSelectUI::Change(int32_t skill_id) {
    if (skill_id != 0) Store<PetCollection>().ChangePetBattleSkill(skill_id);
}

}  // namespace game
