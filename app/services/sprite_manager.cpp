#include "app/services/sprite_manager.h"

#include <array>

#include "app/assets/download_sync_keeper.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"

namespace game {

using engine::Concat;

namespace {

using Image = SpriteManager::Image;

void Set(const Image& image, const std::string& path) {
    if (image) DownloadSyncKeeper::SetAddressableRawImage(image, path + ".ec");
}

// The numbers of the pictures, by type.
void SetWaveIcon(const Image& image, const std::array<int32_t, 3>& numbers, int32_t type) {
    if (type < 0 || type >= int32_t{3}) return;
    Set(image, Concat("sprite_manager/new_ui_zhandou_", numbers[static_cast<size_t>(type)]));
}

}  // namespace

void SpriteManager::SetHeroStyleSprite(const Image& image, int32_t style, LabelSize size) {
    Set(image, Concat("sprite_manager/label_", style + 1, size == LabelSize::Big ? "_big" : ""));
}
bool SpriteManager::HasHeroStyleSprite(int32_t style) {
    return engine::Assets::Current().HasFile<engine::Texture>(
        Concat("sprite_manager/label_", style + 1, ".ec"));
}
void SpriteManager::SetHeroEquipStyleSprite(const Image& image, int32_t style) {
    Set(image, Concat("sprite_manager/label_equip_", style));
}
bool SpriteManager::HasHeroEquipStyleSprite(int32_t style) {
    return engine::Assets::Current().HasFile<engine::Texture>(
        Concat("sprite_manager/label_equip_", style, ".ec"));
}
void SpriteManager::SetEnemyStyleSprite(const Image& image, int32_t style) {
    Set(image, Concat("enemy_label/enemy_label_", style + 1));
}
void SpriteManager::SetEnemyStyles(std::span<const engine::Widget<engine::Picture>> images, int32_t labels) {
    constexpr int32_t kinds = 14;
    size_t next = 0;
    for (int32_t label = 0; label < kinds && next < images.size(); ++label) {
        if ((labels >> label & 1) == 0) continue;
        images[next].SetActive(true);
        SetEnemyStyleSprite(images[next++], label);
    }
    for (; next < images.size(); ++next) images[next].SetActive(false);
}
void SpriteManager::SetHeroQualityText(const Image& image, int32_t index) {
    Set(image, Concat("sprite_manager/new_ui_pizhi_0", index + 1));
}

void SpriteManager::SetEnemyIconNormal(const Image& image, int32_t type) {
    SetWaveIcon(image, {100, 103, 97}, type);
}
void SpriteManager::SetEnemyIconBoss(const Image& image, int32_t type) {
    SetWaveIcon(image, {98, 101, 95}, type);
}
void SpriteManager::SetEnemyIconGold(const Image& image, int32_t type) {
    SetWaveIcon(image, {99, 102, 96}, type);
}
void SpriteManager::SetEnemyIconFinalBoss(const Image& image, int32_t type) {
    SetWaveIcon(image, {108, 109, 107}, type);
}
void SpriteManager::SetHykesIcon(const Image& image, int32_t type) {
    SetWaveIcon(image, {105, 106, 104}, type);
}
void SpriteManager::SetPvpIcon(const Image& image, int32_t type) {
    SetWaveIcon(image, {121, 122, 120}, type);
}

}  // namespace game
