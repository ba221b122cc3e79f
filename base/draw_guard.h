#pragma once

#include <cstdint>
#include <functional>
#include <thread>

namespace tolvi {

// Who may draw random numbers and ids in a battle. Clients compare how many were drawn, so a draw that not
// every client makes would part them: it throws instead, and changes nothing.
class DrawGuard {
  public:
    // From now on only the calling thread draws in this battle, until Release. Before and after, every thread
    // may.
    static void Claim();
    static void Release();

    // Around what only some clients do, such as showing effects: nothing may be drawn meanwhile.
    class Forbid {
      public:
        Forbid() { ++forbidden_; }
        ~Forbid() { --forbidden_; }
        Forbid(const Forbid&) = delete;
        Forbid& operator=(const Forbid&) = delete;
    };

    enum class Source { Random, Id };
    // Told of every draw in this battle, to find the first difference between two runs. Null ends it.
    using Trace = std::function<void(Source source, int64_t value)>;
    static void SetTrace(Trace trace);

    // The sources call these: before a draw, and with what came out.
    static void BeforeDraw();
    static void AfterDraw(Source source, int64_t value);

  private:
    struct Battle;
    static inline constinit thread_local int forbidden_ = 0;
};

}  // namespace tolvi
