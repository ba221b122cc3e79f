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
#include "ui/battle/hud/awaited_answer.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// What something costs in a battle.
struct Price {
    BattleCurrencyType type = BattleCurrencyType::gold;
    int32_t amount = 0;
};

// The player on this device, as the running battle has him. Screens never wait for the battle: they read his
// data when it has changed, and ask for something with a command.
class OwnPlayer final : public engine::Component, private Listener {
  public:
    static OwnPlayer& Current() { return engine::KeptComponent<OwnPlayer>(); }

    // The player's data; null between battles. Valid until the end of the frame.
    static const PlayerInGameVO* Vo();
    static bool CanPay(const Price& price);
    // Whether the player can pay; if not, he reads so.
    static bool CanBuy(const Price& price);
    static std::string NoGold();  // the key of what he is told then
    // The stars of a hero on the field, with those that others on their way bring him.
    static int32_t StarsOf(const BasicHero& hero);
    // Whether this card makes the hero on the field stronger.
    static bool Merges(int32_t hero_smid, int32_t skin);
    // The hero on the field whom this card makes stronger, of several the one with most stars; -1 without
    // one.
    static int32_t MergesWith(int32_t skin);
    // Whether the player has this hero on the field as often as he may, with all stars.
    static bool HasNoUseFor(int32_t skin);

    // The cards that the player can still draw, by colour. Only the battle's thread may read them, so the
    // answer comes later.
    using Cards = std::vector<std::vector<int32_t>>;
    static void AskForCards(std::function<void(const Cards& cards)> then);

    engine::Signal<> changed;                   // at most once a frame, however many enemies fall in it
    engine::Signal<FrameSyncActionType> acted;  // a command of his is on its way

    // Sends a command, or keeps it until the battle has carried out others that may change what lies in the
    // places that it names. So all that's done quickly comes to the same as when it's done slowly. False when
    // nobody takes it.
    bool Give(const D2D_CommondVO& command);
    // Whether the battle has still to carry out this command, or any. Over a bad line that takes a second,
    // and who sees nothing happen touches the button again.
    bool IsOnItsWay(const D2D_CommondVO& command) const;
    bool IsOnItsWay(FrameSyncActionType code) const { return OnTheirWay(code) > 0; }  // with any numbers
    // How many of a kind: where each costs more than the one before, a button tells the price behind them.
    int32_t OnTheirWay(FrameSyncActionType code) const;
    bool AwaitsBattle() const;
    // Whether one of them takes the card in this place of the bench.
    bool IsTaken(int32_t slot) const;
    // What an item replaces that is put in the place of a worn one: another may be on its way there. The same
    // one again asks for the same.
    int32_t ReplacedBy(int32_t item_smid, int32_t worn_smid, int32_t hero_smid) const;
    // Whether one of them takes this hero off the field: he's sold, or makes another one stronger.
    bool IsLeaving(int32_t hero_smid) const;
    // Whether this touch is for what an earlier one has already asked for, and needn't be sent.
    bool IsAskedAgain(const D2D_CommondVO& command) const;

    void OnStep() override;

  private:
    struct OnItsWay {
        D2D_CommondVO command;
        std::vector<int32_t> things;  // that it means (NamedPlaces)
        bool is_kept = false;         // until those before it are done
        AwaitedAnswer answer;
    };

    bool MustWait(const OnItsWay& one) const;
    void SendKept();

    void ListenTo(int32_t session_id);
    void SetChanged() { is_changed_ = true; }
    void TakeAnswer(const std::vector<int32_t>& command);

    int32_t session_id_ = 0;  // the player whose events it hears
    bool is_changed_ = false;
    std::vector<OnItsWay> on_their_way_;
};

// Sends a command to the battle, unless it's only asked for again (IsAskedAgain). False when nobody takes it,
// as the battle is over or still catches up.
bool SendCommand(const D2D_CommondVO& command);
// Sends a command with its arguments, as its family declares them (battle/commands/README.md).
//
//     SendCommand(command::shangzhen_from_backpack, slot, pad);
template <class... Parameters>
bool SendCommand(CommandCode<void(Parameters...)> code, const CommandArgument<Parameters>&... arguments) {
    return SendCommand(code(arguments...));
}
// Merges the hero in this place of the bench into the one on the field.
bool SendMerge(int32_t slot, int32_t hero_smid);

}  // namespace game
