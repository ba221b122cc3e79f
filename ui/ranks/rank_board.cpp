#include "ui/ranks/rank_board.h"

#include <numeric>

#include "app/assets/download_sync_keeper.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/asset_paths.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/ui_utils.h"
#include "ui/players/ornament_art.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(RankFace, choose_button, rankbg_img, Hidden(preview_gob), own_border, medal, rank_text, player_icon,
       name_text, facts_text, score_text, score_star, rank_icon_item, team_button, recommend_button);
FIELDS(RankBoard, rankListAdapter, Hidden(In(no_rank_gob, no_rank_txt)), Hidden(self_rank_item));

void RankFace::OnShow() {
    BasicUIScreen::OnShow();
    Listen(recommend_button, [this] {
        if (recommend_) recommend_();
    });
    Listen(team_button, [this] {
        if (team_) team_();
    });
    Listen(choose_button, [this] { EVENT_DEFINE::SELECT_RANK_ITEM.Raise(player_); });
    Listen(EVENT_DEFINE::SELECT_RANK_ITEM, Bind<&RankFace::ShowChosen>(this));
}

void ShowRank(const Widget<Picture>& medal, const Widget<Text>& rank_text, int32_t rank) {
    static constexpr engine::Color medals[] = {engine::Hex(0xf9c65a), engine::Hex(0xc8d4e4),
                                               engine::Hex(0xc98a5a)};
    const bool has_medal = rank >= 1 && rank <= static_cast<int32_t>(std::size(medals));
    medal.SetActive(has_medal);
    if (has_medal) medal->SetTint(medals[rank - 1]);
    rank_text->SetValue(rank <= RankLine::unranked ? TextOf("RANK_NONE") : engine::Concat(rank));
}

bool ShowWorn(const Ornaments& ornaments, int32_t kind, std::string_view form, const Widget<Picture>& picture,
              const Widget<SceneObject>& preview_gob) {
    const int32_t worn = Worn(ornaments, kind);
    const PlayWithOrnament* look =
        worn != 0 ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn) : nullptr;
    const bool moves = look && look->effect_type != 0;
    // A landscape is cropped to the shape of the place.
    const bool is_landscape = look && !moves && look->icon.starts_with("backdrop/");
    picture.SetActive(look && !moves && !is_landscape);
    preview_gob.SetActive(moves || is_landscape);
    using engine::PaintedPicture;
    if (is_landscape && preview_gob) {
        constexpr float as_rows = 10;
        PaintedPicture& landscape = PaintedPicture::On(*preview_gob, PaintedPicture::Style::Card);
        landscape.SetRadius(as_rows);
        landscape.SetAddress(look->icon);
    }
    if (picture.Active()) {
        const OrnamentArt art = OrnamentArt::Of(*look);
        DownloadSyncKeeper::SetAddressableRawImage(picture, AssetPaths::GetInsertPath(look->icon, form),
                                                   {art.icon, art.color});
    }
    if (moves && preview_gob)
        UIUtils::SetSpineUrl(*preview_gob, engine::Concat("ui_prefabs/", look->effect, ".prefab"));
    return look != nullptr;
}

void RankFace::SetData(const RankLine& line) {
    constexpr int32_t plate = 14;  // a kind of ornament
    player_ = line.player.session_id;
    ShowRank(medal, rank_text, line.rank);
    player_icon->SetData(line.player);
    player_icon->lv_text.SetActive(line.player.level > 0);  // some records don't tell it
    player_icon->touched = {};
    if (line.is_run) {
        player_icon->touched = [this] {
            if (team_) team_();
        };
    }
    ShowPlayerName(name_text, line.player.name, line.has_plain_name ? Ornaments() : line.player.ornaments);
    facts_text->SetValue(line.facts);
    facts_text.SetActive(!line.facts.empty());
    score_text->SetValue(line.score);
    score_star.SetActive(line.has_star);
    const std::optional<S2C_PVPArenaRankLevelInfo>& badge = line.player.rank;
    const bool has_badge = badge && badge->rank_level_info.rank_level >= 0;
    rank_icon_item.SetActive(has_badge);
    if (has_badge) rank_icon_item->SetRankData(*badge, false);
    rank_icon_item->high_rank_gob.SetActive(false);  // the score says it
    ShowWorn(line.player.ornaments, plate, "_s", rankbg_img, preview_gob);
    own_border.SetActive(player_ == Store<UserCurrentDBVO>().session_id);

    recommend_ = line.recommend;
    team_ = line.team;
    recommend_button.SetActive(static_cast<bool>(recommend_));
    team_button.SetActive(static_cast<bool>(team_));
    const RankBoard* board = Object().GetAbove<RankBoard>();
    choose_button.SetActive(board && board->chooses_players && player_ >= 1);
    ShowChosen(board ? board->cur_choose_id : PlayerCard::nobody);
}

void RankFace::ShowChosen(int32_t player) {
    const bool is_chosen = player == player_ && player != PlayerCard::nobody;
    choose_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
}

// ---- the board

void RankBoard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::SELECT_RANK_ITEM,
           Callback<void(int32_t)>([this](int32_t player) { cur_choose_id = player; }));
    Listen(self_rank_item->choose_button, Bind<&RankBoard::GoToOwnPlace>(this));
}

void RankBoard::ShowPlaces(int32_t count, Callback<RankLine(int32_t place)> line, RankLine own) {
    if (own.player.session_id <= 0) own.player = OwnCard();
    count_ = count;
    line_ = std::move(line);
    own_rank_ = own.rank;
    no_rank_gob.SetActive(count == 0);
    self_rank_item.SetActive(true);
    self_rank_item->SetData(own);
    FillLater(rankListAdapter, Bind<&RankBoard::Fill>(this), Then::ToStart);
}

void RankBoard::Fill() {
    std::vector<int32_t> places(static_cast<size_t>(count_));
    std::iota(places.begin(), places.end(), 0);
    rankListAdapter->line = line_;
    rankListAdapter->SetData(std::move(places));
}

// Only works if the server has told the places around the player.
void RankBoard::GoToOwnPlace() {
    constexpr float seconds = 0.3f;
    if (own_rank_ > RankLine::unranked && own_rank_ <= count_)
        rankListAdapter->SmoothScrollTo(own_rank_ - 1, seconds, engine::centred);
}

}  // namespace game
