#include "ui/endless/endless_rank_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "net/messages/endless.h"
#include "ui/base/ui_utils.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"
#include "ui/ranks/run_facts.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(EndlessRankUI, level_dropdown, btn_one, btn_more, btn_help, btn_close, board, loading_gob);
FIELDS(EndlessRankSmallUI, btn_close, btn_change_server, serverName, no_rank_text, rank_item);

namespace {

void AskForRuns(Question& question, const BasicUIScreen& screen, int32_t level, int32_t page,
                const Callback<void(const S2C_GVERankListInfo&)>& take) {
    constexpr int32_t one_player = 1, several = 2, every_key = -1;
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(true);
    const auto refused = [](const S2C_Lobby_Error& error) {
        EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
        UIUtils::ShowRefusal(error);
    };
    question.Ask(screen, C2S_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST,
                 {.type = page == runs_alone ? one_player : several, .chapter = level, .key_id = every_key},
                 S2C_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST, take,
                 {S2C_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST_ERROR, refused});
}

}  // namespace

// ---- all

void EndlessRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&EndlessRankUI::OnClose>(this));
    Listen(btn_help, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_973"); });
    Listen(btn_one, [this] { SetPage(runs_alone); });
    Listen(btn_more, [this] { SetPage(runs_together); });
    Listen(level_dropdown, Bind<&EndlessRankUI::ChooseLevel>(this));
    Listen(EVENT_DEFINE::RANK_SET_LOADING_STATE,
           Callback<void(bool)>([this](bool is_loading) { loading_gob.SetActive(is_loading); }));
}

void EndlessRankUI::Open(int32_t level, int32_t page) {
    current_level = level;
    current_page = -1;
    levelIDList_.clear();
    std::vector<std::string> names;
    for (const EndlessLevelInfo& info : EndlessLevelCampaignConfigManager::Instance().GetLevelInfos()) {
        levelIDList_.push_back(info.level);
        names.push_back(TextOf(info.name));
    }
    const auto chosen = std::ranges::find(levelIDList_, level);
    level_dropdown->SetOptions(std::move(names));
    if (chosen != levelIDList_.end())
        level_dropdown->SetValueSilently(static_cast<int>(chosen - levelIDList_.begin()));
    Object().SetActive(true);
    SetPage(page);
}

void EndlessRankUI::SetPage(int32_t page) {
    if (std::exchange(current_page, page) == page) return;
    btn_one->SetStyle(page == runs_alone ? Button::Style::Chosen : Button::Style::Row);
    btn_more->SetStyle(page == runs_together ? Button::Style::Chosen : Button::Style::Row);
    Ask();
}

void EndlessRankUI::ChooseLevel(int index) {
    current_level = ItemAt(levelIDList_, index);
    Ask();
}

void EndlessRankUI::Ask() {
    board.SetActive(false);
    AskForRuns(board->question, *this, current_level, current_page, Bind<&EndlessRankUI::Take>(this));
}

void EndlessRankUI::OnClose() {
    Close();
    EVENT_DEFINE::ENDLESS_RANK_CLOSE.Raise(true, current_page);
}

void EndlessRankUI::Take(const S2C_GVERankListInfo& ranks) {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    board.SetActive(true);
    const bool shows_ways = current_page == runs_alone;
    const auto line = [shows_ways](const S2C_GVERankPlayerInfo& run, int32_t rank) {
        RankLine made = LineOf(run, rank);
        if (!shows_ways) made.recommend = {};
        return made;
    };
    RankLine own = LineOf(ranks.self_info, ranks.self_ranking);
    own.recommend = {};
    board->Show(ranks.info_list, Callback<RankLine(const S2C_GVERankPlayerInfo&, int32_t)>(line),
                std::move(own));
}

RankLine EndlessRankUI::LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank) {
    const RunFacts facts(run, GameMode::endless);
    RankLine line{.rank = rank,
                  .player = CardOf(run),
                  .facts = RunFacts::Join({facts.server, facts.time, facts.date}),
                  .score = run.wave_index == 0 ? TextOf("SYSTEM_TIPS_1171") : facts.wave,
                  .team = TeamOf(run),
                  .is_run = true};
    if (run.wave_index > 0)
        line.recommend = [run] {
            LookAtWay({.level = run.gve_level,
                       .session_id = run.session_id,
                       .game_mode = static_cast<int32_t>(GameMode::endless)});
        };
    return line;
}

// ---- the first

void EndlessRankSmallUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&EndlessRankSmallUI::OnClose>(this));
    Listen(btn_change_server, [this] { SetPage(current_page == runs_alone ? runs_together : runs_alone); });
}

void EndlessRankSmallUI::Open(int32_t level, int32_t page) {
    current_level = level;
    current_page = -1;
    Object().SetActive(true);
    SetPage(page);
}

void EndlessRankSmallUI::SetPage(int32_t page) {
    if (std::exchange(current_page, page) == page) return;
    serverName->SetValue(TextOf(page == runs_alone ? "SYSTEM_TIPS_1165" : "SYSTEM_TIPS_1166"));
    no_rank_text->SetValue("");
    ranks_.Clear();
    AskForRuns(question_, *this, current_level, current_page, Bind<&EndlessRankSmallUI::Take>(this));
}

void EndlessRankSmallUI::OnClose() {
    Close();
    EVENT_DEFINE::ENDLESS_RANK_CLOSE.Raise(false, current_page);
}

void EndlessRankSmallUI::Take(const S2C_GVERankListInfo& ranks) {
    constexpr size_t first = 3;
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    no_rank_text->SetValue(ranks.info_list.empty() ? TextOf("RANK_LIST_TIPS_1") : "");
    struct Place {
        PlayerCard player;
        int32_t rank;
    };
    std::vector<Place> places;
    for (const S2C_GVERankPlayerInfo& run : ranks.info_list) {
        if (places.size() == first) break;
        places.push_back({CardOf(run), static_cast<int32_t>(places.size()) + 1});
    }
    const bool is_seen = ranks.self_ranking >= 1 && ranks.self_ranking <= static_cast<int32_t>(first);
    if (!is_seen) places.push_back({OwnCard(), ranks.self_ranking});
    ranks_.Show(rank_item, places, [](EndlessRankSmallItem& item, const Place& place) {
        item.ShowPlace(place.player, place.rank);
    });
    if (told) told(ranks.info_list, ranks.self_ranking);
}

}  // namespace game
