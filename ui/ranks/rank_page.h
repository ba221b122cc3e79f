#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "ui/ranks/rank_board.h"

namespace game {

struct S2C_Lobby_Error;

// A page of the leaderboards: a board, and what there is to choose of it. Each choice asks the server anew,
// and whoever is looked at is shown beside the page.
class RankPage : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    Widget<RankBoard> board;

  protected:
    // Sends the request for what is chosen.
    virtual void SendRequest() = 0;
    void Ask();
    // Whether this is the answer to the latest request.
    bool TakesAnswer();
    void TakeRefusal(const S2C_Lobby_Error& error);

    // The wanted player is looked at, or else the first one; on an empty board the player himself.
    template <class Place, class Line>
    void Show(const std::vector<Place>& places, const Line& line, RankLine own) {
        board->Show(places, line, std::move(own));
        const bool is_there = std::ranges::find(places, wanted_player_, &Place::session_id) != places.end();
        Choose(places.empty() ? PlayerCard::nobody : is_there ? wanted_player_ : places.front().session_id);
    }

    // Whom the page shows beside the board; nobody stands for the player himself.
    static void Choose(int32_t player);
    // Buttons of which one is chosen.
    static void Mark(const std::vector<Widget<Button>>& buttons, int chosen);

    int32_t wanted_player_ = PlayerCard::nobody;

  private:
    void AskAgain();
};

}  // namespace game
