#pragma once

#include <cstdint>

#include "base/event.h"
#include "ui/ranks/pvp_rank_list_ui.h"
#include "ui/ranks/rank_achievement_ui.h"
#include "ui/ranks/rank_endless_ui.h"
#include "ui/ranks/rank_guild_ui.h"
#include "ui/ranks/rank_gve_ui.h"
#include "ui/ranks/rank_player_ui.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(RANK_TO_HOME, int32_t, int32_t)  // the player whose home to open, and the page to come back to
}

enum class Enum_RankType : int32_t {
    Friend,
    World,
    GveMore,
    Accompany,
    AccompanyWeek,
    Guild,
    Achievement,
    Gve_2,
    Gve_3,
    Server,
    Pvp,
    Endless,
};

// All leaderboards, each on a page, and the chosen player beside them.
class RankUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int32_t nothing = -1;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // When the player comes back from somebody's page, everything is as he has left it.
    void Open(int32_t page, int32_t player);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page);
    int32_t CurrentPage() const { return current_page_; }
    void SelectRankItem(int32_t player);
    void OnToRecommend();

    Widget<RankPlayerUI> playerUI;
    Widget<PvpRankListUI> pvpRankListUI;
    Widget<RankGveUI> rankGveUI;
    Widget<RankEndlessUI> rankEndlessUI;
    Widget<RankAchievementUI> rankAchievementUI;
    Widget<RankAccompanyUI> rankAccompanyUI;
    Widget<RankGuildUI> rankGuildUI;
    Widget<Button> pvp_rank_list_button, friend_rank_list_button, server_rank_list_button;
    Widget<Button> gve_rank_list_button, endless_rank_list_button, guild_rank_list_button;
    Widget<Button> achievement_rank_list_button, accompany_rank_list_button, accompanyweek_rank_list_button;
    Widget<SceneObject> loading_gob;
    Widget<Button> btn_close;

    bool is_init = true;  // else it stays as it is when it's opened

  private:
    struct Page;
    static const Page pages[];

    void ShowPlayer();

    int32_t current_page_ = nothing;
    int32_t session_id_ = PlayerCard::nobody;
    int32_t select_level_ = nothing;
};

}  // namespace game
