/*
 * Turns a folder of script sources into the files to publish, together with a signed list of them.
 * The version and the code are checked first. Mistakes go to problems, yet the files are still
 * built and signed, so the caller has to look there before using them.
 */
#include "tools/pack_content/signed_scripts.h"

#include <cstdint>

#include "base/signed_list.h"
#include "engine/core/text.h"
#include "engine/script/sandbox.h"

namespace game {

std::map<std::string, engine::Bytes> SignScripts(std::map<std::string, engine::Bytes> sources,
                                                 std::string_view folder, Problems& problems) {
    constexpr const char* code_source = "yvk_code.lua";
    constexpr const char* version_source = "version.txt";
    constexpr const char* code = "yvk_code.bytes";

    int32_t version = 0;
    if (!engine::ParseNumber(engine::AsText(sources[version_source]), version))
        problems.Add({version_source}, "", engine::Concat("must be a number, in ", folder));
    const std::string mistake =
        engine::Sandbox::FindMistake(engine::AsText(sources[code_source]), code_source);
    if (!mistake.empty()) problems.Add({folder}, "", mistake);

    std::map<std::string, engine::Bytes> files;
    tolvi::SignedList::Files listed;
    for (auto& [name, content] : sources) {
        if (name == version_source) continue;
        const bool is_code = name == code_source;
        engine::Bytes& file = files[is_code ? code : "activity/" + name];
        file = std::move(content);
        // Listed without the folder: "a.txt" is published as "activity/a.txt" but listed as
        // "a.txt". Taken from file, as content has been moved away by now.
        listed[is_code ? code : name] = file;
    }
    const std::string list = tolvi::SignedList::Sign(SCRIPT_SIGNING_KEY, version, listed);
    files["activity/yvk_code.sig"] = {list.begin(), list.end()};
    return files;
}

}  // namespace game
