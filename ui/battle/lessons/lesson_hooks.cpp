#include "ui/battle/lessons/lesson_hooks.h"

#include <algorithm>
#include <string_view>

#include "app/services/setting_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/commands/tutorial_commands.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "config/constants/teacher_define.h"
#include "config/managers/steps/guide_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/templates/fields.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

void LessonHooks::ListFields(engine::FieldList&) {}

namespace {

enum LeftPage : int32_t { bonds, challenges, damage };

const BattleUserDB& Battle() {
    return BattleUserDBManager::Instance().userDB;
}
int32_t Self() {
    return BattleUserDBManager::Instance().current_session_id;
}

// The first other player of the battle, or else the player himself.
int32_t Companion() {
    const std::vector<int32_t>& sites = Battle().sites;
    const auto other =
        std::ranges::find_if(sites, [](int32_t player) { return player > 0 && player != Self(); });
    return other == sites.end() ? Self() : *other;
}

SceneObject* FindPart(const std::string& path) {
    const BattleHud* hud = BattleHud::Current();
    return hud ? hud->BattleSceneFind(path) : nullptr;
}

void SetCameraDistance(const std::string& distance) {
    using namespace TEACHER_DEFINE;
    static constexpr struct {
        std::string_view word;
        int32_t value;
    } rows[] = {{"near", CAMERA_NEAR_VALUE}, {"mid", CAMERA_MID_VALUE}, {"far", CAMERA_FAR_VALUE}};
    for (const auto& row : rows) {
        if (row.word == distance) EVENT_DEFINE::CAMER_SCALE.Raise(static_cast<float>(row.value));
    }
}

}  // namespace

void LessonHooks::OnShow() {
    BasicUIScreen::OnShow();
    using namespace EVENT_DEFINE;
    Listen(TUTORIAL_SETLEFTBUTTON, Bind<&LessonHooks::OnTutorialSetLeftButton>(this));
    Listen(TUTORIAL_CLOSE_ATTACK_RANGE,
           Callback<void()>([] { RangeMarkers::Instance().Hide(RangeMarker::AttackRange); }));
    Listen(TUTORIAL_SET_IS_CAN_TOUCH, Bind<&LessonHooks::OnTutorialIsTouch>(this));
    Listen(TUTORIAL_SET_GOB_ACTIVE, Bind<&LessonHooks::OnTutorialGobActive>(this));
    Listen(TUTORIAL_MAKE_SHOP, Bind<&LessonHooks::OnTutorialShowShopUI>(this));
    Listen(TUTORIAL_SHOWWAVENUM, Bind<&LessonHooks::OnTutorialShowWave>(this));
    Listen(TUTORIAL_SET_CAMERADISTANCE, Bind<&SetCameraDistance>());
    Listen(TUTORIAL_UI_SHOW, Bind<&LessonHooks::InitUI>(this));
    Listen(TUTORIAL_TEACH_UI_SHOW, Bind<&LessonHooks::InitUI>(this));
    Listen(TUTORIAL_RESET, Bind<&LessonHooks::Undo>(this));
    Listen(GUIDE_MAKE_HERO, Bind<&LessonHooks::GuideMakeHero>(this));
    Listen(GUIDE_MAKE_HYKES, Bind<&LessonHooks::GuideMakeHykes>(this));
    Listen(GUIDE_ADD_TASK_HERO, Bind<&LessonHooks::GuideAddTaskHero>(this));
}

void LessonHooks::OnHide() {
    Undo();
    BasicUIScreen::OnHide();
}

// ---- tutorials

void LessonHooks::OnTutorialSetLeftButton(int32_t page) {
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    if (page == bonds) hud->OpenLeftPanel(*hud->fetter_ui);
    if (page == challenges) hud->CloseLeftPanel();  // the challenges are always in sight
    if (page == damage) hud->damageTipsUI->Open();
}

void LessonHooks::OnTutorialIsTouch(const std::string& path, bool can) {
    const SceneObject* part = FindPart(path);
    Button* button = part ? part->Get<Button>() : nullptr;
    if (!button) return;
    touchable_.emplace_back(*button, button->Interactable());
    button->SetInteractable(can);
}

void LessonHooks::OnTutorialGobActive(const std::string& path, bool is_active) {
    SceneObject* part = FindPart(path);
    if (!part) return;
    shown_.emplace_back(*part, part->Active());
    part->SetActive(is_active);
}

void LessonHooks::Undo() {
    BattleSettingManager::Instance().is_has_damage_tips =
        SettingManager::Instance().Get(Option::is_has_damage_tips);
    for (; !shown_.empty(); shown_.pop_back()) {
        if (shown_.back().first) shown_.back().first->SetActive(shown_.back().second);
    }
    for (; !touchable_.empty(); touchable_.pop_back()) {
        if (touchable_.back().first) touchable_.back().first->SetInteractable(touchable_.back().second);
    }
}

// Puts these heroes into the shop, for the price of a draw: at once, or with the player's next draw.
void LessonHooks::OnTutorialShowShopUI(const std::string& id) {
    const BattleHud* hud = BattleHud::Current();
    const MakeShopVO* row = Battle().is_single_prologue()
                                ? TutorialBattleConfigManager::Instance().GetMakeShopDataByID(id)
                                : nullptr;
    if (!row || !hud) return;
    if (row->is_refresh != 0) {
        hud->shopRefreshButton->controlRefreshHero = row->hero_id;
        return;
    }
    SendCommand(command::tutorial_set_shop, row->is_player != 0 ? Companion() : Self(), row->hero_id);
    if (row->is_player == 0) hud->shop_new_ui->BackBigShop();
}

void LessonHooks::OnTutorialShowWave(int32_t wave) {
    if (const BattleHud* hud = BattleHud::Current())
        hud->enemyIconUI->wave_text->SetValue(TextOf("SYSTEM_TIPS_21", {std::to_string(wave)}));
}

// Sets what the player has at the beginning of a tutorial.
void LessonHooks::InitUI(const std::string& id) {
    if (!id.starts_with("init_")) return;
    const InitVO* row = Battle().is_single_prologue()
                            ? TutorialBattleConfigManager::Instance().GetInitDataByID(id)
                            : TutorialBaseConfigManager::Instance().GetInitDataByID(id);
    if (!row) return;
    if (row->money >= 0) SendCommand(command::tutorial_set_gold, row->money);
    if (row->soul >= 0) SendCommand(command::tutorial_set_soul, row->soul);
    if (row->population >= 0) SendCommand(command::tutorial_set_population, row->population);
    for (const std::string& word : row->seting) {
        static constexpr std::string_view pages[] = {"leftbutton_fetter", "leftbutton_challenge",
                                                     "leftbutton_damage"};
        static constexpr std::string_view numbers[] = {"tipslow", "tipsmid", "tipshigh"};  // of damage
        const auto page = std::ranges::find(pages, word);
        const auto level = std::ranges::find(numbers, word);
        if (page != std::end(pages)) {
            EVENT_DEFINE::TUTORIAL_SETLEFTBUTTON.Raise(static_cast<int32_t>(page - pages));
        } else if (level != std::end(numbers)) {
            BattleSettingManager::Instance().is_has_damage_tips = static_cast<int32_t>(level - numbers);
        } else if (word == "auto_cardup") {
            TutorialGates::Instance().auto_merge = false;
        } else {
            OnTutorialGobActive(word, false);
        }
    }
    // With a companion in the battle the player merges his heroes himself.
    if (!Battle().is_single_prologue()) TutorialGates::Instance().auto_merge = false;
    if (!row->battle_card.empty()) EVENT_DEFINE::TUTORIAL_CHANGE_HERO.Raise(row->battle_card);
}

// ---- guides

void LessonHooks::GuideMakeHero(const std::string& id) {
    if (const GuideMakeHeroVO* row = GuideConfigManager::Instance().GetMakeHeroDataByID(id))
        SendCommand(command::guide_make_hero, row->hero_id, row->star, row->ditai);
}

void LessonHooks::GuideMakeHykes(const std::string& id) {
    const GuideMakeHykesVO* row = GuideConfigManager::Instance().GetMakeHykesDataByID(id);
    if (!row) return;
    RunInBattle(
        [wave = row->wave_id] { HykesInGameManager::Instance().PopupSinglePrologueGuideHykes(wave); });
}

void LessonHooks::GuideAddTaskHero(const std::string& id) {
    if (const GuideAddTaskHeroVO* row = GuideConfigManager::Instance().GetAddTaskHeroDataByID(id))
        SendCommand(command::guide_make_task_hero, row->hero_id);
}

}  // namespace game
