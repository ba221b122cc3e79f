#include "ui/ranks/rank_board.h"

#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(RankFace, medal, rank_text, player_icon, name_text, facts_text, score_text, recommend_button);
FIELDS(RankBoard, rankListAdapter, Hidden(no_rank_gob), self_rank_item);

void RankFace::OnShow() {
    BasicUIScreen::OnShow();
    Listen(recommend_button, [this] {
        if (recommend_) recommend_();
    });
}

void ShowRank(const Widget<Picture>& medal, const Widget<Text>& rank_text, int32_t rank) {
    static constexpr engine::Color medals[] = {engine::Hex(0xf9c65a), engine::Hex(0xc8d4e4),
                                               engine::Hex(0xc98a5a)};
    const bool has_medal = rank >= 1 && rank <= static_cast<int32_t>(std::size(medals));
    medal.SetActive(has_medal);
    if (has_medal) medal->SetTint(medals[rank - 1]);
    rank_text->SetValue(rank <= RankLine::unranked ? tolvi::StringData::Instance().GetString("RANK_NONE")
                                                   : engine::Concat(rank));
}

void RankFace::SetData(const RankLine& line) {
    ShowRank(medal, rank_text, line.rank);
    player_icon->SetData(line.player);
    ShowPlayerName(name_text, line.player.name);
    facts_text->SetValue(line.facts);
    score_text->SetValue(line.score);
    recommend_ = line.recommend;
    recommend_button.SetActive(static_cast<bool>(recommend_));
}

void RankBoard::Show(std::vector<RankLine> lines, RankLine own) {
    if (own.player.session_id <= 0) own.player = OwnCard();
    lines_ = std::move(lines);
    no_rank_gob.SetActive(lines_.empty());
    self_rank_item->SetData(own);
    FillLater(rankListAdapter, Bind<&RankBoard::Fill>(this), Then::ToStart);
}

}  // namespace game
