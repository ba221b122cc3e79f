/*
 * Plays a story over the battle: portraits with their lines, arrows, frames and pictures, and the
 * touches or buttons that end a step. It is driven by events: one shows a command, one starts a
 * step, one clears the screen. It answers through StoryDialogueManager's FinishCurretStep or the
 * event STORYDIALOGUE_DIALOGUE_FINISH. Commands set shows_battle_, which OnStepStart reads to
 * decide whether the field is covered, so the order of the two matters. OnStep moves the text on
 * and watches over the awaited button.
 */
#include "ui/story/story_dialogue_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "app/tutorials/speaker_picture.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/records/guide.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/canvas.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/units/battle_units.h"
#include "ui/canvases/battle_canvas_ui.h"

namespace game {

using engine::Vec2;

FIELDS(StoryDialogueUI, border_parent, Hidden(finger_gob), Hidden(show_image), Hidden(image_clickany_obj),
       In(guider_gob, img_left, img_right, name_text_left, name_text_right, desc_text), tutorial_bkg_button,
       tutorial_goto_button, overlay, tutorial_finish_button, skip_gob);

namespace {

// For each letter, if the talk names no speed of its own.
constexpr float usual_letter = 0.1f;   // seconds
constexpr float goes_on_after = 1.5f;  // seconds, where the talk goes on by itself
constexpr float patience = 10;         // seconds without the button that is awaited

// Ties the overlay to the story: what the overlay finishes is the story's current step. The tables
// stay empty because OnStepStart hands over each step itself.
constexpr OverlayRow teaching = {
    .tables = {},
    .finish = [] { StoryDialogueManager::Instance().FinishCurretStep(); },
};

// Lists in the config may be short or empty. Fewer than two numbers give a default Vec2, and
// further ones are ignored.
Vec2 Pair(const auto& numbers) {
    if (numbers.size() < 2) return {};
    return {static_cast<float>(numbers[0]), static_cast<float>(numbers[1])};
}

// The first enemy of this kind who has come since another one was pointed at, even if more follow.
ScreenTarget EnemyOf(int32_t type) {
    // The closure keeps the enemy's id between calls. While it is -1, each call looks again; once
    // an enemy is found, the target stays on him. Only then is the list cleared, so that a later
    // target of the same kind doesn't get an enemy who had come before.
    return ScreenTarget(ScreenTarget::Place([type, enemy = -1]() mutable {
        if (enemy == -1) {
            enemy = StoryDialogueManager::Instance().GetEnemy(type);
            if (enemy != -1) EVENT_DEFINE::STORYDIALOGUE_CLEAR_ENEMYLIST.Raise();
        }
        return BattleUnits::Instance().HeadOf(enemy);
    }));
}

// What a step points at: an enemy, an element of the screen, or a place on the field.
ScreenTarget TargetOf(int32_t enemy, const std::string& path, const std::vector<float>& place) {
    // An enemy goes before a path, and a path before a place. With enemy 0, no path and {4, 0, 2},
    // the target is that point of the field. A negative enemy without a path gives an empty
    // target, even if a place is set, and so does a place with fewer than three numbers.
    if (enemy > 0) return EnemyOf(enemy);
    if (IsNamed(path)) return ScreenTarget(path);
    if (enemy < 0 || place.size() < 3) return {};
    return ScreenTarget(BattleField::Instance().ToWorld(engine::Vec3(place[0], place[1], place[2])));
}

// Shows a portrait with its name. Whoever doesn't speak is darkened.
void ShowSpeaker(const Widget<Picture>& image, const Widget<Text>& name, const std::string& address,
                 const std::string& name_key, bool speaks) {
    constexpr engine::Color shade = engine::Hex(0x505050);
    image.SetActive(IsNamed(address));
    engine::ShowAsset(image, address);
    // Tint and colour are set in both cases, because the same widgets serve the next talk, in
    // which the other side may speak.
    image->SetTint(speaks ? engine::Color() : shade);
    name.SetActive(IsNamed(address) && IsNamed(name_key));
    name->SetColor(speaks ? engine::look::gold : engine::look::note);
    name->SetValue(TextOf(name_key));
}

}  // namespace

void StoryDialogueUI::OnShow() {
    BasicUIScreen::OnShow();
    overlay->Serve(teaching);
    // Brings the widgets and shows_battle_ into a known state before the first event can arrive.
    ClearUI();
    using namespace EVENT_DEFINE;
    Listen(STORYDIALOGUE_UI_SHOW, Bind<&StoryDialogueUI::CommondShow>(this));
    Listen(STORYDIALOGUE_UI_CLEAR, Bind<&StoryDialogueUI::ClearUI>(this));
    Listen(STORYDIALOGUE_STEP_START, Bind<&StoryDialogueUI::OnStepStart>(this));
    Listen(tutorial_bkg_button, Bind<&StoryDialogueUI::StoryDialogueBkgOnClick>(this));
    Listen(tutorial_goto_button, Bind<&StoryDialogueUI::StoryDialogueBkgOnClick>(this));
    Listen(tutorial_finish_button, Bind<&StoryDialogueUI::OpenSkipUI>(this));
}

void StoryDialogueUI::CommondShow(const std::string& command) {
    const StoryDialogueConfigManager& config = StoryDialogueConfigManager::Instance();
    // An unknown command gives an empty word, which matches no branch but still reaches the end,
    // where the battle's screens are hidden.
    const std::string_view word = config.GetCommondTypeByID(command).value_or("");
    if (word == "dialogue") {
        if (const StoryDialogueTipsVO* talk = config.GetDialogueDataByID(command)) GuiderShow(*talk);
    } else if (word == "showarrow") {
        if (const ShowArrowVO* arrow = config.GetShowArrowDataByID(command)) ShowArrow(*arrow);
    } else if (word == "showborder") {
        const ShowBorderVO* border = config.GetShowBorderDataByID(command);
        if (border) ShowBorder(*border);
        // What it frames may be a part of the battle's screens.
        if (border && IsNamed(border->path)) return;
    } else if (word == "showimage") {
        if (const ShowImageVO* image = config.GetShowImageDataByID(command)) ShowImage(*image);
    } else if (word == "addscene") {
        const StoryAddSceneVO* scene = config.GetAddSceneDataByID(command);
        if (scene) EVENT_DEFINE::STORYDIALOGUE_ADDSCENE.Raise(scene->sub_scene_name);
    } else if (word == "playanimation") {
        EVENT_DEFINE::STORYDIALOGUE_PLAY_ANIMATION.Queue(command, false);
    }
    // Hides the battle's screens for all but arrows and the frames that returned above. They stay
    // hidden until ClearUI shows them again.
    if (word != "showarrow") ShowBattle(false);
}

// Covers the field while the battle's screens are hidden, or the step waits for a touch; otherwise the player
// can touch it.
void StoryDialogueUI::OnStepStart(const std::string& id) {
    const StoryDialogueStepVO* step = StoryDialogueConfigManager::Instance().GetStepConfigByID(id);
    const std::string_view finish = StoryDialogueManager::Instance().GetCurrentStepFinishType();
    if (!step || finish.empty()) return;
    tutorial_bkg_button.SetActive(!shows_battle_ || finish == "click_any");
    // Only steps that end with a button go on from here. The first finish value names that button,
    // and WatchButton counts from 0 for it.
    if (!finish.ends_with("_button") || step->finish_value.empty()) return;
    awaited_key_ = step->finish_value[0];
    awaited_ = ScreenTarget(awaited_key_);
    seconds_without_ = 0;
    // The overlay gets only "click_button" steps. Other kinds ending in "_button" are merely
    // watched, so something else has to finish them.
    if (finish == "click_button")
        overlay->TutorialStepStart(
            {.name = engine::Concat("story ", id), .finishs = {{step->finish_type, step->finish_value}}});
}

// Undoes what the commands have shown. Emptying awaited_key_ also stops WatchButton, which would
// otherwise finish a later step on behalf of the old button.
void StoryDialogueUI::ClearUI() {
    lines_.Clear();
    ShowBattle(true);
    ShowTalk(false);
    tutorial_bkg_button.SetActive(false);
    border_parent->Clear();
    finger_gob.SetActive(false);
    show_image.SetActive(false);
    image_clickany_obj.SetActive(false);
    awaited_key_.clear();
    overlay->ClearUI();
    skip_gob->Close();
}

// The battle's own screens.
void StoryDialogueUI::ShowBattle(bool is_shown) {
    shows_battle_ = is_shown;
    const StoryDialogueManager& dialogue = StoryDialogueManager::Instance();
    // Skipping is offered only while there are steps and the story isn't being skipped already. As
    // this is checked here, the button changes with the next command or clearing, not at once.
    tutorial_finish_button.SetActive(dialogue.HasSteps() && !dialogue.isPassRun());
    const BattleCanvasUI* canvas = BattleCanvasUI::Instance();
    for (const engine::Ref<engine::Component>& screen :
         {engine::Ref<engine::Component>(BattleHud::Current()),
          engine::Ref<engine::Component>(canvas ? canvas->battleUI.Get() : nullptr)}) {
        // The screens are made transparent, not inactive, so their objects stay active in the
        // scene. Either may be missing, for instance when there is no battle canvas.
        if (screen) engine::Area::Of(screen->Object())->SetOpacity(is_shown ? 1.0f : 0.0f);
    }
}

void StoryDialogueUI::ShowTalk(bool is_shown) {
    guider_gob.SetActive(is_shown);
    tutorial_goto_button.SetActive(is_shown);
}

// ---- the talk

void StoryDialogueUI::GuiderShow(const StoryDialogueTipsVO& talk) {
    if (talk.des.empty()) return;
    // With img_dir 1 the left one speaks, with 2 the right one, and with any other value both are
    // lit. If both are, the words go below the left name.
    const bool is_left = talk.img_dir != 2, is_right = talk.img_dir != 1;
    ShowSpeaker(img_left, name_text_left, SpeakerPicture(talk.img_id_left, talk.spine_id_left),
                talk.name_left, is_left);
    ShowSpeaker(img_right, name_text_right, SpeakerPicture(talk.img_id_right, talk.spine_id_right),
                talk.name_right, is_right);
    // The speed is in frames for each letter: at 30 frames a second, 3 would give 0.1 seconds. The
    // cast keeps the division from dropping the fraction.
    const float letter =
        talk.speed > 0 ? static_cast<float>(talk.speed) / BATTLE_DEFINE::FRAME_RATE : usual_letter;
    ShowTalk(true);
    PutWordsBelow(is_left ? name_text_left : name_text_right, talk.des);
    // Has to follow PutWordsBelow, which puts the lines into desc_text to measure them and leaves
    // the last one there.
    lines_.Begin(desc_text, talk.des, letter);
}

// Of who speaks. Long ones take the whole width.
void StoryDialogueUI::PutWordsBelow(const Widget<Text>& name, const std::vector<std::string>& lines) {
    engine::Area& words = *engine::Area::Of(desc_text->Object());
    // Drops the shift of the last talk first. The left speaker needs none, and the position read
    // below must be the unshifted one.
    words.SetShift({});
    if (name == name_text_left) return;
    float width = 0;
    // Measures all lines and takes the widest, so that one shift fits the whole talk and the words
    // don't jump from line to line.
    for (const std::string& line : lines) {
        desc_text->SetValue(TextOf(line));
        width = std::max(width, desc_text->PreferredWidth());
    }
    if (width > words.Size().x) return;
    const engine::Canvas* canvas = Object().GetAbove<engine::Canvas>();
    // Screen positions are in pixels, but width and shift are in the canvas's units, hence the
    // division by the scale. If the words begin at 200, the name ends at 1000 and the scale is 2,
    // there is room for 400; a width of 300 gives a shift of 100, and the widest line ends where
    // the name does.
    const float room = engine::Area::Of(name->Object())->ScreenRect().Max().x - words.ScreenRect().x;
    words.SetShift({room / (canvas ? canvas->Scale() : 1) - width, 0});
}

// ---- what they point at

void StoryDialogueUI::ShowArrow(const ShowArrowVO& arrow) {
    ScreenTarget target = TargetOf(arrow.is_solider, arrow.path, arrow.cur_pos);
    // Types that begin with "finger_" use the finger; all others are drawn by border_parent, which
    // gets the whole record.
    if (arrow.type.starts_with("finger_")) return finger_gob->PointAt(std::move(target));
    border_parent->Point(std::move(target), arrow);
}

void StoryDialogueUI::ShowBorder(const ShowBorderVO& border) {
    border_parent->Frame(TargetOf(border.is_solider, border.path, border.position),
                         {.size = {static_cast<float>(border.width), static_cast<float>(border.high)},
                          .offset = Pair(border.offset),
                          .is_round = border.shape == "circle"});
}

// The picture's position is in points from the middle of the screen.
void StoryDialogueUI::ShowImage(const ShowImageVO& image) {
    // Any type but 0 shows only image_clickany_obj; address and position are then not used.
    if (image.type != 0) return image_clickany_obj.SetActive(true);
    if (!IsNamed(image.image_url)) return;
    engine::ShowAsset(show_image, image.image_url);
    show_image.SetActive(true);
    engine::Area::Of(show_image->Object())
        ->SetPosition({static_cast<float>(image.pos_x), static_cast<float>(image.pos_y)});
}

// ---- in each frame

void StoryDialogueUI::OnStep() {
    BasicUIScreen::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    // Comes before the return below, because a step may wait for a button while no talk is shown.
    WatchButton(seconds);
    // The text stands still while the player is asked whether to skip.
    if (lines_.IsEmpty() || skip_gob.Active()) return;
    lines_.Pass(seconds);
    const bool goes_on = StoryDialogueManager::Instance().GetCurrentStepFinishType() == "auto_finish";
    // Takes the same way as a touch, so lines that are still to come are shown before the talk
    // ends.
    if (goes_on && lines_.SecondsRead() >= goes_on_after) StoryDialogueBkgOnClick();
}

// Goes on with the story if the button that it waits for is missing, or can't be pressed, for too long.
void StoryDialogueUI::WatchButton(float seconds) {
    if (awaited_key_.empty()) return;
    const SceneObject* object = awaited_.Find() ? awaited_.Object() : nullptr;
    const auto* button = object ? object->Get<Button>() : nullptr;
    // Only an unbroken wait counts. If the button is missing for 6 seconds, can be pressed for one
    // frame and is gone again, the count starts anew from 0.
    seconds_without_ = button && button->Interactable() ? 0 : seconds_without_ + seconds;
    if (seconds_without_ < patience) return;
    engine::LogWarning("the story waits no longer for ", awaited_key_);
    // Cleared before the step is finished: finishing may start the next step, whose key would be
    // lost if this came afterwards.
    awaited_key_.clear();
    StoryDialogueManager::Instance().FinishCurretStep();
}

void StoryDialogueUI::StoryDialogueBkgOnClick() {
    // As long as GoOn returns false, the touch was for the talk, and the step isn't affected.
    if (!lines_.GoOn()) return;
    StoryDialogueManager& dialogue = StoryDialogueManager::Instance();
    // Only a "click_any" step is finished here. For other kinds the end of the talk is just
    // announced, so a touch on the background can't stand in for the button a step waits for.
    if (dialogue.GetCurrentStepFinishType() == "click_any") return dialogue.FinishCurretStep();
    EVENT_DEFINE::STORYDIALOGUE_DIALOGUE_FINISH.Raise();
}

void StoryDialogueUI::OpenSkipUI() {
    skip_gob->ShowConfirm(TextOf("STORY_SKIP_DESC"), Callback<void()>([this] {
                              // ShowBattle would hide the button too, but not before it is called
                              // again.
                              tutorial_finish_button.SetActive(false);  // also while nobody speaks
                              EVENT_DEFINE::STORYDIALOGUE_PASSRUN.Raise();
                          }),
                          TextOf("STORY_SKIP_TITLE"));
}

}  // namespace game
