#include "engine/files/BackgroundWork.h"
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace {

struct Job {
    std::function<void()> work;
    size_t number = 0;
};

/// The threads live until the process ends. Callbacks never leave the main thread; the others know them by number.
struct Pool {
    std::mutex mutex;
    std::condition_variable wake, finished;
    std::deque<Job> waiting;
    std::deque<size_t> ready;
    std::vector<Callback<>> callbacks; // main thread only
    std::vector<size_t> freeNumbers;
    int pending = 0; // main thread only

    Pool() {
        unsigned count = std::min(4u, std::max(2u, std::thread::hardware_concurrency() / 2));
        for (unsigned i = 0; i < count; ++i) std::thread([this] { loop(); }).detach();
    }

    void loop() {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return !waiting.empty(); });
            Job job = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            job.work();
            job.work = nullptr;
            lock.lock();
            ready.push_back(job.number);
            finished.notify_all();
        }
    }
};

Pool& pool() {
    static Pool* made = new Pool;
    return *made;
}

} // namespace

void BackgroundWork::run(std::function<void()> work, const Callback<>& done) {
    Pool& p = pool();
    size_t number = p.callbacks.size();
    if (p.freeNumbers.empty()) {
        p.callbacks.push_back(done);
    } else {
        number = p.freeNumbers.back();
        p.freeNumbers.pop_back();
        p.callbacks[number] = done;
    }
    ++p.pending;
    std::lock_guard lock(p.mutex);
    p.waiting.push_back({std::move(work), number});
    p.wake.notify_one();
}

void BackgroundWork::deliver(double milliseconds) {
    Pool& p = pool();
    auto start = std::chrono::steady_clock::now();
    while (p.pending) {
        size_t number;
        {
            std::lock_guard lock(p.mutex);
            if (p.ready.empty()) return;
            number = p.ready.front();
            p.ready.pop_front();
        }
        Callback<> done = std::exchange(p.callbacks[number], {});
        p.freeNumbers.push_back(number);
        --p.pending;
        done();
        if (std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() >= milliseconds)
            return;
    }
}

int BackgroundWork::getPendingCount() { return pool().pending; }

void BackgroundWork::finish() {
    Pool& p = pool();
    while (p.pending) {
        {
            std::unique_lock lock(p.mutex);
            p.finished.wait(lock, [&] { return !p.ready.empty(); });
        }
        deliver(1e9);
    }
}
