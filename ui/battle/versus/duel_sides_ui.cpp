#include "ui/battle/versus/duel_sides_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/slide_bar.h"

namespace game {

FIELDS(DuelSide, icon_items, name_text, enemy_limit_text, enemy_limit_bar);
FIELDS(DuelSidesUI, own_side, other_side, Hidden(red_tip));

namespace {

constexpr int32_t nearly_broken = 5;

BaseGameDataInBattleManager::BaseHp CrystalOf(bool is_blue) {
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    return battle ? battle->BaseOf(is_blue) : BaseGameDataInBattleManager::BaseHp();
}

}  // namespace

void DuelSide::SetData(bool is_blue) {
    is_blue_ = is_blue;
    is_own_ = is_blue == BattleUserDBManager::Instance().userDB.is_blue_team;
    hp_ = -1;
    std::vector<const PlayerInGameVO*> players;
    if (const PlayerInGameManager* all = PlayerInGameManager::Instance()) {
        for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
            const PlayerInGameVO* player = all->GetPlayerInGameVO(session_id);
            if (player && player->is_blue_team == is_blue) players.push_back(player);
        }
    }
    for (size_t i = 0; i < icon_items.size(); ++i) {
        icon_items[i].SetActive(i < players.size());
        if (i >= players.size()) continue;
        icon_items[i]->SetIcon(players[i]->image);
        icon_items[i]->SetIconFrame(players[i]->ornament_map);
    }
    name_text->SetValue(TextOf(is_own_ ? "SYSTEM_TIPS_70" : "SYSTEM_TIPS_69"));
    const engine::Color color = is_own_ ? engine::look::good : engine::look::bad;
    enemy_limit_bar->SetColors(color, color);
}

void DuelSide::OnStep() {
    const auto [left, total] = CrystalOf(is_blue_);
    const int32_t last = std::exchange(hp_, std::max(left, 0));
    if (last == hp_) return;
    enemy_limit_text->SetValue(engine::Concat(hp_, '/', total));
    enemy_limit_text->SetColor(hp_ <= nearly_broken ? engine::look::bad : engine::look::text);
    const float share = static_cast<float>(hp_) / static_cast<float>(std::max(total, 1));
    if (last == -1) return enemy_limit_bar->SetValue(share);
    SlideBar::On(enemy_limit_bar)->SlideTo(share);
    if (hp_ < last) ShowLoss();
}

void DuelSide::ShowLoss() const {
    constexpr float grows = 0.08f, shrinks = 0.25f;
    if (!enemy_limit_text) return;
    SceneObject& number = enemy_limit_text->Object();
    engine::PlayTween(engine::InTurn(
        {engine::ScaleTo(number, {1.5f, 1.5f, 1}, grows), engine::ScaleTo(number, {1, 1, 1}, shrinks)}));
}

void DuelSidesUI::OnShow() {
    BasicUIScreen::OnShow();
    const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
    own_side->SetData(is_blue);
    other_side->SetData(!is_blue);
    is_warned_ = false;
    red_tip.SetActive(false);
    if (IsTraining(BattleUserDBManager::Instance().userDB.current_game_mode)) {
        // Its tools take the upper edge: both sides stand below, left of what the player has.
        engine::Area::Of(own_side->Object())->SetLayout(engine::AreaLayout::At(168, 70, 102, 48));
        engine::Area::Of(*red_tip)->SetLayout(engine::AreaLayout::At(168, 96, 102, 22));
        engine::Area::Of(other_side->Object())->SetLayout(engine::AreaLayout::At(278, 70, 102, 48));
    }
    Listen(EVENT_DEFINE::PVP_HP_CHANGE_UI, Bind<&DuelSidesUI::HpChange>(this));
}

void DuelSidesUI::HpChange() {
    constexpr float seconds = 3;
    const int32_t left = CrystalOf(BattleUserDBManager::Instance().userDB.is_blue_team).left;
    if (left > nearly_broken || std::exchange(is_warned_, true)) return;
    red_tip.SetActive(true);
    CallLater(seconds, [this] { red_tip.SetActive(false); });
}

}  // namespace game
