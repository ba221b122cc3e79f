#include "ui/team_preparation/pools/my_team_pop_ui.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_utils.h"
#include "net/messages/line_ups.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

FIELDS(HeroRightItem, face, hero_item_button, cancel_button, myTeamUI);

void MyTeamPopUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(colour_buttons, ban_count, hero_list, team_list, teamRightDownInfo, fetter_button,
                          teamInfoPopUI));
    SlotEditor::ListFields(list);
}

namespace {

bool IsFair(int32_t pvp_mode) {
    return pvp_mode != 0;
}

}  // namespace

// ---- somebody of the team

void HeroRightItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(hero_item_button, [this] { EVENT_DEFINE::TEAM_CHOOSE_HERO.Raise(skin_id_); });
    Listen(cancel_button, [this] { myTeamUI->CancelBanPool(skin_id_); });
}

void HeroRightItem::SetData(int32_t hero) {
    skin_id_ = hero;
    const bool is_chosen = hero == myTeamUI->cur_choose_hero_id;
    face->SetData(hero, Store<HeroCollection>().HasGveHero(hero), {.chosen = is_chosen});
    cancel_button.SetActive(is_chosen);
}

// ---- the team

void MyTeamPopUI::OnShow() {
    SlotEditor::OnShow();
    for (size_t colour = 0; colour < colour_buttons.size(); ++colour)
        Listen(colour_buttons[colour], [this, colour] { Screen(static_cast<int32_t>(colour)); });
    Listen(fetter_button, [this] { teamInfoPopUI->OpenUI(); });
    Listen(EVENT_DEFINE::TEAM_CHOOSE_HERO, Bind<&MyTeamPopUI::RefreshCurChooseHero>(this));
    teamRightDownInfo->hero_touched = Bind<&MyTeamPopUI::Toggle>(this);
}

// Listens only to the messages about this kind of duels.
void MyTeamPopUI::Open(int32_t pool_index, int32_t pvp_mode, int32_t ban_card_index) {
    Close();
    pvp_mode_ = pvp_mode;
    ban_card_index_ = ban_card_index;
    ban_pools_ = {};
    Object().SetActive(true);
    SetSlot(pool_index);
    const bool is_fair = IsFair(pvp_mode);
    Listen(is_fair ? answer::PVP_FAIR_BAN_CARD_POOL : answer::PVP_BAN_CARD_POOL_INFO,
           Bind<&MyTeamPopUI::GetBanCardInfo>(this));
    RefreshChooseTeam({});
    const auto take = Bind<&MyTeamPopUI::TakeTeams>(this);
    if (is_fair) {
        teams_.Ask(*this, ask::PVP_FAIR_RECOMMOND_ARRAY, {}, answer::PVP_FAIR_RECOMMOND_ARRAY, take);
    } else {
        teams_.Ask(*this, ask::RECOMMOND_BATTLE_ARRAY, {}, answer::RECOMMOND_BATTLE_ARRAY, take);
    }
    Server::Send(is_fair ? ask::PVP_FAIR_BAN_CARD_POOL : ask::PVP_BAN_POOL_INFO, {});
}

void MyTeamPopUI::GetBanCardInfo(const S2C_BanCardPoolList& pools) {
    ban_pools_ = pools;
    RefreshLeftList();
}

void MyTeamPopUI::TakeTeams(const S2C_RecommondBattleArrays& teams) {
    RefreshChooseTeam(ItemAt(teams.recommond_battle_arrays, static_cast<int32_t>(Slot())));
}

void MyTeamPopUI::RefreshChooseTeam(const D2D_BattleArray& team) {
    SetName(team.name);
    ban_card_pool_map = current_card_pool_map_ = team.hero_ids;
    cur_choose_hero_id = -1;
    Refresh();
}

void MyTeamPopUI::GoToCardPool(int32_t hero) {
    if (!IsInBanPool(hero)) ban_card_pool_map.push_back(hero);
    Refresh();
}

void MyTeamPopUI::CancelBanPool(int32_t hero) {
    const auto place = std::ranges::find(ban_card_pool_map, hero);
    if (place == ban_card_pool_map.end()) return;
    if (hero == cur_choose_hero_id && ban_card_pool_map.size() > 1)
        cur_choose_hero_id = place == ban_card_pool_map.begin() ? *(place + 1) : *(place - 1);
    ban_card_pool_map.erase(place);
    if (ban_card_pool_map.empty()) cur_choose_hero_id = -1;
    Refresh();
}

void MyTeamPopUI::Cancel() {
    ban_card_pool_map.clear();
    cur_choose_hero_id = -1;
    Refresh();
}

void MyTeamPopUI::RefreshCurChooseHero(int32_t hero) {
    cur_choose_hero_id = hero;
    RefreshRightList();
}

void MyTeamPopUI::Screen(int32_t colour) {
    choose_color_ = choose_color_ == colour ? -1 : colour;
    hero_list->SetNormalizedPosition(1);
    RefreshLeftList();
}

// ---- what is seen

void MyTeamPopUI::Refresh() {
    std::ranges::stable_sort(ban_card_pool_map, std::greater(), HeroUtils::ColourOf);
    RefreshLeftList();
    RefreshRightList();
    teamInfoPopUI->SetData(ban_card_pool_map);
}

void MyTeamPopUI::RefreshLeftList() {
    const HeroCollection& own = Store<HeroCollection>();
    std::vector<int32_t> heroes;
    std::ranges::copy_if(own.all_hero_list, std::back_inserter(heroes), [this](int32_t hero) {
        return choose_color_ == -1 || HeroUtils::ColourOf(hero) == choose_color_;
    });
    std::ranges::stable_sort(heroes, std::greater(), [&](int32_t hero) {
        return std::pair(own.HasGveHero(hero), HeroUtils::ColourOf(hero));
    });
    for (size_t colour = 0; colour < colour_buttons.size(); ++colour) {
        const bool is_chosen = static_cast<int32_t>(colour) == choose_color_;
        colour_buttons[colour]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    }
    ban_count->SetValue(std::to_string(GetAllPopulation()));
    FillLater(hero_list, [this, heroes] { hero_list->SetItems(heroes); });
}

void MyTeamPopUI::RefreshRightList() {
    FillLater(team_list, [this] { team_list->SetItems(ban_card_pool_map); });
    teamRightDownInfo->Refresh(cur_choose_hero_id, ban_card_pool_map);
}

// ---- saving

bool MyTeamPopUI::IsChanged() const {
    return IsRenamed() || !AreSame(ban_card_pool_map, current_card_pool_map_);
}

void MyTeamPopUI::Save() {
    // It would take the place of what isn't there yet.
    if (teams_.IsOpen()) return UIUtils::ShowTip("KEY_ERROR_1");
    const bool is_fair = IsFair(pvp_mode_);
    const auto saved = is_fair ? answer::SET_PVP_FAIR_RECOMMOND_ARRAY : answer::SET_UP_RECOMMOND_BATTLE_ARRAY;
    AwaitSaved(Name(), {saved});
    saving.Ask(*this, is_fair ? ask::SET_PVP_FAIR_RECOMMOND_ARRAY : ask::SET_UP_RECOMMOND_BATTLE_ARRAY,
               {.index = static_cast<int32_t>(Slot()),
                .battle_array = {.name = Name(), .hero_ids = ban_card_pool_map, .from = -1}},
               saved, Bind<&MyTeamPopUI::SetTeam>(this));
}

// The server has saved the team. What was changed since it was sent still counts as unsaved.
void MyTeamPopUI::SetTeam(const S2C_RecommondBattleArrays& teams) {
    current_card_pool_map_ = ItemAt(teams.recommond_battle_arrays, static_cast<int32_t>(Slot())).hero_ids;
    TakeSaved();
}

}  // namespace game
