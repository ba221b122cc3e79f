#pragma once

#include <cstdint>
#include <variant>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "engine/templates/fields.h"
#include "net/messages/profile_records.h"
#include "ui/base/row_pool.h"
#include "ui/base/tab_pages.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/profile/game_user_achieve_ui.h"
#include "ui/ranks/pvp_rank_icon_item.h"

// The two badges that a player wears on his page: a trophy, and a season of duels.
namespace game {

namespace EVENT_DEFINE {
// The badge that the player wants to wear; 0: none.
EVENT(INDIVIDUA_CHOOSE_BADGE_ACHIEVEMENT, int32_t)
EVENT(INDIVIDUA_CHOOSE_BADGE_HONOR, int32_t)
}  // namespace EVENT_DEFINE

// Kinds of badges, as the server numbers them.
struct BadgeType {
    enum : int32_t { trophy = 1, season };
    // The id of the badge that is worn; 0 without one.
    static int32_t Worn(const std::vector<D2D_Decoration>& decorations, int32_t type);
};

// A badge to choose.
class BadgeItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetAchivementData(const S2C_HonorInfo& info, int32_t choose_id);
    void SetHonorData(const S2C_PVPSeasonInfo& season_info, int32_t choose_id);

    Widget<SceneObject> no_gob, icon_gob;  // nothing is there, or something
    Widget<GameUserAchieveItem> achivement_gob;
    Widget<SceneObject> honor_gob;
    Widget<PvpRankIconItem> rankIconItem;
    Widget<Text> season_text, get_time_text;
    Widget<ChosenRing> use_gob;  // the player wears this one
    Widget<Button> btn_choose, btn_clear;

  private:
    void Show(const tolvi::Event<int32_t>& choose, int32_t id, int64_t time, bool is_worn);

    tolvi::Event<int32_t> choose_ = EVENT_DEFINE::INDIVIDUA_CHOOSE_BADGE_ACHIEVEMENT;
    int32_t id_ = 0;
};

struct BadgeGridItem {
    std::variant<S2C_HonorInfo, S2C_PVPSeasonInfo> badge;
    int32_t worn = 0;
};
struct BadgeGridAdapter : AsGrid<ListAdapter<BadgeGridItem, BadgeItem>> {
    void SetAchievementData(const std::vector<S2C_HonorInfo>& honors, int32_t choose_id);
    void SetHonorData(const std::vector<S2C_PVPSeasonInfo>& season_infos, int32_t choose_id);
    void SetNull() { SetData({}); }

  protected:
    void Draw(BadgeItem& entry, const BadgeGridItem& item, int index) override;
};

// Lists all badges of a kind.
class BadgeUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    enum Page : int32_t { achievements, honors };
    void Open(int32_t page, const std::vector<D2D_Decoration>& decorations);
    void Close() { Object().SetActive(false); }
    void OpenAchievementRankList() { TabPages::On(this)->Select(achievements); }
    void OpenHonorRankList() { TabPages::On(this)->Select(honors); }
    // Chooses no page, as the ladder has no badges.
    void OpenLadderRankList() { TabPages::On(this)->Select(TabPages::none); }

    Widget<Button> btn_achievement, btn_honor, btn_close;
    Widget<BadgeGridAdapter> badgeGridAdapter;

  private:
    void Ask(int page);
    void TakeTrophies(const S2C_HonorInfos& honours);
    void TakeSeasons(const S2C_PVPSeasonInfos& seasons);

    std::vector<D2D_Decoration> decorations_;
    Question badges_;
};

// The badges on a player's page: those that he wears, and the best of his other trophies.
class BadgeListUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // InitData sets the player and the badges that he wears, SetData all trophies that he has.
    void InitData(int32_t player, const std::vector<D2D_Decoration>& decorations);
    void SetData(const S2C_HonorInfos& honours, int32_t player);

    Widget<Button> open_button;
    Widget<Text> count_text, none_text;
    // On the player's own page a touch opens the list of badges, and a free place says so.
    Widget<SceneObject> achievement_slot, honor_slot;
    Widget<GameUserAchieveItem> achievement_gob;
    Widget<SceneObject> honor_gob;
    Widget<Text> honor_text;
    Widget<SceneObject> achievement_add_gob, honor_add_gob;
    Widget<Button> change_achievement_button, change_honor_button;
    engine::Template<GameUserAchieveItem> achieveItem;

  private:
    void Show();

    int32_t player_ = 0;
    std::vector<AchieveListItemModel> all_;
    std::vector<D2D_Decoration> worn_;
    RowPool<GameUserAchieveItem> badges_;
};

}  // namespace game
