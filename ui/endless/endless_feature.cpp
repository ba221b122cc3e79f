#include "app/feature.h"
#include "ui/endless/alchemy_hand_book_ui.h"
#include "ui/endless/endless_enemy_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<AlchemyHandBookUI>("mainui/alchemy_handbook", "alchemyHandBookUIRoot"),
    HallScreen<EndlessEnemyUI>("mainui/endless_enemy", "endlessEnemyUIRoot"),
};

}  // namespace

namespace features {
extern const Feature endless{.screens = screens};
}

}  // namespace game
