#pragma once

#include <memory>
#include <string_view>

#include "app/battles/level_files.h"
#include "app/text/game_utils.h"
#include "app/trials/new_player_data.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/manifest_data.h"
#include "base/string_data.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/table_loaders.h"
#include "engine/io/files.h"
#include "engine/render/host.h"
#include "tools/pack_content/sample_content.h"

namespace game {

// What benchmarks draw on.
inline engine::Host& Screen() {
    static const std::unique_ptr<engine::Host> host = engine::Host::MakeOffscreen(1280, 720);
    return *host;
}

// All tables and texts of the sample content, and a new player.
inline void ReadContent() {
    const auto file = [](std::string_view name) {
        return std::make_shared<const engine::Bytes>(SampleContent().Resource(name));
    };
    engine::SetPackagedFolder(ContentFolder());
    LevelFiles() = [](std::string_view path) { return SampleContent().Resource(path); };
    tolvi::StringData::Instance().LoadDataFromBytes(file("string/string_map.json"),
                                                    file("string/string_cn.bytes"));
    GameUtils::Init();
    for (const TableLoader& table : TableLoaders()) table.manager().Read(*file(table.file));
    BecomeNewPlayer(*file("new_player.bytes"));
}

// Nobody is there to be asked for pictures.
inline void AskForNoPictures() {
    const ImageMainfestVO none;
    tolvi::ByteBuf list(none.bit_length());
    none.write(list);
    ImageMainfestConfigManager::Instance().Read(list.GetRaw());
}

}  // namespace game
