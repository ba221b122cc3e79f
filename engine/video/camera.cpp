#include "engine/video/camera.h"

#include <cerrno>
#include <cstdint>
#include <fcntl.h>
#include <libv4l2.h>
#include <linux/videodev2.h>
#include <poll.h>
#include <string>
#include <system_error>
#include <utility>
#include <vector>

#include "engine/core/crash.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// A camera as the system has it. The library turns whatever it sends into plain pixels.
class CameraDevice {
  public:
    CameraDevice() {
        constexpr int most = 64;
        for (int number = 0; number < most && device_ < 0; ++number) {
            device_ = v4l2_open(Concat("/dev/video", number).c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
            if (device_ >= 0 && !Sees()) v4l2_close(std::exchange(device_, -1));
        }
    }
    ~CameraDevice() {
        if (device_ >= 0) v4l2_close(device_);
    }
    CameraDevice(const CameraDevice&) = delete;

    bool IsThere() const { return device_ >= 0; }

    // Codes are small, so it asks for large pictures. The device may have others.
    bool Start() {
        v4l2_format wanted{};
        wanted.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
        wanted.fmt.pix.width = 1280;
        wanted.fmt.pix.height = 720;
        wanted.fmt.pix.pixelformat = V4L2_PIX_FMT_RGB24;
        if (v4l2_ioctl(device_, VIDIOC_S_FMT, &wanted) != 0) return false;
        const v4l2_pix_format& given = wanted.fmt.pix;
        if (given.pixelformat != V4L2_PIX_FMT_RGB24 || given.bytesperline < given.width * 3) return false;
        width_ = static_cast<int>(given.width);
        height_ = static_cast<int>(given.height);
        row_ = given.bytesperline;
        bytes_.resize(row_ * given.height);
        return !bytes_.empty();
    }

    // Waits for a moment, and sets `seen` when a picture has come. False when none will.
    bool Next(std::shared_ptr<const Image>& seen) {
        constexpr int moment = 20;  // ms
        const auto size = v4l2_read(device_, bytes_.data(), bytes_.size());
        if (size < 0) {
            if (errno != EAGAIN && errno != EINTR) return false;
            pollfd next{device_, POLLIN, 0};
            poll(&next, 1, moment);
        }
        if (size < 0 || static_cast<size_t>(size) < bytes_.size()) return true;
        auto picture = std::make_shared<Image>(width_, height_);
        for (int y = 0; y < height_; ++y) {
            const uint8_t* from = &bytes_[row_ * static_cast<size_t>(height_ - 1 - y)];
            for (int x = 0; x < width_; ++x, from += 3) picture->At(x, y) = {from[0], from[1], from[2]};
        }
        seen = std::move(picture);
        return true;
    }

  private:
    // Many cameras have a second device, which only knows facts about the pictures.
    bool Sees() const {
        v4l2_capability able{};
        if (v4l2_ioctl(device_, VIDIOC_QUERYCAP, &able) != 0) return false;
        const bool has_own = (able.capabilities & V4L2_CAP_DEVICE_CAPS) != 0;
        return ((has_own ? able.device_caps : able.capabilities) & V4L2_CAP_VIDEO_CAPTURE) != 0;
    }

    int device_ = -1;
    int width_ = 0, height_ = 0;
    size_t row_ = 0;  // bytes
    std::vector<uint8_t> bytes_;
};

}  // namespace

bool Camera::IsThere() {
    return CameraDevice().IsThere();
}

Camera::Camera(std::shared_ptr<const Image> stand_in) : latest_(std::move(stand_in)) {
    if (!latest_) thread_ = std::thread([this] { See(); });
}

Camera::~Camera() {
    is_over_ = true;
    if (thread_.joinable()) thread_.join();
}

std::shared_ptr<const Image> Camera::Take() {
    const std::lock_guard lock(mutex_);
    return thread_.joinable() ? std::exchange(latest_, nullptr) : latest_;
}

void Camera::See() {
    BeginThread("camera");
    CameraDevice device;
    bool works = device.IsThere() && device.Start();
    while (!is_over_ && works) {
        std::shared_ptr<const Image> seen;
        works = device.Next(seen);
        const std::lock_guard lock(mutex_);
        if (seen) latest_ = std::move(seen);
    }
    if (works) return;
    LogWarning("The camera sees nothing: ", std::generic_category().message(errno));
    has_ended_ = true;
}

}  // namespace engine
