#include "ui/profile/game_user_record_info_ui.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "app/stores/belongings/item_any_info.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/honours.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

using engine::BigInt;

FIELDS(RecordPlayerItem, recordInfoUI, player_button, choose_gob, icon, name_text,
       In(earned_gob, gold_text, soul_text), is_me);
FIELDS(GameUserRecordHeroItem, color_box, hero_icon, hero_name,
       In(figure_gob, value_text, percent_text, value_bar), In(equipment_parent, equipment));
FIELDS(GameUserRecordInfoUI, Hidden(In(pvp_gob, blue_items, red_items)), Hidden(In(gve_gob, gve_items)),
       In(tabs_gob, damage_button, fight_button, dps_button, control_button), Hidden(no_figures_gob),
       hero_list, close_button);

namespace {

// The number that each tab compares, in the order of RecordInfoSort.
constexpr struct {
    BigInt (*of)(const D2D_BattleArrayDetail& hero);
    std::string (*text)(const BigInt& value);
} figures[] = {
    {[](const D2D_BattleArrayDetail& hero) { return hero.damage; },
     [](const BigInt& value) { return GameUtils::GetSimpleValue(value); }},
    {[](const D2D_BattleArrayDetail& hero) { return BigInt(hero.kills); },
     [](const BigInt& value) { return GameUtils::GetSimpleValue(value); }},
    {[](const D2D_BattleArrayDetail& hero) { return hero.second_damage; },
     [](const BigInt& value) { return GameUtils::GetSimpleValue(value); }},
    {[](const D2D_BattleArrayDetail& hero) { return BigInt(hero.control_time); },
     [](const BigInt& frames) {
         return GameUtils::GetRecordControlTime(frames.ToLong() / BATTLE_DEFINE::FRAME_RATE);
     }},
};
const auto& FigureOf(RecordInfoSort sort) {
    return figures[static_cast<size_t>(sort)];
}

// In some modes, such as the tower, nobody tells the server what the heroes did.
bool HasFigures(const S2C_BattleRecordDetailPlayer& fighter) {
    return std::ranges::any_of(fighter.details, [](const D2D_BattleArrayDetail& hero) {
        return std::ranges::any_of(figures, [&](const auto& figure) { return figure.of(hero) > BigInt(); });
    });
}

}  // namespace

// ---- who fought there

void RecordPlayerItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(player_button, [this] { SelectedPlayer(session_id); });
}

void RecordPlayerItem::SetData(const S2C_BattleRecordDetailPlayer& participant, bool blue) {
    const PlayerCard card = CardOf(participant);
    session_id = card.session_id;
    is_blue = blue;
    is_suspended = card.suspended;
    icon->SetData(card);
    ShowPlayerName(name_text, card.name);
    is_me.SetActive(session_id == Store<UserCurrentDBVO>().session_id);
    icon->touched = [this] { SelectedPlayer(session_id); };
    earned_gob.SetActive(HasFigures(participant) || participant.total_gold > 0 ||
                         participant.total_soul_num > 0);
    ShowNumber(gold_text, participant.total_gold);
    ShowNumber(soul_text, participant.total_soul_num);
}

void RecordPlayerItem::SelectedPlayer(int32_t player) {
    if (!is_suspended) recordInfoUI->SetCurrentData(player);
}

// ---- what a hero did

void DetailedDataEquipment::SetData(const D2D_EquipInfo& item) {
    const EquipmentLook look = EquipmentLook::OfConfig(item.equip_id);
    if (!look.IsKnown()) engine::LogWarning("DetailedDataEquipment.SetData2 error:", item.equip_id);
    Show(look);
    tapped = [id = item.equip_id] { OpenItemTip({id, ITEM_TYPE::equip, 0}); };
}

void DetailedDataEquipment::SetData(const PlayerInBattleEquipmentVO& item) {
    const EquipmentLook look = EquipmentLook::Of(item);
    if (!look.IsKnown())
        engine::LogWarning("DetailedDataEquipment.SetData1 error:", item.equipment_config_id);
    Show(look);
    tapped = {};
}

void GameUserRecordHeroItem::SetModel(const GameUserRecordHeroItemModel& model) {
    const D2D_BattleArrayDetail& hero = model.heroStatis;
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const SkinDataVO* skin = config.GetSkinData(hero.hero_id);
    const int32_t colour = FieldOf(config.GetHeroData(hero.hero_id), &HeroDataVO::colour);
    ShowAsset(hero_icon, FieldOf(skin, &SkinDataVO::icon));
    color_box->SetLight(QualityFrame::Light::Above);
    color_box->SetColor(UIUtils::GetHeroColorByIndex(colour));
    const std::string& name = TextOf(FieldOf(skin, &SkinDataVO::name));
    hero_name->SetValue(UIUtils::GetColorStr(UIUtils::GetHeroColor(colour), name));

    const auto& figure = FigureOf(model.recordinfoSort);
    const BigInt value = figure.of(hero);
    figure_gob.SetActive(model.has_figures);
    const auto share = static_cast<float>(value.ToDouble() / std::max(model.total, BigInt(1)).ToDouble());
    value_text->SetValue(figure.text(value));
    value_bar->SetValue(share);
    percent_text->SetValue(GameUtils::GetPercentStr(share, 1));
    for (size_t i = 0; i < equipment.size(); ++i) {
        equipment[i].SetActive(i < hero.equips.size());
        if (i < hero.equips.size()) equipment[i]->SetData(hero.equips[i]);
    }
}

// ---- all of it

void GameUserRecordInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&GameUserRecordInfoUI::Close>(this));
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&GameUserRecordInfoUI::FillHeroes>(this);
    tabs->SetTabs({{.button = damage_button},
                   {.button = fight_button},
                   {.button = dps_button},
                   {.button = control_button}});
}

void GameUserRecordInfoUI::OpenUI(int32_t player, const std::string& room_id) {
    sessionid_ = player;
    Object().SetActive(true);
    // Forgets the battle that was shown before.
    recordInfo = {};
    myTeamType = RecordInfoTeamType::NONE;
    for (const Widget<SceneObject>& part : {pvp_gob, gve_gob, tabs_gob, no_figures_gob})
        part.SetActive(false);
    hero_list.SetActive(false);
    question_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_RECORD_DETAIL, {.session_id = player, .room_uuid = room_id},
                  S2C_MESSAGE_TYPE::BATTLE_RECORD_DETAIL, Bind<&GameUserRecordInfoUI::TakeDetail>(this));
}

void GameUserRecordInfoUI::TakeDetail(const S2C_BattleRecordDetail& detail) {
    recordInfo = detail;
    myTeamType = RecordInfoTeamType::NONE;
    for (const S2C_BattleRecordDetailPlayer& fighter : detail.battle_record_list) {
        const bool has_side = fighter.team_type >= 0 && fighter.team_type <= 2;
        if (fighter.target_session_id == sessionid_ && has_side)
            myTeamType = static_cast<RecordInfoTeamType>(fighter.team_type);
    }
    ShowFighters();
    const Fighters own = Side(myTeamType);
    SetCurrentData(own.empty() ? PlayerCard::nobody : own[0].target_session_id);
}

// The players of one side. The player himself and the one whose page it is come first.
GameUserRecordInfoUI::Fighters GameUserRecordInfoUI::Side(RecordInfoTeamType side) const {
    Fighters fighters;
    for (const S2C_BattleRecordDetailPlayer& fighter : recordInfo.battle_record_list) {
        if (fighter.team_type == static_cast<int32_t>(side)) fighters.push_back(fighter);
    }
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    if (side == myTeamType) {
        std::stable_partition(
            fighters.begin(), fighters.end(), [&](const S2C_BattleRecordDetailPlayer& fighter) {
                return fighter.target_session_id == self || fighter.target_session_id == sessionid_;
            });
    }
    return fighters;
}

void GameUserRecordInfoUI::ShowFighters() {
    const bool is_together = myTeamType == RecordInfoTeamType::GVE;
    pvp_gob.SetActive(!is_together);
    gve_gob.SetActive(is_together);
    const auto show = [&](auto& items, RecordInfoTeamType side, bool is_blue) {
        const Fighters fighters = Side(side);
        for (size_t i = 0; i < items.size(); ++i) {
            items[i].SetActive(i < fighters.size());
            if (i < fighters.size()) items[i]->SetData(fighters[i], is_blue);
        }
    };
    show(gve_items, RecordInfoTeamType::GVE, true);
    show(blue_items, RecordInfoTeamType::PVP_BLUE, true);
    show(red_items, RecordInfoTeamType::PVP_RED, false);
}

void GameUserRecordInfoUI::SetCurrentData(int32_t player) {
    const auto& fighters = recordInfo.battle_record_list;
    const auto fighter =
        std::ranges::find(fighters, player, &S2C_BattleRecordDetailPlayer::target_session_id);
    current_player = fighter == fighters.end() ? S2C_BattleRecordDetailPlayer() : *fighter;
    for (const auto* items : {&blue_items, &red_items, &gve_items}) {
        for (const Widget<RecordPlayerItem>& item : *items) item->ShowChosen(player);
    }
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    const int damage = static_cast<int>(RecordInfoSort::damage);
    tabs->Selected() == damage ? FillHeroes(damage) : tabs->Select(damage);
}

void GameUserRecordInfoUI::FillHeroes(int tab) {
    recordinfoSort = static_cast<RecordInfoSort>(tab);
    const auto& figure = FigureOf(recordinfoSort);
    std::vector<D2D_BattleArrayDetail> heroes = current_player.details;
    BigInt total;
    for (const D2D_BattleArrayDetail& hero : heroes) total = total + figure.of(hero);
    std::ranges::stable_sort(heroes, std::greater(), [&](const D2D_BattleArrayDetail& hero) {
        return std::pair(figure.of(hero), hero.damage);
    });
    const bool has_figures = HasFigures(current_player);
    tabs_gob.SetActive(has_figures);
    no_figures_gob.SetActive(!has_figures && !heroes.empty());
    std::vector<GameUserRecordHeroItemModel> rows;
    for (const D2D_BattleArrayDetail& hero : heroes)
        rows.push_back({hero, total, recordinfoSort, has_figures});
    hero_list.SetActive(true);
    FillLater(
        hero_list, [list = hero_list, rows] { list->SetData(rows); }, Then::ToStart);
}

}  // namespace game
