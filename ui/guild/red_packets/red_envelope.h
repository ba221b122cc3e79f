#pragma once

#include <cstdint>
#include <string>

#include "config/constants/red_packet.h"
#include "engine/ui/graphic.h"

namespace game {

// The paper of a red packet, in the colours of its kind. When it's open, its flap stands up behind it.
class RedEnvelope final : public engine::Graphic {
  public:
    RedEnvelope() { SetBlocksTouches(false); }

    void SetKind(int32_t package);
    void SetOpen(bool is_open);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t package_ = 1;
    bool is_open_ = false;
};

// Coins and jade that fly out of a red packet, in the middle of a bright light.
class ShareBurst final : public engine::Graphic {
  public:
    ShareBurst() { SetBlocksTouches(false); }

    void Play();

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float Seconds() const { return seconds_; }
    void SetSeconds(float seconds);

    static constexpr float length = 1.4f;
    float seconds_ = length;  // since it has begun
};

// Texts about red packets, from the tables.
struct RedPacketTexts {
    // How much jade is in this kind of red packet; empty for an unknown kind.
    static std::string Jade(int32_t package);
    // One of the lines of this kind, at random; empty when there is none.
    static std::string GetDialogue(REDPACK_DIALOGUE_TYPE type);
};

}  // namespace game
