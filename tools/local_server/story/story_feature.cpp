#include <algorithm>

#include "base/serialization/own_records.h"
#include "config/constants/privileges.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/account.h"
#include "net/messages/developer_records.h"
#include "net/messages/shared_records.h"
#include "net/messages/story.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/recharge/daily_purchases.h"
#include "tools/local_server/recharge/privileges.h"
#include "tools/local_server/story/refusals.h"
#include "tools/local_server/story/story.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// ---- the story: levels in a row, which cost stamina

constexpr int32_t full_stamina = 100, level_stamina = 6;

struct StoryState {
    S2C_StoryInfos infos;
    std::string battle_uid;  // the latest battle, and where it was fought
    int32_t chapter = 0, level = 0;
    Purchases purchases;   // of stamina
    int64_t refilled = 0;  // the day on which there was as much as on each day

    static const tolvi::RecordType Type;
};
const tolvi::RecordType StoryState::Type = [] {
    ALL_FIELDS(StoryState, infos, battle_uid, chapter, level, purchases, refilled);
    static constexpr tolvi::Field fields[] = {
        FIELD_AS("purchases", StoryState, purchases.count), FIELD_AS("day", StoryState, purchases.day),
        EACH_FIELD(StoryState, infos, battle_uid, chapter, level, refilled)};
    return tolvi::MakeRecordType<StoryState>("StoryState", fields);
}();
constexpr Kept<StoryState> kept_story{"story"};

void Add(std::vector<S2C_StoryChapterInfo>& chapters, int32_t id, int32_t level) {
    auto chapter = std::find_if(chapters.begin(), chapters.end(),
                                [&](const S2C_StoryChapterInfo& chapter) { return chapter.chapter == id; });
    if (chapter == chapters.end()) chapter = chapters.insert(chapters.end(), {.chapter = id});
    if (std::count(chapter->levels.begin(), chapter->levels.end(), level) == 0)
        chapter->levels.push_back(level);
}

// Changes the player's progress, and returns what his client is told.
template <class Change>
S2C_StoryInfos ChangeStory(const Asked& asked, Changes& all, const Change& change) {
    StoryState& story = all.Of(asked.player, kept_story);
    Player& player = all.Of(asked.player);
    if (story.infos.unlocked_infos.empty()) {
        Add(story.infos.unlocked_infos, 1, 1);
        story.infos.random_seed = asked.service.NextSeed();
    }
    // Refills the stamina each day. If the player has more, because he has bought some, he keeps it.
    if (std::exchange(story.refilled, Calendar::Today()) != Calendar::Today())
        story.infos.used_stamina =
            std::max(story.infos.used_stamina, full_stamina + Privilege(asked, player, ForNobles::stamina));
    story.infos.used_stamina += Players::TakeRefill(player, Players::story_stamina);
    if constexpr (std::is_invocable_v<const Change&, StoryState&, Player&>) {
        change(story, player);
    } else {
        change(story);
    }
    story.infos.past_buy_times = story.purchases.Today();
    return story.infos;
}
template <class Change>
S2C_StoryInfos ChangeStory(const Asked& asked, const Change& change) {
    S2C_StoryInfos infos;
    asked.players.Change([&](Changes& all) { infos = ChangeStory(asked, all, change); });
    return infos;
}

}  // namespace

Messages TellStory(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::STORY_INFO, ChangeStory(asked, [](StoryState&) {}))};
}

namespace {

Messages PrepareLevel(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::STORY_START_MQ_CHECK,
                BattleSetup::Of(asked, GameMode::story).Start<S2C_StoryStartMqCheck>())};
}

bool HasLevel(const std::vector<S2C_StoryChapterInfo>& chapters, int32_t id, int32_t level) {
    return std::ranges::any_of(chapters, [&](const S2C_StoryChapterInfo& chapter) {
        return chapter.chapter == id && Has(chapter.levels, level);
    });
}

Messages BeginLevel(const Asked& asked, const C2S_StoryStartChallenge& start) {
    const S2C_StoryInfos infos = ChangeStory(asked, [](StoryState&) {});
    const bool is_there = asked.service.tables.Get<StoryBattleConfigVO>().level_info.Has(start.level);
    if (!is_there || !HasLevel(infos.unlocked_infos, start.chapter, start.level))
        return {Refuse(S2C_MESSAGE_TYPE::STORY_START_CHALLENGE_ERROR, refused::NoSuchLevel)};
    if (infos.used_stamina < level_stamina)
        return {Refuse(S2C_MESSAGE_TYPE::STORY_START_CHALLENGE_ERROR, refused::NoStamina)};
    const std::string uid = BeginBattle(asked);
    ChangeStory(asked, [&](StoryState& story) {
        story.battle_uid = uid;
        story.chapter = start.chapter;
        story.level = start.level;
    });
    return {Say(S2C_MESSAGE_TYPE::STORY_START_CHALLENGE, {.value = uid})};
}

// The rewards from the level's row.
Goods LevelPrize(const Asked& asked, int32_t level) {
    const auto& levels = asked.service.tables.Get<StoryLevelCampaignConfigVO>().level_info;
    const StoryLevelInfo* row = FirstWhere(levels, &StoryLevelInfo::level, level);
    return row ? GoodsOf(row->resource_rewards, row->item_rewards) : Goods();
}

// Gives the rewards of a level. If the player has begun several battles, only the last one counts, as he had
// stamina for one.
Messages SettleLevel(const Asked& asked, const C2S_StoryChallengeResult& result) {
    const StoryState fought = asked.players.Find(asked.player, kept_story);
    const bool is_latest = fought.battle_uid == result.battle_uid;
    S2C_StoryInfos infos;
    Settled settled = SettleWith(asked, result.battle_uid, [&](Changes& all) {
        Settled own = Settle(asked, all, result.battle_uid, result.is_win && is_latest,
                             LevelPrize(asked, fought.level));
        infos = ChangeStory(asked, all, [&](StoryState& story) {
            story.infos.random_seed = asked.service.NextSeed();  // of the next battle
            if (!own.is_won || story.battle_uid != result.battle_uid) return;
            story.battle_uid.clear();
            story.infos.used_stamina = std::max(story.infos.used_stamina - level_stamina, 0);
            Add(story.infos.passed_infos, story.chapter, story.level);
            Add(story.infos.unlocked_infos, story.chapter, story.level + 1);
        });
        return own;
    });
    if (is_latest) {
        MeetEnemies<StoryBattleConfigVO>(asked, fought.level);
        LogBattle(asked, result.battle_uid,
                  {.mode = GameMode::story, .level = fought.level, .is_won = settled.is_won});
    }
    settled.messages.push_back(Say(S2C_MESSAGE_TYPE::STORY_CHALLENGE_RESULT, infos));
    return settled.messages;
}

Messages Sweep(const Asked& asked, const C2S_StoryPassLevel& wanted) {
    bool is_passed = false, is_paid = false;
    Messages messages;
    asked.players.Change([&](Changes& all) {
        const S2C_StoryInfos infos = ChangeStory(asked, all, [&](StoryState& story) {
            for (const S2C_StoryChapterInfo& chapter : story.infos.passed_infos)
                is_passed |= Has(chapter.levels, wanted.level);
            is_paid = is_passed && story.infos.used_stamina >= level_stamina;
            if (is_paid) story.infos.used_stamina -= level_stamina;
        });
        if (!is_paid) return;
        messages = SettleSwept(asked, all, LevelPrize(asked, wanted.level)).messages;
        messages.push_back(Say(S2C_MESSAGE_TYPE::STORY_PASS_LEVEL, {.used_stamina = infos.used_stamina}));
    });
    if (is_paid) return messages;
    return {Refuse(S2C_MESSAGE_TYPE::STORY_PASS_LEVEL_ERROR,
                   is_passed ? refused::NoStamina : refused::NotPassedYet)};
}

}  // namespace

Messages OpenStory(const Asked& asked) {
    const auto& levels = asked.service.tables.Get<StoryBattleConfigVO>().level_info.Keys();
    return {Say(S2C_MESSAGE_TYPE::STORY_INFO, ChangeStory(asked, [&](StoryState& story) {
                    for (const int32_t level : levels) Add(story.infos.unlocked_infos, 1, level);
                }))};
}

namespace {

Messages SellStamina(const Asked& asked) {
    Messages messages;
    SoldPack sold;
    const S2C_StoryInfos infos = ChangeStory(asked, [&](StoryState& story, Player& player) {
        sold = SellPack(asked, player, story.purchases, SYSTEMCONFIG_ID::STORY_STAMINA_BUY_INFO,
                        SYSTEMCONFIG_ID::STORY_STAMINA_COUNT, ForNobles::stamina_purchases);
        if (sold.count == 0) return;
        story.infos.used_stamina += sold.count;
        messages = {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, player.character)};
    });
    if (messages.empty()) return {Refuse(S2C_MESSAGE_TYPE::BUY_STORY_STAMINA_ERROR, sold.why_not)};
    messages.push_back(Say(S2C_MESSAGE_TYPE::BUY_STORY_STAMINA, infos));
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::STORY_INFO, TellStory>(),
    On<ask::STORY_START_MQ_CHECK, PrepareLevel>(),
    On<ask::STORY_START_CHALLENGE, BeginLevel>(),
    OnEnd<ask::STORY_CHALLENGE_RESULT, SettleLevel>(),
    On<ask::STORY_PASS_LEVEL, Sweep>(),
    On<ask::BUY_STORY_STAMINA, SellStamina>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature story{.answers = answers, .after_return = TellStory};
}

}  // namespace game
