#include "app/services/gif_manager.h"

#include <utility>

#include "app/assets/passing_pictures.h"
#include "base/storage/download_manager.h"
#include "engine/scene/runtime.h"
#include "engine/ui/picture.h"

namespace game {

void GifManager::CreatTemplate(const std::string& key, const CallBack& call_back) {
    if (gif_obj_dic_.contains(key)) return call_back(key);
    std::vector<CallBack>& waiting = waiting_[key];
    waiting.push_back(call_back);
    if (waiting.size() > 1) return;
    tolvi::DownLoadManager::Instance().DownloadFiles(
        key, PassingPictures::Instance(),
        [this](const std::string& url, const tolvi::DownloadedData& data) { Take(url, data); });
}

void GifManager::Take(const std::string& key, const tolvi::DownloadedData& data) {
    const std::vector<CallBack> waiting = std::move(waiting_[key]);
    waiting_.erase(key);
    std::optional<engine::Film> film = data ? engine::DecodeGif(*data) : std::nullopt;
    if (!film) return PassingPictures::Instance().ClearCache(key);
    Gif& gif = gif_obj_dic_[key];
    gif.film = std::move(*film);
    gif.texture = std::make_unique<engine::Texture>(gif.film.frames.front().image);
    gif.shown = &gif.film.frames.front();
    for (const CallBack& call_back : waiting) call_back(key);
}

engine::Ref<engine::Texture> GifManager::GetTemplate(const std::string& key) {
    const auto found = gif_obj_dic_.find(key);
    if (found == gif_obj_dic_.end()) return {};
    Gif& gif = found->second;
    const engine::Film::Frame& now = gif.film.At(engine::Runtime::Current().Clock().real_total);
    if (std::exchange(gif.shown, &now) != &now) gif.texture->Write(0, 0, now.image);
    return engine::Ref(*gif.texture);
}

void GifPlayer::Play(const std::string& url) {
    url_ = url;
    GifManager::Instance().CreatTemplate(url, [](const std::string&) {});
    OnStep();
}

void GifPlayer::OnStep() {
    if (auto* picture = Object().Get<engine::Picture>())
        picture->SetTexture(GifManager::Instance().GetTemplate(url_));
}

}  // namespace game

INSTANCE(game::GifManager)
