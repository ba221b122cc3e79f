#pragma once

#include <any>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

// Whoever runs the downloaded scripts. Main thread only.
class ScriptLayer {
  public:
    virtual ~ScriptLayer() = default;
    // Calls a static method, which may answer something.
    virtual std::any Invoke(std::string_view type, std::string_view method,
                            const std::vector<std::any>& arguments) = 0;
};

// A method of the scripts, by its name there. Without scripts nothing happens.
template <class... Arguments>
class ScriptCall {
  public:
    constexpr explicit ScriptCall(std::string_view method, std::string_view type = "YVK.YVKGameBridge")
        : method_(method), type_(type) {}

    void operator()(Arguments... arguments) const { Ask(std::move(arguments)...); }

  protected:
    // Empty without scripts.
    std::any Ask(Arguments... arguments) const;

  private:
    std::string_view method_, type_;
};

// One that answers yes or no.
template <class... Arguments>
class ScriptQuestion : private ScriptCall<Arguments...> {
  public:
    constexpr ScriptQuestion(std::string_view method, bool without_scripts)
        : ScriptCall<Arguments...>(method), without_scripts_(without_scripts) {}

    bool operator()(Arguments... arguments) const {
        const std::any answer = this->Ask(std::move(arguments)...);
        const bool* said = std::any_cast<bool>(&answer);
        return said ? *said : without_scripts_;
    }

  private:
    bool without_scripts_;
};

// Null as long as there are none.
ScriptLayer* Scripts();

template <class... Arguments>
std::any ScriptCall<Arguments...>::Ask(Arguments... arguments) const {
    ScriptLayer* scripts = Scripts();
    return scripts ? scripts->Invoke(type_, method_, {std::any(std::move(arguments))...}) : std::any();
}

}  // namespace game
