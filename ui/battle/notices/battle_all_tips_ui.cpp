#include "ui/battle/notices/battle_all_tips_ui.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/picture_loader.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/heroes/card_stack.h"
#include "ui/battle/heroes/shop_skill_item.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/told_reach.h"
#include "ui/heroes/bond_row.h"

namespace game {

FIELDS(BattleAllTipsUI, In(card_gob, skillTipsUI, equipmentDescUI, fetterTipsUI, fetter_text, btn_close));

namespace {

constexpr float edge = 12;  // between the card and what is around it

}  // namespace

void BattleAllTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BattleAllTipsUI::Close>(this));
}

void BattleAllTipsUI::OnStep() {
    BasicUIScreen::OnStep();
    if (!engine::Display::Exists()) return;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (!input.pressed) return;
    const engine::Area* area = target_ ? engine::Area::Of(target_->Object()) : nullptr;
    put_away_ = area && area->ContainsScreenPoint(input.pointer) ? target_ : nullptr;
    put_away_at_ = engine::Runtime::Current().Clock().total;
    Close();
}

void BattleAllTipsUI::OnHide() {
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
    BasicUIScreen::OnHide();
}

void BattleAllTipsUI::Show(const engine::Component* part, const Target& target) {
    // The press that has closed the card becomes a click only now.
    constexpr double one_touch = 1;  // seconds
    const Target put_away = std::exchange(put_away_, nullptr);
    const bool is_recent = engine::Runtime::Current().Clock().total - put_away_at_ < one_touch;
    if (target && put_away == target && is_recent) return;
    target_ = target;
    Object().SetActive(true);
    engine::PutInFront(Object());  // panels with dialogs have come there before
    const auto is_it = [&](const auto& widget) { return widget && widget.Get() == part; };
    skillTipsUI.SetActive(is_it(skillTipsUI));
    equipmentDescUI.SetActive(is_it(equipmentDescUI));
    fetterTipsUI.SetActive(is_it(fetterTipsUI));
    fetter_text.SetActive(fetterTipsUI.Active());
    StackInCard(card_gob, edge, {skillTipsUI, equipmentDescUI, fetterTipsUI, fetter_text});
    if (!target || !card_gob) return;

    // Places the card on the side of the target that is nearer to the middle of the screen, and at its height
    // unless that leads off the screen.
    const engine::Area& screen = *engine::Area::Of(Object());
    engine::Area& card = *engine::Area::Of(*card_gob);
    const engine::Rect whole = screen.ScreenRect();
    const engine::Rect there = engine::Area::Of(target->Object())->ScreenRect();
    const float pixels = whole.width / screen.Size().x;
    const engine::Vec2 size = card.Size();
    const bool is_right = there.Center().x > whole.Center().x;
    const float x = is_right ? (there.x - whole.x) / pixels - edge - size.x
                             : (there.x + there.width - whole.x) / pixels + edge;
    const float y = (whole.y + whole.height - there.y - there.height) / pixels;
    card.SetLayout(engine::AreaLayout::At(
        x, std::clamp(y, edge, std::max(edge, screen.Size().y - size.y - edge)), size.x, size.y));
}

void BattleAllTipsUI::ShowSkillTips(const BasicHero& hero, const std::string& skill_id,
                                    const Target& target) {
    skillTipsUI->SetSkillData(skill_id, hero.skin_id, hero.quality_level, hero.star);
    if (skillTipsUI.Active()) Show(skillTipsUI.Get(), target);
}

void BattleAllTipsUI::ShowTextTips(std::string_view name, std::string_view desc, const std::string& icon,
                                   const Target& target) {
    skillTipsUI->skill_name->SetValue(std::string(name));
    skillTipsUI->desc_text->SetValue(std::string(desc));
    engine::ShowAsset(skillTipsUI->icon, icon);
    Show(skillTipsUI.Get(), target);
}

void BattleAllTipsUI::ShowEquipTips(int32_t equipment_config_id, const Target& target) {
    equipmentDescUI->SetData(equipment_config_id);
    if (equipmentDescUI.Active()) Show(equipmentDescUI.Get(), target);
}

void BattleAllTipsUI::ShowEquipTips(const Equipment& item, int32_t hero_smid, const Target& target) {
    equipmentDescUI->SetData(item, hero_smid);
    if (equipmentDescUI.Active()) Show(equipmentDescUI.Get(), target);
}

namespace {

// Shows on the field how far the bond reaches for the hero whose panel is open, if the bond works.
void ShowReachOf(const PlayerInGameVO& owner, const Bond& bond) {
    const BattleHud* hud = BattleHud::Current();
    const engine::Shared<BasicHero> hero =
        hud ? BasicHeroManager::Instance().GetHero(hud->OpenHero()) : nullptr;
    if (!hero || hero->player_session_id != owner.session_id ||
        !owner.all_ready_fetter_list.Get()->contains(bond.record->id))
        return;
    const std::vector<std::string>& own = FieldOf(hero->heroConfigData, &HeroDataVO::fetters_id);
    const auto place = std::find(own.begin(), own.end(), bond.record->id);
    if (place == own.end()) return;
    const int32_t trigger = hero->GetFetterTriggerId(static_cast<int32_t>(place - own.begin()));
    if (trigger != -1) ToldReach::Show(*hero, hero->GetFetterTriggerSmid(trigger));
}

}  // namespace

void BattleAllTipsUI::ShowFetterTips(std::string_view fetter_id, const Target& target,
                                     const PlayerInGameVO* owner) {
    const Bond bond =
        Bond::Of(fetter_id, [&](int32_t hero) { return owner && owner->HasHeroInBattleFiled(hero); });
    if (!bond.record) return;
    fetterTipsUI->SetData(bond);
    fetter_text->SetValue(
        bond.EffectsOfMembers([&](int32_t hero) { return owner ? owner->GetHeroQuality(hero) : 0; }));
    engine::Area::Of(fetter_text->Object())->SetFit(engine::Area::Fit::Height);
    engine::Area::Of(fetter_text->Object())->FitNow();
    Show(fetterTipsUI.Get(), target);
    if (owner && Object().Active()) ShowReachOf(*owner, bond);
}

}  // namespace game
