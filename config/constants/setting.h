#pragma once

#include <string>
#include <string_view>

#include "base/published.h"

namespace game {

// A text that the main thread sets while the client runs and that any thread reads.
class TextSetting {
  public:
    TextSetting(std::string_view text = {}) : text_(std::string(text)) {}
    TextSetting& operator=(std::string_view text) {
        text_.Set(std::string(text));
        return *this;
    }
    operator std::string() const { return Get(); }
    std::string Get() const { return *text_.Get(); }
    bool Empty() const { return text_.Get()->empty(); }

  private:
    tolvi::Published<std::string> text_;
};

}  // namespace game
