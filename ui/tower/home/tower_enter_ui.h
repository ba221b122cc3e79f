#pragma once

#include <cstdint>

#include "ui/downloads/download_center_ui.h"
#include "ui/tower/home/tower_rank_ui.h"

namespace game {

// The entrance that scripts show: the ranking, and a button that downloads the tower's data first if it's
// missing. TOWER_OPEN_ENTERUI fills it.
class TowerEnterUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { rankUI->Open(TowerEnterRankUI::best_climb); }
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> rank_gob;  // keeps the ranks behind the buttons
    Widget<TowerEnterRankUI> rankUI;
    Widget<DownloadButton> downloadButton;
    Widget<Button> btn_enter;

  private:
    void CheckDownload();
    void Enter();

    int64_t missing_size_ = 0;  // bytes
};

}  // namespace game
