#include "app/feature.h"
#include "ui/team_preparation/recommend_hero_item.h"

namespace game {

namespace {

void ShowRecommended(RecommendHeroItem& item) {
    constexpr int32_t hero = 602000;
    item.SetCoreHeroData(hero);
}
constexpr TrialRow recommendation_trials[] = {
    Trial<RecommendHeroItem, ShowRecommended>("test/recommended_hero")};

}  // namespace

namespace features {
extern const Feature recommend_hero{.trials = recommendation_trials};
}

}  // namespace game
