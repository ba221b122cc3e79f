#include "ui/ranks/rank_ui.h"

#include <algorithm>

#include "app/scripts/script_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "config/constants/game_mode.h"
#include "engine/templates/fields.h"
#include "ui/main/hall_events.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

FIELDS(RankUI, playerUI, pvpRankListUI, rankGveUI, rankEndlessUI, rankAchievementUI, rankAccompanyUI,
       rankGuildUI, pvp_rank_list_button, friend_rank_list_button, server_rank_list_button,
       gve_rank_list_button, endless_rank_list_button, guild_rank_list_button, achievement_rank_list_button,
       accompany_rank_list_button, accompanyweek_rank_list_button, Hidden(loading_gob), btn_close);

// The pages by the numbers with which other screens open them. Some have no tab.
struct RankUI::Page {
    Widget<Button> RankUI::*tab;
    void (*open)(RankUI& ranks);
    bool shows_player = true;
};
const RankUI::Page RankUI::pages[] = {
    {&RankUI::friend_rank_list_button,
     [](RankUI& ranks) { ranks.pvpRankListUI->Open(Enum_PvPRankType::Friend, ranks.session_id_); }},
    {nullptr, [](RankUI& ranks) { ranks.pvpRankListUI->Open(Enum_PvPRankType::World, ranks.session_id_); }},
    {&RankUI::gve_rank_list_button, [](RankUI& ranks) { ranks.rankGveUI->Open(); }},
    {&RankUI::accompany_rank_list_button, [](RankUI& ranks) { ranks.rankAccompanyUI->Open(); }, false},
    {&RankUI::accompanyweek_rank_list_button, [](RankUI& ranks) { ranks.rankAccompanyUI->Open(); }, false},
    {&RankUI::guild_rank_list_button, [](RankUI& ranks) { ranks.rankGuildUI->Open(); }, false},
    {&RankUI::achievement_rank_list_button, [](RankUI& ranks) { ranks.rankAchievementUI->Open(); }},
    {nullptr, [](RankUI& ranks) { ranks.rankGveUI->Open(); }},
    {nullptr, [](RankUI& ranks) { ranks.rankGveUI->Open(); }},
    {&RankUI::server_rank_list_button,
     [](RankUI& ranks) { ranks.pvpRankListUI->Open(Enum_PvPRankType::Server, ranks.session_id_); }},
    {&RankUI::pvp_rank_list_button,
     [](RankUI& ranks) { ranks.pvpRankListUI->Open(Enum_PvPRankType::Server, ranks.session_id_); }},
    {&RankUI::endless_rank_list_button, [](RankUI& ranks) { ranks.rankEndlessUI->Open(); }},
};

void RankUI::OnShow() {
    BasicUIScreen::OnShow();
    for (int32_t page = 0; page < static_cast<int32_t>(std::size(pages)); ++page) {
        if (pages[page].tab) Listen(this->*pages[page].tab, [this, page] { SetPage(page); });
    }
    Listen(playerUI->btn_to_recommend, Bind<&RankUI::OnToRecommend>(this));
    Listen(EVENT_DEFINE::SELECT_RANK_ITEM, Bind<&RankUI::SelectRankItem>(this));
    Listen(EVENT_DEFINE::RANK_SELECT_PLAYER_RECOMMENDBATTLE, Callback<void(int32_t)>([this](int32_t level) {
               select_level_ = level;
               ShowPlayer();
           }));
    Listen(EVENT_DEFINE::RANK_SET_LOADING_STATE,
           Callback<void(bool)>([this](bool is_loading) { loading_gob.SetActive(is_loading); }));
    Listen(EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO, Callback<void(int32_t)>([this](int32_t player) {
               EVENT_DEFINE::SELECT_RANK_ITEM.Raise(player);
               EVENT_DEFINE::RANK_TO_HOME.Raise(player, current_page_);
           }));
    Listen(EVENT_DEFINE::INDIVIDUA_GOTO_HOME,
           Callback<void(int32_t, int32_t)>(
               [this](int32_t player, int32_t) { EVENT_DEFINE::RANK_TO_HOME.Raise(player, current_page_); }));
    loading_gob.SetActive(false);
}

void RankUI::Open(int32_t page, int32_t player) {
    Object().SetActive(true);
    if (!is_init && current_page_ != nothing) return SelectRankItem(session_id_);
    session_id_ = player;
    current_page_ = nothing;
    SetPage(page);
}

void RankUI::SetPage(int32_t page) {
    if (page == current_page_ && page != nothing) return SelectRankItem(session_id_);
    const bool is_there = page >= 0 && page < static_cast<int32_t>(std::size(pages));
    current_page_ = is_there ? page : static_cast<int32_t>(Enum_RankType::GveMore);
    using enum Enum_RankType;
    const auto shown = static_cast<Enum_RankType>(current_page_);
    // The board of all servers is on the same page as that of this one. Two tabs are never marked.
    const auto marked = static_cast<int32_t>(shown == World ? Pvp : shown);
    const bool has_mark = shown != Friend && shown != Server;
    for (int32_t i = 0; i < static_cast<int32_t>(std::size(pages)); ++i) {
        if (!pages[i].tab) continue;
        (this->*pages[i].tab)
            ->SetStyle(has_mark && i == marked ? Button::Style::Chosen : Button::Style::Quiet);
    }
    pvpRankListUI.SetActive(false);
    rankGveUI.SetActive(false);
    rankEndlessUI.SetActive(false);
    rankAchievementUI.SetActive(false);
    rankAccompanyUI.SetActive(false);
    rankGuildUI.SetActive(false);
    playerUI.SetActive(false);
    loading_gob.SetActive(false);
    pages[current_page_].open(*this);
}

void RankUI::SelectRankItem(int32_t player) {
    session_id_ = player;
    if (player == PlayerCard::nobody || current_page_ == nothing) return;
    if (pages[current_page_].shows_player) playerUI->Open(player);
    ShowPlayer();
}

// Only for battles that were fought alone, there's a button to see how the player has won.
void RankUI::ShowPlayer() {
    const bool is_alone =
        (rankGveUI.Active() && rankGveUI->curGveRankType == Enum_GveRankType::OneRank) ||
        (rankEndlessUI.Active() && rankEndlessUI->curEndlessRankType == Enum_EndlessRankType::OneRank);
    playerUI->OfferWay(is_alone &&
                       Store<FunctionOpening>().IsFunctionOpen(GameFunction::recommended_battles));
}

void RankUI::OnToRecommend() {
    const bool is_endless = rankEndlessUI.Active();
    const int32_t highest = Store<CampaignProgress>().GetGveMaxOpenLevel(LevelKinds::WithoutHallAndWeek);
    EVENT_DEFINE::TO_RECOMMENDBATTLE.Raise(
        {.level = is_endless ? select_level_ : std::min(select_level_, highest),
         .session_id = session_id_,
         .game_mode = static_cast<int32_t>(is_endless ? GameMode::endless : GameMode::gve)});
}

}  // namespace game
