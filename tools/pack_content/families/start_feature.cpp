/*
 * Tells the packer about loading screens, downloads, sounds and the functions that open with time,
 * and which art goes with them.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference start_references[] = {
    {"PlayerUserExpConfigVO.open_name", "string"}, {"PlayerUserExpConfigVO.channel_open_name", "string"},
    {"OpenFunctionVO.function_tips", "string"},    {"LoadingShowVO.index", "hero_config.skin_list.skin_id"},
    {"DownloadExpandVO.assets", "bundles"},        {"LoadingShowVO.loading_title", "string"},
    {"LoadingShowVO.loading_desc", "string"},      {"SoundVO.sound_name", "assets"},
};

// The rows of both lists are found by these fields and not by their places.
constexpr std::string_view start_keys[] = {"loading.loading_show.index", "loading.download.label"};

constexpr ArtKind start_art[] = {
    {"backdrop", "backdrops", "backdrop/*", ArtKind::Part::Whole},
    {"avatar", "heads", "avatar/*", ArtKind::Part::Head},
    {"sound", "sounds", "sound/*", ArtKind::Part::Whole},
    {"music", "music", "sound/*", ArtKind::Part::Whole},
};

}  // namespace

namespace content_features {
extern const ContentFeature start{.references = start_references, .keys = start_keys, .art = start_art};
}

}  // namespace game
