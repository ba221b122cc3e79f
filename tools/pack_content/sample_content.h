#pragma once

#include <string>

#include "tools/pack_content/pack_content.h"

namespace game {

// What content/ packs to, for tests. Made at the first call; throws when the sources are wrong.
//
//     SkillConfigManager::Instance().Read(SampleContent().Resource("skill_config.bytes"));
//     WriteFiles(SampleContent().files, folder.Path());  // all that the content host serves
const PackedContent& SampleContent();

// Where its sources are, and the assets: for engine::SetPackagedFolder.
std::string ContentFolder();

}  // namespace game
