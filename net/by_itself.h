#pragma once

namespace game {

// While one exists, what the thread sends isn't what the player does, and doesn't count for idle limits: a
// question that a screen repeats.
//
//     const ByItself again;
//     Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
class ByItself {
  public:
    ByItself() { ++count_; }
    ~ByItself() { --count_; }
    ByItself(const ByItself&) = delete;
    ByItself& operator=(const ByItself&) = delete;

    static bool IsAsking() { return count_ > 0; }

  private:
    static inline thread_local int count_ = 0;
};

}  // namespace game
