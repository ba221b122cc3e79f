#include "ui/heroes/team_info_pop.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(TeamInfoPop, bondListAdapter, close_button);

void TeamInfoPop::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&TeamInfoPop::CloseUI>(this));
    FillLater(bondListAdapter, Bind<&TeamInfoPop::Fill>(this), Then::ToStart);
}

void TeamInfoPop::SetData(const std::vector<int32_t>& team) {
    bonds_ = BondsOf(team, &Bond::IsOfSeason);
    FillLater(bondListAdapter, Bind<&TeamInfoPop::Fill>(this));
}

std::vector<Bond> TeamInfoPop::BondsOf(const std::vector<int32_t>& team,
                                       const std::function<bool(const Bond&)>& is_possible) {
    const HeroCollection& heroes = Store<HeroCollection>();
    // A bond may need a certain skin: that counts while its hero wears it.
    const auto is_there = [&](int32_t member) {
        return HeroUtils::IsSkinHero(member) ? heroes.SkinIsUsed(member) : Has(team, member);
    };
    std::vector<Bond> bonds;
    for (const int32_t hero : team) {
        const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(heroes.WornSkin(hero));
        for (const std::string& id : FieldOf(data, &HeroDataVO::fetters_id)) {
            Bond bond = Bond::Of(id, is_there);
            const bool is_known = std::any_of(bonds.begin(), bonds.end(),
                                              [&](const Bond& other) { return other.record == bond.record; });
            if (bond.record && !is_known && is_possible(bond)) bonds.push_back(std::move(bond));
        }
    }
    return bonds;
}

}  // namespace game
