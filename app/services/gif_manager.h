#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "base/storage/downloaded_data.h"
#include "engine/core/callback.h"
#include "engine/render/gif.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace game {

// Pictures that move, such as those in a chat: each address is fetched and unpacked once, and all who show it
// show the same moment. Main thread only.
class GifManager : public tolvi::Singleton<GifManager> {
  public:
    using CallBack = engine::Callback<void(const std::string& key)>;
    // As soon as it's there, which may be now. Never for one that can't be had; the next one tries again.
    void CreatTemplate(const std::string& key, const CallBack& call_back);
    // Whether somebody waits for it.
    bool Awaits(const std::string& key) const { return waiting_.contains(key); }
    // How it looks now. Null until it's there.
    engine::Ref<engine::Texture> GetTemplate(const std::string& key);

  private:
    struct Gif {
        engine::Film film;
        std::unique_ptr<engine::Texture> texture;
        const engine::Film::Frame* shown = nullptr;
    };

    void Take(const std::string& key, const tolvi::DownloadedData& data);

    std::map<std::string, Gif> gif_obj_dic_;
    std::map<std::string, std::vector<CallBack>> waiting_;  // by address
};

// Shows one on the Picture of its object.
class GifPlayer : public engine::Component {
  public:
    void Play(const std::string& url);
    void OnStep() override;

  private:
    std::string url_;
};

}  // namespace game
