#include "engine/video/webcam.h"

#include <atomic>
#include <cerrno>
#include <cstdint>
#include <fcntl.h>
#include <libv4l2.h>
#include <linux/videodev2.h>
#include <mutex>
#include <poll.h>
#include <string>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

#include "engine/core/crash.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace engine {

namespace {

constexpr int most_devices = 64;

std::string PathOf(int number) {
    return Concat("/dev/video", number);
}

// A camera as the system has it. The library turns whatever it sends into plain pixels.
class CameraDevice {
  public:
    CameraDevice() {
        for (int number = 0; number < most_devices && device_ < 0; ++number) {
            device_ = v4l2_open(PathOf(number).c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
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

struct Webcam::Work {
    std::atomic<bool> is_over = false;
    std::atomic<bool> has_ended = false;
    std::mutex mutex;
    std::shared_ptr<const Image> latest;

    void See();
};

void Webcam::Work::See() {
    BeginThread("webcam");
    static std::mutex device_mutex;  // one that was closed just now may still have it
    const std::lock_guard turn(device_mutex);
    if (is_over) return;
    CameraDevice device;
    bool works = device.IsThere() && device.Start();
    while (!is_over && works) {
        std::shared_ptr<const Image> seen;
        works = device.Next(seen);
        const std::lock_guard lock(mutex);
        if (seen) latest = std::move(seen);
    }
    if (is_over) return;
    LogWarning("The camera sees nothing: ", std::generic_category().message(errno));
    has_ended = true;
}

bool Webcam::IsThere() {
    for (int number = 0; number < most_devices; ++number) {
        if (access(PathOf(number).c_str(), R_OK | W_OK) == 0) return true;
    }
    return false;
}

Webcam::Webcam(std::shared_ptr<const Image> stand_in) : stand_in_(std::move(stand_in)) {
    if (stand_in_) return;
    work_ = std::make_shared<Work>();
    std::thread([work = work_] { work->See(); }).detach();
}

Webcam::~Webcam() {
    if (work_) work_->is_over = true;
}

std::shared_ptr<const Image> Webcam::Take() {
    if (!work_) return stand_in_;
    const std::lock_guard lock(work_->mutex);
    return std::exchange(work_->latest, nullptr);
}

bool Webcam::HasEnded() const {
    return work_ && work_->has_ended;
}

}  // namespace engine
