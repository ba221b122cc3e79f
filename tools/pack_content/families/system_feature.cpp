#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr std::string_view system_keys[] = {"system_config.system.index"};

}  // namespace

namespace content_features {
extern const ContentFeature system{.keys = system_keys};
}

}  // namespace game
