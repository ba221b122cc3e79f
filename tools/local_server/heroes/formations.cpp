#include "tools/local_server/heroes/formations.h"

#include <algorithm>

#include "config/managers/lookup.h"
#include "config/records/buffs.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/raids/raid_results.h"

namespace game {

std::vector<S2C_EquipCombineInfo> FormulasOf(const Asked& asked) {
    return MakingOf(asked).equip_combine_list;
}

S2C_GveEquipPackage MakingOf(const Asked& asked) {
    S2C_GveEquipPackage package = asked.players.Start().Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC);
    const std::vector<int32_t> raids = RaidsWonBy(asked);
    for (S2C_EquipCombineInfo& formula : package.equip_combine_list) {
        if (Has(raids, formula.id)) ++formula.level;
    }
    return package;
}

constexpr Kept<S2C_FormationEquipCombinePackage> known_formations{"formations"};

std::vector<S2C_FormationEquipCombineInfo> FormationsOf(const Asked& asked) {
    using Formation = S2C_FormationEquipCombineInfo;
    auto formations = asked.players.Start().Of(S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC).formation_info;
    const std::vector<Formation> known = asked.players.Find(asked.player, known_formations).formation_info;
    for (Formation& formation : formations) {
        const auto same = std::ranges::find(known, formation.id, &Formation::id);
        if (same != known.end()) formation.activated_formation_info = same->activated_formation_info;
    }
    return formations;
}

void LearnFormations(const Asked& asked, const C2S_SendGVEBattleResult& result) {
    const auto& table = asked.service.tables.Get<MagicFormationConfigVO>().formation;
    S2C_FormationEquipCombinePackage package{.formation_info = FormationsOf(asked)};
    bool has_news = false;
    for (S2C_FormationEquipCombineInfo& formation : package.formation_info) {
        const MagicFormationVO* row = table.Find(formation.id);
        const S2C_IntArrHolder* found = result.activated_formation.Find(formation.id);
        if (!row || !found) continue;
        std::vector<int32_t>& known = formation.activated_formation_info;
        for (const int32_t place : found->int_arr) {
            if (place < 0 || place >= std::ssize(row->anima_index) || Has(known, place)) continue;
            known.push_back(place);
            has_news = true;
        }
    }
    if (!has_news) return;
    asked.players.Change(asked.player, known_formations,
                         [&](S2C_FormationEquipCombinePackage& kept, Player&) { kept = package; });
    asked.service.Tell(asked.player, Say(S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC, package));
}

}  // namespace game
