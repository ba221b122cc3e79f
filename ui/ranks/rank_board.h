#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_row.h"
#include "ui/ranks/gold_border.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(SELECT_RANK_ITEM, int32_t)  // the player of a board who is looked at
}

// A row of a leaderboard, as all modes show it.
struct RankLine {
    static constexpr int32_t unranked = 0;

    int32_t rank = unranked;  // from 1
    PlayerCard player;        // with his PVP rank, where that is what counts
    std::string facts;        // how, and when
    std::string score;
    Callback<void()> recommend = {};  // leads to how he has done it
    Callback<void()> team = {};       // and to those who fought with him
    bool is_run = false;              // his face leads to them, too, and not to his page
    bool has_star = false;            // beside the score
    bool has_plain_name = false;      // also if he wears a colour for it
};

// Shows a rank as a number; the first three get a medal.
void ShowRank(const Widget<Picture>& medal, const Widget<Text>& rank_text, int32_t rank);

// Shows the ornament that a player wears of this kind: as a picture in the wanted form, or as something that
// moves. False if he wears none.
bool ShowWorn(const Ornaments& ornaments, int32_t kind, std::string_view form, const Widget<Picture>& picture,
              const Widget<SceneObject>& preview_gob);

// A player with his rank.
class RankFace : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RankLine& line);

    Widget<Button> choose_button;
    Widget<Picture> rankbg_img;       // ornament behind the name
    Widget<SceneObject> preview_gob;  // and one that moves
    Widget<GoldBorder> own_border;
    Widget<Picture> medal;
    Widget<Text> rank_text;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, facts_text, score_text;
    Widget<Picture> score_star;
    Widget<PvpRankIconItem> rank_icon_item;
    Widget<Button> team_button;
    ScriptButton recommend_button{"OpenRecommendBattle"};

  private:
    void ShowChosen(int32_t player);

    int32_t player_ = PlayerCard::nobody;
    Callback<void()> recommend_, team_;
};
struct RankListAdapter : ListOf<RankLine, RankFace> {};

// The rows of a board. Their data is made when they are drawn, so a long board costs no more than a short
// one.
class RankPlaces : public ListAdapter<int32_t, RankFace> {
  public:
    Callback<RankLine(int32_t place)> line;  // from 0

  protected:
    void Draw(RankFace& face, const int32_t& place, int) override { face.SetData(line(place)); }
};

// A leaderboard with the player's own place below it. Modes ask the server for their board, and turn the
// answer into rows.
//
//     board->question.Ask(*this, C2S_MESSAGE_TYPE::HONOR_RANK_LIST, {}, S2C_MESSAGE_TYPE::HONOR_RANK_LIST,
//                         Bind<&RankAchievementUI::GetedRankList>(this));
//
//     void RankAchievementUI::GetedRankList(const S2C_HonorRankListInfo& ranks) {
//         board->Show(ranks.rank_list, &RankAchievementUI::LineOf, own);
//     }
class RankBoard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Question question;  // for its rows

    // `own` is the player's row. If he isn't ranked, his data comes from this client.
    template <class Place>
    void Show(std::vector<Place> places,
              const std::type_identity_t<Callback<RankLine(const Place& place, int32_t rank)>>& line,
              RankLine own) {
        const auto count = static_cast<int32_t>(places.size());
        const auto kept = std::make_shared<const std::vector<Place>>(std::move(places));
        const auto line_at = [kept, line](int32_t place) {
            return line((*kept)[static_cast<size_t>(place)], place + 1);
        };
        ShowPlaces(count, Callback<RankLine(int32_t)>(line_at), std::move(own));
    }
    void ShowNobody(RankLine own = {}) { ShowPlaces(0, {}, std::move(own)); }

    // The chosen player; boards on which nobody can be chosen have none.
    int32_t cur_choose_id = PlayerCard::nobody;
    bool chooses_players = false;

    Widget<RankPlaces> rankListAdapter;
    Widget<SceneObject> no_rank_gob;
    Widget<Text> no_rank_txt;
    Widget<RankFace> self_rank_item;

  private:
    void ShowPlaces(int32_t count, Callback<RankLine(int32_t place)> line, RankLine own);
    void Fill();
    void GoToOwnPlace();

    int32_t count_ = 0;
    Callback<RankLine(int32_t place)> line_;
    int32_t own_rank_ = RankLine::unranked;
};

}  // namespace game
