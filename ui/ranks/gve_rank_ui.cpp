#include "ui/ranks/gve_rank_ui.h"

#include <algorithm>
#include <functional>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "config/constants/game_mode.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/gve.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/ranks/run_facts.h"

namespace game {

FIELDS(GveRankUI, levelname_txt, loading_gob, board, btn_close);
FIELDS(GveRankSmallItem, player_icon, medal, rank_text, player_name);
FIELDS(GveRankSmallUI, open_button, no_rank_text, rank_item);
FIELDS(GveRankPlayersPop, m_playerIconItemList, m_closeButton);

namespace {

using engine::Concat;

}  // namespace

// ---- all

void GveRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GveRankUI::OnClose>(this));
    Listen(EVENT_DEFINE::RANK_SET_LOADING_STATE,
           Callback<void(bool)>([this](bool is_loading) { loading_gob.SetActive(is_loading); }));
}

void GveRankUI::Open(int32_t level) {
    Object().SetActive(true);
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    levelname_txt->SetValue(
        Concat(TextOf(FieldOf(info, &LevelInfo::chapters_name)), TextOf(FieldOf(info, &LevelInfo::name))));
    board.SetActive(false);
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(true);
    const auto refused = [](const S2C_Lobby_Error& error) {
        EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
        UIUtils::ShowRefusal(error);
    };
    board->question.Ask(*this, C2S_MESSAGE_TYPE::GVE_RANK_LIST, {.chapter = level},
                        S2C_MESSAGE_TYPE::GVE_RANK_LIST, Bind<&GveRankUI::GetedRankList>(this),
                        {S2C_MESSAGE_TYPE::GVE_RANK_LIST_ERROR, refused});
}

void GveRankUI::OnClose() {
    Close();
    EVENT_DEFINE::GVE_RANK_OPEN_TYPE.Raise(GVE_Rank_Type::SMALL);
}

void GveRankUI::GetedRankList(const S2C_GVERankListInfo& ranks) {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    board.SetActive(true);
    board->Show(ranks.info_list, &GveRankUI::LineOf, LineOf(ranks.self_info, ranks.self_ranking));
}

RankLine GveRankUI::LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank) {
    const RunFacts facts(run, GameMode::gve);
    RankLine line{.rank = rank,
                  .player = CardOf(run),
                  .facts = RunFacts::Join({facts.server, facts.wave, facts.damage, facts.date}),
                  .score = run.wave_index > 0 ? facts.time : TextOf("SYSTEM_TIPS_1170"),
                  .has_plain_name = true};
    if (run.wave_index > 0) {
        line.recommend = [player = run.session_id, level = run.gve_level] {
            RecommendBtnOnClick(player, level);
        };
    }
    return line;
}

void GveRankUI::RecommendBtnOnClick(int32_t player, int32_t level) {
    const int32_t highest = Store<CampaignProgress>().GetGveMaxOpenLevel(LevelKinds::WithoutHallAndWeek);
    if (LookAtWay({.level = std::min(highest, level),
                   .session_id = player,
                   .game_mode = static_cast<int32_t>(GameMode::gve)}))
        EVENT_DEFINE::GVE_RANK_OPEN_TYPE.Raise(GVE_Rank_Type::SMALL);
}

// ---- the first

void GveRankSmallItem::ShowPlace(const PlayerCard& player, int32_t rank) {
    ShowRank(medal, rank_text, rank);
    player_icon->SetData(player);
    ShowPlayerName(player_name, player.name);
    const bool is_own = player.session_id == OwnCard().session_id;
    player_name->SetColor(is_own ? engine::look::gold : engine::look::text);
}

namespace {

void Fill(GveRankSmallItem& item, const S2C_GVERankFourPlayerInfo& info) {
    item.SetData(info, info.cur_rank);
}

}  // namespace

void GveRankSmallUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(open_button, [] { EVENT_DEFINE::GVE_RANK_OPEN_TYPE.Raise(GVE_Rank_Type::BIG); });
}

void GveRankSmallUI::Open(int32_t level) {
    Object().SetActive(true);
    no_rank_text->SetValue(TextOf("GVE_RANKS"));  // which a touch opens, also without an answer
    rank_list_.Show(rank_item, std::vector<S2C_GVERankFourPlayerInfo>(), Fill);
    question_.Ask(*this, C2S_MESSAGE_TYPE::GVE_SMALLRANK_LIST, {.chapter = level},
                  S2C_MESSAGE_TYPE::GVE_SMALLRANK_LIST, Bind<&GveRankSmallUI::GetedRankList>(this),
                  {S2C_MESSAGE_TYPE::GVE_SMALLRANK_LIST_ERROR, &UIUtils::ShowRefusal});
}

void GveRankSmallUI::GetedRankList(const S2C_GVERankFourListInfo& ranks) {
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    std::vector<S2C_GVERankFourPlayerInfo> list = ranks.info_list;
    no_rank_text->SetValue(list.empty() ? TextOf("RANK_LIST_TIPS_1") : "");
    if (ranks.self_ranking == GveRankSmallItem::unranked) {
        const PlayerCard self = OwnCard();
        list.push_back({.session_id = self.session_id,
                        .name = self.name,
                        .image = self.image,
                        .ornament_map = self.ornaments,
                        .peerage_info = {.peerage_level = self.vip},
                        .cur_rank = GveRankSmallItem::unranked});
    }
    rank_list_.Show(rank_item, list, Fill);
}

// ---- who fought together

void GveRankPlayersPop::OnShow() {
    BasicUIScreen::OnShow();
    Listen(m_closeButton, Bind<&GveRankPlayersPop::Close>(this));
}

void GveRankPlayersPop::Show(std::vector<Member> members, int32_t wave_index) {
    Object().SetActive(true);
    std::ranges::stable_sort(members, std::greater(), &Member::damage);
    std::vector<RankLine> lines;
    for (const Member& member : members) {
        const bool has_hit = member.damage > engine::BigInt();
        // Who has done as much as others shares their place.
        const auto first = std::ranges::find(members, member.damage, &Member::damage);
        lines.push_back(
            {.rank = static_cast<int32_t>(first - members.begin()) + 1,
             .player = member.player,
             .facts = {},
             .score = has_hit ? GameUtils::GetSimpleValue(member.damage) : Labels::HeldUntil(wave_index),
             .has_plain_name = true});
    }
    FillLater(m_playerIconItemList, [this, lines] { m_playerIconItemList->SetData(lines); });
}

}  // namespace game
