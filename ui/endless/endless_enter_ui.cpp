#include "ui/endless/endless_enter_ui.h"

#include <string>
#include <utility>

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/base/ui_utils.h"
#include "ui/endless/endless_events.h"
#include "ui/ranks/gve_rank_ui.h"
#include "ui/ranks/run_facts.h"

namespace game {

FIELDS(EndlessEnterRankUI, btn_current_server, btn_full_server, board);
FIELDS(EndlessEnterUI, rankUI, downloadButton, btn_enter);

namespace {

const std::string needed = "endless";  // the entry of downloads

AssetBundleDownloadDataManager& Downloads() {
    return AssetBundleDownloadDataManager::Instance();
}

RankLine LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank) {
    const RunFacts facts(run, GameMode::endless);
    return {.rank = rank,
            .player = CardOf(run),
            .facts = facts.date,
            .score = run.wave_index > 0 ? facts.wave : TextOf("SYSTEM_TIPS_1171"),
            .has_plain_name = true};
}

}  // namespace

// ---- the ranks

void EndlessEnterRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_current_server, [this] { SetPage(this_server); });
    Listen(btn_full_server, [this] { SetPage(all_servers); });
}

// Asks the server again only when the level has changed, or it hasn't told the page yet.
void EndlessEnterRankUI::Open(int32_t level) {
    if (std::exchange(current_level, level) != level || board->question.IsOpen()) current_page = -1;
    SetPage(this_server);
}

void EndlessEnterRankUI::SetPage(int32_t page) {
    if (std::exchange(current_page, page) == page) return;
    btn_current_server->SetStyle(page == this_server ? Button::Style::Chosen : Button::Style::Row);
    btn_full_server->SetStyle(page == all_servers ? Button::Style::Chosen : Button::Style::Row);
    Ask();
}

void EndlessEnterRankUI::Ask() {
    const C2S_GameEndlessRank wanted{.type = 1, .chapter = current_level, .key_id = -1};
    board.SetActive(false);  // it still has another ranking
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(true);
    const auto ask = [&](auto request, auto reply, auto refusal) {
        board->question.Ask(*this, request, wanted, reply, Bind<&EndlessEnterRankUI::Take>(this),
                            {refusal, Bind<&EndlessEnterRankUI::TakeRefusal>(this)});
    };
    current_page == this_server
        ? ask(C2S_MESSAGE_TYPE::ENDLESS_RANK_LIST, S2C_MESSAGE_TYPE::ENDLESS_RANK_LIST,
              S2C_MESSAGE_TYPE::ENDLESS_RANK_LIST_ERROR)
        : ask(C2S_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST, S2C_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST,
              S2C_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST_ERROR);
}

void EndlessEnterRankUI::TakeRefusal(const S2C_Lobby_Error& error) {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    current_page = -1;  // so that it can be asked for again
    UIUtils::ShowRefusal(error);
}

void EndlessEnterRankUI::Take(const S2C_GVERankListInfo& ranks) {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    board.SetActive(true);
    board->Show(ranks.info_list, &LineOf, LineOf(ranks.self_info, ranks.self_ranking));
}

// ---- the panel

void EndlessEnterUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_enter, Bind<&EndlessEnterUI::OnEnterBtnClick>(this));
    Listen(EVENT_DEFINE::ENDLESS_OPEN_ENTERUI, Bind<&EndlessEnterUI::Open>(this));
    Listen(EVENT_DEFINE::ENDLESS_CLOSE_ENTERUI, Bind<&EndlessEnterUI::Close>(this));
    CheckDownloadMode();
}

void EndlessEnterUI::Open() {
    rankUI->Open(GetMaxOpenIndex());
}

// The deepest level that is open; the first one when none is.
int32_t EndlessEnterUI::GetMaxOpenIndex() {
    const CampaignProgress& progress = Store<CampaignProgress>();
    int32_t deepest = 0;
    for (const EndlessLevelInfo& level : EndlessLevelCampaignConfigManager::Instance().GetLevelInfos()) {
        if (deepest == 0 || progress.EndlessIsOpenLevel(level.level)) deepest = level.level;
    }
    return deepest;
}

void EndlessEnterUI::CheckDownloadMode() {
    const bool is_there = Downloads().IsDownloadFile(needed, download_map_size_);
    downloadButton.SetActive(!is_there);
    if (is_there) return;
    const auto recheck = Bind<&EndlessEnterUI::CheckDownloadMode>(this);
    downloadButton->SetData(needed, needed, download_map_size_,
                            Callback<void(const std::string&)>([recheck](const std::string&) { recheck(); }));
}

// When everything is downloaded, this only closes the scripts' screens: they open what follows.
void EndlessEnterUI::OnEnterBtnClick() {
    if (!Store<CampaignProgress>().IsOpenEndless()) return UIUtils::ShowTip("SYSTEM_TIPS_905");
    if (Downloads().IsDownloadFile(needed, download_map_size_)) {
        YVKBridgeManager::Instance().CloseAllUI();
    } else if (Downloads().GetIsDownloading(needed)) {
        UIUtils::ShowTip("SYSTEM_TIPS_903");
    } else {
        DownloadPopUI::Open("SYSTEM_TIPS_1011", download_map_size_,
                            Callback<void()>([] { Downloads().DownloadBundle(needed, needed); }));
    }
}

}  // namespace game
