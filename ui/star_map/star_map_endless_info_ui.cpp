#include "ui/star_map/star_map_endless_info_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/star_map/star_map_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(StarMapEndlessInfoUI, part_icon, part_name,
       In(all_info_node, level, progress_lv, exp_progress, own_num), In(all_info_starmap_node, part_desc),
       In(current_info_node, star_disc, star_icon, current_name, current_desc,
          In(change_gob, before_text, before_value, before_name, after_text, after_value, after_name),
          state_text, activate_button),
       total_text, stars_text, listAdapter, activate_own_num, get_from_button, help_button, starMapUI);

void StarMapEndlessInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(activate_button, Bind<&StarMapEndlessInfoUI::ActivateCurrentSkill>(this));
    Listen(get_from_button, Bind<&StarMapEndlessInfoUI::OnClickGetFrom>(this));
    Listen(help_button, Bind<&StarMapEndlessInfoUI::OnClickHelp>());
}

void StarMapEndlessInfoUI::SetProgressUI() {
    const StarMapType type = starMapUI->currentStarMapType;
    const std::string part = engine::Concat("STAR_MAP_", static_cast<int32_t>(type));
    const bool is_book = type == StarMapType::EndlessBook, is_any = type != StarMapType::Null;
    current_info_node.SetActive(false);
    all_info_node.SetActive(is_book);
    all_info_starmap_node.SetActive(is_any && !is_book);
    part_icon.SetActive(is_any);
    part_name.SetActive(is_any);
    if (!is_any) return;
    part_icon->SetSprite({.name = std::string(StarMapUI::IconOf(type))});
    part_name->SetValue(TextOf(part));
    part_desc->SetValue(TextOf(part + "_DESC"));
    total_text->SetValue(TextOf("STAR_MAP_TOTAL", {TextOf(part)}));
}

void StarMapEndlessInfoUI::SetSelectNodeUI() {
    current_info_node.SetActive(true);
    for (const Widget<SceneObject>& node : {all_info_node, all_info_starmap_node}) node.SetActive(false);
    part_icon.SetActive(false);
    part_name.SetActive(false);
}

void StarMapEndlessInfoUI::RefreshProgress() {
    const std::string points = std::to_string(StarPages::Shown().talent_skill_point);
    activate_own_num->SetValue(points + "/1");
    if (starMapUI->currentAniState != StarMapAniState::Middle) return;
    if (starMapUI->currentStarMapType != StarMapType::EndlessBook) {
        all_info_starmap_node.SetActive(starMapUI->currentStarMapType != StarMapType::Null);
        return;
    }
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const int64_t needed = PlayerConfigManager::Instance().GetUserLevelUpNeedEXP(player.level - 1);
    const int64_t reached = std::min<int64_t>(player.exp, needed);
    own_num->SetValue(points);
    level->SetValue(std::to_string(player.level));
    progress_lv->SetValue(engine::Concat(reached, '/', needed));
    exp_progress->SetValue(needed > 0 ? static_cast<float>(reached) / static_cast<float>(needed) : 0);
}

void StarMapEndlessInfoUI::SetCurrentInfo(int32_t skill_id, StarMapType type) {
    current_skill_id = skill_id;
    const SecretDictionTalentUp* talent =
        LevelCampaignConfigManager::Instance().GetStarMapInfoById(static_cast<int32_t>(type), skill_id);
    if (skill_id == -1 || !talent) return;
    RefreshProgress();
    SetSelectNodeUI();
    const int32_t* reached = StarPages::LevelsOf(type).Find(skill_id);
    const int32_t present = reached ? *reached : 0;
    ShowTalentIcon(star_icon, talent->icon);
    current_name->SetValue(TextOf(talent->name));
    current_desc->SetValue(TalentDescription(*talent, std::min(present + 1, talent->level)));
    ShowChange(*talent, present);
    const bool can_be_lit = reached && present == 0;
    activate_button.SetActive(can_be_lit);
    activate_button->SetInteractable(StarPages::Shown().talent_skill_point > 0);
    state_text.SetActive(!can_be_lit);
    state_text->SetValue(TextOf(reached ? "STAR_MAP_IS_LIT" : "STAR_MAP_IS_CLOSED"));
}

// Shows what all stars of the part give of this bonus together, without the star and with it.
void StarMapEndlessInfoUI::ShowChange(const SecretDictionTalentUp& talent, int32_t present) {
    const std::string title = talent.titles.empty() ? "" : talent.titles.front();
    const auto type = static_cast<StarMapType>(talent.type);
    const auto value_at = [&](int32_t level) {
        StarPages::Levels levels = StarPages::LevelsOf(type);
        levels[talent.skill_id] = level;
        const std::vector<EndlessBuffVO> all = TalentSummary(levels, type);
        const auto bonus = std::ranges::find(all, title, &EndlessBuffVO::id);
        if (bonus == all.end()) return TextOf("STAR_MAP_NONE");
        const std::string value = bonus->Value();
        return value.empty() ? TextOf("STAR_MAP_HAS") : value;
    };
    change_gob.SetActive(!title.empty());
    before_text->SetValue(TextOf(present > 0 ? "STAR_MAP_WITHOUT" : "STAR_MAP_NOW"));
    after_text->SetValue(TextOf(present > 0 ? "STAR_MAP_NOW" : "STAR_MAP_THEN"));
    before_value->SetValue(value_at(0));
    after_value->SetValue(value_at(std::max(present, 1)));
    for (const Widget<Text>& name : {before_name, after_name}) name->SetValue(TextOf(title));
}

void StarMapEndlessInfoUI::SetData(const StarPages::Levels& levels) {
    if (!Visible()) return;
    const StarMapType type = starMapUI->currentStarMapType;
    const auto is_lit = [&](const SecretDictionTalentUp* talent) {
        const int32_t* reached = levels.Find(talent->skill_id);
        return reached && *reached > 0;
    };
    const auto lit = std::ranges::count_if(
        LevelCampaignConfigManager::Instance().GetStarMapInfosByType(static_cast<int32_t>(type)), is_lit);
    stars_text->SetValue(TextOf("STAR_MAP_STARS", {std::to_string(lit)}));
    FillLater(
        listAdapter, [this, all = TalentSummary(levels, type)] { listAdapter->SetData(all); }, Then::Stay);
}

// Each press spends one point on the star.
void StarMapEndlessInfoUI::ActivateCurrentSkill() {
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL,
                 {.skill_id = current_skill_id, .current_knowledge_index = StarPages::ShownIndex()});
    LockUntilAnswer(activate_button, {S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_TALENT_UPLEVEL});
}

void StarMapEndlessInfoUI::OnClickGetFrom() {
    starMapUI->ShowTaskUI();
}
void StarMapEndlessInfoUI::OnClickHelp() {
    HelpTipUI::ShowHelpTip("STAR_MAP_HELP", "SYSTEM_TIPS_900");
}

}  // namespace game
