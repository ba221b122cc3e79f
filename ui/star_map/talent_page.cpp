#include "ui/star_map/talent_page.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "ui/star_map/star_map_events.h"

namespace game {

using engine::Area;
using engine::Vec2;

FIELDS(TalentPage, ways, star_template, In(region_gob, region_text, lit_text, region_button));

namespace {

constexpr float far_scale = 0.66f, far_time = 0.3f;

void PutAt(SceneObject& object, Vec2 middle) {
    Area& area = *Area::Of(object);
    area.SetLayout({.position = middle, .size = area.Size()});
}

}  // namespace

void TalentPage::OnHide() {
    BasicUIScreen::OnHide();
    CancelCalls();
    next_ = {};
    is_big = false;
    current_skill_id = -1;
}

void TalentPage::Begin(StarMapType type, Vec2 place) {
    type_ = type;
    place_ = place;
    PutAt(Object(), place);
    region_text->SetValue(TextOf(engine::Concat("STAR_MAP_", static_cast<int32_t>(type))));
}

// Draws the stars anew when the part is shown again, as hidden ones lose their state.
void TalentPage::Stand(Distance distance) {
    const bool was_away = distance_ == Distance::Away;
    distance_ = distance;
    CancelCalls();
    next_ = {};
    is_big = false;
    current_skill_id = -1;
    const bool is_away = distance == Distance::Away;
    region_gob.SetActive(distance == Distance::Far);
    Object().SetActive(!is_away);
    if (is_away) return;
    SetSkillTree();
    MoveTo(place_, distance == Distance::Far ? far_scale : 1, was_away ? 0 : far_time);
}

void TalentPage::MoveTo(Vec2 middle, float scale, float seconds) {
    Area& area = *Area::Of(Object());
    engine::StopTweensOf(Object());
    engine::StopTweensOf(area);
    if (seconds <= 0 || !Visible()) {
        area.SetPosition(middle);
        Object().SetLocalScale({scale, scale, 1});
        return;
    }
    engine::PlayTween(engine::Together(
        {engine::ChangeTo<&Area::Position, &Area::SetPosition>(area, middle, seconds)
             .Ease(engine::easing::OutCubic),
         engine::ScaleTo(Object(), {scale, scale, 1}, seconds).Ease(engine::easing::OutCubic)}));
}

bool TalentPage::IsMoving() const {
    return static_cast<bool>(next_);
}

const SecretDictionTalentUp* TalentPage::Find(int32_t skill_id) const {
    return LevelCampaignConfigManager::Instance().GetStarMapInfoById(static_cast<int32_t>(type_), skill_id);
}

Widget<StarMapEndlessItem> TalentPage::StarOf(int32_t skill_id) const {
    for (int i = 0; i < itemList.Count(); ++i) {
        if (itemList[i]->skill_id == skill_id) return itemList[i];
    }
    return {};
}

// ---- what is seen

void TalentPage::SetData() {
    SetSkillTree();
}

void TalentPage::SetSkillTree() {
    const Constellation shape = Constellation::Of(type_);
    const StarPages::Levels& levels = StarPages::LevelsOf(type_);
    starMapInfos = LevelCampaignConfigManager::Instance().GetStarMapInfosByType(static_cast<int32_t>(type_));
    starMapInfos.resize(std::min(starMapInfos.size(), shape.stars.size()));  // others have no place
    int32_t lit = 0;
    itemList.Show(star_template, starMapInfos,
                  [&](StarMapEndlessItem& star, const SecretDictionTalentUp* talent, int place) {
                      const Vec2 at = shape.stars[static_cast<size_t>(place)];
                      PutAt(star.Object(), {at.x, -at.y});
                      star.SetData(*talent, levels, is_big ? current_skill_id : -1);
                      star.SetNear(distance_ == Distance::Near);
                      lit += star.light->CurrentState() == StarLight::State::Lit ? 1 : 0;
                  });
    lit_text->SetValue(TextOf("STAR_MAP_LIT", {std::to_string(lit), std::to_string(starMapInfos.size())}));
    ShowWays();
    ShowReach();
}

// While the player looks at a star, those of other sectors are pale.
void TalentPage::ShowReach() {
    constexpr float pale = 0.35f;
    const SecretDictionTalentUp* chosen = is_big ? Find(current_skill_id) : nullptr;
    for (int i = 0; i < itemList.Count(); ++i) {
        const bool is_in_reach = !chosen || starMapInfos[static_cast<size_t>(i)]->rotate == chosen->rotate;
        Area::Of(itemList[i]->Object())->SetOpacity(is_in_reach ? 1 : pale);
    }
}

// Lines are lit at stars that are lit, unless a star that is only ready to be lit shares them.
void TalentPage::ShowWays() {
    using State = StarWays::State;
    const Constellation shape = Constellation::Of(type_);
    const StarPages::Levels& levels = StarPages::LevelsOf(type_);
    std::vector<State> states(shape.ways.size(), State::Dark);
    const auto set_ways = [&](bool of_lit, State state) {
        for (const SecretDictionTalentUp* talent : starMapInfos) {
            const int32_t* level = levels.Find(talent->skill_id);
            if (!level || (*level > 0) != of_lit) continue;
            for (const int32_t way : talent->lines) {
                const auto place = static_cast<size_t>(way - 1);
                if (place < states.size()) states[place] = state;
            }
        }
    };
    set_ways(true, State::Lit);
    set_ways(false, State::Dark);

    const auto level_of = [&](uint8_t star) {
        const int32_t* level =
            star < starMapInfos.size() ? levels.Find(starMapInfos[star]->skill_id) : nullptr;
        return level ? *level : -1;
    };
    for (size_t way = 0; way < states.size(); ++way) {
        const auto [low, high] = std::minmax({level_of(shape.ways[way].from), level_of(shape.ways[way].to)});
        if (states[way] == State::Dark && low == 0 && high > 0) states[way] = State::Next;
    }
    ways->Show(type_, std::move(states));
}

// ---- coming closer

void TalentPage::SetAnimationMiddleToBig(int32_t skill_id, const Callback<void()>& action) {
    const SecretDictionTalentUp* talent = Find(skill_id);
    if (!talent || IsMoving()) return;
    const SecretDictionTalentUp* present = is_big ? Find(current_skill_id) : nullptr;
    if (is_big && (!present || present->rotate != talent->rotate)) return;
    current_skill_id = skill_id;
    EVENT_DEFINE::ENDLESS_BOOK_SKILL_SELECT.Raise(skill_id);
    if (std::exchange(is_big, true)) return action();
    ShowReach();

    // Enlarges the part until the sector fills the view.
    constexpr Vec2 sky = {800, 590};
    constexpr float edge = 56, nearest = 1.6f;
    const Constellation shape = Constellation::Of(type_);
    Vec2 low = {1e6f, 1e6f}, high = {-1e6f, -1e6f};
    for (size_t star = 0; star < starMapInfos.size(); ++star) {
        if (starMapInfos[star]->rotate != talent->rotate) continue;
        const Vec2 at = {shape.stars[star].x, -shape.stars[star].y};
        low = {std::min(low.x, at.x - edge), std::min(low.y, at.y - edge)};
        high = {std::max(high.x, at.x + edge), std::max(high.y, at.y + edge)};
    }
    const float scale =
        std::clamp(std::min(sky.x / (high.x - low.x), sky.y / (high.y - low.y)), 1.0f, nearest);
    MoveTo(place_ - (low + high) * (scale / 2), scale, zoom_time);
    next_ = action;
    CallLater(zoom_time, [this] {
        if (const Callback<void()> next = std::exchange(next_, {})) next();
    });
}

void TalentPage::SetAnimationBigToMiddle(const Callback<void()>& done) {
    // Who presses again while it moves back doesn't begin anew.
    const auto end = Bind<&TalentPage::BigToMiddleEnd>(this);
    if (!Find(current_skill_id) || IsCallPending(end)) return;
    EVENT_DEFINE::ENDLESS_BOOK_SKILL_SELECT.Raise(-1);
    MoveTo(place_, 1, zoom_time);
    CancelCalls();
    next_ = done;
    CallLater(zoom_time, end);
}

void TalentPage::BigToMiddleEnd() {
    is_big = false;
    ShowReach();
    if (const Callback<void()> next = std::exchange(next_, {})) next();
}

void TalentPage::BeginDrag() {
    start_drag_pos = Area::Of(Object())->Position();
}

void TalentPage::Drag(Vec2 pixels) {
    constexpr Vec2 furthest = {655, 720};
    if (!is_big || IsMoving()) return;
    const SceneObject& sky = *Object().Parent();
    const engine::Vec3 way = sky.ToLocal({pixels.x, pixels.y, 0}) - sky.ToLocal({0, 0, 0});
    const Vec2 wanted = start_drag_pos + Vec2{way.x, way.y};
    if (std::abs(wanted.x - place_.x) <= furthest.x && std::abs(wanted.y - place_.y) <= furthest.y)
        Area::Of(Object())->SetPosition(wanted);
}

}  // namespace game
