#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/drop_down.h"
#include "net/messages/pvp_records.h"
#include "ui/ranks/rank_page.h"

namespace game {

enum class Enum_PvPRankType : int32_t { Friend = 0, Server = 1, World = 2 };

// The best duellists in either arena: on this server, among friends, or on all servers.
class PvpRankListUI : public RankPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The board of all servers only opens for players who have reached a certain rank.
    enum Arena : int32_t { normal, fair };
    void Open(Enum_PvPRankType type, int32_t session_id);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t arena);

    std::vector<Widget<Button>> arena_buttons{2};
    Widget<engine::DropDown> type_dropdown;
    Widget<Button> season_reward_button;

  private:
    void SendRequest() override;
    void ChooseType(int option);
    void GetedRankList(const S2C_PVPRankListInfo& ranks);
    void ShowFriends(const S2C_PVPRankListInfo& ranks, const S2C_PVPRankPlayerInfo& self);

    int32_t pvp_mode_ = normal;
    Enum_PvPRankType rank_type_ = Enum_PvPRankType::Server;
};
using PvpRankListItem = RankFace;
using PvpRankListAdapter = RankPlaces;

}  // namespace game
