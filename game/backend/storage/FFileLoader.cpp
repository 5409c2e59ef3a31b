/*
 * Loads a shipped file in a background job and hands the loader itself to the completion. Each
 * `load` resets the state and calls `read`, which reads and decodes off the frame and then weighs
 * the outcome in a second callback: success, another `read` after a pause, or the final failure.
 * Data passes between the two callbacks in the shared job alone, so the background work leaves the
 * loader's own fields untouched.
 */
#include "game/backend/storage/FFileLoader.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileSystem.h"
#include <fstream>
#include <memory>
#include <sstream>

FFileLoader::FFileLoader(std::string path, std::string type, std::string resourceId)
    : _path(std::move(path)), _type(std::move(type)), _resourceId(std::move(resourceId)) {}

std::string FFileLoader::typeOf(const std::string& path) {
    return path.ends_with(".png") || path.ends_with(".jpg") ? TYPE_BITMAP : TYPE_STRING;
}

void FFileLoader::load(const Callback<FFileLoader*>& complete) {
    _complete = complete;
    _tries = 0;
    success = false;
    error.clear();
    read();
}

void FFileLoader::read() {
    ++_tries;
    struct Job {
        // The error is set from the start, so a job whose work breaks off before its last line
        // counts as failed.
        std::string bytes, error = "no memory";
        GBitmap::Pixels pixels;
    };
    auto job = std::make_shared<Job>();
    bool picture = _type == TYPE_BITMAP;
    BackgroundWork::run(
        [job, picture, path = GFileSystem::applicationDirectory + "/" + _path] {
            std::ifstream file(path, std::ios::binary);
            std::ostringstream content;
            if (file) content << file.rdbuf();
            job->bytes = std::move(content).str();
            if (picture && !job->bytes.empty()) job->pixels = GBitmap::decodePixels(job->bytes);
            job->error = job->bytes.empty() ? "bytes null or empty" : job->pixels.error;
        },
        bind([self = Ref<FFileLoader>(this), job, picture] {
            if (job->error.empty()) {
                if (picture) self->_result.bitmap = make<GBitmap>(std::move(job->pixels));
                self->_result.bytes = std::move(job->bytes);
                self->success = true;
            } else if (self->_tries < MAX_TRIES) {
                MurroError::info("FFileLoader.onError - retry", job->error);
                // The pause grows with the tries, 1 and then 2; the third failure ends in the
                // branch below.
                TimeUtils::setTimeout(bind([self] { self->read(); }), self->_tries);
                return;
            } else {
                self->error = job->error;
                MurroError::warning("FFileLoader.onError", "msg: " + job->error + " file: " + self->_path, false);
            }
            // Emptied before the call, so that a completion which calls `load` again doesn't lose
            // its new callback.
            auto complete = std::exchange(self->_complete, {});
            complete(self.get());
        }));
}
