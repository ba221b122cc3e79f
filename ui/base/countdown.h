#pragma once

#include <cstdint>
#include <string>

#include "engine/core/callback.h"
#include "engine/ui/control.h"
#include "ui/base/add_on.h"

namespace game {

// Makes a text count. It's seen while there is something to count, and hides when that has ended.
//
//     Countdown::On(time_text)->ended = Bind<&MatchUI::Close>(this);
//     Countdown::On(time_text)->Until(match.end_time);
//
// It rests while it's hidden with its screen. What has ended meanwhile ends when it's seen again.
class Countdown final : public AddOn<Countdown> {
  public:
    Countdown() = default;
    Countdown(const Countdown& other) : AddOn(other) {}

    // Down to a time of the server, in ms since 1970. The share is that of all the seconds there were;
    // without them, of those that are left now.
    void Until(int64_t server_ms, double of_seconds = 0);
    void For(double seconds);
    // Counts up from a time of the server: how long somebody has been waiting.
    void Since(int64_t server_ms);
    // Ends the counting without calling `ended`.
    void Stop();

    // How the seconds read; "01:05" if nothing else is said.
    engine::Callback<std::string(int64_t seconds)> text;
    engine::Widget<engine::ProgressBar> share;  // full at the beginning, empty at the end
    engine::Callback<void()> ended;             // once for each Until and For, in a later part of the frame

    void OnStep() override;

  private:
    enum class Way { None, Down, Up };

    void Start(Way way, double seconds, double of_seconds = 0);
    double Passed() const;
    void Draw(double seconds);

    Way way_ = Way::None;
    double from_ = 0;           // seconds, when it began
    double whole_ = 0;          // for the share
    double began_ = 0;          // by the clock of the frames,
    int64_t server_began_ = 0;  // and by that of the server
    int64_t shown_ = -1;
};

}  // namespace game
