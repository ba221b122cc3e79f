#include "engine/ui/widget.h"

#include <array>
#include <memory>
#include <unordered_map>

namespace engine {

Component& AbsentWidget(const ComponentType& type) {
    // Several live at once, because one call may stand in the arguments of another.
    struct Absent {
        std::array<std::unique_ptr<Component>, 16> latest;
        size_t next = 0;
    };
    static auto& absent = *new std::unordered_map<const ComponentType*, Absent>;
    auto& [latest, next] = absent[&type];
    auto& place = latest[next++ % latest.size()];
    place.reset(type.make());
    return *place;
}

}  // namespace engine
