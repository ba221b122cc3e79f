#include "ui/heroes/handbook/hero_handbook_ui.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "net/messages/heroes.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/skins/hero_skin_ui.h"
#include "ui/heroes/team_bonus.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(HeroHandbookUI,
       In(hero_list_gob,
          In(chosen_gob, heroChangeUI, infoSkill, infoAttr, detail_button, growthButton, ways_button),
          count_text, hero_all_level_text, hero_exp_pool_text, hero_exp_button, hero_crown_add_text,
          crown_button, collection_button, switch_button, attribute_buttons, colour_button, type_button,
          sort_button, has_toggle, battle_array_buttons, heroHandbookGridAdapter),
       btn_close, heroInfoPopUI, gveHeroCrownUI);

using tolvi::StringData;

namespace {

// The values that a button goes through, press by press, and the prefix of their texts.
struct Choices {
    const char* names;
    std::array<int32_t, 5> values;
    int32_t HandbookFilter::*value;

    size_t Place(const HandbookFilter& filter) const {
        return static_cast<size_t>(std::ranges::find(values, filter.*value) - values.begin());
    }
    void Next(HandbookFilter& filter) const { filter.*value = values[(Place(filter) + 1) % values.size()]; }
    std::string Name(const HandbookFilter& filter) const {
        return StringData::Instance().GetStringOffset(names, static_cast<int32_t>(Place(filter)));
    }
};
// Types of heroes: where their stories come from.
constexpr int32_t of_history = 10, of_myths = 11, of_three_kingdoms = 12, all_round = 3;
constexpr Choices colours{"HANDBOOK_COLOUR", {-1, 0, 1, 2, 3}, &HandbookFilter::colour};
constexpr Choices orders{"HANDBOOK_ORDER", {-1, 0, 1, 2, 3}, &HandbookFilter::order};
constexpr Choices types{
    "HANDBOOK_TYPE", {-1, of_three_kingdoms, of_history, of_myths, all_round}, &HandbookFilter::type};

// One of the player's own line-ups, of which the first is 1.
const auto* SavedAt(int32_t battle_array) {
    const auto& saved = Store<HeldRecords>().gve_recommond_battle_arrays.recommond_battle_arrays;
    const auto place = static_cast<size_t>(battle_array - 1);
    return place < saved.size() ? &saved[place] : nullptr;
}

bool ComesFromSomewhere(int32_t hero) {
    constexpr int32_t origins = 1 << of_history | 1 << of_myths | 1 << of_three_kingdoms;
    return (FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_style) & origins) != 0;
}

}  // namespace

void HeroHandbookUI::OnShow() {
    BasicUIScreen::OnShow();
    filter_ = {};
    SetBattleArray(all_heroes);
    constexpr int32_t rows = 5;
    infoAttr->rows = rows;
    for (size_t i = 0; i < attribute_buttons.size(); ++i) {
        const auto attribute = static_cast<int32_t>(i) - 1;
        Listen(attribute_buttons[i], Callback<void()>([this, attribute] { SetAttributePage(attribute); }));
    }
    const struct {
        const Widget<Button>& button;
        const Choices& choices;
    } filters[] = {{colour_button, colours}, {type_button, types}, {sort_button, orders}};
    for (const auto& [button, choices] : filters) {
        Listen(button, Callback<void()>([this, &choices = choices] {
                   choices.Next(filter_);
                   UpdateHeroList(true);
               }));
    }
    Listen(has_toggle, Callback<void()>([this] {
               filter_.only_owned = !filter_.only_owned;
               UpdateHeroList(true);
           }));
    for (int32_t i = all_heroes; i <= common; ++i)
        Listen(battle_array_buttons[static_cast<size_t>(i)],
               Callback<void()>([this, i] { ChooseBattleArray(i); }));
    Listen(crown_button, [this] { gveHeroCrownUI->Open(); });
    Listen(collection_button, [] { CollectionMainUI::OpenOwn(); });
    Listen(switch_button, [] { YVKBridgeManager::Instance().OpenHeroStarSwitch(); });
    const Callback<void()> mark([this] { CollectionMainUI::Mark(collection_button, {-4, -4}); });
    Listen(EVENT_DEFINE::UPDATE_REDDOT, mark);
    mark();
    Listen(hero_exp_button, [] { OpenItemTip(ItemAnyInfo::OfItem(HeroStep::experience_item, 0)); });
    Listen(detail_button, Bind<&HeroHandbookUI::OpenDetail>(this));
    heroChangeUI->greets = false;  // each is heard on his page, from where the player comes back to the list
    Listen(ways_button, [this] {
        HallScreens::Open<HeroGetTipsUI>(
            [jumps = SkinWays::To(chosen_).jumps](HeroGetTipsUI& tips) { tips.Open(jumps); });
    });
    growthButton->look_first = [this](HeroStep::To to) {
        OnOpenHeroInfo(chosen_, to == HeroStep::To::Quality ? HeroPages::quality : HeroPages::attributes);
    };
    Listen(EVENT_DEFINE::REFRESH_HERO_LIST, Bind<&HeroHandbookUI::RefreshHeroList>(this));
    for (const auto& changed : {EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK,
                                EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, EVENT_DEFINE::REFRESH_USER_INFO})
        Listen(changed, Bind<&HeroHandbookUI::UpdateGvePackageHero>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&HeroHandbookUI::AskForNews>());
}

void HeroHandbookUI::Open(int32_t hero) {
    chosen_ = hero == 0 ? 0 : HeroUtils::GetHeroConfigId(hero);
    Object().SetActive(true);
    hero_list_gob.SetActive(true);
    RefreshHeroList();
    AskForNews();
}

void HeroHandbookUI::AskForNews() {
    Server::Send(C2S_MESSAGE_TYPE::NEW_HERO_STATE);
    Server::Send(C2S_MESSAGE_TYPE::HERO_SOUL_INFO);
}

void HeroHandbookUI::Close() {
    heroInfoPopUI->Close();
    Object().SetActive(false);
}

bool HeroHandbookUI::IsShowHeroSoulRed(int32_t skin_id, int32_t pos) {
    const SystemVO* cost = Setting(SYSTEMCONFIG_ID::HERO_SOUL_REFINE_COST);
    if (!cost || !Store<Backpack>().ItemIsEnough(cost->item_rewards)) return false;
    constexpr int32_t slots = 100;  // to a hero, in their ids
    const int32_t hero = HeroUtils::GetHeroConfigId(skin_id);
    return std::ranges::any_of(
        RedDotManager::Instance().GetRedDotBySubIdList(static_cast<int32_t>(RedDotType::HERO_SOUL)),
        [&](int32_t soul) { return soul / slots == hero && (pos == -1 || soul % slots == pos); });
}

void HeroHandbookUI::RefreshHeroList() {
    all_hero_list_ = HandbookFilter::Known();
    UpdateHeroList(true);
}

void HeroHandbookUI::UpdateGvePackageHero() {
    UpdateHeroList(false);
}

void HeroHandbookUI::UpdateHeroList(bool is_sort) {
    choose_card_list = filter_.Apply(all_hero_list_);
    if (!Has(choose_card_list, chosen_)) chosen_ = choose_card_list.empty() ? 0 : choose_card_list.front();
    ShowFilter();
    ShowChosen();
    FillGrid(is_sort);
}

void HeroHandbookUI::FillGrid(bool is_sort) {
    std::vector<HeroHandbookItem::Shown> cells;
    for (const int32_t hero : choose_card_list) cells.push_back({hero, hero == chosen_});
    FillLater(
        heroHandbookGridAdapter, [this, cells] { heroHandbookGridAdapter->SetItems(cells); },
        is_sort ? Then::ToStart : Then::Stay);
}

void HeroHandbookUI::ShowFilter() {
    const HeroCollection& heroes = Store<HeroCollection>();
    const auto owned =
        std::ranges::count_if(all_hero_list_, [&](int32_t id) { return heroes.HasGveHero(id); });
    count_text->SetValue(
        TextOf("HANDBOOK_COUNT", {std::to_string(owned), std::to_string(all_hero_list_.size())}));
    hero_all_level_text->SetValue(std::to_string(heroes.GetTotalHeroLevel()) + TextOf("SYSTEM_TIPS_318"));
    hero_exp_pool_text->SetValue(TextOf("HERO_STEP_EXPERIENCE", {std::to_string(heroes.GetHeroExpPool())}));
    const std::optional<std::string> bonus = TeamBonus::Text(TeamBonus::OfAll());
    crown_button.SetActive(bonus.has_value());
    hero_crown_add_text->SetValue(bonus.value_or(""));
    for (size_t i = 0; i < attribute_buttons.size(); ++i) {
        const bool is_chosen = static_cast<int32_t>(i) - 1 == filter_.attribute;
        attribute_buttons[i]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    }
    for (int32_t i = all_heroes; i <= common; ++i) {
        const Widget<Button>& button = battle_array_buttons[static_cast<size_t>(i)];
        button->SetStyle(i == current_battle_array_ ? Button::Style::Chosen : Button::Style::Row);
        if (i < first_saved || i > last_saved) continue;
        const auto* saved = SavedAt(i);
        const bool is_named = saved && !saved->name.empty() && saved->name != "empty";
        button->SetLabel(is_named ? saved->name : TextOf("SYSTEM_TIPS_740") + std::to_string(i));
    }
    colour_button->SetLabel(colours.Name(filter_));
    type_button->SetLabel(types.Name(filter_));
    type_button.SetActive(std::ranges::any_of(all_hero_list_, ComesFromSomewhere));
    sort_button->SetLabel(orders.Name(filter_));
    has_toggle->SetStyle(filter_.only_owned ? Button::Style::Chosen : Button::Style::Row);
}

void HeroHandbookUI::SetAttributePage(int32_t attribute) {
    if (std::exchange(filter_.attribute, attribute) == attribute) return;
    UpdateHeroList(true);
    if (UserDBManager::Instance().IsSendMainTutorialEvent())
        EVENT_DEFINE::ON_MAINTUTORIAL_UI_EVENT.Raise(attribute_buttons[2]->Object().Path());
}

void HeroHandbookUI::Choose(int32_t hero) {
    chosen_ = hero;
    OpenDetail();
}

void HeroHandbookUI::ShowChosen() {
    if (chosen_ <= 0) return chosen_gob.SetActive(false);  // none is listed
    const HeroCollection& heroes = Store<HeroCollection>();
    const int32_t skin = heroes.WornSkin(chosen_);
    chosen_gob.SetActive(HeroConfigManager::Instance().GetSkinData(skin) != nullptr);
    if (!chosen_gob.Active()) return;
    heroChangeUI->SetHero(skin);
    infoAttr->ShowOwn(skin);
    FillLater(infoSkill, [this, skin] {
        const HeroCollection& owned = Store<HeroCollection>();
        infoSkill->SetHero(skin, owned.GetHeroCardQuality(skin),
                           [&](int32_t member) { return owned.HasGveHero(member); });
    });
    growthButton.SetActive(heroes.HasGveHero(skin));
    ways_button.SetActive(!growthButton.Active() && !SkinWays::To(skin).jumps.empty());
    growthButton->Show(HeroStep::Best(skin));
}

void HeroHandbookUI::OpenDetail() {
    const bool has_better = Store<HeroCollection>().IsQualityUp(chosen_);
    OnOpenHeroInfo(chosen_, has_better ? HeroPages::quality : HeroPages::attributes);
}

void HeroHandbookUI::OnOpenHeroInfo(int32_t hero_id, int32_t current_page) {
    chosen_ = HeroUtils::GetHeroConfigId(hero_id);
    hero_list_gob.SetActive(false);
    heroInfoPopUI->ShowInfo(Store<HeroCollection>().WornSkin(chosen_), current_page);
}

// An empty one asks first.
void HeroHandbookUI::ChooseBattleArray(int32_t battle_array) {
    if (battle_array == current_battle_array_) return;
    const auto choose = [this, battle_array] {
        SetBattleArray(battle_array);
        UpdateHeroList(true);
    };
    const auto* saved = SavedAt(battle_array);
    const bool is_saved = battle_array >= first_saved && battle_array <= last_saved;
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!is_saved || (saved && !saved->hero_ids.empty()) || !hall) return choose();
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_612"), Callback<void()>(choose),
                                 TextOf("SYSTEM_TIPS_1"));
}

void HeroHandbookUI::SetBattleArray(int32_t battle_array) {
    current_battle_array_ = battle_array;
    battle_array_list_.clear();
    const HeroCollection& heroes = Store<HeroCollection>();
    if (battle_array == common) {
        std::ranges::copy_if(all_hero_list_, std::back_inserter(battle_array_list_),
                             [&](int32_t hero) { return heroes.GetHeroBattleArrayCount(hero) > 0; });
    } else if (const auto* saved = SavedAt(battle_array)) {
        for (const int32_t hero : saved->hero_ids)
            battle_array_list_.push_back(HeroUtils::GetHeroConfigId(hero));
    }
}

bool HeroHandbookUI::IsInBattleArray(int32_t hero) const {
    return Has(battle_array_list_, hero);
}

}  // namespace game
