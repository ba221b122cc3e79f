#pragma once

#include <cstdint>
#include <string>

#include "app/stores/question.h"
#include "net/messages/honours_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/profile/profile_page.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

// A season, and the player's rank in both arenas, of which one is shown at a time.
class GameUserHonorItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct HonorListItemModel {
        int32_t season_id = 0;
        std::string dates;
        S2C_PVPSeasonInfo normal, fair;  // of season 0: he hasn't fought there
        bool is_own = false;
    };
    void SetData(const HonorListItemModel& shown);

    Widget<Text> titleName, timeText, pvp_name_text;
    Widget<SceneObject> noInfoObj, haveInfoObj;
    Widget<PvpRankIconItem> rankIconItem;
    Widget<Button> infoButton, change_button;

  private:
    const S2C_PVPSeasonInfo& Info() const { return is_normal_pvp_ ? shown_.normal : shown_.fair; }
    void UpdateInfo();

    HonorListItemModel shown_;
    bool is_normal_pvp_ = true;
};
struct GameUserHonorAdapter : ListOf<GameUserHonorItem::HonorListItemModel, GameUserHonorItem> {
    // Lists the seasons that have begun.
    void SetSeasons(const S2C_PVPSeasonInfos& seasons, bool is_own);
};

// All seasons of duels, and how the player has done in each.
class GameUserHonorPageUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<GameUserHonorAdapter> honorAdapter;

  protected:
    void Ask() override;

  private:
    void Take(const S2C_PVPSeasonInfos& seasons);

    Question seasons_;
};

// How many duels the player has fought and won in a season.
class GameUserHonorPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t allNum, int32_t winNum, const std::string& time);
    void Close() { Object().SetActive(false); }

    Widget<Text> seasonTime, gameCount, gameWinCount, winOddsNum;
    Widget<Button> closeButton;
};

}  // namespace game
