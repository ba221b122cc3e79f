#include "ui/tutorial/teach_overlay.h"

#include <algorithm>
#include <utility>

#include "app/text/text_of.h"
#include "app/tutorials/step_words.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/step_tables.h"
#include "engine/core/log.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "ui/base/long_press.h"

namespace game {

using engine::Rect;
using engine::Vec2;

FIELDS(TeachOverlay,
       In(total_gob, teach_mask, notes, guider_gob, current_button, Hidden(teach_arrow_move),
          teach_finger_gob, tutorial_finish_button),
       skip_gob);

namespace {

constexpr float longest_search = 10;  // seconds
// Seconds between checks for covered targets, which are slow.
constexpr float between_looks = 0.1f;

std::vector<TeachOverlay*>& Shown() {
    static auto& shown = *new std::vector<TeachOverlay*>;
    return shown;
}

Vec2 PairAt(const std::vector<float>& numbers, size_t first) {
    return first + 1 < numbers.size() ? Vec2{numbers[first], numbers[first + 1]} : Vec2();
}

// The hole around a pad, which is seen from above at an angle.
constexpr TeachMask::HoleLook pad_ring = {.margin = {}, .size = {128, 92}, .is_ellipse = true};

// Places something by its upper left corner on a screen of 1280 x 720. On larger screens it keeps its
// distance from the nearest edges.
engine::AreaLayout PlaceOnDesign(Vec2 corner, Vec2 size) {
    constexpr Vec2 design = {1280, 720};
    const Vec2 rest = design - corner - size;
    const bool is_right = rest.x < corner.x, is_low = rest.y < corner.y;
    const Vec2 edge = {is_right ? 1.0f : 0.0f, is_low ? 0.0f : 1.0f};
    return {.anchor_min = edge,
            .anchor_max = edge,
            .pivot = edge,
            .position = {is_right ? -rest.x : corner.x, is_low ? rest.y : -corner.y},
            .size = size};
}

}  // namespace

// The functions that show commands, by the word with which the command's id begins.
struct TeachOverlay::Piece {
    std::string_view word;
    void (TeachOverlay::*show)(const std::string& id);
};
const TeachOverlay::Piece TeachOverlay::pieces[] = {
    {"mask", &TeachOverlay::ShowMaskLayer},      {"tips", &TeachOverlay::GuiderShow},
    {"showarrow", &TeachOverlay::ShowArrow},     {"highlight", &TeachOverlay::ShowHighLight},
    {"headchat", &TeachOverlay::ShowHeadChat},   {"showimage", &TeachOverlay::ShowImage},
    {"notic", &TeachOverlay::NoticShow},         {"uimoveup", &TeachOverlay::ShowUIMoveUp},
    {"arrowmove", &TeachOverlay::ShowArrowMove},
};

void TeachOverlay::OnShow() {
    BasicUIScreen::OnShow();
    Shown().push_back(this);
    skip_gob->Object().GetOrAdd<engine::Backdrop>();  // also where it's a part of a hud
    Listen(current_button, Bind<&TeachOverlay::OnClickCurrentButton>(this));
    Listen(tutorial_finish_button, Bind<&TeachOverlay::OpenSkipUI>(this));
    Listen(EVENT_DEFINE::TUTORIAL_MASK_SETSHOWSTATE,
           Callback<void(bool)>([this](bool is_shown) { teach_mask.SetActive(is_shown); }));
    // Touches anywhere on the overlay, unless a part of it takes them.
    auto& touches = total_gob->GetOrAdd<engine::PointerListener>().On(engine::PointerStep::Click);
    const engine::Callback<void(const engine::PointerEvent&)> touch = [this](const engine::PointerEvent&) {
        TutorialBkgOnClick();
    };
    touches.Add(touch);
    WhenItEnds([&touches, touch] { touches.Remove(touch); });
    total_gob.SetActive(false);
    engine::Area::Of(*total_gob)->SetOpacity(0);  // a step that begins below a message isn't seen at all
}

void TeachOverlay::OnHide() {
    std::erase(Shown(), this);
    ClearUI();
    total_gob.SetActive(false);
    BasicUIScreen::OnHide();
}

// ---- what a step shows

void TeachOverlay::Begin() {
    if (!std::exchange(is_over_, false)) return;
    teach_mask->Clear();
    teach_mask->SetBlocksTouches(true);
    teach_mask.SetActive(true);
    guider_gob.SetActive(false);
    current_button.SetActive(false);
    teach_finger_gob.SetActive(false);
    notes->Clear();
    teach_arrow_move.SetActive(false);
    has_hand_ = has_talk_ = false;
    holes_.clear();
}

void TeachOverlay::ClearUI() {
    step_.reset();
    is_over_ = true;
    if (watched_) watched_->clicked.Remove(Bind<&TeachOverlay::OnClickCurrentButton>(this));
    watched_ = nullptr;
    awaited_key_.clear();
    panel_.clear();
    teach_mask->SetBlocksTouches(false);  // while it still fades
    current_button.SetActive(false);
}

void TeachOverlay::CommondShow(const std::string& id) {
    const std::string_view word = CommandWord(id).value_or("");
    for (const Piece& piece : pieces) {
        if (piece.word != word) continue;
        Begin();
        (this->*piece.show)(id);
    }
}

void TeachOverlay::ShowMaskLayer(const std::string& id) {
    const MaskVO* mask = row_->tables.mask ? row_->tables.mask(id) : nullptr;
    if (!mask) return;
    if (mask->type == "none") teach_mask->SetBlocksTouches(false);
    if (mask->type == "none" || mask->type == "all") return teach_mask->SetDarkness(0);
    const bool is_pressed = !mask->type.ends_with("_notouch");
    const TeachMask::HoleLook look = {
        .margin = (is_pressed ? TeachMask::HoleLook().margin : Vec2()) + PairAt(mask->offset, 2) / 2,
        .size = PairAt(mask->size, 0),
        .offset = PairAt(mask->offset, 0),
        .is_ellipse = mask->type.starts_with("circle"),
        .lets_touches = is_pressed,
        .has_border = is_pressed || mask->is_solider > 0,
    };
    const std::string path = mask->mask_path.empty() ? std::string() : mask->mask_path[0];
    if (mask->is_solider <= 0 && IsNamed(path)) {
        HoleOnce(path, look);
    } else if (mask->is_solider > 0 || mask->mask_position.size() >= 3) {
        teach_mask->Hole(Target(mask->is_solider, false, path, mask->mask_position), look);
    }
    if (mask->close_raycast != 0) teach_mask->SetBlocksTouches(false);
    if (mask->alpha >= 0) teach_mask->SetDarkness(static_cast<float>(mask->alpha) / 255);
}

void TeachOverlay::HoleOnce(const std::string& path, const TeachMask::HoleLook& look) {
    if (std::ranges::find(holes_, path) != holes_.end()) return;
    holes_.push_back(path);
    teach_mask->Hole(Target(path), look);
}

ScreenTarget TeachOverlay::Target(const std::string& path) const {
    return row_->find ? row_->find(path) : ScreenTarget(path);
}

ScreenTarget TeachOverlay::Target(int32_t enemy, bool is_head, const std::string& path,
                                  const std::vector<float>& place) const {
    if (enemy > 0 && row_->find_enemy) return row_->find_enemy(enemy, is_head);
    if (IsNamed(path) || place.size() < 3) return Target(path);
    const engine::Vec3 point = {place[0], place[1], place[2]};
    return ScreenTarget(row_->to_world ? row_->to_world(point) : point);
}

void TeachOverlay::GuiderShow(const std::string& id) {
    const TipsVO* talk = row_->tables.tips ? row_->tables.tips(id) : nullptr;
    if (!talk || talk->des.empty()) return;
    has_talk_ = true;
    engine::Area& area = *engine::Area::Of(guider_gob->Object());
    if (!talk_place_) talk_place_ = area.Layout();
    const Vec2 corner = {static_cast<float>(talk->txt_pos_x), static_cast<float>(talk->txt_pos_y)};
    area.SetLayout(corner == Vec2() ? *talk_place_ : PlaceOnDesign(corner, area.Size()));
    guider_gob->Say(*talk);
}

void TeachOverlay::ShowArrow(const std::string& id) {
    const ShowArrowVO* arrow = row_->tables.showarrow ? row_->tables.showarrow(id) : nullptr;
    if (!arrow) return;
    const ScreenTarget target = Target(arrow->is_solider, true, arrow->path, arrow->cur_pos);
    if (TargetMarks::Knows(arrow->type)) return notes->marks->Point(target, *arrow);
    const bool is_ring = arrow->type == "arrow_circle3d" || arrow->type == "battlepoint";
    if (is_ring) teach_mask->Hole(target, pad_ring);
    if (arrow->type != "arrow_circle3d" && !arrow->type.starts_with("finger_")) return;
    has_hand_ = true;
    teach_finger_gob->PointAt(target);
}

void TeachOverlay::ShowHighLight(const std::string& id) {
    const HighLightVO* light = row_->tables.highlight ? row_->tables.highlight(id) : nullptr;
    if (!light) return;
    teach_mask->Hole(Target(light->is_solider, false, light->path, light->position),
                     {.margin = {},
                      .size = {static_cast<float>(light->width), static_cast<float>(light->high)},
                      .offset = PairAt(light->offset, 0),
                      .is_ellipse = light->shape == "circle",
                      .lets_touches = false});
}

void TeachOverlay::ShowHeadChat(const std::string& id) {
    const HeadChatVO* chat = row_->tables.headchat ? row_->tables.headchat(id) : nullptr;
    if (!chat) return;
    notes->marks->Point(Target(chat->path), "uilabel_up_mid", TextOf(chat->des), PairAt(chat->offset, 0));
}

void TeachOverlay::ShowImage(const std::string& id) {
    if (const ShowImageVO* image = row_->tables.showimage ? row_->tables.showimage(id) : nullptr)
        notes->ShowImage(*image);
}

void TeachOverlay::NoticShow(const std::string& id) {
    if (const NoticVO* notice = row_->tables.notic ? row_->tables.notic(id) : nullptr)
        notes->NoticShow(*notice);
}

// Tables want this element lifted above the mask. It stays where it is, and gets a hole instead.
void TeachOverlay::ShowUIMoveUp(const std::string& id) {
    const UIMoveUpVO* lifted = row_->tables.uimoveup ? row_->tables.uimoveup(id) : nullptr;
    if (!lifted) return;
    for (const std::string& path : lifted->path) HoleOnce(path, {.has_border = lifted->is_mask == 1});
}

// Shows the player what to drag, and where to.
void TeachOverlay::ShowArrowMove(const std::string& id) {
    const ArrowMoveVO* move = row_->tables.arrowmove ? row_->tables.arrowmove(id) : nullptr;
    if (!move) return;
    const auto end = [&](const std::string& path, const std::vector<float>& place,
                         const TeachMask::HoleLook& look) {
        const ScreenTarget target = Target(0, false, path, place);
        IsNamed(path) ? HoleOnce(path, look) : teach_mask->Hole(target, look);
        return target;
    };
    TeachMask::HoleLook source = IsNamed(move->begin_position) ? TeachMask::HoleLook() : pad_ring;
    source.is_pulled = true;
    const ScreenTarget from = end(move->begin_position, move->begin_pos, source);
    teach_arrow_move->Lead(from, end(move->end_position, move->end_pos, pad_ring));
    teach_finger_gob->PointAt(from);
    has_hand_ = true;
}

// ---- the step itself

void TeachOverlay::TutorialStepStart(TaughtStep step) {
    Begin();
    step_ = std::move(step);
    unseen_.reset();
    looks_again_ = waited_ = 0;
    was_tried_ = has_complained_ = stands_aside_ = false;
    touch_.reset();
    for (const TutorialFinishVO& finish : step_->finishs) {
        if (finish.finish_value.empty()) continue;
        if (finish.finish_type == "click_button") Await(finish.finish_value[0], false);
        if (finish.finish_type == "click_button_false") Await(finish.finish_value[0], true);
        if (finish.finish_type == "panel_show") panel_ = finish.finish_value[0];
    }
    teach_mask->CatchAll(EndsBy("click_any"));
    if (EndsBy("click_any")) teach_mask->SetBlocksTouches(true);
    PlaceSkipButton();
    total_gob.SetActive(true);
}

// Places the button beside the talk, or without one in a corner.
void TeachOverlay::PlaceSkipButton() {
    tutorial_finish_button.SetActive(row_->skip != nullptr);
    if (!tutorial_finish_button) return;
    engine::Area& area = *engine::Area::Of(tutorial_finish_button->Object());
    if (!skip_place_) skip_place_ = area.Layout();
    constexpr float margin = 24;
    engine::AreaLayout place = {.anchor_min = {0, 0},
                                .anchor_max = {0, 0},
                                .pivot = {0, 0},
                                .position = {margin, margin},
                                .size = area.Size()};
    if (has_talk_) {
        const auto corner = [](const engine::AreaLayout& one) { return one.position - one.pivot * one.size; };
        const engine::AreaLayout talk = engine::Area::Of(guider_gob->Object())->Layout();
        place = *skip_place_;
        if (talk.anchor_min == talk_place_->anchor_min) place.position += corner(talk) - corner(*talk_place_);
    }
    area.SetLayout(place);
}

void TeachOverlay::Await(const std::string& button, bool is_only_shown) {
    awaited_key_ = button;
    awaited_ = Target(button);
    current_button.SetActive(is_only_shown);
    HoleOnce(button, {});
    if (!has_hand_) teach_finger_gob->PointAt(awaited_);
    has_hand_ = true;
}

bool TeachOverlay::EndsBy(std::string_view finish) const {
    return step_ && std::ranges::any_of(step_->finishs, [&](const TutorialFinishVO& one) {
               return one.finish_type == finish;
           });
}

// ---- in every frame

void TeachOverlay::OnStep() {
    BasicUIScreen::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    WatchPanel();
    if (!step_) return Fade(false, seconds);
    // The talk is hidden while the player drags something, as it could cover the target.
    const bool is_read = has_talk_ && !teach_mask->IsPulled();
    if (guider_gob.Active() != is_read) guider_gob.SetActive(is_read);
    const engine::Input& input = engine::Display::Current().CurrentInput();
    looks_again_ -= seconds;
    const bool looks = looks_again_ <= 0 || input.pressed;
    WatchButton(looks);
    if (looks) {
        looks_again_ = between_looks;
        way_ = FindWay();
    }
    WatchTouch(seconds);
    waited_ = was_tried_ || way_ == Way::Missing ? waited_ + seconds : 0;
    if (waited_ > longest_search) Complain();
    const bool has_given_up = waited_ > longest_search || (was_tried_ && has_complained_);
    stands_aside_ = way_ == Way::Covered || has_given_up;
    Fade(!stands_aside_, seconds);
}

void TeachOverlay::Fade(bool is_shown, float seconds) {
    constexpr float lasts = 0.15f;  // seconds
    if (!total_gob || (!is_shown && !total_gob.Active())) return;
    engine::Area& area = *engine::Area::Of(*total_gob);
    if (is_shown && total_gob.Active() && area.Opacity() == 1) return;
    const float opacity = std::clamp(area.Opacity() + (is_shown ? seconds : -seconds) / lasts, 0.0f, 1.0f);
    area.SetOpacity(opacity);
    total_gob.SetActive(opacity > 0);
}

void TeachOverlay::WatchPanel() {
    if (panel_.empty()) return;
    if (!ScreenTarget(panel_).Find()) return;
    panel_.clear();
    EVENT_DEFINE::TUTORIAL_PANEL_SHOW_FINISH.Raise();
}

// Lays the invisible button over the one that the step waits for.
void TeachOverlay::LayUnseenButton() {
    const std::optional<Rect> seen = awaited_.Find();
    if (!seen || std::exchange(unseen_, seen) == seen) return;
    engine::Area::Of(current_button->Object())
        ->SetSize(seen->Size() / Object().GetAbove<engine::Canvas>()->Scale());
    current_button->Object().SetPosition({seen->Center(), 0});
}

// Listens to the button that the step waits for, even if it appears late or is made anew.
void TeachOverlay::WatchButton(bool looks) {
    if (awaited_key_.empty()) return;
    if (current_button.Active()) return LayUnseenButton();
    const SceneObject* object = awaited_.Object();
    Button* button = object ? object->Get<Button>() : nullptr;
    const bool is_other = watched_.Get() != button;
    if (is_other) {
        const auto told = Bind<&TeachOverlay::OnClickCurrentButton>(this);
        if (watched_) watched_->clicked.Remove(told);
        watched_ = button ? engine::Ref(*button) : nullptr;
        if (watched_) watched_->clicked.Add(told);
    }
    if (is_other || looks) tells_by_itself_ = button && !GetWrappedAction(*button).empty();
}

TeachOverlay::Way TeachOverlay::FindWay() {
    if (skip_gob.Active()) return Way::Covered;
    if (EndsBy("click_any")) return Way::Open;
    const bool is_locked = teach_mask.Active() && teach_mask->BlocksTouches();
    if (awaited_key_.empty()) return !is_locked || teach_mask->ShowsTarget() ? Way::Open : Way::Missing;
    // If the player can use other parts of the screen, the overlay hides at once instead of waiting.
    const Way without = is_locked ? Way::Missing : Way::Covered;
    const SceneObject* object = awaited_.Object();
    const std::optional<Rect> seen = awaited_.Find();
    const auto* control = object ? object->Get<engine::Control>() : nullptr;
    if (!seen || (control && !control->Interactable())) return without;
    for (const SceneObject* hit : engine::Pointer::HitsAt(seen->Center())) {
        if (hit->IsBelow(*total_gob)) continue;
        return hit->IsBelow(*object) ? Way::Open : Way::Covered;
    }
    return without;
}

void TeachOverlay::Complain() {
    if (std::exchange(has_complained_, true)) return;
    engine::LogWarning("the tutorial's step ", step_->name, " goes no further",
                       awaited_key_.empty() ? "" : ": it waits for ", awaited_key_);
}

// ---- touches

// Whoever holds something to read what it is, or drops it where it doesn't belong, hasn't tried the step yet.
void TeachOverlay::WatchTouch(float seconds) {
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (input.pressed) {
        const bool is_meant = way_ != Way::Covered && teach_mask->LetsThrough(input.pointer);
        touch_ = is_meant ? std::optional(Touch{input.pointer}) : std::nullopt;
    }
    if (!touch_) return;
    touch_->seconds += seconds;
    if (!input.released) return;
    const bool is_pull = engine::Pointer::HasStrayed(touch_->from, input.pointer);
    const auto* press = watched_ ? watched_->Object().Get<LongPress>() : nullptr;
    const bool was_long = touch_->seconds >= LongPress::seconds || (press && press->HasTakenPress());
    if (is_pull ? teach_mask->IsTarget(input.pointer) : !was_long) {
        was_tried_ = true;
        waited_ = 0;
    }
    touch_.reset();
    // Held, a button may do so much that it goes before its click.
    if (!was_long || !press || !press->clicks_too || FindWay() != Way::Missing) return;
    waited_ = 0;
    EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise(std::string(awaited_key_));
}

void TeachOverlay::TutorialBkgOnClick() {
    if (!step_ || (has_talk_ && !guider_gob->GoOn())) return;
    if (EndsBy("click_any")) row_->finish();
}

void TeachOverlay::OnClickCurrentButton() {
    const std::string key = awaited_key_;
    if (!key.empty() && (current_button.Active() || !tells_by_itself_))
        EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise(key);
}

void TeachOverlay::OpenSkipUI() {
    skip_gob->ShowConfirm(TextOf("TUTORIAL_SKIP_DESC"), Callback<void()>([this] {
                              if (step_ && row_->skip) row_->skip();
                          }),
                          TextOf("TUTORIAL_SKIP_TITLE"));
}

// ---- whoever plays by himself

bool TeachOverlay::IsTeaching() {
    return std::ranges::any_of(Shown(), [](const TeachOverlay* one) { return one->step_.has_value(); });
}

std::optional<TeachOverlay::Pull> TeachOverlay::NextPull() {
    for (TeachOverlay* one : Shown()) {
        if (!one->step_ || !one->teach_arrow_move.Active() || one->FindWay() != Way::Open) continue;
        const auto ends = one->teach_arrow_move->Ends();
        if (ends) return Pull{ends->first, ends->second};
    }
    return {};
}

std::optional<Vec2> TeachOverlay::NextTouch() {
    for (TeachOverlay* one : Shown()) {
        if (!one->step_ || !one->total_gob.Active() || one->FindWay() != Way::Open) continue;
        if (one->EndsBy("click_any"))
            return engine::Area::Of(one->teach_mask->Object())->ScreenRect().Center();
        const std::optional<Rect> seen = one->has_hand_ ? one->teach_finger_gob->Target() : std::nullopt;
        if (seen) return seen->Center();
    }
    return {};
}

}  // namespace game
