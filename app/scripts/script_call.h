#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

#include "app/scripts/script_events.h"
#include "base/serialization/record_fields.h"

namespace game {

// A value on its way to the scripts, of any type that a record may have.
struct ScriptValue {
    const tolvi::ValueType* type;
    const void* place;
};
// Where an answer belongs; without a type nobody wants it.
struct ScriptAnswer {
    const tolvi::ValueType* type = nullptr;
    void* place = nullptr;
};

// Whoever runs the downloaded scripts. Main thread only.
class ScriptLayer {
  public:
    virtual ~ScriptLayer() = default;
    // Whether they have this screen, or this method for the game. All others are as if there were no scripts.
    virtual bool Serves(std::string_view name) const = 0;
    // Calls a static method. One that they lack does nothing, and the answer stays as it is. False when it
    // has failed.
    virtual bool Invoke(std::string_view type, std::string_view method,
                        std::span<const ScriptValue> arguments, ScriptAnswer answer) = 0;
};

// Null as long as there are none.
ScriptLayer* Scripts();
// Whether there are scripts with this screen or method: "GAME_STATE_ACTIVITY", "OpenSeason", or "4" for the
// screen of that number (YVK_OPEN_UI).
inline bool Serves(std::string_view name) {
    const ScriptLayer* const scripts = Scripts();
    return scripts && scripts->Serves(name);
}

// A method of the scripts, by its name there. Without scripts nothing happens.
template <class... Arguments>
class ScriptCall {
  public:
    constexpr explicit ScriptCall(std::string_view method, std::string_view type = "YVK.YVKGameBridge")
        : method_(method), type_(type) {}

    void operator()(const Arguments&... arguments) const { Ask({}, arguments...); }
    // False when it has failed.
    bool Try(const Arguments&... arguments) const { return Ask({}, arguments...); }
    bool IsThere() const { return Serves(method_); }

  protected:
    bool Ask(ScriptAnswer answer, const Arguments&... arguments) const {
        ScriptLayer* const scripts = Scripts();
        if (!scripts) return true;
        const ScriptValue given[] = {{&tolvi::value_type<Arguments>, &arguments}..., {}};
        return scripts->Invoke(type_, method_, std::span(given).first(sizeof...(Arguments)), answer);
    }

  private:
    std::string_view method_, type_;
};

// One that opens a page of theirs. Without it a plain one opens, whose title has this key.
template <class... Arguments>
class ScriptPageCall : private ScriptCall<Arguments...> {
  public:
    constexpr ScriptPageCall(std::string_view method, std::string_view title)
        : ScriptCall<Arguments...>(method), title_(title) {}

    void operator()(const Arguments&... arguments) const {
        if (!this->IsThere()) return EVENT_DEFINE::OPEN_PLAIN_PAGE.Raise(std::string(title_));
        this->Ask({}, arguments...);
    }

  private:
    std::string_view title_;
};

// One that answers yes or no.
template <class... Arguments>
class ScriptQuestion : private ScriptCall<Arguments...> {
  public:
    constexpr ScriptQuestion(std::string_view method, bool without_scripts)
        : ScriptCall<Arguments...>(method), without_scripts_(without_scripts) {}

    bool operator()(const Arguments&... arguments) const {
        bool answer = without_scripts_;
        this->Ask({&tolvi::value_type<bool>, &answer}, arguments...);
        return answer;
    }

  private:
    bool without_scripts_;
};

}  // namespace game
