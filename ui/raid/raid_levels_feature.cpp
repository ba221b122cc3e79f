#include <algorithm>
#include <set>
#include <string>

#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/raid_progress.h"
#include "app/stores/server.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/constants/chat_from_ui.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "engine/core/text.h"
#include "net/messages/raid_alone.h"
#include "net/messages/raid_room.h"
#include "ui/raid/raid_levels.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

using engine::Concat;

std::string NameOf(const RaidPhases& phase) {
    return Concat(phase.level, "-", phase.phase + 1, ' ', TextOf(phase.phase_name));
}

// Whom the player meets in its battles.
std::string_view DragonOf(int32_t level) {
    static constexpr std::string_view red = "hero/601100", black = "hero/601000";
    static constexpr std::string_view dragons[] = {red, black, black, red};
    return dragons[static_cast<size_t>(std::clamp(level, 1, 4) - 1)];
}

std::string PlayersOf(const RaidPhases& phase) {
    const std::string players = Concat(ItemAt(phase.number, 0));
    return phase.number.size() < 2 ? TextOf("RAID_ROOM", {players})
                                   : TextOf("RAID_ROOMS", {Concat(phase.number.size()), players});
}

HostedRow RowOf(const RaidPhases& phase) {
    const RaidPhases* missing = RaidProgress::Missing(phase);
    const bool is_emptied = RaidProgress::IsEmptied(phase);
    const int32_t battle = BattleOf(RaidConfigManager::Instance().GetRaidConfigVO(), phase);
    HostedRow row{.picture = std::string(DragonOf(phase.level)),
                  .name = NameOf(phase),
                  .note = missing ? TextOf("RAID_OPENS_AFTER", {NameOf(*missing)}) : PlayersOf(phase),
                  .desc = TextOf(phase.phase_desc),
                  .start_text = TextOf("RAID_START"),
                  .start = [battle] { FindBattle("raid")->start(battle); },
                  .other_text = TextOf("RAID_WITH_FRIENDS"),
                  .other = [battle] { Server::Send(C2S_MESSAGE_TYPE::RAID_CREATE_ROOM, {.level = battle}); }};
    if (missing) row.state = HostedRow::State::Locked;
    if (RaidProgress::IsWon(phase)) row.state = HostedRow::State::Done;
    if (is_emptied) row.desc += Concat('\n', TextOf("RAID_EMPTIED"));
    row.desc += Concat('\n', TextOf("RAID_ALONE"));
    if (const RaidShowRewards* rewards =
            RaidConfigManager::Instance().GetRaidPhaseRewards(phase.phase, phase.level, phase.difficulty))
        row.rewards = RewardLists::GetAnyInfoList(
            rewards->resource, is_emptied ? tolvi::Rows<ItemRewardConfigVO>() : rewards->item_rewards);
    return row;
}

}  // namespace

HostedPage RaidPhasesOf(int32_t difficulty) {
    HostedPage page{.title = TextOf("HALL_RAID"), .backdrop = "backdrop/raid"};
    const RaidPhases* next = RaidProgress::Next(difficulty);
    for (const RaidPhases& phase : RaidConfigManager::Instance().GetRaidConfigVO().raid_phases) {
        if (phase.difficulty != difficulty) continue;
        if (&phase == next) page.chosen = static_cast<int>(page.rows.size());
        page.rows.push_back(RowOf(phase));
    }
    return page;
}

namespace {

std::set<int32_t> Difficulties() {
    std::set<int32_t> all;
    for (const RaidPhases& phase : RaidConfigManager::Instance().GetRaidConfigVO().raid_phases) {
        all.insert(phase.difficulty);
    }
    return all;
}

// Lists all levels of raids with their phases. The player comes back here after a raid.
class GameStateRaid final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    void Enter() override {
        HostedState::Enter();
        TakeTempChats(ChatFromUI::RAID_COMMON);
        Listen(EVENT_DEFINE::RAID_PROGRESS_UPDATE, Bind<&GameStateRaid::ShowAgain>(this));
        Server::Send(C2S_MESSAGE_TYPE::RAID_PROGRESS);  // the progress may be that of another day
    }
    void Exit() override {
        NextBattle();  // drops the next battle that was planned
        HostedState::Exit();
        YVKBridgeManager::Instance().CloseRaid();
    }
    HostedPage Page() const override {
        const int32_t difficulty = RaidProgress::Difficulty();
        HostedPage page = RaidPhasesOf(difficulty);
        for (const int32_t known : Difficulties()) {
            if (known == difficulty) page.option = static_cast<int>(page.options.size());
            page.options.push_back({TextOf(Concat("RAID_DIFFICULTY_", known)), [this, known] {
                                        RaidProgress::SetDifficulty(known);
                                        ShowAgain();
                                    }});
        }
        return page;
    }
};

constexpr StateRow states[] = {GameState<GameStateRaid>("GAME_STATE_RAID")};

}  // namespace

namespace features {
extern const Feature raid_levels{.states = states};
}

}  // namespace game
