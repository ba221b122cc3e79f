#include "engine/scene/scene.h"

#include <algorithm>
#include <vector>

namespace engine {

SceneObject* Scene::Find(std::string_view root_name) const {
    const auto roots = Roots();
    const auto found = std::find_if(roots.begin(), roots.end(),
                                    [&](const SceneObject* root) { return root->Name() == root_name; });
    return found == roots.end() ? nullptr : *found;
}

void Scene::SetShown(bool shown) {
    shown_ = shown;
    // A copy: hooks may move roots elsewhere. Destroyed ones keep their memory until the frame ends.
    std::vector<SceneObject*> roots(Roots().begin(), Roots().end());
    if (!shown) std::reverse(roots.begin(), roots.end());
    for (SceneObject* root : roots) root->Refresh();
}

}  // namespace engine
