#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>

#include "base/ordered_map.h"
#include "base/singleton.h"
#include "engine/scene/operation.h"

namespace game {

// The landscape of a battle that comes on scenes of its own: around each seat, as its player likes his map,
// and what the story adds. Nobody waits for them, and a missing one is only told in the log. Main thread
// only.
class SubScenes : public tolvi::Singleton<SubScenes> {
  public:
    // The skins of their maps, by session id. Whoever isn't there has that of the level.
    void LoadSubScene(const tolvi::OrderedMap<int32_t, int32_t>& map_skins);
    // Null when it is there already.
    std::shared_ptr<engine::Operation> Load(const std::string& name);
    // With the battle's own scene.
    void Unload();

  private:
    std::set<std::string> current_sub_scene_list_;
};

}  // namespace game
