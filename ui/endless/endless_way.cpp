#include "ui/endless/endless_way.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/endless/endless_levels.h"

namespace game {

using engine::Area;
using engine::Concat;

FIELDS(EndlessWayStop, In(done_gob, done_text), In(next_gob, next_text), In(ahead_gob, ahead_text),
       In(player_gob, player_icon, player_text));
FIELDS(EndlessWay, field, stop_template, In(own_gob, own_icon, own_text),
       In(key_gob, endlessKeyEffectUI, endlessKeyUI));

namespace {

// The hero that the hall shows.
std::string OwnHero() {
    const HeroCollection& heroes = Store<HeroCollection>();
    const std::vector<int32_t> best = heroes.BestHeroes();
    const int32_t chosen = Store<UserCurrentDBVO>().show_skin_id;
    const int32_t skin = chosen > 0 || best.empty() ? chosen : heroes.WornSkin(best.front());
    return skin > 0 ? Concat("hero/", skin) : std::string();
}

using Side = FieldView::Side;

void StandAt(SceneObject& object, SceneObject& pad, Side side, float rise) {
    object.SetParent(&pad);
    Area& area = *Area::Of(object);
    area.SetLayout(FieldView::SignAt(side, area.Layout().size, rise));
}

}  // namespace

// ---- a stop

void EndlessWayStop::SetData(int32_t wave, int32_t reached, Place place) {
    done_gob.SetActive(place == Place::Behind);
    next_gob.SetActive(place == Place::Next);
    ahead_gob.SetActive(place == Place::Ahead);
    for (const Widget<Text>& text : {done_text, ahead_text}) text->SetValue(Concat(wave));
    next_text->SetValue(
        TextOf("ENDLESS_NEXT", {std::to_string(wave), std::to_string(std::max(wave - reached, 0))}));
}

void EndlessWayStop::SetPlayer(const S2C_GVERankPlayerInfo* run) {
    player_gob.SetActive(run != nullptr);
    if (!run) return;
    player_icon->SetData(CardOf(*run));
    ShowPlayerName(player_text, Concat(run->wave_index, ' ', run->name));  // a long name is cut off
}

// ---- the way

FieldPlan EndlessWay::PlanOf(int stops) {
    constexpr engine::Vec3 towards_us = {0, 0, -1};
    FieldPlan plan = FieldPlan::Winding(stops, FieldPlan::End::Gate);
    for (FieldPlan::Gate& gate : plan.gates) gate.forward = towards_us;
    return plan;
}

void EndlessWay::ShowLevel(int32_t level, int32_t key) {
    if (std::exchange(level_, level) != level) {
        stops_.clear();
        runs_.clear();
        has_altar_ = false;
    }
    EndlessLevels::TypeOf(level) == EndlessType::USE_KEY ? ShowAltar(key) : ShowStops(key);
}

void EndlessWay::ShowStops(int32_t key) {
    constexpr size_t most = 6, behind = 3;  // stops in sight, and those of them that are done
    const int32_t reached = EndlessLevels::FurthestWave(level_);
    std::vector<int32_t> all;
    for (const StageRewardInfo* band : EndlessLevels::BandsOf(level_, key)) all.push_back(band->wave_max);
    const auto next =
        static_cast<size_t>(std::ranges::count_if(all, [&](int32_t wave) { return wave <= reached; }));
    const size_t count = std::min(all.size(), most);
    const size_t first = std::min(next - std::min(next, behind), all.size() - count);
    waves_.assign(all.begin() + static_cast<int64_t>(first),
                  all.begin() + static_cast<int64_t>(first + count));
    if (stops_.size() != count) {
        ShowField(PlanOf(static_cast<int>(count)), 150, 190);
        for (size_t pad = 0; pad < field->PadCount(); ++pad) {
            EndlessWayStop& stop = stop_template.Copy();
            StandAt(stop.Object(), field->Pad(pad)->Object(), Side::Under, 0);
            stops_.emplace_back(stop);
        }
    }

    namespace look = engine::look;
    constexpr engine::Color closed = engine::Hex(0x6a7890), in_the_dark = engine::Hex(0x9aa6b8);
    const std::vector<std::string> enemies = EndlessLevels::EnemiesOf(level_);
    own_gob.SetActive(false);
    for (size_t pad = 0; pad < count; ++pad) {
        using Place = EndlessWayStop::Place;
        const size_t band = first + pad;
        const Place place = band + 1 == next ? Place::Here
                            : band < next    ? Place::Behind
                            : band == next   ? Place::Next
                                             : Place::Ahead;
        stops_[pad]->SetData(waves_[pad], reached, place);
        stops_[pad]->SetPlayer(nullptr);
        FieldView::Standing standing{.ring = look::good};
        if (place == Place::Here) {
            standing.figure = OwnHero();
            PutOwn(pad, reached);
        } else if (place != Place::Behind) {
            // Enemies get stronger along the way.
            const size_t enemy =
                pad + 1 == count ? enemies.size() - 1 : band % std::max<size_t>(enemies.size(), 1);
            standing = {.figure = enemies.empty() ? "" : enemies[enemy],
                        .ring = place == Place::Next ? look::gold : closed,
                        .tint = place == Place::Next ? engine::Color() : in_the_dark,
                        .size = pad + 1 == count ? 1.7f : 1.2f};
        }
        field->Put(pad, std::move(standing));
    }
    PutPlayers();
}

// A straight way to the gate, with an enemy who guards it.
void EndlessWay::ShowAltar(int32_t key) {
    enum Place : size_t { altar, guard, own };
    if (!has_altar_) {
        FieldPlan plan;
        plan.ways = {{.corners = {{0, 0, -24}, {0, 0, 7}}}};
        plan.gates = {{{0, 0, 8}, {0, 0, -1}}};
        plan.pads = {{.index = altar, .place = {0, 0, 0}},
                     {.index = guard, .place = {4, 0, 6}},
                     {.index = own, .place = {-4, 0, -3}}};
        ShowField(std::move(plan), 130, 240);
        StandAt(*key_gob, field->Pad(altar)->Object(), Side::Above, -30);
        has_altar_ = true;
    }
    namespace look = engine::look;
    const std::vector<std::string> enemies = EndlessLevels::EnemiesOf(level_);
    field->Put(altar, {.ring = look::gold});
    field->Put(guard, {.figure = enemies.empty() ? "" : enemies.back(), .ring = look::bad, .size = 2});
    field->Put(own, {.figure = OwnHero(), .ring = look::good});
    own_gob.SetActive(false);
    key_gob.SetActive(true);
    endlessKeyUI->SetUseData(key);
    endlessKeyEffectUI->SetUseData(key);
}

// Shows the field beside the panel, and between the lines above and below it.
void EndlessWay::ShowField(FieldPlan plan, float top, float bottom) {
    for (const Widget<SceneObject>& held : {own_gob, key_gob}) {
        held->SetParent(&Object());
        held.SetActive(false);
    }
    stops_.clear();
    field->Show(std::move(plan), {.left = 24,
                                  .top = top,
                                  .right = 536,
                                  .bottom = bottom,
                                  .colors = std::string(EndlessLevels::SeasonOf(level_))});
}

void EndlessWay::PutOwn(size_t pad, int32_t reached) {
    own_gob.SetActive(true);
    StandAt(*own_gob, field->Pad(pad)->Object(), Side::Under, 0);
    own_icon->SetData(OwnCard());
    own_text->SetValue(TextOf("ENDLESS_BAND", {std::to_string(reached)}));
}

void EndlessWay::ShowPlayers(std::vector<S2C_GVERankPlayerInfo> runs) {
    runs_ = std::move(runs);
    PutPlayers();
}

// Only every second pad has room for a name below it: that of the best player who has come there, but not to
// the next such pad. Who is ahead of the player never stands behind him.
void EndlessWay::PutPlayers() {
    constexpr int64_t bend = 2, nowhere = -1;  // pads
    const auto pad_of = [&](int32_t wave) {
        return std::ranges::count_if(waves_, [&](int32_t stop) { return stop <= wave; }) - 1;
    };
    const int32_t own = Store<UserCurrentDBVO>().session_id, reached = EndlessLevels::FurthestWave(level_);
    const auto named_at = [&](const S2C_GVERankPlayerInfo& run) {
        const int64_t pad = pad_of(run.wave_index);
        if (run.session_id == own || pad == nowhere) return nowhere;
        const int64_t with_room = pad / bend * bend;
        return run.wave_index > reached && with_room < pad_of(reached) ? with_room + bend : with_room;
    };
    for (size_t pad = 0; pad < stops_.size(); pad += bend) {
        const auto found = std::ranges::find(runs_, static_cast<int64_t>(pad), named_at);
        stops_[pad]->SetPlayer(found == runs_.end() ? nullptr : &*found);
    }
}

}  // namespace game
