#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/runtime.h"

namespace engine {

using Story = std::vector<std::string>;

// Writes down each of its hooks as "object.hook", and does there what the test wants done.
class Recorder : public Component {
  public:
    explicit Recorder(Story& story) : story_(&story) {}

    std::map<std::string, std::function<void()>> on;

    void OnCreate() override { Note("create"); }
    void OnShow() override { Note("show"); }
    void OnStart() override { Note("start"); }
    void OnFixedStep() override { Note("fixed"); }
    void OnStep() override { Note("step"); }
    void OnLateStep() override { Note("late"); }
    void OnHide() override { Note("hide"); }
    void OnDestroy() override { Note("destroy"); }
    void OnQuit() override { Note("quit"); }

    void Note(const std::string& what) {
        story_->push_back(Object().Name() + "." + what);
        // A copy: the action may destroy this.
        if (const auto action = on[what]) action();
    }

  private:
    Story* story_;
};

// What has been written since the last call.
inline Story Take(Story& story) {
    return std::exchange(story, {});
}

}  // namespace engine
