#include "ui/tower/heroes/tower_equip_ui.h"

#include <algorithm>
#include <map>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/players/wearing.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/making/materials_ui.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tips/item_info_tips_ui.h"
#include "ui/tower/heroes/tower_hero_item.h"

namespace game {

FIELDS(TowerEquipBackItem,
       In(drag_gob, face, Hidden(In(merge_active_gob, choosed_gob)), Hidden(jiantou), Hidden(replace_jiantou),
          Hidden(hero_name)),
       Hidden(hero_icon));
FIELDS(TowerWarHeroBackPackUI, In(slots_gob, operationEquipItems), equip_name, equip_desc,
       equipmentGridAdapter, Hidden(empty_text), btn_open_synthesis, Hidden(btn_close_synthesis),
       Hidden(synthesis_button), hero_tips_button, btn_open_tips, autoSynthesisEquipmentUI);

namespace {

const EquipmentConfigVO* FindEquipment(int32_t id) {
    return ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
}
int32_t LevelOf(int32_t id) {
    return FieldOf(FindEquipment(id), &EquipmentConfigVO::lv);
}
bool LiesOn(const SceneObject& object, engine::Vec2 point) {
    return object.Active() && engine::Area::Of(object)->ContainsScreenPoint(point);
}

}  // namespace

// ---- a piece

void TowerEquipBackItem::OnShow() {
    TowerScreen::OnShow();
    face->tapped = Bind<&TowerEquipBackItem::Tap>(this);
    const Widget<DragItem> drag = DragItem::On(drag_gob);
    drag->drop_distance = DragItem::of_equipment;
    drag->list_angle = 20;  // what the hero wears lies above the list
    drag->MayLift = [this] {
        const bool is_worn = shown_.piece.hero_id == shown_.backpack->Hero();
        return shown_.piece.equip_config_id != 0 && (is_worn || !shown_.backpack->IsSynthesisActive());
    };
    drag->OnOver = Bind<&TowerEquipBackItem::ShowTarget>(this);
    drag->OnDrop = Bind<&TowerEquipBackItem::Drop>(this);
    drag->OnEnd = Bind<&TowerEquipBackItem::HideTarget>(this);
}

void TowerEquipBackItem::SetData(const Shown& shown) {
    if (shown_.piece != shown.piece) DragItem::On(drag_gob)->Cancel();
    shown_ = shown;
    const EquipmentLook look = EquipmentLook::OfConfig(shown.piece.equip_config_id);
    face->Show(look);
    face->Mark({.chosen = shown.is_chosen, .locked = shown.is_locked});
    merge_active_gob.SetActive(shown.piece.smid >= 0 && shown.backpack->IsSynthesisActive());
    choosed_gob.SetActive(shown.is_chosen);
    const SkinDataVO* wearer =
        shown.piece.hero_id == TowerEquipItemModel::nobody
            ? nullptr
            : HeroConfigManager::Instance().GetSkinData(TowerSkinOf(shown.piece.hero_id));
    hero_icon.SetActive(wearer != nullptr);
    if (wearer) SetAddressableRawImage(hero_icon, wearer->icon);
}

void TowerEquipBackItem::Tap() {
    if (shown_.is_locked) return UIUtils::ShowTip("GVE_WARNING_14");
    if (shown_.piece.equip_config_id != 0) shown_.backpack->Choose(shown_.piece);
}

void TowerEquipBackItem::ShowTarget(engine::Vec2 point) {
    const TowerWarHeroBackPackUI& backpack = *shown_.backpack;
    if (shown_.piece.hero_id == backpack.Hero()) return;  // it's worn already, and can only be taken off
    const bool replaces = backpack.WornAt(point).equip_config_id != 0;
    jiantou.SetActive(!replaces && backpack.IsOnHero(point));
    replace_jiantou.SetActive(replaces);
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    hero_name.SetActive(true);
    hero_name->SetValue(TextOf(FieldOf(heroes.GetSkinData(backpack.Hero()), &SkinDataVO::name)));
    hero_name->SetColor(QualityColors::GetHeroColorByIndex(
        FieldOf(heroes.GetHeroData(backpack.Hero()), &HeroDataVO::colour)));
}

void TowerEquipBackItem::HideTarget() {
    jiantou.SetActive(false);
    replace_jiantou.SetActive(false);
    hero_name.SetActive(false);
}

void TowerEquipBackItem::Drop(engine::Vec2 point) {
    if (shown_.piece.equip_config_id != 0) shown_.backpack->Drop(shown_.piece, point);
}

// ---- all of them

void TowerWarHeroBackPackUI::OnShow() {
    TowerScreen::OnShow();
    PageWindow::On(autoSynthesisEquipmentUI);
    Listen(btn_open_synthesis, engine::Callback<void()>([this] { SetSynthesis(true); }));
    Listen(btn_close_synthesis, engine::Callback<void()>([this] { SetSynthesis(false); }));
    Listen(synthesis_button, Bind<&TowerWarHeroBackPackUI::SynthesisOnClick>(this));
    Listen(btn_open_tips, engine::Callback<void()>([] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_531"); }));
    Listen(hero_tips_button, engine::Callback<void()>([this] {
               OpenItemTip({hero_id_, ITEM_TYPE::hero, 0});
           }));
    const auto refresh = Bind<&TowerWarHeroBackPackUI::Refresh>(this);
    Listen(tower::wear, refresh);
    Listen(tower::take_off, refresh);
    Listen(tower::move_piece, refresh);
    Listen(tower::synthesis, refresh);
}

void TowerWarHeroBackPackUI::Open(int32_t hero) {
    hero_id_ = hero;
    Object().SetActive(true);
    Refresh();
}

// Lists the pieces in the bag first, the best in front, and then what other heroes wear.
void TowerWarHeroBackPackUI::Refresh() {
    pieces_.clear();
    for (const int32_t id : Climb().equipment_backpack) pieces_.push_back({.equip_config_id = id});
    std::stable_sort(pieces_.begin(), pieces_.end(), [](const auto& a, const auto& b) {
        return std::pair(LevelOf(a.equip_config_id), a.equip_config_id) >
               std::pair(LevelOf(b.equip_config_id), b.equip_config_id);
    });
    for (const auto& [id, hero] : Climb().choosed_heroes) {
        if (id == hero_id_) continue;
        for (const auto& [slot, piece] : hero.equipment_backpack) pieces_.push_back({piece, id, slot});
    }
    int32_t smid = 0;
    for (TowerEquipItemModel& piece : pieces_) piece.smid = smid++;
    chosen_ = {};
    synthesis_equip_list_.clear();
    autoSynthesisEquipmentUI.SetActive(false);  // it asks about them
    ShowChosen();
    EVENT_DEFINE::EQUIP_SYNTHESIS_CHOOSE_ITEM.Raise();
}

void TowerWarHeroBackPackUI::ShowChosen() {
    const TowerHeroInfo* hero = Climb().GetHeroInfo(hero_id_);
    const int32_t count = hero ? hero->SlotCount() : 0;
    const int32_t open = hero ? hero->OpenSlotCount() : 0;
    const engine::Widget<TowerWarHeroBackPackUI> self = this;
    std::vector<TowerEquipItemModel> worn;  // side by side, without the gaps between their places
    if (hero) {
        for (const auto& [pos, id] : hero->equipment_backpack) worn.push_back({id, hero_id_, pos});
    }
    for (size_t i = 0; i < operationEquipItems.size(); ++i) {
        const Widget<TowerWarHeroEquipItem>& place = operationEquipItems[i];
        const bool is_worn = i < worn.size();
        const TowerEquipItemModel piece = is_worn ? worn[i] : TowerEquipItemModel();
        place.SetActive(static_cast<int32_t>(i) < count);
        place->SetData(
            {piece, is_worn && piece == chosen_, !is_worn && static_cast<int32_t>(i) >= open, self});
        place->hero_icon.SetActive(false);  // hidden, as all these pieces belong to the same hero
        place->face->equip_name.SetActive(true);
    }

    const EquipmentLook look = EquipmentLook::OfConfig(chosen_.equip_config_id);
    equip_name->SetValue(look.IsKnown() ? look.name
                                        : TextOf(is_synthesis_ ? "TOWER_MELT_HINT" : "TOWER_EQUIP_HINT"));
    equip_name->SetColor(look.IsKnown() ? look.Color() : engine::look::note);
    equip_desc->SetValue(look.Effect() + ChangeByChosen());
    synthesis_button->SetInteractable(CanAutoSynthesisAllEquipment(synthesis_equip_list_) > 2);
    empty_text.SetActive(pieces_.empty());
    const bool wears_all = hero && !hero->equipment_backpack.Empty();
    empty_text->SetValue(TextOf(wears_all ? "TOWER_EQUIP_ALL_WORN" : "TOWER_EQUIP_NONE"));
    FillLater(equipmentGridAdapter, Bind<&TowerWarHeroBackPackUI::Fill>(this));
}

// How the hero's attack changes if he puts on the chosen piece, or takes it off: "，攻击 220 → 240".
std::string TowerWarHeroBackPackUI::ChangeByChosen() const {
    if (chosen_.equip_config_id == 0 || is_synthesis_) return {};
    const bool is_worn = chosen_.hero_id == hero_id_;
    const TowerEquipItemModel replaced = is_worn ? chosen_ : WornLike(chosen_);
    if (!is_worn && !WhyNot(chosen_, replaced).empty()) return {};
    std::vector<int32_t> worn = TowerEquipmentOf(hero_id_);
    const int64_t before = TowerHeroAttack(hero_id_, worn);
    std::erase(worn, replaced.equip_config_id);
    if (!is_worn) worn.push_back(chosen_.equip_config_id);
    const int64_t after = TowerHeroAttack(hero_id_, worn);
    if (after == before) return {};
    return TextOf("TOWER_WEAR_CHANGES", {std::to_string(before), std::to_string(after)});
}

void TowerWarHeroBackPackUI::Fill() {
    std::vector<TowerEquipBackItem::Shown> rows;
    for (const TowerEquipItemModel& piece : pieces_) {
        const auto& chosen = synthesis_equip_list_;
        const bool is_chosen = is_synthesis_
                                   ? std::find(chosen.begin(), chosen.end(), piece.smid) != chosen.end()
                                   : piece == chosen_;
        rows.push_back({piece, is_chosen, false, this});
    }
    equipmentGridAdapter->SetData(rows);
}

void TowerWarHeroBackPackUI::Choose(const TowerEquipItemModel& piece) {
    // In the frame of an answer, rows of the list before can still be touched.
    if (piece.smid >= 0 && std::ranges::find(pieces_, piece) == pieces_.end()) return;
    if (is_synthesis_ && piece.smid >= 0) {
        std::vector<int32_t>& chosen = synthesis_equip_list_;
        const auto found = std::find(chosen.begin(), chosen.end(), piece.smid);
        if (found != chosen.end()) {
            chosen.erase(found);
        } else {
            chosen.push_back(piece.smid);
        }
    }
    chosen_ = piece;
    ShowChosen();
    EVENT_DEFINE::EQUIP_SYNTHESIS_CHOOSE_ITEM.Raise();
}

bool TowerWarHeroBackPackUI::IsOnHero(engine::Vec2 point) const {
    return LiesOn(*slots_gob, point) || (shows_hero && shows_hero(point));
}

TowerEquipItemModel TowerWarHeroBackPackUI::WornAt(engine::Vec2 point) const {
    for (const Widget<TowerWarHeroEquipItem>& place : operationEquipItems) {
        if (place && LiesOn(place->Object(), point)) return place->Piece();
    }
    return {};
}

void TowerWarHeroBackPackUI::Drop(const TowerEquipItemModel& piece, engine::Vec2 point) {
    // While an answer is awaited, nothing can be melted or put on.
    if (!btn_open_synthesis->Interactable() || !btn_close_synthesis->Interactable()) return;
    if (piece.hero_id == hero_id_) {
        UnLoadEquip(piece);
    } else if (!is_synthesis_ && IsOnHero(point)) {
        Wear(piece, WornAt(point));
    }
}

TowerEquipItemModel TowerWarHeroBackPackUI::WornLike(const TowerEquipItemModel& piece) const {
    const TowerHeroInfo* hero = Climb().GetHeroInfo(hero_id_);
    const EquipmentConfigVO* row = FindEquipment(piece.equip_config_id);
    if (!hero || !row) return {};
    for (const auto& [slot, id] : hero->equipment_backpack) {
        const EquipmentConfigVO* other = FindEquipment(id);
        if (other && other->index == row->index) return {id, hero_id_, slot};
    }
    return {};
}

std::string_view TowerWarHeroBackPackUI::WhyNot(const TowerEquipItemModel& piece,
                                                const TowerEquipItemModel& replaced) const {
    const bool replaces = replaced.equip_config_id != 0;
    const TowerHeroInfo* hero = Climb().GetHeroInfo(hero_id_);
    const EquipmentConfigVO* row = FindEquipment(piece.equip_config_id);
    if (!hero || !row) return "TOWER_EQUIP_HINT";
    const auto worn = static_cast<int32_t>(hero->equipment_backpack.Count());
    if (!replaces && worn >= hero->SlotCount()) return "GVE_WARNING_13";
    if (!replaces && worn >= hero->OpenSlotCount()) return "GVE_WARNING_14";
    const auto points_of = [](const EquipmentConfigVO& item) { return Wearing::PointsOf(item.id, item.lv); };
    int32_t points =
        ShopConfigManager::Instance().GetFormulaSlotNum(game::Store<HeroCollection>().GetTotalHeroQuality());
    for (const auto& [slot, id] : hero->equipment_backpack) {
        const EquipmentConfigVO* other = FindEquipment(id);
        if (!other) continue;
        // A hero wears only one piece of a kind, but it can be replaced by one of another level.
        const bool makes_room = replaces && slot == replaced.pos && id != piece.equip_config_id;
        if (other->index == row->index && !makes_room) return "GVE_WARNING_15";
        points -= points_of(*other);
    }
    if (points_of(*row) > 0 && points_of(*row) > points) return "SYSTEM_TIPS_603";
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero_id_);
    const bool is_for_him =
        row->hero_config_id == -1 || row->hero_config_id == FieldOf(skin, &SkinDataVO::hero_original_id);
    return is_for_him ? "" : "GVE_WARNING_16";
}

// Tells at once what the server would refuse; otherwise it's asked.
void TowerWarHeroBackPackUI::Wear(const TowerEquipItemModel& piece, const TowerEquipItemModel& replaced) {
    constexpr int32_t worn_sound = SOUND_DEFINE::function_chuanzhuangbei;
    const std::string_view why_not = WhyNot(piece, replaced);
    if (!why_not.empty()) return UIUtils::ShowTip(why_not);
    const bool replaces = replaced.equip_config_id != 0;
    const int32_t place = replaces ? replaced.pos : Climb().GetHeroInfo(hero_id_)->GetEmptyIndex();
    if (piece.hero_id == TowerEquipItemModel::nobody) {
        Ask(btn_open_synthesis, tower::wear,
            {.position = place, .equip_id = piece.equip_config_id, .hero_id = hero_id_});
        SoundPlayManager::Instance().PlayFunctionSound(worn_sound);
    } else {
        Ask(btn_open_synthesis, tower::move_piece,
            {.from_hero = piece.hero_id,
             .from_position = piece.pos,
             .to_hero = hero_id_,
             .to_position = place});
    }
}

void TowerWarHeroBackPackUI::UnLoadEquip(const TowerEquipItemModel& piece) {
    Ask(is_synthesis_ ? btn_close_synthesis : btn_open_synthesis, tower::take_off,
        {.position = piece.pos, .hero_id = piece.hero_id});
}

// ---- melting

void TowerWarHeroBackPackUI::SetSynthesis(bool is_on) {
    is_synthesis_ = is_on;
    btn_open_synthesis.SetActive(!is_on);
    btn_close_synthesis.SetActive(is_on);
    synthesis_button.SetActive(is_on);
    synthesis_equip_list_.clear();
    ShowChosen();
    EVENT_DEFINE::EQUIP_SYNTHESIS_ACTIVE.Raise();
}

int32_t TowerWarHeroBackPackUI::CanAutoSynthesisAllEquipment(const std::vector<int32_t>& smids) const {
    constexpr int32_t highest = 6;
    std::map<int32_t, int32_t> by_level;
    for (const int32_t smid : smids) {
        const auto place = static_cast<size_t>(smid);
        if (smid >= 0 && place < pieces_.size()) ++by_level[LevelOf(pieces_[place].equip_config_id)];
    }
    int32_t count = 0;
    for (const auto& [level, pieces] : by_level) {
        if (level >= 1 && level <= highest) count += pieces - pieces % 3;
    }
    return count;
}

void TowerWarHeroBackPackUI::SynthesisOnClick() {
    const int32_t count = CanAutoSynthesisAllEquipment(synthesis_equip_list_);
    autoSynthesisEquipmentUI->ShowConfirm(TextOf("SYSTEM_TIPS_552", {std::to_string(count)}),
                                          Bind<&TowerWarHeroBackPackUI::Synthesise>(this),
                                          TextOf("SYSTEM_TIPS_1"));
}

void TowerWarHeroBackPackUI::Synthesise() {
    C2S_TowerEquipSynthesis request;
    for (const int32_t smid : synthesis_equip_list_) {
        const TowerEquipItemModel& piece = pieces_[static_cast<size_t>(smid)];
        if (piece.hero_id == TowerEquipItemModel::nobody) {
            request.equip_ids.push_back(piece.equip_config_id);
        } else {
            request.tower_wears.push_back(
                {.position = piece.pos, .equip_id = piece.equip_config_id, .hero_id = piece.hero_id});
        }
    }
    Ask(synthesis_button, tower::synthesis, request);
}

}  // namespace game
