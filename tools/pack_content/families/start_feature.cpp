#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference references[] = {
    {"LoadingShowVO.index", "hero_config.skin_list.skin_id"},
    {"DownloadExpandVO.assets", "bundles"},
    {"LoadingShowVO.loading_title", "string"},
    {"LoadingShowVO.loading_desc", "string"},
};

}  // namespace

namespace content_features {
extern const ContentFeature start{.references = references};
}

}  // namespace game
