#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/resources.h"

namespace game {

struct LoadingIndex {
    RowIndex<std::string, DownloadExpandVO> download_dict;  // by label

    void InitData(const LoadingConfigVO& table) {
        download_dict = LastBy(table.download, &DownloadExpandVO::label);
    }
};

// What loading screens show, and what can be downloaded beside the game.
class LoadingConfigManager : public tolvi::ManifestData<LoadingConfigManager, LoadingConfigVO, LoadingIndex> {
  public:
    const tolvi::Rows<LoadingShowVO>& GetLoadingConfigList() const { return Data().loading_show; }
    const std::vector<std::string>& GetLoginLoadingConfigList() const { return Data().login_loading_show; }
    const tolvi::Rows<DownloadExpandVO>& GetDownloadConfigList() const { return Data().download; }
    const tolvi::Rows<DependentPrefabVO>& GetDependentPrefabConfigList() const {
        return Data().dependent_prefab;
    }
    // Null for an unknown label.
    const DownloadExpandVO* GetIsDownload(std::string_view label) const {
        return Find(Lookup().download_dict, label);
    }
    const std::string& GetDownloadName(std::string_view label) const {
        return FieldOf(GetIsDownload(label), &DownloadExpandVO::name);
    }
};

class DevicesConfigManager : public tolvi::ManifestData<DevicesConfigManager, DevicesConfigVO> {
  public:
    // 0 for an unknown device.
    int32_t GetIosPoint(std::string_view identifier) const {
        return FieldOf(Data().ios.Find(identifier), &DevicesDataVO::point);
    }
};

// The models that battles load before they start.
class EcsPrefabConfigManager : public tolvi::ManifestData<EcsPrefabConfigManager, EcsPrefabConfigVO> {
  public:
    const tolvi::Rows<PrefabVO>& GetAllPrefabs() const { return Data().prefabs; }
};

// No file of the content is read into these two.
class DownLoadConfigManager : public tolvi::ManifestData<DownLoadConfigManager, DownLoadConfigVO> {
  public:
    const tolvi::RowMap<std::string, CommonVO>& GetDownLoadData() const { return Data().common; }
    // Null when there is none.
    const CommonVO* GetCommonVOByID(std::string_view id) const { return Data().common.Find(id); }
};
// Packages to be fetched ahead.
class PreDownloadConfigManager : public tolvi::ManifestData<PreDownloadConfigManager, PreDownloadConfigVO> {
  public:
    const tolvi::Rows<PreDownLoadZipVo>& GetDownloadZipList() const { return Data().zips; }
};

struct SoundIndex {
    tolvi::OrderedMap<std::string, int32_t> soundIDToKey;

    void InitData(const SoundConfigVO& table) {
        for (const SoundVO& sound : table.sound_list) {
            soundIDToKey[sound.id] = sound.index;
        }
    }
};

class SoundConfigManager : public tolvi::ManifestData<SoundConfigManager, SoundConfigVO, SoundIndex> {
  public:
    // Null when there is no such sound. An index is one of SOUND_DEFINE.
    const SoundVO* GetSoundVO(int32_t index) const { return RowAt(Data().sound_list, index); }
    const SoundVO* GetSoundVO(std::string_view id) const { return GetSoundVO(SoundKeyToIndex(id)); }
    // -1 for an unknown one.
    int32_t SoundKeyToIndex(std::string_view id) const {
        const int32_t* index = Lookup().soundIDToKey.Find(id);
        return index ? *index : -1;
    }
    std::vector<const SoundVO*> GetCacheSounds(int32_t cache_key) const {
        return AllWhere(Data().sound_list, &SoundVO::cache_key, cache_key);
    }
    // Null when there is no such channel.
    const ChannelSettingVO* GetChannelSetting(int32_t channel_id) const {
        return Data().channel_dict.Find(channel_id);
    }
    const tolvi::RowMap<int32_t, ChannelSettingVO>& GetAllChannelSetting() const {
        return Data().channel_dict;
    }
};

}  // namespace game
