#pragma once

#include <cstdint>

#include "net/messages/gve_records.h"
#include "ui/downloads/download_center_ui.h"
#include "ui/ranks/rank_board.h"

namespace game {

using EndlessEnterRankItem = RankFace;
using EndlessEnterRankListAdapter = RankPlaces;

// The players who have come furthest in a level, of this server or of all.
class EndlessEnterRankUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    enum Page : int32_t { this_server, all_servers };
    void SetPage(int32_t page);

    int32_t current_page = -1, current_level = -1;

    Widget<Button> btn_current_server, btn_full_server;
    Widget<RankBoard> board;

  private:
    void Ask();
    void Take(const S2C_GVERankListInfo& ranks);
    void TakeRefusal(const S2C_Lobby_Error& error);
};

// The entrance to the abyss for scripts: ranks, and a button that downloads what is missing. Scripts show it,
// and ENDLESS_OPEN_ENTERUI fills it.
class EndlessEnterUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<EndlessEnterRankUI> rankUI;
    Widget<DownloadButton> downloadButton;
    Widget<Button> btn_enter;

  private:
    static int32_t GetMaxOpenIndex();
    void CheckDownloadMode();
    void OnEnterBtnClick();

    int64_t download_map_size_ = 0;  // bytes
};

}  // namespace game
