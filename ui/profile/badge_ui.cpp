#include "ui/profile/badge_ui.h"

#include <algorithm>
#include <span>
#include <string>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "net/messages/honours.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(BadgeItem, Hidden(use_gob), no_gob,
       In(icon_gob, achivement_gob, In(honor_gob, rankIconItem, season_text)), get_time_text, btn_choose,
       btn_clear);
FIELDS(BadgeUI, btn_achievement, btn_honor, badgeGridAdapter, btn_close);
FIELDS(BadgeListUI, open_button, count_text, none_text,
       In(achievement_slot, achievement_gob, achievement_add_gob, change_achievement_button),
       In(honor_slot, In(honor_gob, honor_text), honor_add_gob, change_honor_button), achieveItem);

namespace {

int32_t OwnId() {
    return Store<UserCurrentDBVO>().session_id;
}
std::string SeasonName(int32_t season) {
    return TextOf("SYSTEM_TIPS_207", {std::to_string(season)});
}

}  // namespace

int32_t BadgeType::Worn(const std::vector<D2D_Decoration>& decorations, int32_t type) {
    const auto worn = std::find_if(decorations.rbegin(), decorations.rend(),
                                   [type](const D2D_Decoration& one) { return one.type == type; });
    return worn == decorations.rend() ? 0 : worn->id;
}

// ---- one

void BadgeItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, [this] { choose_.Raise(int32_t{id_}); });
    Listen(btn_clear, [this] { choose_.Raise(0); });
}

void BadgeItem::SetAchivementData(const S2C_HonorInfo& info, int32_t choose_id) {
    achivement_gob.SetActive(true);
    honor_gob.SetActive(false);
    achivement_gob->SetData(
        {.honor_id = info.honor_id, .count = info.count, .isGet = info.level > 0, .level = info.level});
    Show(EVENT_DEFINE::INDIVIDUA_CHOOSE_BADGE_ACHIEVEMENT, info.honor_id, info.time,
         info.honor_id == choose_id);
}

void BadgeItem::SetHonorData(const S2C_PVPSeasonInfo& season_info, int32_t choose_id) {
    constexpr int32_t normal = 0;  // an arena
    achivement_gob.SetActive(false);
    honor_gob.SetActive(true);
    rankIconItem->SetRankData(normal, season_info.rank_level_info, false);
    rankIconItem->high_rank_gob.SetActive(false);  // there's no room for stars
    season_text->SetValue(SeasonName(season_info.season_id));
    Show(EVENT_DEFINE::INDIVIDUA_CHOOSE_BADGE_HONOR, season_info.season_id, season_info.time,
         season_info.season_id == choose_id);
}

void BadgeItem::Show(const tolvi::Event<int32_t>& choose, int32_t id, int64_t time, bool is_worn) {
    choose_ = choose;
    id_ = id;
    const bool is_there = id != 0;
    no_gob.SetActive(!is_there);
    icon_gob.SetActive(is_there);
    get_time_text->SetValue(is_there && time > 0 ? GameUtils::GetDateText(time, '-') : "");
    use_gob.SetActive(is_there && is_worn);
    btn_choose.SetActive(is_there && !is_worn);
    btn_clear.SetActive(is_there && is_worn);
}

void BadgeGridAdapter::SetAchievementData(const std::vector<S2C_HonorInfo>& honors, int32_t choose_id) {
    Fill(honors, [&](const S2C_HonorInfo& one) { return BadgeGridItem{one, choose_id}; });
}
void BadgeGridAdapter::SetHonorData(const std::vector<S2C_PVPSeasonInfo>& season_infos, int32_t choose_id) {
    Fill(season_infos, [&](const S2C_PVPSeasonInfo& one) { return BadgeGridItem{one, choose_id}; });
}
void BadgeGridAdapter::Draw(BadgeItem& entry, const BadgeGridItem& item, int) {
    if (const auto* trophy = std::get_if<S2C_HonorInfo>(&item.badge))
        return entry.SetAchivementData(*trophy, item.worn);
    entry.SetHonorData(std::get<S2C_PVPSeasonInfo>(item.badge), item.worn);
}

// ---- all

namespace {

template <int32_t type>
void Wear(int32_t id) {
    Server::Send(C2S_MESSAGE_TYPE::SETTING_DECORATION, {.type = type, .id = id});
}

}  // namespace

void BadgeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BadgeUI::Close>(this));
    // The player's page asks for its new data by itself.
    Listen(S2C_MESSAGE_TYPE::SETTING_DECORATION, Bind<&BadgeUI::Close>(this));
    Listen(EVENT_DEFINE::INDIVIDUA_CHOOSE_BADGE_ACHIEVEMENT,
           Callback<void(int32_t)>(&Wear<BadgeType::trophy>));
    Listen(EVENT_DEFINE::INDIVIDUA_CHOOSE_BADGE_HONOR, Callback<void(int32_t)>(&Wear<BadgeType::season>));
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&BadgeUI::Ask>(this);
    tabs->SetTabs({{.button = btn_achievement}, {.button = btn_honor}});
}

void BadgeUI::OnHide() {
    badgeGridAdapter->SetNull();
    BasicUIScreen::OnHide();
}

void BadgeUI::Open(int32_t page, const std::vector<D2D_Decoration>& decorations) {
    decorations_ = decorations;
    Object().SetActive(true);
    TabPages::On(this)->Select(page);
}

void BadgeUI::Ask(int page) {
    badges_.Forget();
    badgeGridAdapter.SetActive(false);  // empty it would say that he has none
    if (page == achievements)
        badges_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_HONOR, {.session_id = OwnId()},
                    S2C_MESSAGE_TYPE::BATTLE_HONOR, Bind<&BadgeUI::TakeTrophies>(this));
    if (page == honors)
        badges_.Ask(*this, C2S_MESSAGE_TYPE::HISTORY_SEASON_NOT_CONTAIN_CURRENT, {.session_id = OwnId()},
                    S2C_MESSAGE_TYPE::HISTORY_SEASON_NOT_CONTAIN_CURRENT, Bind<&BadgeUI::TakeSeasons>(this));
}

void BadgeUI::TakeTrophies(const S2C_HonorInfos& honours) {
    std::vector<S2C_HonorInfo> reached = honours.honors;
    std::erase_if(reached, [](const S2C_HonorInfo& one) { return one.level <= 0; });
    FillLater(badgeGridAdapter,
              [list = badgeGridAdapter, reached, worn = BadgeType::Worn(decorations_, BadgeType::trophy)] {
                  list->SetAchievementData(reached, worn);
              });
    badgeGridAdapter.SetActive(true);
}

void BadgeUI::TakeSeasons(const S2C_PVPSeasonInfos& seasons) {
    FillLater(badgeGridAdapter,
              [list = badgeGridAdapter, infos = seasons.season_infos,
               worn = BadgeType::Worn(decorations_, BadgeType::season)] { list->SetHonorData(infos, worn); });
    badgeGridAdapter.SetActive(true);
}

// ---- on his page

void BadgeListUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto choose = [this](int32_t page) {
        return [this, page] {
            HallScreens::Open<BadgeUI>([page, worn = worn_](BadgeUI& window) { window.Open(page, worn); });
        };
    };
    Listen(change_achievement_button, choose(BadgeUI::achievements));
    Listen(change_honor_button, choose(BadgeUI::honors));
}

void BadgeListUI::InitData(int32_t player, const std::vector<D2D_Decoration>& decorations) {
    if (std::exchange(player_, player) != player) all_.clear();
    worn_ = decorations;
    Show();
}

void BadgeListUI::SetData(const S2C_HonorInfos& honours, int32_t player) {
    if (std::exchange(player_, player) != player) worn_.clear();
    all_ = AchievementsOf(honours, player);
    Show();
}

void BadgeListUI::Show() {
    constexpr size_t places = 5;
    const bool is_own = player_ == OwnId();
    std::vector<AchieveListItemModel> others = all_;
    std::erase_if(others, [](const AchieveListItemModel& model) { return !model.isGet; });
    // Not all of them find room here. So the way to the whole list is marked, and that marks the trophy.
    if (open_button) {
        const bool has_reward = std::ranges::any_of(others, &AchieveListItemModel::isredpoint);
        RedDotManager::ShowRedDot(open_button->Object(), has_reward, {-8, -6});
    }
    for (AchieveListItemModel& model : others) model.isredpoint = false;
    count_text->SetValue(engine::Concat(others.size(), " / ", all_.size()));
    none_text.SetActive(others.empty() && worn_.empty());

    const auto trophy =
        std::ranges::find(others, BadgeType::Worn(worn_, BadgeType::trophy), &AchieveListItemModel::honor_id);
    const int32_t season = BadgeType::Worn(worn_, BadgeType::season);
    const bool has_trophy = trophy != others.end(), has_season = season != 0;
    const bool can_choose = is_own && !none_text.Active();
    achievement_slot.SetActive(has_trophy || can_choose);
    achievement_gob.SetActive(has_trophy);
    achievement_add_gob.SetActive(!has_trophy);
    change_achievement_button.SetActive(is_own);
    honor_slot.SetActive(has_season || can_choose);
    honor_gob.SetActive(has_season);
    honor_add_gob.SetActive(!has_season);
    change_honor_button.SetActive(is_own);
    if (has_season) honor_text->SetValue(SeasonName(season));
    if (has_trophy) {
        achievement_gob->SetData(*trophy);
        others.erase(trophy);
    }
    std::ranges::stable_sort(others, {}, [](const AchieveListItemModel& model) { return -model.level; });
    const size_t free = places - achievement_slot.Active() - honor_slot.Active();
    badges_.Show(achieveItem, std::span(others).first(std::min(others.size(), free)),
                 &GameUserAchieveItem::SetData);
}

}  // namespace game
