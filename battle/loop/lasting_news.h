#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "base/singleton.h"

namespace game {

// What is told once and stays true for a while, such as the ice around a hero: a player who comes back into
// the battle hears of it again, as long as `holds` says yes. Battle's thread only.
//
//     ShowWhile([smid] { return IsAlive(smid); }, [smid] { EVENT_DEFINE::FROZEN.Queue(smid); });
class LastingNews : public tolvi::WorldSingleton<LastingNews> {
  public:
    // For what was told already.
    void Add(std::function<bool()> holds, std::function<void()> tell);
    void TellAgain();
    void Clear() { news_.clear(); }

  private:
    struct News {
        int32_t since;  // frame
        std::function<bool()> holds;
        std::function<void()> tell;
    };
    std::vector<News> news_;
};

// Tells it now, if the player watches, and whenever he comes back. It may be of another frame then: `tell`
// says how things are.
void ShowWhile(std::function<bool()> holds, std::function<void()> tell);
// The same for what lasts so many frames: `tell` takes those that are left.
void ShowFor(int32_t frames, std::function<void(int32_t left)> tell);

}  // namespace game
