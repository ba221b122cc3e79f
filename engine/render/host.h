#pragma once

#include <memory>
#include <string>

#include "engine/math/vector.h"
#include "engine/render/image.h"
#include "engine/render/input.h"

namespace engine {

// Where the client is seen: a window, or a picture in memory on machines without a display. Its OpenGL context
// belongs to the thread that made it, the main thread.
class Host {
  public:
    virtual ~Host() = default;

    // Throws when there is no display or no driver.
    static std::unique_ptr<Host> OpenWindow(const std::string& title, int width, int height);
    static std::unique_ptr<Host> MakeOffscreen(int width, int height);

    // In pixels. A window can change its size from frame to frame.
    virtual int Width() const = 0;
    virtual int Height() const = 0;

    // What has happened since the last call.
    virtual Input TakeInput() = 0;

    // Binds what drawing goes into.
    virtual void BeginFrame() = 0;
    // Shows what was drawn. In a window it waits for the screen, so that frames come at its rate.
    virtual void EndFrame() = 0;
    // What has been drawn since BeginFrame.
    Image Capture() const;

    // While on, typing arrives as text. An input method shows its choices at this place.
    virtual void StartTyping(const Rect& place) = 0;
    virtual void StopTyping() = 0;
    virtual std::string ClipboardText() const = 0;
    virtual void SetClipboardText(const std::string& text) = 0;
};

}  // namespace engine
