#include "battle/players/formation_pads.h"

#include <algorithm>

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/lookup.h"
#include "config/records/buffs.h"

namespace game {

using engine::Fixed;

namespace {

// Pads are found from layer to layer, each beside one of the layer before.
class FormationOnPads {
  public:
    FormationOnPads(const MagicFormationVO& formation, int32_t centre, Fixed scale)
        : formation_(formation),
          scale_(scale),
          centre_(centre),
          pads_(formation.shape.size(), FormationPads::none) {
        std::vector<int32_t> layer = {centre};
        for (size_t i = 1; i < formation.battle_site.size(); ++i) {
            std::vector<int32_t> next;
            for (const int32_t place : formation.battle_site[i]) next.push_back(PadBeside(layer, place));
            for (size_t at = 0; at < next.size(); ++at) Set(formation.battle_site[i][at], next[at]);
            layer = std::move(next);
        }
        Set(formation.center, centre);
    }
    const std::vector<int32_t>& All() const { return pads_; }

  private:
    void Set(int32_t place, int32_t pad) {
        if (place >= 0 && static_cast<size_t>(place) < pads_.size()) pads_[static_cast<size_t>(place)] = pad;
    }
    // From the centre, along x or z.
    Fixed Offset(int32_t place, int32_t axis) const {
        return scale_ * (ItemAt(ItemAt(formation_.shape, place), axis) -
                         ItemAt(ItemAt(formation_.shape, formation_.center), axis));
    }
    int32_t PadBeside(const std::vector<int32_t>& layer, int32_t place) const {
        const DitaiManager& pads = DitaiManager::Instance();
        const DiTaiConfigVO* centre = pads.GetDitaiConfigVO(centre_);
        const auto is_near = [](Fixed way) { return way < 1 && way > -1; };
        int32_t found = FormationPads::none;
        for (const int32_t pad : layer) {
            if (!centre || pad == FormationPads::none) continue;
            for (const int32_t neighbour : pads.GetNeighbour(pad)) {
                const DiTaiConfigVO* row = pads.GetDitaiConfigVO(neighbour);
                const bool fits = row && is_near(row->pos_x - centre->pos_x - Offset(place, 0)) &&
                                  is_near(row->pos_z - centre->pos_z - Offset(place, 1));
                if (fits) found = neighbour;
            }
        }
        return found;
    }

    const MagicFormationVO& formation_;
    const Fixed scale_;
    const int32_t centre_;
    std::vector<int32_t> pads_;
};

// Players of the farther seats look at the field from the other side.
Fixed ScaleFor(int32_t session_id) {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto seat = std::find(sites.begin(), sites.end(), session_id) - sites.begin();
    return seat > 1 ? Fixed::Of("-2.1") : Fixed::Of("2.1");
}

}  // namespace

std::vector<int32_t> FormationPads::GetMagicFormationDitais(const MagicFormationVO& formation, int32_t centre,
                                                            int32_t session_id) {
    return FormationOnPads(formation, centre, ScaleFor(session_id)).All();
}

}  // namespace game
