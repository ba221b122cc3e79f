#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference references[] = {
    {"StoneStoryCollectionsVO.collection_name", "string"},
    {"StoneStoryCollectionsVO.collection_desc", "string"},
};

}  // namespace

namespace content_features {
extern const ContentFeature stories{.references = references};
}

}  // namespace game
