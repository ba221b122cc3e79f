#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "ui/ranks/rank_board.h"

namespace game {

struct S2C_Lobby_Error;

// Base of the pages of leaderboards: a board, and the choices for it. Each choice asks the server anew. The
// chosen player is shown beside the page.
class RankPage : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    Widget<RankBoard> board;

  protected:
    // Asks the board's question about the present choices.
    virtual void SendRequest() = 0;
    void Ask();
    void TakeRefusal(const S2C_Lobby_Error& error);

    // Shows the board and chooses the wanted player, or else the first one; on an empty board the player
    // himself.
    template <class Place, class Line>
    void Show(const std::vector<Place>& places, const Line& line, RankLine own) {
        EndLoading();
        board->Show(places, line, std::move(own));
        const bool is_there = std::ranges::find(places, wanted_player_, &Place::session_id) != places.end();
        Choose(places.empty() ? PlayerCard::nobody : is_there ? wanted_player_ : places.front().session_id);
    }

    // Chooses the player who is shown beside the board; `nobody` stands for the player himself.
    static void Choose(int32_t player);
    // Marks one of several buttons as chosen.
    static void Mark(const std::vector<Widget<Button>>& buttons, int chosen);

    int32_t wanted_player_ = PlayerCard::nobody;

  private:
    static void EndLoading();
};

}  // namespace game
