#include "ui/battle/raid/level_3/heart_row.h"

#include <algorithm>

#include "engine/templates/fields.h"

namespace game {

FIELDS(HeartRow, hearts);

void HeartRow::SetTotal(int32_t total) {
    count_ = std::clamp(total, 0, static_cast<int32_t>(hearts.size()));
    Draw();
}

void HeartRow::Lower(int32_t count) {
    constexpr float breaks = 1.8f;  // seconds
    count = std::max(count, 0);
    if (count >= count_) return;
    for (auto heart = static_cast<size_t>(count); heart < static_cast<size_t>(count_); ++heart)
        hearts[heart]->SetSprite({.name = "broken-heart"});
    count_ = count;
    CallLater(breaks, [this, blow = ++blow_] {
        if (blow == blow_) Draw();
    });
}

void HeartRow::Draw() {
    for (size_t heart = 0; heart < hearts.size(); ++heart) {
        hearts[heart]->SetSprite({.name = "hearts"});
        hearts[heart].SetActive(heart < static_cast<size_t>(count_));
    }
}

}  // namespace game
