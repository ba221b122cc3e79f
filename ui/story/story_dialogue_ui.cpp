#include "ui/story/story_dialogue_ui.h"

#include "app/tutorials/step_words.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "base/string_data.h"
#include "config/constants/battle_define.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/canvases/battle_canvas_ui.h"

namespace game {

FIELDS(StoryDialogueUI, In(guider_gob, img_left, img_right, name_text_left, name_text_right, desc_text),
       tutorial_bkg_button, tutorial_goto_button, tutorial_finish_button, skip_gob);

namespace {

constexpr float usual_letter = 0.1f;   // seconds
constexpr float goes_on_after = 1.5f;  // seconds, where the talk goes on by itself

// Whoever only listens stands in the shade.
void ShowSpeaker(const Widget<Picture>& image, const Widget<Text>& name, const std::string& address,
                 const std::string& name_key, bool speaks) {
    constexpr engine::Color shade = engine::Hex(0x505050);
    image.SetActive(IsNamed(address));
    engine::ShowAsset(image, address);
    image->SetTint(speaks ? engine::Color() : shade);
    name.SetActive(speaks && IsNamed(name_key));
    name->SetValue(tolvi::StringData::Instance().GetString(name_key));
}

}  // namespace

void StoryDialogueUI::OnShow() {
    BasicUIScreen::OnShow();
    ClearUI();
    using namespace EVENT_DEFINE;
    Listen(STORYDIALOGUE_UI_SHOW, Bind<&StoryDialogueUI::CommondShow>(this));
    Listen(STORYDIALOGUE_UI_CLEAR, Bind<&StoryDialogueUI::ClearUI>(this));
    Listen(STORYDIALOGUE_STEP_START,
           Callback<void(std::string)>([this](const std::string&) { OnStepStart(); }));
    Listen(tutorial_bkg_button, Bind<&StoryDialogueUI::StoryDialogueBkgOnClick>(this));
    Listen(tutorial_goto_button, Bind<&StoryDialogueUI::StoryDialogueBkgOnClick>(this));
    Listen(tutorial_finish_button, Bind<&StoryDialogueUI::OpenSkipUI>(this));
}

void StoryDialogueUI::CommondShow(const std::string& command) {
    const StoryDialogueConfigManager& config = StoryDialogueConfigManager::Instance();
    const std::string_view word = config.GetCommondTypeByID(command).value_or("");
    if (word == "dialogue") {
        if (const StoryDialogueTipsVO* talk = config.GetDialogueDataByID(command)) GuiderShow(*talk);
    } else if (word == "addscene") {
        const StoryAddSceneVO* scene = config.GetAddSceneDataByID(command);
        if (scene) EVENT_DEFINE::STORYDIALOGUE_ADDSCENE.Raise(scene->sub_scene_name);
    } else if (word == "playanimation") {
        // Battles have none that could be played.
        EVENT_DEFINE::STORYDIALOGUE_ANIMATION_FINISH.Queue(0);
    }
}

void StoryDialogueUI::OnStepStart() {
    const std::string_view finish = StoryDialogueManager::Instance().GetCurrentStepFinishType();
    tutorial_bkg_button.SetActive(!finish.empty() && finish != "touch_button");
}

void StoryDialogueUI::ClearUI() {
    lines_.Clear();
    ShowTalk(false);
    tutorial_bkg_button.SetActive(false);
    skip_gob->Close();
}

// What else there is to see and do waits meanwhile.
void StoryDialogueUI::ShowTalk(bool is_shown) {
    const BattleCanvasUI* canvas = BattleCanvasUI::Instance();
    for (const engine::Ref<engine::Component>& screen :
         {engine::Ref<engine::Component>(BattleHud::Current()),
          engine::Ref<engine::Component>(canvas ? canvas->battleUI.Get() : nullptr)}) {
        if (screen) engine::Area::Of(screen->Object())->SetOpacity(is_shown ? 0.0f : 1.0f);
    }
    guider_gob.SetActive(is_shown);
    tutorial_goto_button.SetActive(is_shown);
    tutorial_finish_button.SetActive(is_shown);
}

// ---- the talk

void StoryDialogueUI::GuiderShow(const StoryDialogueTipsVO& talk) {
    if (talk.des.empty()) return;
    const bool is_left = talk.img_dir != 2, is_right = talk.img_dir != 1;
    ShowSpeaker(img_left, name_text_left, talk.img_id_left, talk.name_left, is_left);
    ShowSpeaker(img_right, name_text_right, talk.img_id_right, talk.name_right, is_right);
    const float letter =
        talk.speed > 0 ? static_cast<float>(talk.speed) / BATTLE_DEFINE::FRAME_RATE : usual_letter;
    ShowTalk(true);
    lines_.Begin(desc_text, talk.des, letter);
}

void StoryDialogueUI::OnStep() {
    BasicUIScreen::OnStep();
    if (lines_.IsEmpty()) return;
    lines_.Pass(static_cast<float>(engine::Runtime::Current().Clock().delta));
    const bool goes_on = StoryDialogueManager::Instance().GetCurrentStepFinishType() == "auto_finish";
    if (goes_on && lines_.SecondsRead() >= goes_on_after) StoryDialogueBkgOnClick();
}

void StoryDialogueUI::StoryDialogueBkgOnClick() {
    if (!lines_.GoOn()) return;
    StoryDialogueManager& dialogue = StoryDialogueManager::Instance();
    if (dialogue.GetCurrentStepFinishType() == "click_any") return dialogue.FinishCurretStep();
    EVENT_DEFINE::STORYDIALOGUE_DIALOGUE_FINISH.Raise();
}

void StoryDialogueUI::OpenSkipUI() {
    skip_gob->ShowConfirm(tolvi::StringData::Instance().GetString("STORY_SKIP_DESC"),
                          Callback<void()>([] { EVENT_DEFINE::STORYDIALOGUE_PASSRUN.Raise(); }),
                          tolvi::StringData::Instance().GetString("STORY_SKIP_TITLE"));
}

}  // namespace game
