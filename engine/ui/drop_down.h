#pragma once

#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/ui/control.h"

namespace engine {

// Shows the chosen one of some texts; a press opens the list of all, in front of everything on the canvas.
class DropDown final : public Control {
  public:
    explicit DropDown(std::vector<std::string> options = {}) : options_(std::move(options)) {}

    Signal<int> changed;  // after each real change, whoever made it

    int Value() const { return value_; }
    // Clamped to the options.
    void SetValue(int value);
    void SetValueSilently(int value);

    const std::vector<std::string>& Options() const { return options_; }
    // The value stays, if there still is such an option; nobody is told if not.
    void SetOptions(std::vector<std::string> options);
    // Of the chosen option; empty when there is none.
    const std::string& Caption() const;

    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(list_); }

    void OnCreate() override;
    void OnHide() override;

  protected:
    void OnClick() override { Open(); }
    void Paint(const Sheet& sheet) override;

  private:
    int Allowed(int value) const;

    std::vector<std::string> options_;
    int value_ = 0;
    Ref<SceneObject> list_;
};
extern template const ComponentType& ComponentType::Of<DropDown>();

}  // namespace engine
