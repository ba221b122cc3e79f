#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>
#include <vector>

#include "app/handlers/listener.h"
#include "app/stores/question.h"
#include "config/constants/define.h"
#include "engine/scene/routine.h"
#include "net/messages/battle_records.h"
#include "net/messages/message_ids.h"
#include "net/messages/refusal_of.h"

namespace game {

struct C2S_StartBattle;

// Tells the battle server on this machine who fights, and what was made ready. Once, at the start.
void ConnectLocalServer();
// Starts the battle that the BattleReadyManager has, by the request of its mode: TOWER_START_BATTLE...
void StartLocalBattle(Request<C2S_StartBattle> request, int32_t room_id = DEFINE::TRAIN_ROOM_ID);
// What the lobby is asked for before a battle, such as what the player brings along.
class Preparation : Listener {
  public:
    using Listener::Listen;
    using Listener::WhenItEnds;
    // The player reads it when he is refused, or when nobody answers for some seconds.
    template <class Record>
    void Ask(Request<Record> request, const std::type_identity_t<Record>& record = {}) {
        AskById(request, record);
    }
    void AskById(int32_t request, Payload record);
    // The answer is that to this request, also when the player has asked for another battle of the mode just
    // before.
    template <class Record, class... Answer, Hears<Answer...> Take>
    void Ask(Request<Record> request, const std::type_identity_t<Record>& record, Reply<Answer...> reply,
             const Take& take) {
        IfRefused refused;
        refused.id = RefusalOf(request);
        refused.taken = engine::Bind<&Preparation::BeRefused>(this);
        Question::AskOnce(*asker_, request, record, reply, take, refused);
        BePatient();
    }
    void Forget();

  private:
    struct Asker : engine::Referable {};

    void BeRefused(const S2C_MessageVO& told);
    void BePatient();
    engine::Routine GiveUp();

    std::unique_ptr<Asker> asker_ = std::make_unique<Asker>();  // until the question is forgotten
    int64_t routine_ = 0;
};
// Whoever calls it forgets the question before, whose answer may come late.
Preparation& NextBattle();
// Messages of the local server reach the same handlers as those of the game server. In each fixed step.
void DeliverLocalMessages();
// What a hero wears, as the game server would tell it to a battle.
std::vector<S2C_GveEquipBattle> GetHeroBattleEquips(int32_t hero_id);
// The same of the current pet, with its accessories.
std::vector<S2C_GveEquipBattle> GetPetBattleEquips();
// For battles that no server has prepared: what the player can make of equipment, and all formations that
// there are.
std::vector<S2C_EquipCombineInfo> BuildEquipCombineList();
S2C_FormationEquipCombineBattleInfo BuildFormationInfo();

}  // namespace game
