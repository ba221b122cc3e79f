#include "ui/battle/heroes/hero_operation_ui.h"

#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/hero_prices.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/hud/own_player.h"

namespace game {

using engine::Shared;
using Code = FrameSyncActionType;

FIELDS(HeroOperationUI, face, star_text, attack_text, attack_speed_text, level_up_button, sell_button,
       sell_hero_text, operationEquipItems);

void HeroOperationUI::Open(int32_t hero_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    hero_smid_ = hero_smid;
    if (!me || hero_smid == -1) return Close();
    Object().SetActive(true);
    Refresh(*me);
}

void HeroOperationUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(level_up_button, Bind<&HeroOperationUI::LevelUp>(this));
    Listen(sell_button, Bind<&HeroOperationUI::Sell>(this));
}

void HeroOperationUI::Refresh(const PlayerInGameVO& me) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    if (!hero) return Close();
    if (face->Skin() != hero->skin_id) face->ShowCard(hero->skin_id);
    star_text->SetValue(engine::Concat(hero->star + 1, "/", BATTLE_DEFINE::HERO_MAX_STAR + 1));
    attack_text->SetValue(GameUtils::GetDamageSimpleValue(hero->attack.Get()));
    const int32_t tenths = hero->attack_speed * 10 / BATTLE_DEFINE::FRAME_RATE;
    attack_speed_text->SetValue(engine::Concat(tenths / 10, '.', tenths % 10, 's'));
    level_up_button.SetActive(FindPartner() != -1);
    sell_hero_text->SetValue(engine::Concat('+', HeroPrices::FieldSale(me, *hero)));
    int32_t place = 0;
    for (const auto& item : operationEquipItems) item->SetData(*hero, place++);
}

void HeroOperationUI::OnStep() {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    if (!hero) return Close();
    // There is one marker, and who is dragged needs it more.
    if (DragItem::IsDragging()) return;
    const BattleField& field = BattleField::Instance();
    const engine::Fixed range = hero->attack_range() > 0 ? hero->attack_range() : hero->skill_range();
    RangeMarkers::Instance().Show(RangeMarker::AttackRange, {.place = field.ToWorld(hero->hero_pos.Get()),
                                                             .range = field.ToWorld(range)});
}

void HeroOperationUI::OnHide() {
    RangeMarkers::Instance().Hide(RangeMarker::AttackRange);
    OwnPlayerView::OnHide();
}

int32_t HeroOperationUI::FindPartner() const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    if (!me || !hero || !hero->heroConfigData || hero->star >= BATTLE_DEFINE::HERO_MAX_STAR) return -1;
    return me->hero_backpack.GetReadOnlyArray().FindIndex(
        [&](int32_t skin) { return HeroUtils::HeroCanLevelUp(hero->heroConfigData->index, skin); });
}

void HeroOperationUI::LevelUp() {
    SendMerge(FindPartner(), hero_smid_);
}

void HeroOperationUI::Sell() {
    constexpr int32_t sold_sound = 307;
    SoundPlayManager::Instance().PlayFunctionSound(sold_sound);
    SendCommand({static_cast<int32_t>(Code::sell_hero_from_battle), hero_smid_});
    Close();
}

}  // namespace game
