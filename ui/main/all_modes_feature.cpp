#include <algorithm>
#include <vector>

#include "app/feature.h"
#include "app/stores/server.h"
#include "base/string_data.h"
#include "ui/main/mode_card.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

// All modes that the player can enter: those that he fights alone first, then those with others, and against
// them.
class GameStateModes final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    HostedPage Page() const override {
        const tolvi::StringData& texts = tolvi::StringData::Instance();
        HostedPage page{.title = texts.GetString("HALL_ALL_MODES")};
        std::vector<const HallMode*> modes = HallMode::Open();
        std::ranges::stable_sort(modes, {}, &HallMode::kind);
        for (const HallMode* mode : modes) {
            page.rows.push_back({.picture = std::string(mode->figure),
                                 .name = mode->Name(),
                                 .note = texts.GetString(NameOf(mode->kind)),
                                 .desc = mode->Progress(),
                                 .start_text = "进入",
                                 .start = [mode] { ModeCard::Enter(*mode, {}); }});
        }
        return page;
    }

  private:
    static std::string_view NameOf(HallMode::Kind kind) {
        static constexpr std::string_view names[] = {"HALL_ALONE", "HALL_TOGETHER", "HALL_AGAINST"};
        return names[static_cast<size_t>(kind)];
    }
};

constexpr StateRow states[] = {GameState<GameStateModes>("GAME_STATE_MODES")};

}  // namespace

namespace features {
extern const Feature all_modes{.states = states};
}

}  // namespace game
