#include "battle/raid/raid_message.h"

#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_sync.h"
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

// The next one of these says all that is in it.
bool ComesAgain(SyncMeaasgeType type) {
    using enum SyncMeaasgeType;
    return type == Update_CannonReadyBossHP || type == Update_Phase_3_Boss_Clone_HP ||
           type == Update_Phase_3_Boss_HP || type == Player_Damage;
}

template <class Values>
void Send(SyncMeaasgeType type, const Values& values) {
    std::vector<int32_t> numbers;
    for (const RaidValue& value : values) {
        numbers.insert(numbers.end(), value.Numbers().begin(), value.Numbers().end());
    }
    D2D_CommondVO message =
        command::sync_message(static_cast<int32_t>(type), TimeUtils::GetCurrentTimeIndex(),
                              BattleUserDBManager::Instance().userDB.room_index, numbers);
    const bool is_sent = BattleSyncFrameManager::Instance().SendPlayerAction(message);
    if (!ComesAgain(type)) RaidSyncMeaasgeManager::Instance().Keep(std::move(message), is_sent);
}

}  // namespace

void SendRaidSync(SyncMeaasgeType type, std::initializer_list<RaidValue> values) {
    Send(type, values);
}
void SendRaidSync(SyncMeaasgeType type, const std::vector<RaidValue>& values) {
    Send(type, values);
}

}  // namespace game
