#include "ui/battle/formations/magic_formation_ui.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "base/string_data.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/formation_events.h"
#include "battle/players/formation_pads.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

using engine::Concat;
using engine::Shared;
using Code = FrameSyncActionType;

FIELDS(FormationAnimaItem, formationUI, face, Hidden(center_gob));
FIELDS(BattleAnimaItem, formationUI, face);
FIELDS(MagicFormationUI,
       In(window_gob, formation_buttons, btn_open_handbook, close_button, desc_text, state_text, formation_animas,
          battleAnimaGridAdapter, no_anima_text, anima_text, btn_synthesis, btn_load));

namespace {

enum LoadState : int32_t { FILLING = 0, FULL = 1, WORN = 2 };

std::string TextOf(std::string_view key, const std::vector<std::string>& args = {}) {
    return tolvi::StringData::Instance().GetString(key, args);
}

// That two of these stones can be merged, or four...
size_t CountMerged(const PlayerInGameVO& me, const std::vector<int32_t>& sm_ids) {
    std::map<int32_t, size_t> by_level;
    for (const Anima& anima : me.anima_backpack.GetReadOnlyArray()) {
        if (std::find(sm_ids.begin(), sm_ids.end(), anima->sm_id) != sm_ids.end()) ++by_level[anima->level];
    }
    size_t merged = 0;
    for (const auto& [level, count] : by_level) merged += count - count % 2;
    return merged;
}

// The free place that asks for it; -1 without one.
int32_t PlaceFor(const PlayerInBattleMagicFormationVO& formation, const PlayerInBattleAnimaVO& anima) {
    const std::vector<int32_t>& kinds = formation.magic_formation_vo->anima_index;
    for (size_t place = 0; place < std::min(kinds.size(), formation.animas.size()); ++place) {
        if (!formation.animas[place] && kinds[place] == anima.index) return static_cast<int32_t>(place);
    }
    return -1;
}

std::string EffectOf(const MagicFormationVO& formation, int32_t level) {
    return TextOf(ItemAt(formation.effect_desc, std::max(level, 0)));
}

}  // namespace

// ---- a place

void FormationAnimaItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&FormationAnimaItem::Put>(this);
}

void FormationAnimaItem::SetData(const PlayerInBattleMagicFormationVO& formation, int32_t place) {
    place_ = place;
    const Anima& anima = formation.animas[static_cast<size_t>(place)];
    const MagicAnimaVO* wanted = MagicFormationConfigManager::Instance().GetAnimaByIndex(
        ItemAt(formation.magic_formation_vo->anima_index, place), 0);
    face->Show(EquipmentLook::OfAnima(anima ? anima->config_id : FieldOr(wanted, &MagicAnimaVO::id, -1)));
    face->Mark({.faded = !anima});
    center_gob.SetActive(place == formation.magic_formation_vo->center);
}

void FormationAnimaItem::Put() const {
    formationUI->PutInto(place_);
}

// ---- a stone

void BattleAnimaItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&BattleAnimaItem::Choose>(this);
}

void BattleAnimaItem::SetData(const Anima& anima) {
    sm_id_ = anima->sm_id;
    face->Show(EquipmentLook::OfAnima(anima->config_id));
    face->Mark({.chosen = formationUI->IsChosen(sm_id_)});
}

void BattleAnimaItem::Choose() {
    formationUI->ChooseAnima(sm_id_);
}

// ---- all of them

void MagicFormationUI::OnShow() {
    chosen_.clear();
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&MagicFormationUI::Close>(this));
    Listen(btn_open_handbook, Bind<&MagicFormationUI::OpenHandbook>(this));
    Listen(btn_synthesis, Bind<&MagicFormationUI::PutOrMerge>(this));
    Listen(btn_load, Bind<&MagicFormationUI::Load>(this));
    for (size_t tab = 0; tab < formation_buttons.size(); ++tab)
        Listen(formation_buttons[tab], [this, tab] { SelectFormation(tab); });
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_ANIMA_BACKPACK(own), Bind<&MagicFormationUI::Draw>(this));
    Listen(EVENT_DEFINE::REFRESH_MAGIC_FORMATION_BACKPACK(own), Bind<&MagicFormationUI::Draw>(this));
}

void MagicFormationUI::Open(const Callback<void()>& closed) {
    closed_ = closed;
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this);
}

void MagicFormationUI::Close() {
    Object().SetActive(false);
    if (const Callback<void()> then = std::exchange(closed_, {})) then();
}

void MagicFormationUI::Draw() {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void MagicFormationUI::Refresh(const PlayerInGameVO& me) {
    formations_.clear();
    for (const int32_t id : MagicFormationConfigManager::Instance().GetFormationList()) {
        const MagicFormation* formation = me.magic_formation_backpack.TryGetRefValue(id);
        if (formation && (*formation)->magic_formation_vo) formations_.push_back(*formation);
    }
    shown_ = std::min(shown_, formations_.empty() ? 0 : formations_.size() - 1);
    for (size_t tab = 0; tab < formation_buttons.size(); ++tab) {
        const bool is_there = tab < formations_.size();
        formation_buttons[tab].SetActive(is_there);
        if (!is_there) continue;
        formation_buttons[tab]->SetLabel(TextOf(formations_[tab]->magic_formation_vo->name));
        formation_buttons[tab]->SetStyle(tab == shown_ ? Button::Style::Chosen : Button::Style::Plain);
    }

    const auto stones = me.anima_backpack.GetReadOnlyArray();
    std::erase_if(chosen_, [&](int32_t sm_id) {
        return stones.FindIndex([&](const Anima& anima) { return anima->sm_id == sm_id; }) == -1;
    });
    std::vector<Anima> sorted(stones.begin(), stones.end());
    std::stable_sort(sorted.begin(), sorted.end(), [](const Anima& a, const Anima& b) {
        return a->level != b->level ? a->level > b->level : a->index < b->index;
    });
    no_anima_text.SetActive(sorted.empty());
    FillLater(battleAnimaGridAdapter, [this, sorted] { battleAnimaGridAdapter->SetItems(sorted); });
    ShowFormation(me);
}

void MagicFormationUI::ShowFormation(const PlayerInGameVO& me) {
    constexpr float step_x = 48, step_y = 46, cell = 44, left = 16, top = 112;
    const MagicFormation formation = shown_ < formations_.size() ? formations_[shown_] : nullptr;
    for (size_t place = 0; place < formation_animas.size(); ++place) {
        const auto& item = formation_animas[place];
        const bool is_there = formation && place < formation->animas.size();
        item.SetActive(is_there);
        if (!is_there) continue;
        const std::vector<int32_t>& at = formation->magic_formation_vo->shape[place];
        const float x = left + step_x * static_cast<float>(ItemAt(at, 0));
        const float y = top + step_y * static_cast<float>(ItemAt(at, 1));
        engine::Area::Of(item->Object())->SetLayout(engine::AreaLayout::At(x, y, cell, cell));
        item->SetData(*formation, static_cast<int32_t>(place));
    }
    const int32_t state = formation ? formation->load_state : FILLING;
    constexpr std::string_view states[] = {"FORMATION_FILLING", "FORMATION_FULL", "FORMATION_WORN"};
    state_text->SetValue(formation ? TextOf(states[static_cast<size_t>(std::clamp(state, 0, 2))]) : "");
    desc_text->SetValue(formation ? EffectOf(*formation->magic_formation_vo, formation->level) : "");

    const Wearer wearer = formation && state == FULL ? BestWearer(me, *formation) : Wearer();
    btn_load->SetInteractable(wearer.hero_smid != -1);
    btn_load->SetLabel(wearer.hero_smid == -1 ? TextOf("FORMATION_LOAD")
                                              : TextOf("FORMATION_LOAD_FOR", {Concat(wearer.reached)}));
    // One stone is put down, more of them are merged.
    const auto stones = me.anima_backpack.GetReadOnlyArray();
    const Anima one = chosen_.size() != 1 ? nullptr : stones.Find([&](const Anima& anima) {
        return anima->sm_id == chosen_[0];
    });
    const size_t merged = CountMerged(me, chosen_);
    btn_synthesis->SetLabel(merged > 0 ? TextOf("ANIMA_MERGE", {Concat(merged)}) : TextOf("ANIMA_PUT"));
    btn_synthesis->SetInteractable(merged > 0 ||
                                   (one && formation && state == FILLING && PlaceFor(*formation, *one) != -1));
    const EquipmentLook look = one ? EquipmentLook::OfAnima(one->config_id) : EquipmentLook();
    anima_text->SetValue(one ? Concat(look.name, "  ", look.text) : TextOf("ANIMA_HINT"));
}

void MagicFormationUI::SelectFormation(size_t tab) {
    shown_ = tab;
    Draw();
}

void MagicFormationUI::ChooseAnima(int32_t sm_id) {
    if (std::erase(chosen_, sm_id) == 0) chosen_.push_back(sm_id);
    Draw();
}

bool MagicFormationUI::IsChosen(int32_t sm_id) const {
    return std::find(chosen_.begin(), chosen_.end(), sm_id) != chosen_.end();
}

void MagicFormationUI::PutInto(int32_t place) {
    if (shown_ >= formations_.size() || chosen_.size() != 1) return;
    const PlayerInBattleMagicFormationVO& formation = *formations_[shown_];
    if (formation.load_state != FILLING || formation.animas[static_cast<size_t>(place)])
        return UIUtils::ShowTip("SYSTEM_TIPS_1616");
    SendCommand({static_cast<int32_t>(Code::put_anima_into_magic_formation), chosen_[0], formation.config_id, place});
}

void MagicFormationUI::PutOrMerge() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    if (CountMerged(*me, chosen_) > 0) {
        std::vector<int32_t> command = chosen_;
        command.insert(command.begin(), static_cast<int32_t>(Code::auto_synthesis_anima));
        SendCommand(std::move(command));
        return;
    }
    const Anima one = me->anima_backpack.GetReadOnlyArray().Find(
        [&](const Anima& anima) { return IsChosen(anima->sm_id); });
    if (!one || shown_ >= formations_.size()) return;
    if (const int32_t place = PlaceFor(*formations_[shown_], *one); place != -1) PutInto(place);
}

// Whose pads reach the most heroes; among equals whoever hits hardest.
MagicFormationUI::Wearer MagicFormationUI::BestWearer(const PlayerInGameVO& me,
                                                      const PlayerInBattleMagicFormationVO& formation) {
    Wearer best;
    engine::BigInt best_attack;
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero || hero->magic_formation) continue;
        const std::vector<int32_t> pads =
            FormationPads::Of(*formation.magic_formation_vo, hero->ditai_index, me.session_id);
        const auto reached = static_cast<int32_t>(std::count_if(pads.begin(), pads.end(), [&](int32_t pad) {
            return pad != FormationPads::none && me.heroInBattleDitaiIndex.ContainsKey(pad);
        }));
        const engine::BigInt attack = hero->attack;
        if (reached < best.reached || (reached == best.reached && attack <= best_attack)) continue;
        best = {smid, reached};
        best_attack = attack;
    }
    return best;
}

void MagicFormationUI::Load() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || shown_ >= formations_.size()) return;
    const PlayerInBattleMagicFormationVO& formation = *formations_[shown_];
    const int32_t hero = BestWearer(*me, formation).hero_smid;
    if (hero == -1) return UIUtils::ShowTip("SYSTEM_TIPS_1627");
    SendCommand({static_cast<int32_t>(Code::put_magic_formation_into_hero), hero, formation.config_id});
}

void MagicFormationUI::OpenHandbook() {
    BattleHud* hud = BattleHud::Current();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!hud || !me) return;
    const MagicFormationConfigManager& table = MagicFormationConfigManager::Instance();
    std::vector<HandbookEntry> entries;
    for (const int32_t id : table.GetFormationList()) {
        const MagicFormationVO& formation = *table.GetFormationVO(id);
        const MagicFormation* own = me->magic_formation_backpack.TryGetRefValue(id);
        const int32_t level = own ? (*own)->level : 0;
        HandbookEntry entry{.is_known = own != nullptr};
        entry.look.icon = ItemAt(formation.icon, level);
        entry.look.name = TextOf(formation.name);
        entry.look.text = EffectOf(formation, level);
        entry.look.level = level + 1;
        entries.push_back(std::move(entry));
    }
    std::vector<HandbookEntry> stones;
    for (const MagicAnimaVO& anima : table.GetAnimaList()) stones.push_back({EquipmentLook::OfAnima(anima.id)});
    std::stable_sort(stones.begin(), stones.end(),
                     [](const HandbookEntry& a, const HandbookEntry& b) { return a.look.level > b.look.level; });
    entries.insert(entries.end(), stones.begin(), stones.end());
    hud->handbookUI->Open("FORMATION_HANDBOOK", entries,
                          [this, closed = closed_] { Open(closed); });
}

}  // namespace game
