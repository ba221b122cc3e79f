#include "ui/battle/formations/magic_formation_ui.h"

#include <algorithm>
#include <map>
#include <string>
#include <tuple>
#include <utility>

#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/magic_formations_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/formation_events.h"
#include "battle/players/formation_pads.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/game_function.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "ui/base/drag_item.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

using engine::Concat;
using engine::Shared;

FIELDS(FormationPiece, formationUI, face);
FIELDS(FormationAnimaItem, formationUI, face, Hidden(center_gob), Hidden(effect_gob));
FIELDS(MagicFormationUI,
       In(window_gob, btn_open_handbook, close_button, battleMagicFormationListAdapter, desc_text, state_text,
          formation_animas, battleAnimaGridAdapter, no_anima_text, anima_text, btn_select_all_anima,
          btn_cancle_synthesis_anima, btn_synthesis),
       synthesisAnimaTipsUI);

namespace {

enum LoadState : int32_t { FILLING = 0, FULL = 1, WORN = 2 };

// How many of these stones can be merged: those that have another one of the same level.
size_t GetSynthesisNeedCount(const PlayerInGameVO& me, const std::vector<int32_t>& sm_ids) {
    std::map<int32_t, size_t> by_level;
    for (const Anima& anima : me.anima_backpack.GetReadOnlyArray()) {
        if (std::find(sm_ids.begin(), sm_ids.end(), anima->sm_id) != sm_ids.end()) ++by_level[anima->level];
    }
    size_t merged = 0;
    for (const auto& [level, count] : by_level) merged += count - count % 2;
    return merged;
}

// Whether the player knows which stone the place asks for. Once he does, he also knows it in later battles.
bool IsFoundOut(const PlayerInBattleMagicFormationVO& formation, int32_t place) {
    return Has(formation.actived_anima_list, place);
}

std::string_view StateOf(const PlayerInBattleMagicFormationVO& formation) {
    const bool is_idle = !formation.HasEffect();
    if (formation.load_state == FILLING) return "FORMATION_FILLING";
    if (formation.load_state == WORN) return is_idle ? "FORMATION_WORN_IDLE" : "FORMATION_WORN";
    return is_idle ? "FORMATION_FULL_IDLE" : "FORMATION_FULL";
}

// The upper left corners of the places of a formation, in the middle of the room and as far apart as it
// allows.
std::vector<engine::Vec2> PlacesIn(const engine::Rect& room, const std::vector<std::vector<int32_t>>& shape,
                                   float cell) {
    constexpr float usual = 48;
    std::vector<engine::Vec2> places;
    for (const std::vector<int32_t>& at : shape)
        places.push_back({static_cast<float>(ItemAt(at, 0)), static_cast<float>(ItemAt(at, 1))});
    if (places.empty()) return places;
    engine::Vec2 least = places[0], most = places[0];
    for (const engine::Vec2 place : places) {
        least = {std::min(least.x, place.x), std::min(least.y, place.y)};
        most = {std::max(most.x, place.x), std::max(most.y, place.y)};
    }
    const auto apart = [&](float length, float steps) {
        return steps == 0 ? usual : std::min(usual, (length - cell) / steps);
    };
    const engine::Vec2 step = {apart(room.width, most.x - least.x), apart(room.height, most.y - least.y)};
    const engine::Vec2 middle = (least + most) / 2, corner = room.Center() - engine::Vec2{cell, cell} / 2;
    for (engine::Vec2& place : places)
        place = {corner.x + (place.x - middle.x) * step.x, corner.y + (place.y - middle.y) * step.y};
    return places;
}

Anima FindStone(const PlayerInGameVO& me, int32_t sm_id) {
    return me.anima_backpack.GetReadOnlyArray().Find(
        [&](const Anima& anima) { return anima->sm_id == sm_id; });
}

}  // namespace

void FormationPiece::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&FormationPiece::Choose>(this);
    const Widget<DragItem> drag = DragItem::On(face);
    drag->drop_distance = DragItem::of_equipment;
    drag->list_angle = 20;  // the places for stones lie above their list
    drag->OnOver = Bind<&FormationPiece::Over>(this);
    drag->OnDrop = Bind<&FormationPiece::Drop>(this);
    drag->OnEnd = Bind<&FormationPiece::EndDrag>(this);
}

// ---- a formation

void BattleMagicFormationItem::SetData(const MagicFormation& formation) {
    formation_id_ = formation->config_id;
    const bool is_whole =
        formation->actived_anima_list.size() == formation->magic_formation_vo->anima_index.size();
    face->Show(EquipmentLook::OfFormation(*formation->magic_formation_vo, formation->level, is_whole));
    face->Mark({.chosen = formationUI->IsShown(formation_id_),
                .raises = formation->load_state == FULL && formation->HasEffect(),
                .faded = formation->load_state == WORN});
}

void BattleMagicFormationItem::Choose() {
    formationUI->OpenMagicFormation(formation_id_);
}
void BattleMagicFormationItem::Over(engine::Vec2 point) {
    formationUI->LightPads(formation_id_, point);
}
void BattleMagicFormationItem::Drop(engine::Vec2 point) {
    formationUI->DropFormation(formation_id_, point);
}
void BattleMagicFormationItem::EndDrag() {
    formationUI->LightNoPads();
}

// ---- a place

void FormationAnimaItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&FormationAnimaItem::Explain>(this);
}

void FormationAnimaItem::SetData(const PlayerInBattleMagicFormationVO& formation, int32_t place) {
    place_ = place;
    const Anima& anima = formation.animas[static_cast<size_t>(place)];
    const MagicAnimaVO* wanted = MagicFormationConfigManager::Instance().GetAnimaByIndex(
        ItemAt(formation.magic_formation_vo->anima_index, place), 0);
    const EquipmentLook unknown = {.icon = "item/help", .heroes = {}};
    face->Show(anima                          ? EquipmentLook::OfAnima(anima->config_id)
               : IsFoundOut(formation, place) ? EquipmentLook::OfAnima(FieldOr(wanted, &MagicAnimaVO::id, -1))
                                              : unknown);
    face->Mark({.faded = !anima});
    center_gob.SetActive(place == formation.magic_formation_vo->center);
}

void FormationAnimaItem::Explain() const {
    formationUI->Explain(place_);
}

// ---- a stone

void BattleAnimaItem::SetData(const Anima& anima) {
    if (std::exchange(sm_id_, anima->sm_id) != anima->sm_id)
        engine::Pointer::Current().Forget(face->Object());  // a press would choose the wrong one
    face->Show(EquipmentLook::OfAnima(anima->config_id));
    face->Mark({.chosen = formationUI->IsChosen(sm_id_)});
}

void BattleAnimaItem::Choose() {
    formationUI->ChooseAnima(sm_id_);
}
void BattleAnimaItem::Over(engine::Vec2 point) {
    formationUI->LightPlace(point);
}
void BattleAnimaItem::Drop(engine::Vec2 point) {
    formationUI->DropStone(sm_id_, point);
}
void BattleAnimaItem::EndDrag() {
    formationUI->LightNoPlace();
}

// ---- all of them

bool MagicFormationUI::AreThere(const PlayerInGameVO& me) {
    constexpr int32_t for_stones = 1, never = 999;
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(for_stones);
    return me.magic_formation_backpack.Count() > 0 && !(challenge && challenge->start_wave == never) &&
           !AreOff();
}

bool MagicFormationUI::AreOff() {
    return Store<FunctionOpening>().IsKnownToBeOff(GameFunction::FORMATION);
}

void MagicFormationUI::OnShow() {
    synthesisAnimaTipsUI->Close();
    chosen_.clear();
    is_stale_ = false;
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&MagicFormationUI::Close>(this));
    Listen(btn_open_handbook, Bind<&MagicFormationUI::OpenHandbook>(this));
    Listen(btn_select_all_anima, Bind<&MagicFormationUI::SelectAllAnima>(this));
    Listen(btn_cancle_synthesis_anima, Bind<&MagicFormationUI::CancleSynthesisAnima>(this));
    Listen(btn_synthesis, Bind<&MagicFormationUI::AskToMerge>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, engine::Callback<void()>([this] { Object().SetActive(false); }));
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_ANIMA_BACKPACK(own), Bind<&MagicFormationUI::Draw>(this));
    Listen(EVENT_DEFINE::REFRESH_MAGIC_FORMATION_BACKPACK(own), Bind<&MagicFormationUI::Draw>(this));
    Listen(EVENT_DEFINE::SHOW_ANIMA_ACTIVATE_EFFECT(own),
           Bind<&MagicFormationUI::ShowAnimaActivateEffect>(this));
}

void MagicFormationUI::OnStep() {
    if (is_stale_ && !DragItem::IsDragging()) Draw();
}

void MagicFormationUI::Open(const Callback<void()>& back) {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this, back);
}

void MagicFormationUI::Close() {
    if (BattleHud* hud = BattleHud::Current()) hud->GoBack();
}

void MagicFormationUI::Draw() {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

MagicFormation MagicFormationUI::Shown(const PlayerInGameVO& me) const {
    const MagicFormation* formation = me.magic_formation_backpack.TryGetRefValue(shown_);
    return formation && (*formation)->magic_formation_vo ? *formation : nullptr;
}

// Formations with free places come first, then full ones, then those that a hero wears; among these, better
// ones first.
void MagicFormationUI::Refresh(const PlayerInGameVO& me) {
    is_stale_ = DragItem::IsDragging();
    if (is_stale_) return;
    std::vector<MagicFormation> formations;
    for (const int32_t id : MagicFormationConfigManager::Instance().GetFormationList()) {
        const MagicFormation* formation = me.magic_formation_backpack.TryGetRefValue(id);
        if (formation && (*formation)->magic_formation_vo) formations.push_back(*formation);
    }
    std::stable_sort(formations.begin(), formations.end(), [](const auto& a, const auto& b) {
        const auto rank = [](const auto& one) {
            return std::tuple(one->load_state, !one->HasEffect(), -one->level);
        };
        return rank(a) < rank(b);
    });
    if (!Shown(me)) shown_ = formations.empty() ? -1 : formations[0]->config_id;
    FillLater(battleMagicFormationListAdapter,
              [this, formations] { battleMagicFormationListAdapter->SetItems(formations); });
    ShowStones(me);
    ShowFormation(me);
}

void MagicFormationUI::ShowStones(const PlayerInGameVO& me) {
    const auto stones = me.anima_backpack.GetReadOnlyArray();
    std::erase_if(chosen_, [&](int32_t sm_id) { return !FindStone(me, sm_id); });
    std::vector<Anima> sorted(stones.begin(), stones.end());
    std::stable_sort(sorted.begin(), sorted.end(), [](const Anima& a, const Anima& b) {
        return a->level != b->level ? a->level > b->level : a->index < b->index;
    });
    no_anima_text.SetActive(sorted.empty());
    FillLater(battleAnimaGridAdapter, [this, sorted] { battleAnimaGridAdapter->SetItems(sorted); });
}

void MagicFormationUI::ShowFormation(const PlayerInGameVO& me) {
    constexpr float cell = 44;
    const MagicFormation formation = Shown(me);
    const std::vector<engine::Vec2> places =
        formation ? PlacesIn({24, 162, 316, 132}, formation->magic_formation_vo->shape, cell)
                  : std::vector<engine::Vec2>();
    for (size_t place = 0; place < formation_animas.size(); ++place) {
        const auto& item = formation_animas[place];
        const bool is_there = place < places.size() && place < formation->animas.size();
        item.SetActive(is_there);
        if (!is_there) continue;
        engine::Area::Of(item->Object())
            ->SetLayout(engine::AreaLayout::At(places[place].x, places[place].y, cell, cell));
        item->SetData(*formation, static_cast<int32_t>(place));
    }
    const EquipmentLook made =
        formation ? EquipmentLook::OfFormation(*formation->magic_formation_vo, formation->level)
                  : EquipmentLook();
    desc_text->SetValue(formation ? Concat(made.name, "  ", made.text) : "");
    state_text->SetValue(formation ? TextOf(StateOf(*formation)) : "");

    const size_t merged = GetSynthesisNeedCount(me, chosen_);
    btn_synthesis->SetLabel(TextOf("ANIMA_MERGE", {Concat(merged)}));
    btn_synthesis->SetInteractable(merged > 0);
    btn_cancle_synthesis_anima->SetInteractable(!chosen_.empty());
    const Anima one = chosen_.size() == 1 ? FindStone(me, chosen_[0]) : nullptr;
    const EquipmentLook look = one ? EquipmentLook::OfAnima(one->config_id) : EquipmentLook();
    anima_text->SetValue(one ? Concat(look.name, "  ", look.text) : TextOf("ANIMA_HINT"));
}

void MagicFormationUI::OpenMagicFormation(int32_t formation_id) {
    shown_ = formation_id;
    EVENT_DEFINE::UPDATE_MAGIC_FORMATION_CHOOSE.Raise();
    Draw();
}

void MagicFormationUI::ChooseAnima(int32_t sm_id) {
    if (std::erase(chosen_, sm_id) == 0) chosen_.push_back(sm_id);
    ShowChosen();
}

bool MagicFormationUI::IsChosen(int32_t sm_id) const {
    return std::find(chosen_.begin(), chosen_.end(), sm_id) != chosen_.end();
}

void MagicFormationUI::SelectAllAnima() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    chosen_.clear();
    for (const Anima& anima : me->anima_backpack.GetReadOnlyArray()) chosen_.push_back(anima->sm_id);
    ShowChosen();
}

void MagicFormationUI::CancleSynthesisAnima() {
    chosen_.clear();
    ShowChosen();
}

void MagicFormationUI::ShowChosen() {
    EVENT_DEFINE::UPDATE_ANIMA_SYNTHESIS_STATE.Raise();
    Draw();
}

// ---- stones

void MagicFormationUI::SendStone(int32_t sm_id, int32_t place) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const MagicFormation formation = me ? Shown(*me) : nullptr;
    if (!formation || static_cast<size_t>(place) >= formation->animas.size()) return;
    if (formation->load_state != FILLING || formation->animas[static_cast<size_t>(place)])
        return UIUtils::ShowTip("SYSTEM_TIPS_1616");
    SendCommand(command::put_anima_into_magic_formation, sm_id, formation->config_id, place);
}

void MagicFormationUI::Explain(int32_t place) const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const MagicFormation formation = me ? Shown(*me) : nullptr;
    const BattleHud* hud = BattleHud::Current();
    const Anima there = formation ? ItemAt(formation->animas, place) : nullptr;
    if (!there || !hud) return;
    const EquipmentLook look = EquipmentLook::OfAnima(there->config_id);
    hud->Explain(look.name, look.text, look.icon, formation_animas[static_cast<size_t>(place)]);
}

// The nearest place within reach; -1 without one, as when the panel has closed under a stone that is held.
int32_t MagicFormationUI::PlaceAt(engine::Vec2 point) const {
    int32_t nearest = -1;
    float distance = 0;
    for (size_t place = 0; place < formation_animas.size(); ++place) {
        if (!formation_animas[place]->Visible()) continue;
        const engine::Rect area = engine::Area::Of(formation_animas[place]->Object())->ScreenRect();
        const float way = Distance(area.Center(), point);
        if (way > area.width * 0.7f || (nearest != -1 && way >= distance)) continue;
        nearest = static_cast<int32_t>(place);
        distance = way;
    }
    return nearest;
}

void MagicFormationUI::LightPlace(engine::Vec2 point) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const MagicFormation formation = me ? Shown(*me) : nullptr;
    const int32_t lit = PlaceAt(point);
    for (size_t place = 0; place < formation_animas.size(); ++place) {
        const bool is_free = formation && formation->load_state == FILLING &&
                             place < formation->animas.size() && !formation->animas[place];
        formation_animas[place]->SetTipsEffect(is_free && static_cast<int32_t>(place) == lit);
    }
}

void MagicFormationUI::DropStone(int32_t sm_id, engine::Vec2 point) {
    if (const int32_t place = PlaceAt(point); place != -1) SendStone(sm_id, place);
}

void MagicFormationUI::LightNoPlace() {
    for (const auto& item : formation_animas) item->SetTipsEffect(false);
}

void MagicFormationUI::AskToMerge() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    synthesisAnimaTipsUI->ShowConfirm(
        TextOf("ANIMA_MERGE_QUESTION", {Concat(GetSynthesisNeedCount(*me, chosen_))}),
        Bind<&MagicFormationUI::SynthesisAnima>(this), TextOf("ANIMAS"));
}

void MagicFormationUI::SynthesisAnima() {
    if (!SendCommand(command::auto_synthesis_anima, chosen_)) return;
    UIUtils::ShowTip("SYSTEM_TIPS_1682");
    chosen_.clear();
    ShowChosen();
}

// The battle itself tells of one that works.
void MagicFormationUI::ShowAnimaActivateEffect(int32_t effect_type) {
    constexpr int32_t works = 1;
    if (effect_type != works) return UIUtils::ShowTip("FORMATION_FULL_IDLE");
    for (const auto& item : formation_animas) item->SetTipsEffect(true);
    CallLater(1, Bind<&MagicFormationUI::LightNoPlace>(this));
}

// ---- heroes who wear one

namespace {

// Only the own heroes take what the player has.
int32_t OwnHeroOn(engine::Vec2 point) {
    const int32_t smid = BattleBoard::HeroOn(point);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    return me && me->heroInBattleSMID.Contains(smid) ? smid : -1;
}

}  // namespace

void MagicFormationUI::LightPads(int32_t formation_id, engine::Vec2 point) {
    window_gob.SetActive(false);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const MagicFormation* formation =
        me ? me->magic_formation_backpack.TryGetRefValue(formation_id) : nullptr;
    if (!formation) return;
    const BattleField& field = BattleField::Instance();
    std::vector<PlacingView::Badge> badges;
    for (const int32_t smid : me->heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const HeroModel* model = HeroModeManager::Instance().GetModel(smid);
        const MagicFormation worn = hero ? *hero->magic_formation.Get() : nullptr;
        if (!model || !worn) continue;
        const EquipmentLook look = EquipmentLook::OfFormation(*worn->magic_formation_vo, worn->level);
        badges.push_back({.place = model->MarkerPlace(),
                          .icon = look.IconWithoutArt(),
                          .color = look.Color(),
                          .name = look.name});
    }
    std::vector<engine::Vec3> places;
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(OwnHeroOn(point));
    if (hero && (*formation)->load_state == FULL) {
        for (const int32_t pad : FormationPads::GetMagicFormationDitais(*(*formation)->magic_formation_vo,
                                                                        hero->ditai_index, me->session_id)) {
            if (const BattleField::Pad* found = field.FindPad(pad)) places.push_back(found->place);
        }
    }
    PlacingView::Instance().ShowBadges(std::move(badges));
    PlacingView::Instance().LightPads(std::move(places));
    EVENT_DEFINE::GVE_SHOW_OR_HIDE_SMALL_FORMATION(me->session_id).Raise(true);
}

void MagicFormationUI::DropFormation(int32_t formation_id, engine::Vec2 point) const {
    LoadOnto(OwnHeroOn(point), formation_id);
}

void MagicFormationUI::LightNoPads() {
    window_gob.SetActive(true);
    PlacingView::Instance().Clear();
    EVENT_DEFINE::GVE_SHOW_OR_HIDE_SMALL_FORMATION(BattleUserDBManager::Instance().current_session_id)
        .Raise(false);
}

void MagicFormationUI::LoadOnto(int32_t hero_smid, int32_t formation_id) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const MagicFormation* formation =
        me ? me->magic_formation_backpack.TryGetRefValue(formation_id) : nullptr;
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!formation || !hero) return;
    if ((*formation)->load_state != FULL) return UIUtils::ShowTip(StateOf(**formation));
    if (*hero->magic_formation.Get()) return UIUtils::ShowTip("SYSTEM_TIPS_1627");
    SendCommand(command::put_magic_formation_into_hero, hero_smid, formation_id);
}

void MagicFormationUI::OpenHandbook() {
    BattleHud* hud = BattleHud::Current();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!hud || !me) return;
    const MagicFormationConfigManager& table = MagicFormationConfigManager::Instance();
    std::vector<HandbookEntry> entries;
    for (const int32_t id : table.GetFormationList()) {
        const MagicFormationVO* formation = table.TryGetFormationVO(id);
        if (!formation) continue;
        const MagicFormation* own = me->magic_formation_backpack.TryGetRefValue(id);
        const bool is_whole = !own || (*own)->actived_anima_list.size() == formation->anima_index.size();
        EquipmentLook look = EquipmentLook::OfFormation(*formation, own ? (*own)->level : 0, is_whole);
        if (!own) look = {.name = look.name, .heroes = {}};
        entries.push_back({.look = std::move(look), .is_known = own != nullptr, .id = id});
    }
    std::vector<HandbookEntry> stones;
    for (const MagicAnimaVO& anima : table.GetAnimaList())
        stones.push_back({.look = EquipmentLook::OfAnima(anima.id), .id = anima.id});
    std::stable_sort(stones.begin(), stones.end(), [](const HandbookEntry& a, const HandbookEntry& b) {
        return a.look.level > b.look.level;
    });
    const auto chosen = [](int32_t) { EVENT_DEFINE::MAGIC_FORMATION_CHOOSE_ITEM.Raise(); };
    hud->handbookUI->Open({{.title = "FORMATIONS", .entries = entries, .chosen = chosen},
                           {.title = "ANIMAS", .entries = stones, .chosen = chosen}},
                          [this, back = hud->WayBack()] { Open(back); });
}

}  // namespace game
