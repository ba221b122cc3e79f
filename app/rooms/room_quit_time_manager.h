#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "app/rooms/room_view.h"
#include "base/singleton.h"

namespace game {

struct RoomRules;

enum class QUITTIMETYPE : int32_t {
    NONE = -1,
    LEADER_NOSTART = 0,  // everybody is ready, and the leader has a while to start
    LEADER_SHOW = 1,     // his last seconds
    PLAYER_NOSTART = 2,  // a member has a while to get ready
    PLAYER_SHOW = 3,     // his last seconds
    QUIT = 4,            // over
    NORMAL = 5,
};

// A countdown.
struct QuitTimeData {
    QUITTIMETYPE quitTimeType = QUITTIMETYPE::NONE;
    int64_t quitTipsTime = 0;         // ms of the server's clock: the next phase begins
    int64_t quitTipsFinishTime = -1;  // the player leaves; -1: nobody has to
    bool isShowQuitTip = false;       // those in the room have read that he doesn't start
    int64_t told_seconds = -1;        // how many they have last read that he has left

    bool IsShown() const {
        return quitTimeType == QUITTIMETYPE::LEADER_SHOW || quitTimeType == QUITTIMETYPE::PLAYER_SHOW;
    }
};

// Nobody holds a room whose players can't begin: a leader who doesn't start, a member who doesn't get ready,
// and who is alone and does nothing, leave by themselves. All count by the server's clock. Main thread only.
class RoomQuitTimeManager : public tolvi::Singleton<RoomQuitTimeManager> {
  public:
    static constexpr size_t self = 0;
    static constexpr size_t other = 1;  // the leader, as members see him

    // With each record of the room.
    void SetRoomData(const RoomRules& rules, const RoomView& room);
    // Once a frame.
    void Update();
    // The player has left, or the battle begins.
    void Stop();

    bool IsRunning() const { return rules_ != nullptr; }
    const QuitTimeData& GetQuitTimeData(size_t place) const { return quitTimeList_[place]; }
    // Whole seconds of a phase that is shown; 0 once they are over.
    int64_t SecondsLeft(size_t place) const;

  private:
    void SetQuitTimeType(QuitTimeData& countdown, QUITTIMETYPE type, int64_t finishtime = -1);
    void Restart(QuitTimeData& countdown, QUITTIMETYPE type);
    void TellWhyNot(const QuitTimeData& countdown, bool is_full) const;
    void CountDown(QuitTimeData& countdown, bool is_self);
    void QuitRoom();
    bool IsLeader() const;
    bool CanStart() const;

    const RoomRules* rules_ = nullptr;  // null: in no room
    RoomView room_;
    std::array<QuitTimeData, 2> quitTimeList_;
};

}  // namespace game
