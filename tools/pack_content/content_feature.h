#pragma once

#include <span>
#include <string_view>

namespace game {

// A field whose values name something: "SkinDataVO.skill_id", wherever that record stands, or "*.map_key" in
// all records that have no row of their own. Of a map its keys do. What it names is
//   "hero_config.hero"               a key of that map, or a place in that list
//   "hero_config.skin_list.skin_id"  a value of that field in one of the rows
//   "map/*.paths"                    the same, in the file that names it
//   "item.item or gve_pet_config.pet"  one of these
//   "map/camera*"                    the file of that name
//   "string"                         a text
//   "bundles"                        an asset in a bundle
//   ""                               nothing: it only has to be there
struct Reference {
    enum class Field { Optional, Needed };

    std::string_view field;
    std::string_view to;
    Field presence = Field::Optional;
};

// What becomes of a file that the art table names: "hero/*/icon", where "*" is the key of its row. Several
// rows may have the same kind.
struct ArtKind {
    enum class Part {
        Whole,   // as it is
        Head,    // cut out, in the size of icons
        Inside,  // of an icon, without its painted frame
    };
    std::string_view kind, bundle, address;
    Part part;
};

// What the packer has to know of the tables of a family. It stands in a file whose name ends with
// "_feature.cpp" and is named after that file; the build finds it.
//
//     // tools/pack_content/families/mail_feature.cpp
//     namespace content_features {
//     extern const ContentFeature mail{.references = references};
//     }
struct ContentFeature {
    std::span<const Reference> references;
    // Lists whose rows are found by one of their fields: "system_config.system.index". Several parts of a
    // table can have such rows. In all other lists places count, and they stand in one part.
    std::span<const std::string_view> keys;
    std::span<const ArtKind> art;
};

// All of them, in the order of their names.
std::span<const ContentFeature* const> ContentFeatures();

}  // namespace game
