#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/screen_target.h"
#include "ui/tutorial/pointing_hand.h"
#include "ui/tutorial/pull_trail.h"
#include "ui/tutorial/talk_box.h"
#include "ui/tutorial/teach_mask.h"
#include "ui/tutorial/teach_notes.h"
#include "ui/tutorial/teach_tables.h"

namespace game {

// What sets one overlay apart from the others.
struct OverlayRow {
    TeachTables tables;
    // The player has touched all there was to read.
    void (*finish)();
    // He wants to hear no more of it. Null: there is no way round it.
    void (*skip)() = nullptr;
    // What the table means by a path, where it's more than a widget on a canvas.
    ScreenTarget (*find)(const std::string& path) = nullptr;
    // An enemy of this type: his head, or where he stands. Null where there are none.
    ScreenTarget (*find_enemy)(int32_t type, bool is_head) = nullptr;
    // Where in the view a place of the table is; null where they are the same.
    engine::Vec3 (*to_world)(engine::Vec3 place) = nullptr;
};

// A step as it's shown.
struct TaughtStep {
    std::string name;                       // for the log
    std::vector<TutorialFinishVO> finishs;  // any of them ends it
    int number = 1, count = 1;              // of the lesson's steps
};

// Teaches over any screen: the dark with its holes, a hand, and somebody who speaks. The commands of a step
// come first, then the step itself:
//
//     overlay->Serve(row);                      // once
//     overlay->CommondShow("tips_1");
//     overlay->TutorialStepStart({.name = "hall 1", .finishs = {{"click_button", {"mainUI/start_button"}}}});
//     overlay->ClearUI();                       // the step is over
//
// What a step waits to be pressed has a hole and the hand by itself, and is the real one. It's looked for in
// every frame, so it may still be to come. While something else lies over it the lesson stands aside, and it
// locks nobody in: who can't go on for some time has the whole screen again, and the log names the step.
class TeachOverlay : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Serve(const OverlayRow& row) { row_ = &row; }
    // Draws what a command says. Unknown ones draw nothing.
    void CommondShow(const std::string& id);
    void TutorialStepStart(TaughtStep step);
    void ClearUI();

    // Where somebody who does as he's told would touch the screen now: for whoever plays by himself. Nothing
    // when there's nothing to touch at the moment.
    static std::optional<engine::Vec2> NextTouch();
    // What he would pull, and where to.
    struct Pull {
        engine::Vec2 from, to;
    };
    static std::optional<Pull> NextPull();
    // Whether any overlay teaches at the moment.
    static bool IsTeaching();
    // Whether the player has the whole screen: the step can't be done now, or something lies over it.
    bool StandsAside() const { return step_ && stands_aside_; }
    // Whether the player is asked if he means to skip.
    bool IsAsking() const { return skip_gob.Active(); }

    Widget<SceneObject> total_gob;
    Widget<TeachMask> teach_mask;
    Widget<TalkBox> guider_gob;
    Widget<Button> current_button;  // unseen, over one that is only to be pointed at
    Widget<PullTrail> teach_arrow_move;
    Widget<PointingHand> teach_finger_gob;
    Widget<Button> tutorial_finish_button;  // skips
    Widget<MainConfirmUI> skip_gob;
    Widget<TeachNotes> notes;

  private:
    // What lies between the player and the next step.
    enum class Way {
        Open,
        Covered,  // by another screen
        Missing,
    };
    struct Piece;
    static const Piece pieces[];

    // Makes room for the next step.
    void Begin();
    void ShowMaskLayer(const std::string& id);
    void GuiderShow(const std::string& id);
    void ShowArrow(const std::string& id);
    void ShowHighLight(const std::string& id);
    void ShowHeadChat(const std::string& id);
    void ShowImage(const std::string& id);
    void NoticShow(const std::string& id);
    void ShowUIMoveUp(const std::string& id);
    void ShowArrowMove(const std::string& id);
    ScreenTarget Target(const std::string& path) const;
    // An enemy, if one is meant; a place in the world where there is no path.
    ScreenTarget Target(int32_t enemy, bool is_head, const std::string& path,
                        const std::vector<float>& place) const;
    void Await(const std::string& button, bool is_only_shown);
    void HoleOnce(const std::string& path, const TeachMask::HoleLook& look);

    void PlaceSkipButton();

    bool EndsBy(std::string_view finish) const;
    void WatchButton(bool looks);
    void WatchPanel();
    Way FindWay();
    void Complain();
    void Fade(bool is_shown, float seconds);
    void LayUnseenButton();
    void TutorialBkgOnClick();
    void OnClickCurrentButton();
    void OpenSkipUI();

    const OverlayRow* row_ = nullptr;
    std::optional<TaughtStep> step_;
    bool is_over_ = true;  // what is still seen belongs to the step before
    bool has_hand_ = false;
    bool has_talk_ = false;
    std::vector<std::string> holes_;                // by their paths
    std::optional<engine::AreaLayout> skip_place_;  // as laid out

    ScreenTarget awaited_;
    std::string awaited_key_;             // as tables name the button; empty: none is awaited
    engine::Ref<Button> watched_;         // the real one
    bool tells_by_itself_ = false;        // its screen does that
    std::optional<engine::Rect> unseen_;  // where the unseen button lies, in pixels
    std::string panel_;                   // awaited, until it has been seen

    Way way_ = Way::Open;     // when it was last looked at
    float looks_again_ = 0;   // in so many seconds
    float waited_ = 0;        // seconds in which nobody could go on
    bool was_tried_ = false;  // the player has done it, and nothing has followed yet
    bool has_complained_ = false;
    bool stands_aside_ = false;
};

// Asks whether something is meant. Nobody opens one by this name.
using TutorialSureUI = MainConfirmUI;

}  // namespace game
