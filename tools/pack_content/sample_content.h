#pragma once

#include <optional>
#include <string>

#include "tools/pack_content/pack_content.h"

namespace game {

// What content/ packs to, for tests: as the target `content` has packed it. If a source has changed since,
// this packs them itself, at the first call; it throws when they are wrong.
//
//     SkillConfigManager::Instance().Read(SampleContent().Resource("skill_config.bytes"));
//     WriteFiles(SampleContent().files, folder.Path());  // all that the content host serves
const PackedContent& SampleContent();

// Where its sources are, and the assets: for engine::SetPackagedFolder.
std::string ContentFolder();

// What the sources were packed to, in a folder with a "FOLDER.stamp" of that time beside it. Nothing if a
// source has come, changed or gone since.
std::optional<PackedContent> ReadPacked(const std::string& sources, const std::string& folder);

}  // namespace game
