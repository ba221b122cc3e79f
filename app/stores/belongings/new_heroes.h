#pragma once

#include <cstdint>
#include <vector>

namespace game {

// Heroes whom the player has won since he signed in, until a reward shows them for the first time.
class NewHeroes {
  public:
    void Add(int32_t hero) { heroes_.push_back(hero); }
    // Whether he is one of them: then he is shown now.
    bool Take(int32_t hero) { return std::erase(heroes_, hero) > 0; }

  private:
    std::vector<int32_t> heroes_;
};

}  // namespace game
