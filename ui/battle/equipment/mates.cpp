#include "ui/battle/equipment/mates.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/sharing.h"
#include "battle/commands/sharing_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/raid_players.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/raid_battle_canvas.h"

namespace game {

namespace {

constexpr size_t most_shared = 4;

// Sends the command if there is room for more, and tells the player.
bool Leave(size_t shared, const D2D_CommondVO& command) {
    if (shared >= most_shared || !SendCommand(command)) return false;
    UIUtils::ShowTip("EQUIPMENT_SHARED");
    return true;
}

}  // namespace

bool Mates::CanShare() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !BattleUserDBManager::Instance().userDB.CanShare()) return false;
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const auto everybody = players.player_session_ids.GetReadOnlyArray();
    return std::any_of(everybody.begin(), everybody.end(), [&](int32_t other) {
        return other != me->session_id && players.IsBuleTeam(other) == me->is_blue_team;
    });
}

bool Mates::HasRoom() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    return me &&
           PlayerInGameManager::Instance()->GetShareEquipemntList(me->is_blue_team).size() < most_shared;
}

bool Mates::Share(const std::vector<Equipment>& items) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !CanShare() || items.empty()) return false;
    std::vector<int32_t> smids;
    for (const Equipment& item : items) {
        if (item->IsAlchemyEquip()) {
            UIUtils::ShowTip("SYSTEM_TIPS_1143");
            return false;
        }
        smids.push_back(item->smid);
    }
    const size_t shared = PlayerInGameManager::Instance()->GetShareEquipemntList(me->is_blue_team).size();
    smids.resize(std::min(smids.size(), most_shared - std::min(shared, most_shared)));
    return Leave(shared, command::share_equipment(smids));
}

bool Mates::ShareHero(int32_t slot) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    return me && CanShare() &&
           Leave(PlayerInGameManager::Instance()->GetShareHeroList(me->is_blue_team).size(),
                 command::share_backpack_heroid(slot));
}

bool Mates::CheckRedCardValidation(int32_t skin) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const Refusal refusal = me ? InGameShopManager::WhyNotTake(*me, skin) : Refusal::no_such_player;
    if (refusal == Refusal::none) return true;
    const bool is_polluted = BattleUserDBManager::Instance().userDB.is_raid();
    UIUtils::ShowTip(refusal == Refusal::not_earned ? "SYSTEM_TIPS_1669"
                     : is_polluted                  ? "SYSTEM_TIPS_1188"
                                                    : "SYSTEM_TIPS_1420");
    return false;
}

void Mates::Take(int32_t skin, const std::function<void()>& take) {
    const auto* raider = dynamic_cast<const RaidPlayerInGameVO*>(OwnPlayer::Vo());
    const RaidBattleSceneCanvasUI* canvas = RaidBattleSceneCanvasUI::Instance();
    if (!raider || !canvas || !raider->IsNeedConfirmBuyShareHero(skin)) return take();
    canvas->raidBattleConfirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_1187"), engine::Callback<void()>(take),
                                             TextOf("SYSTEM_TIPS_8"));
}

}  // namespace game
