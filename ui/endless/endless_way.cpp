#include "ui/endless/endless_way.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/endless/endless_levels.h"

namespace game {

using engine::Area;
using engine::Concat;

FIELDS(EndlessWayStop, In(done_gob, done_text), In(next_gob, next_text), In(ahead_gob, ahead_text),
       In(player_gob, player_icon, player_text));
FIELDS(EndlessWay, field, stop_template, In(own_gob, own_icon, own_text));

namespace {

std::string TextOf(std::string_view key, const std::vector<std::string>& values = {}) {
    return tolvi::StringData::Instance().GetString(key, values);
}

// Whom the hall shows.
std::string OwnHero() {
    const HeroCollection& heroes = Store<HeroCollection>();
    const std::vector<int32_t> best = heroes.BestHeroes();
    const int32_t chosen = Store<UserCurrentDBVO>().show_skin_id;
    const int32_t skin = chosen > 0 || best.empty() ? chosen : heroes.WornSkin(best.front());
    return skin > 0 ? Concat("hero/", skin) : std::string();
}

void StandAt(SceneObject& object, SceneObject& pad, float edge, float shift) {
    object.SetParent(&pad);
    Area& area = *Area::Of(object);
    area.SetLayout({.anchor_min = {0.5f, edge},
                    .anchor_max = {0.5f, edge},
                    .pivot = {0.5f, 1 - edge},
                    .position = {0, shift},
                    .size = area.Layout().size});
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
    ShowPlayerName(player_text, Concat(run->name, ' ', run->wave_index));
}

// ---- the way

void EndlessWay::ShowLevel(int32_t level, int32_t key) {
    constexpr size_t most = 6, behind = 3;  // stops in sight, and those of them that are done
    const int32_t reached = EndlessLevels::FurthestWave(level);
    std::vector<int32_t> all;
    for (const StageRewardInfo* band : EndlessLevels::BandsOf(level, key)) all.push_back(band->wave_max);
    const auto next =
        static_cast<size_t>(std::ranges::count_if(all, [&](int32_t wave) { return wave <= reached; }));
    const size_t count = std::min(all.size(), most);
    const size_t first = std::min(next - std::min(next, behind), all.size() - count);
    waves_.assign(all.begin() + static_cast<int64_t>(first),
                  all.begin() + static_cast<int64_t>(first + count));
    if (std::exchange(level_, level) != level || stops_.size() != count) ShowField(count);

    namespace look = engine::look;
    constexpr engine::Color closed = engine::Hex(0x6a7890), in_the_dark = engine::Hex(0x9aa6b8);
    const std::vector<std::string> enemies = EndlessLevels::EnemiesOf(level);
    own_gob.SetActive(false);
    for (size_t pad = 0; pad < count; ++pad) {
        using Place = EndlessWayStop::Place;
        const size_t band = first + pad;
        const Place place = band < next ? Place::Behind : band == next ? Place::Next : Place::Ahead;
        stops_[pad]->SetData(waves_[pad], reached, place);
        stops_[pad]->SetPlayer(nullptr);
        FieldView::Standing standing{.ring = look::good};
        if (place != Place::Behind) {
            // Later ones are stronger.
            const size_t enemy =
                pad + 1 == count ? enemies.size() - 1 : band % std::max<size_t>(enemies.size(), 1);
            standing = {.figure = enemies.empty() ? "" : enemies[enemy],
                        .ring = place == Place::Next ? look::gold : closed,
                        .tint = place == Place::Next ? engine::Color() : in_the_dark,
                        .size = pad + 1 == count ? 1.7f : 1.2f};
        } else if (band + 1 == next) {
            standing.figure = OwnHero();
            PutOwn(pad, reached);
        }
        field->Put(pad, std::move(standing));
    }
}

void EndlessWay::ShowField(size_t stops) {
    own_gob->SetParent(&Object());
    stops_.clear();
    // Beside the panel, between the level and the tools.
    field->Show(FieldPlan::Winding(static_cast<int>(stops), FieldPlan::End::Gate),
                {.left = 24,
                 .top = 150,
                 .right = 536,
                 .bottom = 130,
                 .colors = std::string(EndlessLevels::SeasonOf(level_))});
    for (size_t pad = 0; pad < field->PadCount(); ++pad) {
        EndlessWayStop& stop = stop_template.Copy();
        StandAt(stop.Object(), field->Pad(pad)->Object(), 0, 0);
        stops_.emplace_back(stop);
    }
}

void EndlessWay::PutOwn(size_t pad, int32_t reached) {
    own_gob.SetActive(true);
    StandAt(*own_gob, field->Pad(pad)->Object(), 1, 4);
    own_icon->SetData(OwnCard());
    own_text->SetValue(TextOf("ENDLESS_BAND", {std::to_string(reached)}));
}

// The best one of those whose next stop is this one.
void EndlessWay::ShowPlayers(const std::vector<S2C_GVERankPlayerInfo>& runs) {
    const int32_t own = Store<UserCurrentDBVO>().session_id;
    for (size_t pad = 0; pad < stops_.size(); ++pad) {
        const int32_t to = pad + 1 < waves_.size() ? waves_[pad + 1] : waves_[pad] + 10;
        const auto found = std::ranges::find_if(runs, [&](const S2C_GVERankPlayerInfo& run) {
            return run.session_id != own && run.wave_index >= waves_[pad] && run.wave_index < to;
        });
        stops_[pad]->SetPlayer(found == runs.end() ? nullptr : &*found);
    }
}

}  // namespace game
