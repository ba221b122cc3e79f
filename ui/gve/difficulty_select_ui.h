#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "ui/downloads/download_center_ui.h"
#include "ui/gve/chapter_map.h"
#include "ui/gve/creat_room_ui.h"
#include "ui/gve/level_panel.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

// The player chooses a chapter, and a level on its map, for battles side by side with others.
class DifficultySelectUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStart() override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close();
    void SetEnergy();

    int32_t currentLevel = 1, currentChapter = 1;

    Widget<SceneObject> chapters_gob;
    Widget<Button> close_button;
    Widget<Button> chapterbutton_left, chapterbutton_right;
    Widget<Text> chapter_title, chapter_count;
    Widget<Text> all_level;               // of all heroes
    Widget<SceneObject> new_chapter_gob;  // one that he hasn't seen yet
    Widget<Button> levelhelpbutton;       // tells what opens further levels
    Widget<SceneObject> current_energy_gob;
    Widget<Text> current_energy_text;
    Widget<Button> buy_power_button;
    Widget<SceneObject> money_card_gob;
    Widget<Text> money_card_text;
    Widget<Button> hall_button, normal_button;
    Widget<Button> endless_book_button, gotoShopButton, info_button, drop_tips_button, final_damage_award;
    Widget<GveRankSmallUI> rankSmallUI;
    Widget<DownloadButton> downloadButton;
    Widget<GveLevelPanel> levelPanel;
    Widget<CreatRoomUI> creatRoomUI;

  private:
    // Fills the list of chapters: when the player comes in, changes the variant, or has won more levels.
    void SetGveLevelAdapter();
    // Makes the land of the chapters beside this one, so that the player needn't wait when he turns to them.
    void MakeNeighbours();
    void OnProgress();

    void TurnTo(int index);
    void ChapterChange(int index);
    void OnChapterLeft() { TurnTo(GetChapterIndex(currentChapter) - 1); }
    void OnChapterRight() { TurnTo(GetChapterIndex(currentChapter) + 1); }
    void ChapterSetLevel();
    void SetChapter();
    void SetLeftRight();
    void CheckShowHallTips();
    void RefreshDifficulty(int32_t level);
    void SetlevelData();

    void OnHallClick();
    void OnNormalClick();
    void UpdataMoneyCard();
    void OnClickDropTips();
    void OnOpenRankType(GVE_Rank_Type type);

    int GetChapterIndex(int32_t chapter) const;

    std::vector<GveChapterModel> gvelist_;
    std::map<std::tuple<int32_t, bool, size_t>, std::shared_ptr<Landscape>> lands_;
    engine::Ref<GveChapterListAdapter> chapters_;
    std::vector<int32_t> open_levels_;  // as the server has last told them
    bool has_chosen_ = false;           // the player, since he has come in
};

}  // namespace game
