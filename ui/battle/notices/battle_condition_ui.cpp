#include "ui/battle/notices/battle_condition_ui.h"

#include <string>
#include <vector>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(BattleConditionUI, In(window_gob, close_button, tip_text));
FIELDS(BattleConditionButton, Hidden(tip_button));

namespace {

// What is special about this level, a line for each.
std::string ConditionsOf(GameMode mode) {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    std::vector<std::string> keys = FieldOf(level, &BattleConfigVO::battle_condition_desc);
    if (IsMode(mode, ModeFamily::endless)) {
        keys.push_back(EndlessBattleConfigManager::Instance().GetMapDesc(
            BattleUserDBManager::Instance().userDB.battle_level));
    }
    std::string text;
    for (const std::string& key : keys) {
        if (!key.empty() && key != "empty") text += engine::Concat(TextOf(key), '\n');
    }
    return text;
}

// The level's conditions, and what the player has to do for his red heroes.
std::string TextFor(const PlayerInGameVO& me) {
    std::string text = ConditionsOf(me.game_mode);
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(me.game_mode);
    if (!battle) return text;
    const RedCardUnlockInBattleManager& tasks = battle->Cards().RedTasks();
    const std::vector<int32_t> red_cards = tasks.GetPlayerUnlockedRedCardSkinIds(me.session_id);
    if (!red_cards.empty()) text += engine::Concat(TextOf("RED_CARD_TASKS"), '\n');
    for (const int32_t skin : red_cards) {
        const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
        text += engine::Concat(
            QualityColors::GetColorStr(QualityColors::GetHeroColor(FieldOf(hero, &HeroDataVO::colour)),
                                       TextOf(FieldOf(look, &SkinDataVO::name))),
            "：", tasks.GetUnlockProgressDescription(me.session_id, skin), '\n');
    }
    return text;
}

}  // namespace

// ---- all of it

void BattleConditionUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&BattleConditionUI::Close>(this));
}

void BattleConditionUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
}

void BattleConditionUI::Refresh(const PlayerInGameVO& me) {
    tip_text->SetValue(TextFor(me));
}

// ---- the way there

void BattleConditionButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(tip_button, Bind<&BattleConditionButton::TipClick>());
    Listen(EVENT_DEFINE::OPEN_BATTLE_CONDITION_TIPS(BattleUserDBManager::Instance().current_session_id),
           Bind<&BattleConditionButton::OpenTip>());
    // Opens by itself for a player who begins here, before he decides anything. It waits a frame, until his
    // data is there.
    CallLater(0, [] {
        const PlayerInGameVO* me = OwnPlayer::Vo();
        const BattleHud* hud = BattleHud::Current();
        if (me && hud && !ConditionsOf(me->game_mode).empty()) hud->battleConditionUI->Open();
    });
}

void BattleConditionButton::Refresh(const PlayerInGameVO& me) {
    tip_button.SetActive(!TextFor(me).empty());
}

void BattleConditionButton::TipClick() {
    const BattleHud* hud = BattleHud::Current();
    if (hud && hud->battleConditionUI.Active()) return hud->battleConditionUI->Close();
    OpenTip();
}

void BattleConditionButton::OpenTip() {
    if (const BattleHud* hud = BattleHud::Current()) hud->battleConditionUI->Open();
}

}  // namespace game
