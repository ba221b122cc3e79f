#pragma once

#include <cstdint>

#include "ui/downloads/download_center_ui.h"
#include "ui/tower/home/tower_rank_ui.h"

namespace game {

// The way into the tower for scripts: ranks, and a button that fetches what the tower needs first. It's shown
// by them, and filled by TOWER_OPEN_ENTERUI.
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
