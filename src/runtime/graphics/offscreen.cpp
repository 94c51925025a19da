#include <epoxy/egl.h>
#include <stdlib.h>
#include <unistd.h>

#include <stdexcept>
#include <utility>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/output.h"

namespace rt {
namespace {

/// Makes the software renderer use a single thread. Runs without a window are often started in
/// parallel, and each would otherwise start one thread per core. The sanitizers also have problems
/// with threads that are still running when the program ends.
void limit_to_one_thread() {
    constexpr int kKeepExisting = 0;  // the user's own settings take precedence
    setenv("LP_NUM_THREADS", "0", kKeepExisting);
    setenv("MESA_SHADER_CACHE_DISABLE", "true", kKeepExisting);
}

/// Opens an EGL display that needs no screen, using the first method that the driver supports.
EGLDisplay find_display() {
    const auto initialise = [](EGLDisplay display) {
        return display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr);
    };
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless")) {
        const EGLDisplay display =
            eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (initialise(display)) return display;
    }
    const EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (initialise(display)) return display;
    throw std::runtime_error(
        "Drawing without a window needs EGL. On Debian, install libegl1 and libgl1-mesa-dri.");
}

class Offscreen : public Output {
  public:
    explicit Offscreen(const MachineSettings& settings)
        : display_(find_display()),
          width_(settings.width),
          height_(settings.height),
          fullscreen_(settings.fullscreen) {
        eglBindAPI(EGL_OPENGL_ES_API);
        const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0,
                                 EGL_NONE};
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        eglChooseConfig(display_, wanted, &config, 1, &count);
        if (count > 0) context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
        if (context_ == EGL_NO_CONTEXT ||
            !eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_)) {
            throw std::runtime_error("The graphics driver doesn't support OpenGL ES 3.0");
        }
        context_id_ = gl::assign_context_id();
    }

    ~Offscreen() override {
        if (gl::context_id() == context_id_) {
            eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
            gl::set_context_id(0);
        }
        // The display is not closed, because the whole process shares it.
        eglDestroyContext(display_, context_);
    }

    void make_current() override {
        // If the process ID has changed, this is the child process after a fork. It has a copy of
        // everything that was drawn, but it has to open the display again and has no current
        // context.
        const pid_t process = getpid();
        if (process != process_) {
            process_ = process;
            display_ = find_display();
            eglBindAPI(EGL_OPENGL_ES_API);
            gl::set_context_id(0);
        }
        if (gl::context_id() == context_id_) return;
        eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_);
        gl::set_context_id(context_id_);
    }

    /// Displays nothing. `glFinish` is needed because the driver would otherwise keep the buffers
    /// of every frame.
    void present(const Texture&) override { glFinish(); }
    int width() const override { return displayed_size(width_); }
    int height() const override { return displayed_size(height_); }
    void resize(int width, int height, bool fullscreen) override {
        width_ = width;
        height_ = height;
        fullscreen_ = fullscreen;
    }
    Events poll_events() override { return {}; }

  private:
    int displayed_size(int side) const {
        return fullscreen_ ? static_cast<int>(static_cast<float>(side) * full_screen_scale) : side;
    }

    pid_t process_ = getpid();
    EGLDisplay display_;
    EGLContext context_ = EGL_NO_CONTEXT;
    int context_id_ = 0;
    int width_;
    int height_;
    bool fullscreen_;
};

}  // namespace

std::unique_ptr<Output> open_offscreen(const MachineSettings& settings) {
    limit_to_one_thread();
    return std::make_unique<Offscreen>(settings);
}

}  // namespace rt
