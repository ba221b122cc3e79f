#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct InitVO;

// Does on the hud what the steps of tutorials and guides ask for, or sends it to the battle as the player's
// own command. Whatever it has hidden or closed comes back when the tutorial is over.
class LessonHooks : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

  private:
    void OnTutorialSetLeftButton(int32_t page);
    void OnTutorialIsTouch(const std::string& path, bool can);
    void OnTutorialGobActive(const std::string& path, bool is_active);
    void OnTutorialShowShopUI(const std::string& id);
    void OnTutorialShowWave(int32_t wave);
    void InitUI(const std::string& id);
    void GuideMakeHero(const std::string& id);
    void GuideMakeHykes(const std::string& id);
    void GuideAddTaskHero(const std::string& id);
    void Undo();

    // What the tutorial has changed, with its state before.
    std::vector<std::pair<engine::Ref<SceneObject>, bool>> shown_;
    std::vector<std::pair<engine::Ref<Button>, bool>> touchable_;
};

}  // namespace game
