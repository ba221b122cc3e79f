#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <cstdlib>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/render/gl.h"
#include "engine/render/host.h"

namespace engine {

namespace {

[[noreturn]] void FailOffscreen(std::string_view step) {
    Throw(ErrorKind::NotSupported,
          Concat("drawing without a display: ", step, " failed, EGL error ", eglGetError()));
}

EGLDisplay OpenDisplay() {
    // The same pictures on every machine: with Mesa's software driver, whatever card there is.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    const auto get_display =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!get_display) FailOffscreen("looking for platforms");
    const EGLDisplay display = get_display(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!eglInitialize(display, nullptr, nullptr)) FailOffscreen("starting the driver");
    if (!eglBindAPI(EGL_OPENGL_API)) FailOffscreen("asking for OpenGL");
    return display;
}

class OffscreenHost final : public Host {
  public:
    OffscreenHost(int width, int height) {
        static const EGLDisplay shared_display = OpenDisplay();
        display_ = shared_display;
        static constexpr EGLint wishes[] = {EGL_CONTEXT_MAJOR_VERSION,
                                            4,
                                            EGL_CONTEXT_MINOR_VERSION,
                                            3,
                                            EGL_CONTEXT_OPENGL_PROFILE_MASK,
                                            EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT,
                                            EGL_NONE};
        context_ = eglCreateContext(display_, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wishes);
        if (!context_) FailOffscreen("making an OpenGL 4.3 context");
        UseContext();
        Resize(width, height);
    }

    ~OffscreenHost() override {
        DropPicture();
        if (eglGetCurrentContext() == context_) {
            eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        }
        eglDestroyContext(display_, context_);
    }

    Input TakeInput() override { return {}; }
    // As a window does: the frame before has to be done, or the driver collects what nobody waits for.
    void Show() override {
        const GLsync shown = std::exchange(shown_, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
        glFlush();
        if (!shown) return;
        glClientWaitSync(shown, 0, GL_TIMEOUT_IGNORED);
        glDeleteSync(shown);
    }
    void StartTyping(const Rect&) override {}
    void StopTyping() override {}
    std::string ClipboardText() const override { return clipboard_; }
    void SetClipboardText(const std::string& text) override { clipboard_ = text; }

  private:
    void UseContext() override {
        if (eglGetCurrentContext() == context_) return;
        if (!eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_))
            FailOffscreen("using the context");
    }

    EGLDisplay display_ = EGL_NO_DISPLAY;
    EGLContext context_ = EGL_NO_CONTEXT;
    GLsync shown_ = nullptr;  // behind the last frame; goes with the context
    std::string clipboard_;
};

}  // namespace

std::unique_ptr<Host> Host::MakeOffscreen(int width, int height) {
    return std::make_unique<OffscreenHost>(width, height);
}

}  // namespace engine
