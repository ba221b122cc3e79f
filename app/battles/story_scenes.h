#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "app/handlers/listener.h"
#include "engine/core/ref.h"
#include "engine/scene/operation.h"
#include "engine/scene/routine.h"

namespace game {

// What a battle of the story has besides its fight: a dialogue, with its screen and voices, and a landscape
// that grows while it's told. Lives as long as the battle is watched.
class StoryScenes : public engine::Referable, Listener {
  public:
    explicit StoryScenes(int32_t battle_level);
    ~StoryScenes();

    void Update();

  private:
    static void PlayVoice(const std::string& command);
    void StoryLoadSubScene(const std::string& name);
    void PreLoadSubScene(int32_t exit);
    static engine::Routine Await(std::string name, std::shared_ptr<engine::Operation> scene);

    const int32_t battle_level_;
};

}  // namespace game
