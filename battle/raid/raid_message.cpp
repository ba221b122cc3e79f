#include "battle/raid/raid_message.h"

#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "config/constants/battle_game_utils.h"

namespace game {

using engine::BigInt;

int32_t RaidMsg::Int() {
    if (at_ < values_.size()) return values_[at_++];
    is_broken_ = true;
    return 0;
}

BigInt RaidMsg::Big() {
    const size_t begin = at_;
    const int32_t words = Int();
    if (words < 1 || static_cast<size_t>(words) > values_.size() - at_) {
        is_broken_ = true;
        return 0;
    }
    at_ += static_cast<size_t>(words);
    const BigInt value = BattleGameUtils::IntArrayToLong(values_, static_cast<int32_t>(begin));
    if (value >= 0) return value;
    is_broken_ = true;
    return 0;
}

P3EnemyVO RaidMsg::Clone() {
    P3EnemyVO clone;
    clone.smid = Int();
    clone.session_id = Int();
    clone.room_index = room;
    clone.pos_index = Int();
    clone.total_hp = clone.current_hp = Big();
    return clone;
}

RaidValue::RaidValue(const BigInt& number) : numbers_(BattleGameUtils::LongToIntArray(number)) {}

namespace {

template <class Values>
bool Send(SyncMeaasgeType type, const Values& values) {
    std::vector<int32_t> numbers;
    for (const RaidValue& value : values) {
        numbers.insert(numbers.end(), value.Numbers().begin(), value.Numbers().end());
    }
    return BattleSyncFrameManager::Instance().SendPlayerAction(
        command::sync_message(static_cast<int32_t>(type), TimeUtils::GetCurrentTimeIndex(),
                              BattleUserDBManager::Instance().userDB.room_index, numbers));
}

}  // namespace

bool SendRaidSync(SyncMeaasgeType type, std::initializer_list<RaidValue> values) {
    return Send(type, values);
}
bool SendRaidSync(SyncMeaasgeType type, const std::vector<RaidValue>& values) {
    return Send(type, values);
}

}  // namespace game
