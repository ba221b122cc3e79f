/*
 * Tells the packer how stories hang together: levels name steps, steps name conditions, tips and
 * collections name texts. The des of a tip must be there; the other fields may be absent.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

constexpr Reference story_references[] = {
    {"StoryDialogueLevelVO.steps", "storydialogue_config.step"},
    {"StoryDialogueStepVO.conditions", "storydialogue_config.condition"},
    {"StoryDialogueTipsVO.name_left", "string"},
    {"StoryDialogueTipsVO.name_right", "string"},
    {"StoryDialogueTipsVO.des", "string", Field::Needed},
    {"StoneStoryCollectionsVO.collection_name", "string"},
    {"StoneStoryCollectionsVO.collection_desc", "string"},
};

}  // namespace

namespace content_features {
extern const ContentFeature stories{.references = story_references};
}

}  // namespace game
