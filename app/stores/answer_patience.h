#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/kept_component.h"

namespace game {

// For what works behind the scenes and waits for answers that may never come: calls back once the server has
// had the time to answer all that was sent before. Who asks for the same call again begins anew.
//
//     AnswerPatience::Instance().CallWhenOver(Bind<&PlayerActions::GiveUp>(this));
class AnswerPatience final : public engine::Component {
  public:
    static AnswerPatience& Instance() { return engine::KeptComponent<AnswerPatience>(); }

    void CallWhenOver(const engine::Callback<void()>& call);
    void Cancel(const engine::Callback<void()>& call);

    void OnStep() override;

  private:
    struct Waiting {
        engine::Callback<void()> call;
        int64_t since;  // a moment of the connection
    };
    std::vector<Waiting> waiting_;
};

}  // namespace game
