#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "app/handlers/listener.h"
#include "battle/commands/command_code.h"
#include "battle/players/player_items.h"
#include "engine/core/signal.h"
#include "engine/scene/kept_component.h"

namespace game {

class PlayerInGameVO;

// What something costs in a battle.
struct Price {
    BattleCurrencyType type = BattleCurrencyType::gold;
    int32_t amount = 0;
};

// Who plays on this device, as the running battle has him. Screens never wait for the battle: they read him
// when he has changed, and ask for something with a command.
class OwnPlayer final : public engine::Component, private Listener {
  public:
    static OwnPlayer& Current() { return engine::KeptComponent<OwnPlayer>(); }

    // Null between battles. Good to the end of the frame.
    static const PlayerInGameVO* Vo();
    static bool CanPay(const Price& price);
    // The same for what he is about to buy: he is told when he has too little.
    static bool CanBuy(const Price& price);
    static std::string NoGold();  // the key of what he is told then
    // The hero on the field whom this card makes stronger, of several the one with most stars; -1 without
    // one.
    static int32_t MergesWith(int32_t skin);
    // He stands on the field as often as he may, with all his stars.
    static bool HasNoUseFor(int32_t skin);

    // The cards that he can still draw, by colour. Only the battle may look at them, so they come later.
    using Cards = std::vector<std::vector<int32_t>>;
    static void AskForCards(std::function<void(const Cards& cards)> then);

    engine::Signal<> changed;                   // at most once a frame, however many enemies fall in it
    engine::Signal<FrameSyncActionType> acted;  // a command of his is on its way

    void OnStep() override;

  private:
    void ListenTo(int32_t session_id);
    void SetChanged() { is_changed_ = true; }

    int32_t session_id_ = 0;  // whom it listens to
    bool is_changed_ = false;
};

// Sends a command to the battle. False when nobody takes it, as the battle is over or still catches up. Why
// one is refused, the hud tells.
bool SendCommand(D2D_CommondVO command);
// The same with what it needs, as its family declares it (battle/commands/README.md).
//
//     SendCommand(command::shangzhen_from_backpack, slot, pad);
template <class... Parameters>
bool SendCommand(CommandCode<void(Parameters...)> code, const CommandArgument<Parameters>&... arguments) {
    return SendCommand(code(arguments...));
}
// The hero in this place of the bench makes the one on the field stronger.
bool SendMerge(int32_t slot, int32_t hero_smid);

}  // namespace game
