#include "ui/battle/lessons/battle_lesson_ui.h"

#include "app/tutorials/battle_lesson.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"

namespace game {

FIELDS(BattleLessonUI, overlay);

namespace {

constexpr std::string_view pad_word = "pad_";

// Reads "pad_1" as a pad of the field, anything else as the path of a widget.
ScreenTarget FindTarget(const std::string& path) {
    int32_t index = 0;
    if (path.starts_with(pad_word) && engine::ParseNumber(path.substr(pad_word.size()), index)) {
        return ScreenTarget(engine::Callback<std::optional<engine::Vec3>()>([index] {
            const BattleField::Pad* pad = BattleField::Instance().FindPad(index);
            return pad ? std::optional(pad->place) : std::nullopt;
        }));
    }
    return ScreenTarget(path);
}

// The first enemy of this kind who came, wherever he is now. The list of those who came is cleared, as the
// step has found him.
ScreenTarget FindEnemy(int32_t type, bool is_head) {
    const BattleLesson* lesson = BattleLesson::Running();
    const int32_t enemy = lesson ? lesson->GetEnemy(type) : -1;
    if (enemy != -1) EVENT_DEFINE::TUTORIAL_CLEAR_ENEMYLIST.Raise();
    return ScreenTarget(ScreenTarget::Place([enemy, is_head] {
        const BattleUnits& units = BattleUnits::Instance();
        return is_head ? units.HeadOf(enemy) : units.GetSoldierGraphPos(enemy);
    }));
}

template <class Manager, class Table>
constexpr OverlayRow Row(void (*skip)()) {
    return {.tables = TeachTables::Of<Manager, Table>(),
            .finish = [] { EVENT_DEFINE::TUTORIAL_ANY_FINISH.Raise(); },
            .skip = skip,
            .find = FindTarget,
            .find_enemy = FindEnemy,
            .to_world = [](engine::Vec3 place) { return BattleField::Instance().ToWorld(place); }};
}
void Skip() {
    EVENT_DEFINE::TUTORIAL_TOUCH_SKIP.Raise();
}
constexpr OverlayRow prologue = Row<TutorialBattleConfigManager, TutorialBattleConfigVO>(Skip);
constexpr OverlayRow forced_prologue = Row<TutorialBattleConfigManager, TutorialBattleConfigVO>(nullptr);
constexpr OverlayRow others = Row<TutorialBaseConfigManager, TutorialBaseConfigVO>(Skip);

// Cuts holes for the other pads on which the hero could stand as well.
void ShowOtherPads(TeachMask& mask, std::string_view wanted) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
        if (wanted == engine::Concat(pad_word, pad.index) || !players || !players->ThisDitaiCanPut(pad.index))
            continue;
        mask.Hole(ScreenTarget(pad.place), {.margin = {},
                                            .size = {104, 76},
                                            .is_ellipse = true,
                                            .lets_touches = false,
                                            .has_border = false,
                                            .light = 0.5f});
    }
}

}  // namespace

void BattleLessonUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>().order = -1;
    Object().MoveToFront();
    overlay->guider_gob->MakeLow();
    using namespace EVENT_DEFINE;
    const auto show = Bind<&BattleLessonUI::CommondShow>(this);
    Listen(TUTORIAL_UI_SHOW, show);
    Listen(TUTORIAL_TEACH_UI_SHOW, show);
    Listen(TUTORIAL_BATTLE_STEP_START, Callback<void(tolvi::In<TutorialStepVO>)>(
                                           [this](tolvi::In<TutorialStepVO>) { TutorialStepStart(); }));
    Listen(TUTORIAL_STEP_START,
           Callback<void(tolvi::In<StepVO>)>([this](tolvi::In<StepVO>) { TutorialStepStart(); }));
    Listen(TUTORIAL_UI_CLEAR, Callback<void()>([this] { overlay->ClearUI(); }));
    Listen(TUTORIAL_TEACH_UI_DO, Callback<void(TeachUIDoType)>([this](TeachUIDoType what) {
               if (what == TeachUIDoType::Clear_UI) overlay->ClearUI();
           }));
}

void BattleLessonUI::CommondShow(const std::string& id) {
    const BattleLesson* lesson = BattleLesson::Running();
    if (!lesson) return;
    const bool is_prologue = BattleUserDBManager::Instance().userDB.is_single_prologue();
    const OverlayRow& row = !is_prologue ? others : lesson->is_ShowSkip() ? prologue : forced_prologue;
    overlay->Serve(row);
    overlay->CommondShow(id);
    if (const ArrowMoveVO* move = row.tables.arrowmove(id))
        ShowOtherPads(*overlay->teach_mask, move->end_position);
}

void BattleLessonUI::TutorialStepStart() {
    const BattleLesson* lesson = BattleLesson::Running();
    const LessonStep* step = lesson ? lesson->GetCurrentStep() : nullptr;
    if (!step) return;
    overlay->TutorialStepStart({.name = engine::Concat("battle ", step->name), .finishs = step->finishs});
    // The button that skips the tutorial lies below the settings.
    engine::Area::Of(overlay->tutorial_finish_button->Object())
        ->SetLayout({.anchor_min = {1, 1},
                     .anchor_max = {1, 1},
                     .pivot = {1, 1},
                     .position = {-16, -76},
                     .size = {120, 44}});
}

// When a panel keeps the player from the step for a while, the battle goes on, as he may need that to close
// it. A question doesn't end the pause.
void BattleLessonUI::OnStep() {
    constexpr float patience = 1;  // seconds
    BasicUIScreen::OnStep();
    BattleLesson* lesson = BattleLesson::Running();
    if (!lesson || overlay->IsAsking()) return;
    if (!overlay->StandsAside()) {
        seconds_aside_ = 0;
        return lesson->TakeBack();
    }
    seconds_aside_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (seconds_aside_ > patience) lesson->LetGo();
}

}  // namespace game
