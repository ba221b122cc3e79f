#pragma once

#include <string>
#include <string_view>

namespace game {

// The name of the game's state whose screens are shown, as GAME_STATE_MAIN. The states set it.
class CurrentState {
  public:
    static void Set(std::string_view name) { name_ = name; }
    static const std::string& Name() { return name_; }
    static bool Is(std::string_view name) { return name_ == name; }

  private:
    static inline std::string name_;
};

}  // namespace game
