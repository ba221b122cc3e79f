#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/published.h"
#include "base/singleton.h"
#include "base/storage/manifest_data.h"
#include "config/records/maps.h"
#include "engine/math/fixed_vector.h"

namespace game {

// The ways between the cities of the guild war. The file is fetched at start, and read when the war is
// entered.
class AllianceWarMapConfigManager : public tolvi::Singleton<AllianceWarMapConfigManager>,
                                    public tolvi::ManifestFile {
  public:
    void LoadBytesDataFromURL(const std::string& url, InitFinishCallBack init_finish_callback = {}) override;
    void InitMapData();
    void Clear() { paths_.Set(nullptr); }
    bool HasData() const { return *paths_.Get() != nullptr; }

    // Where somebody is who has gone this part, from 0 to 1, of the way between two cities. Nothing without a
    // way.
    std::optional<engine::FixedVec3> GetCityPos(int32_t from_id, int32_t to_id, float percent) const;
    // Every point of a route through these cities; legs without a way are left out.
    std::vector<engine::FixedVec3> GetCityPaths(std::span<const int32_t> ids) const;

  protected:
    void Load(tolvi::ByteBuf& file) override;

  private:
    using Paths = std::shared_ptr<const AllianceWarMapDataConfigVO>;

    // Its points run from the city with the smaller id.
    static const PathPointConfig* GetCityPath(const Paths& paths, int32_t from_id, int32_t to_id);

    tolvi::Published<std::string> download_url_;
    tolvi::Published<Paths> paths_;
};

}  // namespace game
