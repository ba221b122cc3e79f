#pragma once

#include <cstdint>
#include <vector>

#include "ui/pvp/pvp_match_success_ui.h"

namespace game {

struct S2C_ConfirmedPlayers;
struct S2C_MGVERoomInfo;
struct S2C_MatchSuccess;
using MGVEMatchPlayerItem = PvpMatchPlayerItem;

// The server has found two players for each other. Each confirms within a time that he wants to fight.
class MGVEMatchSuccessUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr bool outlives_pages = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_MatchSuccess& match);
    void Close() { Object().SetActive(false); }
    // Opens over whatever the player looks at.
    static void Offer(const S2C_MatchSuccess& match);

    Widget<Text> cd_text;
    Widget<Button> btn_confirm;
    std::vector<Widget<MGVEMatchPlayerItem>> playerItems{2};

  private:
    void TakeRoom(const S2C_MGVERoomInfo& room);
    void UpdateConfirmedPlayers(const S2C_ConfirmedPlayers& confirmed);
};

}  // namespace game
