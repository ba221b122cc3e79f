#pragma once

#include <cstdint>
#include <string>

#include "engine/video/video_player.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Plays a film, or shows a still if there is none or it can't be played.
class PlayHeroVideo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // "empty" is none.
    void PlayHeroPreviewVideo(const std::string& hero_preview_video);
    void SetData(int32_t skin);
    void Clear();
    void Replay() { Player().Play(); }
    void Rewind() { Player().Rewind(); }

    Callback<void()> ended;

    Widget<SceneObject> video_player;
    Widget<SceneObject> default_obj;
    Widget<SceneObject> loading_ui;

  private:
    engine::VideoPlayer& Player() { return video_player->GetOrAdd<engine::VideoPlayer>(); }
    void ShowStill();
    void ShowFilm();
    void End() {
        if (ended) ended();
    }
};

using VideoItem = PlayHeroVideo;
struct HeroVideoListAdapter : ListOf<int32_t, VideoItem> {};

// The film of a skin; its painting while there is none.
class HeroVideoPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin_id, int32_t current_skin_index);
    void Close() { Object().SetActive(false); }

    int32_t current_skin_id = -1, current_skin_index = -1;

    Widget<PlayHeroVideo> videoItem;
    Widget<Button> play_button;  // once more
    Widget<Button> close_button;

  private:
    void PlayVideo();
    void EndWithVideoPlay();
};

}  // namespace game
