#include "ui/battle/equipment/equipment_cell.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_prices.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "config/constants/sound_define.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "ui/base/drag_item.h"
#include "ui/battle/bench/sell_bin.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/equipment/gve_hero_model_equip_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

FIELDS(EquipmentCell, face);

namespace {

bool IsMadeFor(const EquipmentLook& item, const BasicHero& hero, const PlayerInGameVO& me) {
    const int32_t kind = FieldOf(hero.heroConfigData, &HeroDataVO::hero_config_id);
    return hero.player_session_id == me.session_id && IsMode(me.game_mode, ModeFamily::gve) &&
           SettingManager::Instance().Is(Option::is_equip_recommand) &&
           std::find(item.heroes.begin(), item.heroes.end(), kind) != item.heroes.end();
}

// Above each hero the items that he wears already, and an arrow above the one who should get this item.
void ShowWornItems(const PlayerInGameVO& me, const PlayerInBattleEquipmentVO& item) {
    const EquipmentLook look_of_item = EquipmentLook::Of(item);
    std::vector<PlacingView::Badge> badges;
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const HeroModel* model = HeroModeManager::Instance().GetModel(smid);
        if (!hero || !model || !model->ShowsMarker()) continue;
        const size_t first = badges.size();
        const auto add = [&](const std::string& icon, engine::Color color) {
            badges.push_back({.place = model->MarkerPlace(), .icon = icon, .color = color});
        };
        for (const Equipment& worn : Wearing::WornBy(*hero, Wearing::SortOf(item))) {
            const EquipmentLook look = EquipmentLook::Of(*worn);
            add(look.IconWithoutArt(), look.Color());
        }
        if (IsMadeFor(look_of_item, *hero, me)) add("upgrade", engine::look::good);
        const float middle = (static_cast<float>(badges.size() - first) - 1) / 2;
        for (size_t i = first; i < badges.size(); ++i)
            badges[i].shift = static_cast<float>(i - first) - middle;
    }
    PlacingView::Instance().ShowBadges(std::move(badges));
}

}  // namespace

void EquipmentCell::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&EquipmentCell::Tap>(this);
    const Widget<DragItem> drag = DragItem::On(face);
    drag->drop_distance = DragItem::of_equipment;
    drag->MayLift = [this] { return CanBePulled() && EquipmentDrop::MaySell(hero_smid_); };
    drag->OnOver = Bind<&EquipmentCell::Over>(this);
    drag->OnDrop = Bind<&EquipmentCell::Drop>(this);
    drag->OnEnd = Bind<&EquipmentCell::EndDrag>(this);
}

void EquipmentCell::SetItem(const Equipment& item, int32_t hero_smid) {
    hero_smid_ = hero_smid;
    face.SetActive(static_cast<bool>(item));
    if (item == item_) return face->Mark({});
    // Another one has come, or it was merged or sold meanwhile: a drop would move the wrong one, and a tap
    // choose it.
    DragItem::On(face)->Cancel();
    engine::Pointer::Current().Forget(face->Object());
    item_ = item;
    if (item) face->Show(EquipmentLook::Of(*item));
}

void EquipmentCell::Over(engine::Vec2 point) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    BattleHud* hud = BattleHud::Current();
    if (!me || !hud || !item_) return;
    if (!EquipmentDrop::MaySell(hero_smid_)) return DragItem::On(face)->Cancel();
    constexpr int32_t lifted_sound = SOUND_DEFINE::function_naqizhuangbei;
    if (!std::exchange(is_lifted_, true)) SoundPlayManager::Instance().PlayFunctionSound(lifted_sound);
    if (!item_->IsAlchemyEquip()) hud->rubbish_gob->Open(EquipmentPrices::Sale(*me, *item_));
    const EquipmentDrop drop = EquipmentDrop::At(point, item_, hero_smid_);
    hud->gveHeroModelEquipUI->Show(drop.advice, item_);
    using Target = EquipmentDrop::Target;
    // With a hero's panel open the item goes to nobody on the field. Over a hero a larger panel tells of him.
    const bool tells_of_all =
        HeroBigBackPackUI::HeroSmid() == -1 && drop.advice.hero_smid == -1 && drop.target != Target::Bin;
    tells_of_all ? ShowWornItems(*me, *item_) : PlacingView::Instance().ShowBadges({});
    TellHeld(tells_of_all, drop.advice.hero_smid, point);
    hud->heroSkillUseUI->player_skill_item->ShowTaking(drop.target == Target::Skill);
    const bool is_gone =
        drop.target == Target::Bin || drop.target == Target::Skill || drop.target == Target::Mates;
    engine::Area::Of(face->Object())->SetOpacity(is_gone ? 0.35f : 1);
}

void EquipmentCell::TellHeld(bool is_held, int32_t hero_smid, engine::Vec2 point) const {
    if (!item_) return;
    const int32_t own = BattleUserDBManager::Instance().current_session_id, id = item_->equipment_config_id;
    const engine::Vec3 place = {point, 0};
    if (item_->IsAlchemyEquip()) {
        EVENT_DEFINE::ENDLESS_SHOW_OR_HIDE_SMALL_EQUIP(own).Raise(is_held);
        EVENT_DEFINE::ENDLESS_SHOW_OR_HIDE_BIG_EQUIP(own).Raise(hero_smid, id, place);
    } else {
        EVENT_DEFINE::GVE_SHOW_OR_HIDE_SMALL_EQUIP(own).Raise(is_held, id);
        EVENT_DEFINE::GVE_SHOW_OR_HIDE_BIG_EQUIP(own).Raise(hero_smid, id, place);
    }
}

void EquipmentCell::Drop(engine::Vec2 point) {
    EquipmentDrop::At(point, item_, hero_smid_).Do();
}

void EquipmentCell::EndDrag() {
    if (!std::exchange(is_lifted_, false)) return;  // it couldn't be pulled
    engine::Area::Of(face->Object())->SetOpacity(1);
    PlacingView::Instance().Clear();
    TellHeld(false, -1, {});
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    hud->rubbish_gob->Close();
    hud->heroSkillUseUI->player_skill_item->ShowTaking(false);
    hud->gveHeroModelEquipUI->Show({});
}

}  // namespace game
