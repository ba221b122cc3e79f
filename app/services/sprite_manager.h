#pragma once

#include <cstdint>
#include <span>

#include "engine/ui/picture.h"
#include "engine/ui/widget.h"

namespace game {

// Puts the small pictures that tell a value into the interface. They come a little later; the latest request
// for a picture counts.
class SpriteManager {
  public:
    using Image = engine::Ref<engine::Picture>;

    enum class LabelSize { Normal, Big };
    static void SetHeroStyleSprite(const Image& image, int32_t style, LabelSize size = LabelSize::Normal);
    static bool HasHeroStyleSprite(int32_t style);
    static void SetHeroEquipStyleSprite(const Image& image, int32_t style);
    static bool HasHeroEquipStyleSprite(int32_t style);
    static void SetEnemyStyleSprite(const Image& image, int32_t style);
    // One for each that an enemy has (EnemyPrefabVO::enemy_label). Those that are left over are hidden.
    static void SetEnemyStyles(std::span<const engine::Widget<engine::Picture>> images, int32_t labels);
    static void SetHeroQualityText(const Image& image, int32_t index);

    // Of the waves in a battle; types from 0 to 2.
    static void SetEnemyIconNormal(const Image& image, int32_t type);
    static void SetEnemyIconBoss(const Image& image, int32_t type);
    static void SetEnemyIconGold(const Image& image, int32_t type);
    static void SetEnemyIconFinalBoss(const Image& image, int32_t type);
    static void SetHykesIcon(const Image& image, int32_t type);
    static void SetPvpIcon(const Image& image, int32_t type);
};

}  // namespace game
