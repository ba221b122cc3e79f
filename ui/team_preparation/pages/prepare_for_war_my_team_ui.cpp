#include "ui/team_preparation/pages/prepare_for_war_my_team_ui.h"

#include <algorithm>
#include <tuple>

#include "app/scripts/script_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/held_records.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/line_ups.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/editors.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

FIELDS(PrepareForWarMyTeamUI, prepareForWarEditUI, team_name, count_text, edit_button,
       Hidden(recommend_button), myTeamListAdapter, Hidden(no_gob), Hidden(no_use_gob), mode_dropdown);

namespace {

// Kinds of teams: waves and abyss, or in duels usual and fair ones.
enum Kind : int32_t { first = 1, second = 2 };
Kind KindOfTeams(GameMode room) {
    return room == GameMode::endless || room == GameMode::pvp_fair ? second : first;
}

}  // namespace

void TeamHeroItem::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(In(portrait_gob, hero_portrait)));
}

void TeamHeroItem::OnCreate() {
    HeroFace::OnCreate();
    if (portrait_gob) engine::Area::Of(*portrait_gob)->SetClips(true);
}

void TeamHeroItem::SetData(int32_t hero) {
    Show(hero);
    Mark({.owned = Store<HeroCollection>().HasGveHero(hero)});
    if (!hero_portrait) return;
    const std::string address = engine::Concat("hero/", Skin(), "/portrait");
    engine::PaintedPicture::On(*hero_portrait, engine::PaintedPicture::Style::Portrait).SetAddress(address);
    hero_icon.SetActive(!engine::Assets::Current().HasFile<engine::Texture>(address));
}

void PrepareForWarMyTeamUI::OnShow() {
    namespace answer = S2C_MESSAGE_TYPE;
    // Ignores late answers about another kind than the chosen one.
    const auto take = [this](int32_t mode) {
        return [this, mode](const S2C_RecommondBattleArrays& teams) {
            if (!Presets().is_gve && choose_mode == mode) Take(teams);
        };
    };
    for (const auto& usual : {answer::RECOMMOND_BATTLE_ARRAY, answer::SET_UP_RECOMMOND_BATTLE_ARRAY})
        Listen(usual, take(first));
    for (const auto& fair : {answer::PVP_FAIR_RECOMMOND_ARRAY, answer::SET_PVP_FAIR_RECOMMOND_ARRAY})
        Listen(fair, take(second));
    Listen(EVENT_DEFINE::RECOMMENDBATTLE_CLOSE, Bind<&PrepareForWarMyTeamUI::AskForTeams>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_PRELOAD_MAP, Callback<void()>([this] {
               PreloadBattleMap();
               AskForTeams();  // the editor may have changed them
           }));
    Listen(edit_button, Bind<&PrepareForWarMyTeamUI::Edit>(this));
    Listen(recommend_button, Bind<&PrepareForWarMyTeamUI::Recommend>(this));
    PresetPage::OnShow();

    const GameMode room = prepareForWarEditUI->Room();
    mode_dropdown.SetActive(room == GameMode::no_in_game);
    if (room != GameMode::no_in_game) return ModeChange(KindOfTeams(room) - first);
    const bool is_gve = Presets().is_gve;
    mode_dropdown->AddOptions({{0, TextOf(is_gve ? "SYSTEM_TIPS_44" : "SYSTEM_TIPS_43")},
                               {1, TextOf(is_gve ? "SYSTEM_TIPS_1168" : "SYSTEM_TIPS_1473"),
                                !is_gve || Store<CampaignProgress>().IsOpenEndless()}});
    const auto change = Bind<&PrepareForWarMyTeamUI::ModeChange>(this);
    mode_dropdown->onValueChanged.Remove(change);
    mode_dropdown->onValueChanged.Add(change);
    mode_dropdown->SetValue(std::max(choose_mode, int32_t{first}) - first);
}

void PrepareForWarMyTeamUI::ModeChange(int32_t value) {
    choose_mode = value + first;
    prepareForWarEditUI->heroBanUI->ModeChange(value);
    AskForTeams();
    PreloadBattleMap();
}

// The editor opens with this field.
void PrepareForWarMyTeamUI::PreloadBattleMap() {
    if (Presets().is_gve && choose_mode != -1) BattleArrayEditUI::PreloadBattleMap(choose_mode);
}

void PrepareForWarMyTeamUI::AskForTeamsOf(GameMode room) {
    choose_mode = KindOfTeams(room);
    AskForTeams();
}

void PrepareForWarMyTeamUI::AskForTeams() {
    if (Presets().is_gve) {
        // Of the screen around it, which shows the teams' faces also while this page is hidden.
        asked_.Ask(*prepareForWarEditUI, C2S_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY,
                   {.int_value = choose_mode}, S2C_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY,
                   Bind<&PrepareForWarMyTeamUI::Take>(this));
    } else if (choose_mode == first) {
        Server::Send(C2S_MESSAGE_TYPE::RECOMMOND_BATTLE_ARRAY);
    } else {
        Server::Send(C2S_MESSAGE_TYPE::PVP_FAIR_RECOMMOND_ARRAY);
    }
}

void PrepareForWarMyTeamUI::Take(const S2C_RecommondBattleArrays& teams) {
    const bool are_for_levels = Presets().is_gve && choose_mode == first;
    if (are_for_levels) Store<HeldRecords>().gve_recommond_battle_arrays = teams;
    teams_ = teams.recommond_battle_arrays;
    std::vector<std::vector<int32_t>> heroes;
    for (D2D_BattleArray& team : teams_) {
        team.hero_ids = InOrder(std::move(team.hero_ids));
        heroes.push_back(team.hero_ids);
    }
    prepareForWarEditUI->ShowTeams(heroes);
    UpdateInfo();
}

std::vector<int32_t> PrepareForWarMyTeamUI::InOrder(std::vector<int32_t> heroes) {
    constexpr int32_t first_hero = 600'000, step = 100;
    const HeroConfigManager& config = HeroConfigManager::Instance();
    std::ranges::stable_sort(heroes, {}, [&](int32_t id) {
        return std::tuple(!Store<HeroCollection>().HasGveHero(id),
                          -FieldOf(config.GetHeroData(id), &HeroDataVO::colour), (id - first_hero) / step);
    });
    return heroes;
}

void PrepareForWarMyTeamUI::UpdateInfo() {
    choose_team_index = Presets().ValueOr(PRESET_TYPE::MY_TEAM, -1);
    if (teams_.empty()) return;  // the server hasn't told them yet
    const auto place = static_cast<size_t>(choose_team_index);
    const D2D_BattleArray team = place < teams_.size() ? teams_[place] : D2D_BattleArray();
    const bool has_name = !team.name.empty() && team.name != "empty";
    team_name->SetValue(has_name ? team.name : "");
    count_text->SetValue(
        team.hero_ids.empty() ? "" : TextOf("PRESET_HEROES", {std::to_string(team.hero_ids.size())}));
    no_use_gob.SetActive(choose_team_index == -1);
    no_gob.SetActive(choose_team_index != -1 && team.hero_ids.empty());
    edit_button.SetActive(Presets().is_gve ? EVENT_DEFINE::EDIT_BATTLE_ARRAY.IsHeard()
                                           : EVENT_DEFINE::EDIT_MY_TEAM.IsHeard());
    recommend_button.SetActive(Presets().is_gve);
    FillLater(
        myTeamListAdapter, [this, team] { myTeamListAdapter->SetData(team.hero_ids); }, Then::ToStart);
}

void PrepareForWarMyTeamUI::Edit() {
    const int32_t pool = Presets().ValueOr(PRESET_TYPE::BAN_CARD, 0);
    if (Presets().is_gve) {
        EVENT_DEFINE::EDIT_BATTLE_ARRAY.Raise(choose_team_index, pool, choose_mode);
    } else {
        EVENT_DEFINE::EDIT_MY_TEAM.Raise(choose_team_index, choose_mode - first, pool);
    }
}

// Opens the teams with which others have won the player's next level.
void PrepareForWarMyTeamUI::Recommend() {
    std::string tip;
    if (!Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::recommended_battles, tip))
        return UIUtils::ShowTip(tip);
    RecommendParams wanted;
    if (choose_mode == first) {
        wanted.level = Store<CampaignProgress>().GetGveMaxOpenLevel(LevelKinds::WithoutHallAndWeek);
        wanted.game_mode = static_cast<int32_t>(GameMode::gve);
    } else {
        const auto& levels = EndlessLevelCampaignConfigManager::Instance().GetLevelInfos();
        wanted.level = FieldOf(RowAt(levels, 0), &EndlessLevelInfo::level);
        wanted.game_mode = static_cast<int32_t>(GameMode::endless);
    }
    EVENT_DEFINE::TO_RECOMMENDBATTLE.Raise(wanted);
}

}  // namespace game
