#include "ui/battle/bonds/gve_fetter_ui.h"

#include <algorithm>
#include <utility>
#include <variant>

#include "app/services/red_dot_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_purchase_commands.h"
#include "battle/commands/perks_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/ui/look.h"
#include "ui/battle/bans/battle_ban_pool_ui.h"
#include "ui/battle/bonds/bond_events.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/perks/perk_icon.h"
#include "ui/battle/perks/perk_progress.h"
#include "ui/battle/shops/need_heroes_ui.h"

namespace game {

FIELDS(HykesItem, icon, name_text, level_text, desc_text, btn_tips);
FIELDS(HykesEquipItem, face, name_text, desc_text, receive_button);
FIELDS(GveFetterUI,
       In(window_gob, close_button, btn_open_recommond_battle_arrays, gveFetterBasicListAdapter, obj_need));
FIELDS(HykesUI, bg_gob, places_gob, fetter_button, hykes_icons);

namespace {

// Tells which perk, event or bond is chosen, and that nothing else is.
void TellChosen(int32_t perk, int32_t pad_event) {
    EVENT_DEFINE::DITAI_EVENT_CHOOSE_ITEM.Raise(pad_event);
    EVENT_DEFINE::HYKES_CHOOSE_ITEM.Raise(perk);
    EVENT_DEFINE::GVE_CURRENT_FETTER_ID.Raise("empty");
}
void TellChosen(const std::string& bond, const std::vector<int32_t>& present) {
    EVENT_DEFINE::GVE_CURRENT_FETTER_ID.Raise(bond);
    EVENT_DEFINE::GVE_CURRENT_FETTER_HEROES.Raise(bond, present);
    EVENT_DEFINE::HYKES_CHOOSE_ITEM.Raise(-1);
    EVENT_DEFINE::DITAI_EVENT_CHOOSE_ITEM.Raise(-1);
}

}  // namespace

void HykesItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_tips, Bind<&HykesItem::OpenTips>(this));
}

void HykesItem::OpenTips() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    TellChosen(hykes_id_, pad_event_);
    hud->Explain(name_text->Value(), desc_text->Value(), icon_address_, btn_tips);
}

void HykesItem::SetData(int32_t hykes_id) {
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    hykes_id_ = hykes_id;
    pad_event_ = -1;
    icon_address_ = FieldOf(perk, &HykesDataVO::icon);
    ShowPerkIcon(icon, hykes_id);
    name_text->SetValue(perk ? TextOf(perk->name) : "");
    desc_text->SetValue(perk ? TextOf(perk->desc) : "");
    const PlayerInGameVO* me = OwnPlayer::Vo();
    level_text->SetValue(me && perk ? PerkProgress::Of(*me, *perk) : "");
}

void HykesItem::SetData(const BattleEvent& event) {
    hykes_id_ = -1;
    pad_event_ = event.pad_event;
    icon_address_ = event.icon;
    SetAddressableRawImage(icon, event.icon,
                           {event.icon.substr(event.icon.rfind('/') + 1), engine::look::gold});
    name_text->SetValue(TextOf(event.name));
    desc_text->SetValue(TextOf(event.desc));
    level_text->SetValue("");
}

void HykesEquipItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(receive_button, Bind<&HykesEquipItem::Receive>(this));
}

void HykesEquipItem::SetData(const Equipment& item) {
    smid_ = item->smid;
    const EquipmentLook look = EquipmentLook::Of(*item);
    face->Show(look);
    name_text->SetValue(look.name);
    name_text->SetColor(look.Color());
    desc_text->SetValue(look.Effect());
}

void HykesEquipItem::Receive() const {
    SendCommand(command::receive_hykes_equip, smid_);
}

// ---- a bond

namespace {

// The hero whose card is open beside the bonds; -1 without one.
int32_t HeroOfCard() {
    const BattleHud* hud = BattleHud::Current();
    return hud && hud->shopOperationUI.Active() ? hud->shopOperationUI->Stranger() : -1;
}

}  // namespace

void GveFetterItem::OnShow() {
    FetterItem::OnShow();
    hero_touched = Bind<&GveFetterItem::OpenHeroInfo>();
    marks_of = [](int32_t hero) {
        const PlayerInGameVO* me = OwnPlayer::Vo();
        return MemberMarks{.wished = me && me->IsNeedHero(hero), .chosen = hero == HeroOfCard()};
    };
}

void GveFetterItem::SetData(const Bond& bond) {
    FetterItem::SetData(bond);
    present_ = bond.present;
    Object().SetName(engine::Concat("fettersitem_", fetter_id_));  // by which tutorials find it
    if (BattleTutorialManager::Instance().isRuning)
        EVENT_DEFINE::ON_MAINTUTORIAL_LISTREFRESH_EVENT.Raise(Object().Path());
}

// Opens the hero's card; when it's open already, it closes.
void GveFetterItem::OpenHeroInfo(int32_t hero) {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    const bool is_open = hero == HeroOfCard();
    EVENT_DEFINE::GVE_CURRENT_FETTER_HERO(BattleUserDBManager::Instance().current_session_id)
        .Raise(is_open ? -1 : hero);
    if (is_open) return hud->shopOperationUI->Close();
    hud->ShowHeroDetail(hero, ShopOperationOpenType::none);
}

void GveFetterItem::OpenTips() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    TellChosen(fetter_id_, present_);
    hud->ExplainBond(fetter_id_, btn_open_tips);
}

namespace {

// All events of the duel; each kind has one at most.
std::vector<BattleEvent> EventsOfDuel() {
    const PvpRandomEventsManager& duel = PvpRandomEventsManager::Instance();
    const RandomEventConfigManager& table = RandomEventConfigManager::Instance();
    std::vector<BattleEvent> events;
    const auto add = [&](const auto* row) {
        if (row) events.push_back({row->name, row->desc, row->icon});
    };
    for (const int32_t id : duel.GetDitaiEventIds()) {
        if (const auto* row = table.GetDiTaiEventConfigVO(id))
            events.push_back({row->name, row->desc, row->icon, id});
    }
    for (const int32_t id : duel.GetExclusiveEquipmentIds()) add(table.GetPvpExclusiveEquipEvent(id));
    for (const int32_t id : duel.GetCardPoolIds()) add(table.GetCardPoolConfigVO(id));
    return events;
}

// In the mode in which heroes stand on lanes, only perks count.
bool HasBonds(const PlayerInGameVO& me) {
    return !IsMode(me.game_mode, ModeFamily::jskp) && !me.has_compose_fetter_list.Get()->empty();
}

// Whether the page of the line-up has something to tell: where heroes should stand, or who doesn't come.
bool HasLineUp(const PlayerInGameVO& me) {
    if (!BattleBanPoolUI::Banned().empty()) return true;
    for (const auto& [hero, place] : me.lineup_hero_info_map) {
        if (place.position >= 0) return true;
    }
    return false;
}

}  // namespace

// ---- perks and bonds

void GveFetterUI::OnShow() {
    gveFetterBasicListAdapter->SetNormalizedPosition(1);
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&GveFetterUI::CloseFetterUI>(this));
    Listen(btn_open_recommond_battle_arrays, [] {
        if (BattleHud* hud = BattleHud::Current()) hud->gveRecommondBattleArraysMainUI->Open();
    });
}

void GveFetterUI::OnStep() {
    OwnPlayerView::OnStep();
    const int32_t hero = HeroOfCard();
    if (std::exchange(hero_of_card_, hero) != hero) gveFetterBasicListAdapter->ListChanged();
}

void GveFetterUI::OnHide() {
    TellChosen(-1, -1);
    OwnPlayerView::OnHide();
}

void GveFetterUI::Refresh(const PlayerInGameVO& me) {
    btn_open_recommond_battle_arrays.SetActive(HasLineUp(me));
    std::vector<std::variant<Equipment, BattleEvent, int32_t, Bond>> items;
    for (const Equipment& item : me.hykes_equip.GetReadOnlyArray()) items.emplace_back(item);
    std::ranges::reverse(items);  // the latest first
    for (BattleEvent& event : EventsOfDuel()) items.emplace_back(std::move(event));
    for (const int32_t perk : HykesInGameManager::Instance().GetHykesIdList(me.session_id)) {
        items.emplace_back(perk);
    }
    // Perks on which all players have voted.
    for (const int32_t perk : PvpRandomEventsManager::Instance().GetHykesIdList(me.session_id)) {
        items.emplace_back(perk);
    }
    // A bond that is complete now stands before the others.
    const auto possible = me.has_compose_fetter_list.Get();
    const bool has_new_bonds = std::exchange(fetter_list_, possible) != possible;
    const bool has_new_perks = std::exchange(perks_, items.size()) != items.size();
    std::vector<Bond> bonds;
    if (HasBonds(me)) {
        for (const std::string& id : *possible)
            bonds.push_back(Bond::Of(id, [&](int32_t hero) { return me.HasHeroInBattleFiled(hero); }));
    }
    std::stable_sort(bonds.begin(), bonds.end(), Bond::IsBefore);
    for (Bond& bond : bonds) items.emplace_back(std::move(bond));
    FillLater(
        gveFetterBasicListAdapter, [this, items] { gveFetterBasicListAdapter->SetItems(items); },
        has_new_bonds || has_new_perks ? Then::ToStart : Then::Stay);
}

// ---- the way there

void HykesUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(fetter_button, Bind<&HykesUI::OpenFetter>());
}

void HykesUI::Refresh(const PlayerInGameVO& me) {
    const auto perks = HykesInGameManager::Instance().GetHykesIdList(me.session_id);
    const bool has_items = me.hykes_equip.Count() > 0;
    if (bg_gob) RedDotManager::ShowRedDot(*bg_gob, has_items);
    if (bg_gob) {
        constexpr float icon = 40, edges = 16, height = 44;
        const bool brings_perks = CommandsOf(me.game_mode).Find(command::hykes_select);
        places_gob.SetActive(brings_perks);
        const size_t places = brings_perks ? hykes_icons.size() : std::min(perks.size(), hykes_icons.size());
        const auto icons = static_cast<float>(1 + places);
        engine::Area::Of(*bg_gob)->SetLayout(engine::AreaLayout::At(0, 0, edges + icon * icons, height));
    }
    for (size_t i = 0; i < hykes_icons.size(); ++i) {
        const bool is_there = i < perks.size();
        hykes_icons[i].SetActive(is_there);
        if (is_there) ShowPerkIcon(hykes_icons[i], perks.begin()[i]);
    }
}

void HykesUI::OpenFetter() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*hud->fetter_ui);
}

}  // namespace game
