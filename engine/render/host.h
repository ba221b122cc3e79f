#pragma once

#include <memory>
#include <string>

#include "engine/math/vector.h"
#include "engine/render/image.h"
#include "engine/render/input.h"

namespace engine {

struct GpuTexture;

enum class DepthBuffer { Without, With };

// Where the client is seen: in a window, or in memory only, on machines without a display. Both draw into a
// picture that stays from frame to frame. The OpenGL context belongs to the thread that made it, the main
// thread.
class Host {
  public:
    // Opening a host throws when there is no display or no driver.
    static std::unique_ptr<Host> OpenWindow(const std::string& title, int width, int height);
    static std::unique_ptr<Host> MakeOffscreen(int width, int height);

    virtual ~Host();
    Host(const Host&) = delete;

    // Of the picture, in pixels. A window can change its size from frame to frame.
    int Width() const;
    int Height() const;

    // What has happened since the last call.
    virtual Input TakeInput() = 0;

    // From here on drawing goes into the picture, with the host's own context.
    void BeginFrame(DepthBuffer depth = DepthBuffer::Without);
    // Shows the picture, and waits for the screen where there is one.
    virtual void Show() = 0;
    Image Capture();

    // While on, keys arrive as text. An input method shows its choices beside this place.
    virtual void StartTyping(const Rect& place) = 0;
    virtual void StopTyping() = 0;
    virtual std::string ClipboardText() const = 0;
    virtual void SetClipboardText(const std::string& text) = 0;

  protected:
    Host();
    virtual void UseContext() = 0;
    // Needs the context. What was drawn is gone.
    void Resize(int width, int height);
    // Before the context goes.
    void DropPicture();
    unsigned PictureFramebuffer();

  private:
    std::unique_ptr<GpuTexture> picture_;
};

}  // namespace engine
