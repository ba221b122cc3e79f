#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/loading_animation_state.h"
#include "ui/base/row_pool.h"
#include "ui/chat/chat_main_small_ui.h"
#include "ui/home/home_player_info_ui.h"
#include "ui/home/home_show_ui.h"
#include "ui/home/home_vist_ui.h"

namespace game {

// The home to open.
struct HomeParams {
    int32_t session_id = -1;
    int32_t jump_id = -1;    // what to open there (CollectionMainUI::Jump)
    int32_t rank_page = -1;  // the leaderboard that leads there
};
// Where a visit has begun, with the home that was opened first.
struct SourceParams {
    int32_t session_id = -1;
    std::string last_name;  // of the state
    int32_t page = -1;
};

// The home of a player: shelves with the things that he is proud of. At his own home there are buttons for
// his collections; at others' he can follow and like the owner.
class HomeMainUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(const HomeParams& home, const SourceParams& source);
    void OpenOther(const HomeParams& home, const SourceParams& source) { Open(home, source); }
    void Close() { Object().SetActive(false); }
    // Covers the screen for a moment, while it changes from one home to another.
    void ShowAnimation() { LoadingAnimationState::On(load_animator)->Play(); }
    void LoadAnimationFinish() { load_animator.SetActive(false); }
    const std::string& GetPlayerName() const { return playerInfoUI->GetPlayerName(); }
    bool IsSelf() const;
    int32_t Player() const { return session_id_; }

    void UpdateRedDot();
    void RefreshDispatchButton();

    Widget<HomeWall> wall;
    Widget<Button> close_button;      // of the own home: into the hall
    Widget<Button> back_home_button;  // who has come from his own home goes back there,
    Widget<Button> back_rank_button;  // others to where they were
    Widget<Text> title_text;
    Widget<HomeCabinet> cabinet;
    Widget<Button> show_button;  // opens the shelves in it
    Widget<HomeShowUI> showUI;
    Widget<HomePlayerInfoUI> playerInfoUI;
    Widget<SceneObject> show_self_gob;
    Widget<Button> collect_button, starmap_button, cup_button;
    Widget<SceneObject> starmap_lock_gob;  // until he may open it
    ScriptButton dispath_button{"OpenDispatchUI"}, loft_button{"OpenHomeLoftUI"};
    Widget<Button> visit_button;  // around the faces of neighbours
    engine::Template<HomeVistFace> face_template;
    Widget<Text> no_neighbour_text;
    Widget<ChatMainSmallUI> chatMainSmallUI;
    Widget<Button> prepare_for_war_button;
    Widget<HomeVistUI> vistUI;
    Widget<SceneObject> load_animator;
    Widget<HomeWall> load_wall;

  private:
    void UdpateState();
    void ShowNeighbours();
    void OpenCup();
    void OpenDispatch();

    int32_t session_id_ = -1;
    SourceParams source_;
    RowPool<HomeVistFace> faces_;
};

}  // namespace game
