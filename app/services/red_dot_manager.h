#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/ordered_map.h"
#include "base/singleton.h"
#include "config/constants/red_dot_type.h"
#include "engine/core/ref.h"
#include "engine/math/vector.h"
#include "net/messages/account_records.h"

namespace engine {
class SceneObject;
}

namespace game {

namespace EVENT_DEFINE {
EVENT(UPDATE_REDDOT)
}

// Knows where something new waits for the player, and marks it with a red dot. The server tells two kinds:
// those that stay until it says otherwise, and those that end with a look. Some have parts of their own, by a
// sub id. Main thread only.
//
//     RedDotManager::Instance().Register(RedDotType::MAIL, mail_button->Object());
class RedDotManager : public tolvi::Singleton<RedDotManager> {
  public:
    // From now on the element has a dot whenever there is something. The first registration counts. The
    // offset is from its upper right corner, in points.
    void Register(RedDotType id, engine::SceneObject& element, engine::Vec2 offset = {}) {
        Register(static_cast<int32_t>(id), element, offset);
    }
    void Register(int32_t id, engine::SceneObject& element, engine::Vec2 offset = {});
    void RegisterSub(int32_t id, int32_t sub_id, engine::SceneObject& element, engine::Vec2 offset = {});
    // For those who ask by themselves, again at each "UPDATE_REDDOT".
    static void ShowRedDot(engine::SceneObject& element, bool show, engine::Vec2 offset = {});

    bool CheckRedDot(int32_t id) const { return IsRed(id, {}); }
    // For rows: .has_news = RedDotManager::HasDot<RedDotType::MAIL>
    template <RedDotType id>
    static bool HasDot() {
        return Instance().CheckRedDot(static_cast<int32_t>(id));
    }
    bool CheckRedDotBySubId(int32_t id, int32_t sub_id) const { return IsRed(id, sub_id); }
    // Whether any of the ids from type * 10000 is red.
    bool CheckRedDotByType(int32_t type) const;
    std::vector<int32_t> GetRedDotBySubIdList(int32_t id) const;

    // What the client finds out by itself is red as well, until it says otherwise.
    void Mark(RedDotType id, bool is_red);
    // The player has looked.
    void VisitNode(int32_t id);
    bool IsVisited(int32_t id) const;

    // Pets: a free draw, and what has come while nobody looked.
    static bool IsHaveFreeDrawCount();
    static bool IsHasNewPetItemReddot();
    static bool IsHasNewPetSkinReddot();
    static void SetHasNewPetItemReddot(bool is_new);
    static void SetHasNewPetSkinReddot(bool is_new);

    // What the server tells; the rest stays as it is.
    void Update(const S2C_GetRedDotInfo& info);
    // Looks at all elements again.
    void UpdateShowInfo();
    // The same for rows: When<EVENT_DEFINE::REFRESH_FIRST_EXCHARGE, RedDotManager::LookAgain>()
    static void LookAgain() { Instance().UpdateShowInfo(); }
    void OnLevelUp() { UpdateShowInfo(); }  // opens functions

    // With another player: forgets what the server told, then reads what that one has seen.
    void Clear();
    void Init();

  private:
    using SubId = std::optional<int32_t>;
    struct Node {
        engine::Ref<engine::SceneObject> element;
        int32_t id;
        SubId sub_id;
        engine::Vec2 offset;
    };
    using Dots = tolvi::OrderedMap<int32_t, S2C_RedDotSpecific>;

    void Register(const Node& node);
    bool IsRed(int32_t id, SubId sub_id) const;

    Dots operate_reddot_map_;
    Dots visit_reddot_map_;
    std::vector<int32_t> visited_;
    std::vector<int32_t> marked_;  // by the client
    std::vector<Node> nodes_;
};

}  // namespace game
