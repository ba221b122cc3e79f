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

// What differs between the overlays of the hall, battles and stories.
struct OverlayRow {
    TeachTables tables;
    // Called when the player has read the step.
    void (*finish)();
    // Called when the player skips the lesson. Null: it can't be skipped.
    void (*skip)() = nullptr;
    // Finds the target for a path of the table. Null: all paths are widgets on a canvas.
    ScreenTarget (*find)(const std::string& path) = nullptr;
    // Finds an enemy of this type: his head, or the place where he stands. Null: there are no enemies.
    ScreenTarget (*find_enemy)(int32_t type, bool is_head) = nullptr;
    // Converts a place of the table to one in the view. Null: they are the same.
    engine::Vec3 (*to_world)(engine::Vec3 place) = nullptr;
};

// A step for the overlay to show.
struct TaughtStep {
    std::string name;                       // for the log
    std::vector<TutorialFinishVO> finishs;  // any of them ends it
};

// Teaches on top of any screen: a mask with holes, a pointing hand, and a figure that talks. The commands of
// a step come first, and then the step itself:
//
//     overlay->Serve(row);                      // once
//     overlay->CommondShow("tips_1");
//     overlay->TutorialStepStart({.name = "hall 1", .finishs = {{"click_button", {"mainUI/start_button"}}}});
//     overlay->ClearUI();                       // the step is over
//
// The button that a step waits for gets a hole and the hand by itself. It's looked up in every frame, so it
// may appear later. While another screen covers it, the overlay hides. A player is never locked in: if he
// can't go on for some time, he gets the whole screen back, and the log names the step.
class TeachOverlay : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Serve(const OverlayRow& row) { row_ = &row; }
    // Shows a command. Unknown commands show nothing.
    void CommondShow(const std::string& id);
    void TutorialStepStart(TaughtStep step);
    void ClearUI();

    // The pixel where a player who follows the lesson would touch now; empty if there's nothing to touch. The
    // automatic player asks for it.
    static std::optional<engine::Vec2> NextTouch();
    // A drag that the lesson asks for, in pixels.
    struct Pull {
        engine::Vec2 from, to;
    };
    static std::optional<Pull> NextPull();
    // Whether any overlay teaches at the moment.
    static bool IsTeaching();
    // Whether the overlay is hidden, because the step can't be done now or something covers it.
    bool StandsAside() const { return step_ && stands_aside_; }
    // Whether the player is being asked if he wants to skip the lesson.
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
    // Whether the player can do the next step now.
    enum class Way {
        Open,
        Covered,  // by another screen
        Missing,
    };
    struct Piece;
    static const Piece pieces[];

    // Removes what the last step showed.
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
    // The target of a command: an enemy if `enemy` is above 0, else the path, or without one the place in the
    // world.
    ScreenTarget Target(int32_t enemy, bool is_head, const std::string& path,
                        const std::vector<float>& place) const;
    void Await(const std::string& button, bool is_only_shown);
    void HoleOnce(const std::string& path, const TeachMask::HoleLook& look);

    void PlaceSkipButton();

    bool EndsBy(std::string_view finish) const;
    void WatchButton(bool looks);
    void WatchPanel();
    void WatchTouch(float seconds);
    Way FindWay();
    void Complain();
    void Fade(bool is_shown, float seconds);
    void LayUnseenButton();
    void TutorialBkgOnClick();
    void OnClickCurrentButton();
    void OpenSkipUI();

    const OverlayRow* row_ = nullptr;
    std::optional<TaughtStep> step_;
    bool is_over_ = true;  // what is still shown belongs to the last step
    bool has_hand_ = false;
    bool has_talk_ = false;
    std::vector<std::string> holes_;                             // by their paths
    std::optional<engine::AreaLayout> skip_place_, talk_place_;  // as the layout has them

    ScreenTarget awaited_;
    std::string awaited_key_;             // the button as tables name it; empty if none is awaited
    engine::Ref<Button> watched_;         // the real one
    bool tells_by_itself_ = false;        // the button's own screen reports the click
    std::optional<engine::Rect> unseen_;  // where the unseen button lies, in pixels
    std::string panel_;                   // awaited, until it has been seen

    Way way_ = Way::Open;    // when it was last looked at
    float looks_again_ = 0;  // in so many seconds
    float waited_ = 0;       // seconds in which nobody could go on
    struct Touch {
        engine::Vec2 from;
        float seconds = 0;
    };
    std::optional<Touch> touch_;  // has begun on a target
    bool was_tried_ = false;      // the player has done it, and nothing has followed yet
    bool has_complained_ = false;
    bool stands_aside_ = false;
};

// The name of the dialog that asks before a lesson is skipped. Nothing opens it by this name.
using TutorialSureUI = MainConfirmUI;

}  // namespace game
