#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

constexpr Reference tutorial_references[] = {
    {"StepMainVO.condition", "tutorial_main_config.condition"},
    {"TutorialLevelVO.steps", "tutorial_battle_config.step"},
    {"TutorialStepVO.condition", "tutorial_battle_config.condition"},
    {"GuideStepVO.conditions", "guide_config.condition"},
    {"GuideBattleTipsVO.tips", "string"},
    {"GuideSetTaskVO.tips", "string"},
    {"GuideSetTaskVO.title", "string"},
    {"TipsVO.name", "string"},
    {"TipsVO.des", "string", Field::Needed},
};

}  // namespace

namespace content_features {
extern const ContentFeature tutorials{.references = tutorial_references};
}

}  // namespace game
