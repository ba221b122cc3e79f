#include "ui/battle/story/enemies_to_come.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_core.h"
#include "battle/players/player_events.h"
#include "config/constants/battle_notice.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"

namespace game {

using engine::Hex;

FIELDS(WaveFace, usual_gob, boss_gob, icon);
FIELDS(StoryEnemyBarUI, story_level_text, enemies_left_text, enemy_limit_bar, wave_faces);

// ---- the line

void WaveLine::Show(float reached) {
    constexpr float least = 0.002f;  // smaller steps can't be seen
    if (std::abs(reached - reached_) < least) return;
    reached_ = reached;
    Repaint();
}

void WaveLine::Paint(const engine::Sheet& sheet) {
    const engine::Rect& all = sheet.area;
    const float radius = all.height / 2, come = std::round(all.width * std::clamp(reached_, 0.0f, 1.0f));
    sheet.list.Box(all, engine::look::field, radius);
    sheet.list.Box({all.x + come, all.y, all.width - come, all.height},
                   {.top = Hex(0xff8a80), .bottom = engine::look::bad, .radius = radius});
}

// ---- a wave

void WaveFace::Show(const std::string& picture, bool is_boss) {
    usual_gob.SetActive(!is_boss);
    boss_gob.SetActive(is_boss);
    constexpr float usual = 26, boss = 34;  // points
    const float size = is_boss ? boss : usual;
    engine::Area::Of(icon->Object())->SetSize({size, size});
    ShowAsset(icon, picture);
}

void WaveFace::SetCome(bool has_come) {
    icon->SetTint(has_come ? Hex(0x46566c) : engine::Color());
    engine::Area::Of(Object())->SetOpacity(has_come ? 0.8f : 1);
}

// ---- all of them

void StoryEnemyBarUI::OnShow() {
    BasicUIScreen::OnShow();
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const BattleConfigVO* level = config.GetBattleConfigVO();
    story_level_text->SetValue(
        TextOf("STORY_LEVEL_TITLE", {TextOf(FieldOf(level, &BattleConfigVO::chapters_name)),
                                     TextOf(FieldOf(level, &BattleConfigVO::name))}));
    waves_ = config.GetWavesLength();
    faces_ = std::min(waves_, static_cast<int32_t>(wave_faces.size()));
    left_ = wave_ = -1;
    is_announced_ = false;
    for (int32_t face = 0; face < static_cast<int32_t>(wave_faces.size()); ++face)
        wave_faces[static_cast<size_t>(face)].SetActive(face < faces_);
    ShowWaves();
}

// With more waves than there is room for, only the last one of each group has a face.
int32_t StoryEnemyBarUI::FaceOf(int32_t wave) const {
    return wave * faces_ / std::max(waves_, 1) - 1;
}

void StoryEnemyBarUI::ShowWaves() {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const engine::AreaLayout line = engine::Area::Of(enemy_limit_bar->Object())->Layout();
    int32_t all = 0, before = 0;
    for (int32_t wave = 1; wave <= waves_; ++wave) all += config.CountOfWave(wave);
    for (int32_t wave = 1; wave <= waves_; ++wave) {
        const float begins = static_cast<float>(before) / static_cast<float>(std::max(all, 1));
        before += config.CountOfWave(wave);
        const int32_t place = FaceOf(wave);
        const std::vector<const EnemyVO*> enemies = config.GetEnemiesOfWave(wave);
        if (place < 0 || enemies.empty()) continue;
        const auto is_boss = [](const EnemyVO* enemy) { return enemy->type != EnemyType::NORMAL; };
        const auto boss = std::ranges::find_if(enemies, is_boss);
        const EnemyVO* leader = boss == enemies.end() ? enemies.front() : *boss;
        const EnemyPrefabVO* look = EnemyConfigManager::Instance().GetEnemyPrefabVO(leader->prefab);
        const Widget<WaveFace>& face = wave_faces[static_cast<size_t>(place)];
        face->Show(FieldOf(look, &EnemyPrefabVO::enemy_icon), boss != enemies.end());
        engine::Area::Of(face->Object())
            ->SetPosition({line.position.x + (begins - 0.5f) * line.size.x, line.position.y});
    }
}

void StoryEnemyBarUI::Announce(int32_t frames) {
    constexpr int32_t ahead = 90;
    if (frames > ahead || std::exchange(is_announced_, true)) return;
    EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get())
        .Queue(BattleNotice::first_enemies);
}

void StoryEnemyBarUI::OnStep() {
    BasicUIScreen::OnStep();
    const StoryMakeEnemyManager& enemies = StoryMakeEnemyManager::Instance();
    const int32_t left = enemies.GetAllEnemyCount() - enemies.GetHasMakeEnemyCount();
    enemies_left_text.SetActive(enemies.GetAllEnemyCount() > 0);
    enemy_limit_bar->Show(1 - static_cast<float>(left) /
                                  static_cast<float>(std::max(enemies.GetAllEnemyCount(), 1)));
    if (std::exchange(left_, left) != left)
        enemies_left_text->SetValue(left > 0 ? TextOf("STORY_ENEMIES_LEFT", {std::to_string(left)})
                                             : TextOf("STORY_ALL_ENEMIES_CAME"));

    const auto starts = enemies.wave_starts.Get();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const auto next = std::upper_bound(starts->begin(), starts->end(), now);
    const auto wave = static_cast<int32_t>(next - starts->begin());
    if (wave == 0 && next != starts->end()) Announce(*next - now);
    if (std::exchange(wave_, wave) == wave) return;
    for (int32_t each = 1; each <= waves_; ++each) {
        if (const int32_t face = FaceOf(each); face >= 0)
            wave_faces[static_cast<size_t>(face)]->SetCome(each < wave);
    }
}

}  // namespace game
