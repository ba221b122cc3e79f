#include <algorithm>
#include <vector>

#include "app/feature.h"
#include "app/text/text_of.h"
#include "ui/main/all_modes.h"
#include "ui/main/mode_card.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

std::string_view NameOf(HallMode::Kind kind) {
    static constexpr std::string_view names[] = {"HALL_ALONE", "HALL_TOGETHER", "HALL_AGAINST"};
    return names[static_cast<size_t>(kind)];
}

HostedRow RowOf(const HallMode& mode) {
    return {.picture = std::string(mode.figure), .name = mode.Name(), .note = TextOf(NameOf(mode.kind))};
}

}  // namespace

HostedPage AllModes() {
    HostedPage page{.title = TextOf("HALL_ALL_MODES")};
    std::vector<const HallMode*> open = HallMode::Open();
    std::ranges::stable_sort(open, {}, &HallMode::kind);
    for (const HallMode* mode : open) {
        HostedRow& row = page.rows.emplace_back(RowOf(*mode));
        row.desc = mode->Progress();
        row.start_text = "进入";
        row.start = [mode] { ModeCard::Enter(*mode, {}); };
    }
    for (const HallMode* mode : HallMode::Closed()) {
        HostedRow& row = page.rows.emplace_back(RowOf(*mode));
        row.state = HostedRow::State::Locked;
        row.desc = mode->WhenItOpens();
    }
    return page;
}

namespace {

class GameStateModes final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    HostedPage Page() const override { return AllModes(); }
};

constexpr StateRow mode_states[] = {GameState<GameStateModes>("GAME_STATE_MODES")};

}  // namespace

namespace features {
extern const Feature all_modes{.states = mode_states};
}

}  // namespace game
