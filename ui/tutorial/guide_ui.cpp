#include "ui/tutorial/guide_ui.h"

#include <algorithm>
#include <utility>

#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "config/managers/steps/guide_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Vec2;

FIELDS(GuideUI, In(rootobj, mark_template, finger_gob), talk);

namespace {

constexpr float patience = 10;  // seconds
constexpr float was_seen = -1;

GuideManager& Guides() {
    return GuideManager::Instance();
}

GuideGameMode ModeOfBattle() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (IsMode(battle.current_game_mode, ModeFamily::pvp)) return GuideGameMode::pvp;
    return battle.is_single_prologue() ? GuideGameMode::single_prologue
                                       : static_cast<GuideGameMode>(battle.current_game_mode);
}

Vec2 Pair(const auto& numbers) {
    if (numbers.size() < 2) return {};
    return {static_cast<float>(numbers[0]), static_cast<float>(numbers[1])};
}

// What a step points at: an enemy of this kind, the pad of the hero who was placed last, an element of the
// screen, or a place on the field.
ScreenTarget TargetOf(int32_t enemy, const std::string& path, const std::vector<float>& place) {
    if (enemy > 0) {
        const int32_t smid = Guides().GetEnemy(enemy);
        if (smid != -1) EVENT_DEFINE::GUIDE_CLEAR_ENEMYLIST.Raise();
        return ScreenTarget(ScreenTarget::Place([smid] { return BattleUnits::Instance().HeadOf(smid); }));
    }
    if (enemy < 0) {
        const BattleField::Pad* pad = BattleField::Instance().FindPad(Guides().battle_ditai_index);
        return pad ? ScreenTarget(pad->place) : ScreenTarget();
    }
    if (!IsNamed(path)) {
        if (place.size() < 3) return {};
        return ScreenTarget(BattleField::Instance().ToWorld(engine::Vec3(place[0], place[1], place[2])));
    }
    // In battles a path may consist of just the name of an element.
    SceneObject* part = Guides().Mode() == GuideGameMode::main ? nullptr : Guides().GetFindTransform(path);
    return part ? ScreenTarget(engine::Ref(*part)) : ScreenTarget(path);
}

// The step whose talk is being shown; -1 for none.
int32_t isGuideJumpID = -1;

constexpr OverlayRow talks = {
    .tables = TeachTables::Of<TutorialBattleConfigManager, TutorialBattleConfigVO>(),
    .finish =
        [] {
            EVENT_DEFINE::TUTORIAL_PAUSE.Raise(false);
            EVENT_DEFINE::GUIDE_TIPS_JUMP_RETURN.Raise(std::exchange(isGuideJumpID, -1));
        },
};

}  // namespace

void GuideUI::OnShow() {
    BasicUIScreen::OnShow();
    // In front of all screens, but behind lessons and windows that need an answer.
    Object().GetOrAdd<engine::StaysInFront>().order = -2;
    Object().MoveToFront();
    talk->Serve(talks);
    using namespace EVENT_DEFINE;
    Listen(GUIDE_UI_SHOW, Bind<&GuideUI::CommondShow>(this));
    Listen(GUIDE_UI_CLEAR, Bind<&GuideUI::CommondClear>(this));
    Listen(GUIDE_UICLEAR, Bind<&GuideUI::UIClear>(this));
    Listen(GUIDE_SHOW_HIDE, Bind<&GuideUI::SetStepShow>(this));
    Listen(GUIDE_SHOW_STATE, Callback<void(bool)>([this](bool is_wanted) { is_wanted_ = is_wanted; }));
    Listen(GUIDE_SHOW_TIPS, Bind<&GuideUI::GuideShowTips>(this));
    is_in_battle_ = BattleHud::Current() && Object().IsBelow(BattleHud::Current()->Object());
    has_begun_ = false;
    is_wanted_ = true;
    if (is_in_battle_) {
        Guides().RunBattle(BattleUserDBManager::Instance().userDB.battle_level, ModeOfBattle());
    } else {
        Guides().RunMain();
    }
}

void GuideUI::OnHide() {
    is_in_battle_ ? Guides().ClearBattle() : Guides().ClearMain();
    BasicUIScreen::OnHide();
}

// ---- what steps show

void GuideUI::CommondShow(GuideGameMode, int32_t step, const std::string& id) {
    const GuideConfigManager& config = GuideConfigManager::Instance();
    GuideShowTarget one{.name = engine::Concat("step ", step, " of the guide: ", id)};
    if (const ShowArrowVO* arrow = config.GetShowArrowDataByID(id)) {
        one.target = TargetOf(arrow->is_solider, arrow->path, arrow->cur_pos);
        if (arrow->type.starts_with("finger_")) {
            PointingHand& finger = finger_gob.Copy();
            finger.PointAt(one.target);
            one.piece = finger.Object();
        } else {
            TargetMarks& mark = mark_template.Copy();
            mark.Point(one.target, *arrow);
            one.piece = mark.Object();
        }
    } else if (const ShowBorderVO* border = config.GetShowBorderDataByID(id)) {
        if (border->shape != "rect" && border->shape != "circle")
            return engine::LogError("ShowBorder Instantiate  error");
        one.target = TargetOf(border->is_solider, border->path, border->position);
        TargetMarks& mark = mark_template.Copy();
        mark.Frame(one.target, {.size = {static_cast<float>(border->width), static_cast<float>(border->high)},
                                .offset = Pair(border->offset),
                                .is_round = border->shape == "circle"});
        one.piece = mark.Object();
    } else {
        return engine::LogError("CommondShow=", id, "  gameobj  error");
    }
    one.piece->SetActive(false);  // until it's known what lies there
    showUIDict[step].targetObj.push_back(std::move(one));
}

void GuideUI::CommondClear(int32_t step) {
    const auto shown = showUIDict.find(step);
    if (shown == showUIDict.end()) return;
    for (const GuideShowTarget& one : shown->second.targetObj) {
        if (one.piece) one.piece->Destroy();
    }
    showUIDict.erase(shown);
}

void GuideUI::UIClear(GuideGameMode) {
    while (!showUIDict.empty()) CommondClear(showUIDict.begin()->first);
    talk->ClearUI();
}

void GuideUI::SetStepShow(int32_t step, bool is_shown) {
    const auto shown = showUIDict.find(step);
    if (shown != showUIDict.end()) shown->second.is_shown = is_shown;
}

void GuideUI::GuideShowTips(const std::string& id, int32_t step) {
    isGuideJumpID = step;
    talk->CommondShow(id);
    TaughtStep read{.name = engine::Concat("guide ", step)};
    read.finishs.emplace_back().finish_type = "click_any";
    talk->TutorialStepStart(std::move(read));
    EVENT_DEFINE::TUTORIAL_PAUSE.Raise(true);
}

// ---- in each frame

void GuideUI::OnStep() {
    BasicUIScreen::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (is_in_battle_ && !has_begun_ && !CameraMove::IsOpening()) {
        has_begun_ = true;
        if (Guides().GetIsOpenGuide()) EVENT_DEFINE::GUIDE_STARTRUN.Raise();
    }
    Guides().Update(seconds);
    // Panels on the left lie over what is beside them.
    const bool has_panel = is_in_battle_ && BattleHud::Current() && BattleHud::Current()->HasCardsCovered();
    rootobj.SetActive(is_wanted_ && !has_panel);
    // Looking for covered targets is slow, so it's only done ten times a second.
    constexpr float between_looks = 0.1f;
    looks_again_ -= seconds;
    const bool looks = looks_again_ <= 0;
    if (looks) looks_again_ = between_looks;
    for (auto& [step, shown] : showUIDict) {
        for (GuideShowTarget& one : shown.targetObj) {
            LookFor(one, seconds);
            if (!one.piece) continue;
            if (looks) one.is_open = IsUncovered(one);
            one.piece->SetActive(shown.is_shown && one.is_open);
        }
    }
}

// Whether the player can see and touch the target: nothing of another screen lies over it. For a target on
// the field nothing at all may.
bool GuideUI::IsUncovered(GuideShowTarget& one) {
    const std::optional<engine::Rect> seen = one.target.Find();
    if (!seen) return false;
    const std::vector<SceneObject*> hits = engine::Pointer::HitsAt(seen->Center());
    const SceneObject* object = one.target.Object();
    if (hits.empty() || !object) return hits.empty();
    const engine::View* screen = hits.front()->GetAbove<engine::View>();
    return hits.front()->IsBelow(*object) || !screen || object->IsBelow(screen->Object());
}

// Warns once about a path that leads nowhere.
void GuideUI::LookFor(GuideShowTarget& one, float seconds) const {
    if (!one.piece || one.missing > patience) return;
    const bool is_there = one.target.Find().has_value();
    if (one.missing == was_seen) {
        if (!is_there && !is_in_battle_) one.piece->Destroy();
        return;
    }
    one.missing = is_there ? was_seen : one.missing + seconds;
    if (one.missing > patience) engine::LogWarning(one.name, " has nothing to point at");
}

}  // namespace game
