/*
 * Work goes from the main thread into a queue, is run there by a few threads, and comes back as a
 * result that the main thread takes over by calling the callback. A callback stays in a table of
 * the main thread, and job and result carry only its number. One mutex guards both queues; the
 * table and the count of pending work are changed without it, so run, deliver and finish belong on
 * the main thread.
 */
#include "engine/files/BackgroundWork.h"
#include "base/Clock.h"
#include "engine/GDebug.h"
#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace {

struct Job {
    std::function<void()> work;
    size_t number = 0; // of its callback
    // Grows with every run, so that finish can restore the order in which work was begun.
    int64_t turn = 0;
};

struct Result {
    size_t number;
    int64_t turn;
    std::string failure; // why it isn't whole
};

/// The threads live until the process ends. Callbacks never leave the main thread; the others know them by number.
struct Pool {
    // Guards waiting and ready; turns is also raised under it, but by run alone.
    std::mutex mutex;
    std::condition_variable wake, finished;
    std::deque<Job> waiting;
    std::deque<Result> ready;
    std::vector<Callback<>> callbacks; // main thread only
    std::vector<size_t> freeNumbers;
    int pending = 0; // main thread only
    int64_t turns = 0; // main thread only

    Pool() {
        // Half the processor's threads, but at least 2 and at most 4: 6 give 3, 16 give 4, and 0,
        // which means unknown, gives 2.
        unsigned count = std::min(4u, std::max(2u, std::thread::hardware_concurrency() / 2));
        for (unsigned i = 0; i < count; ++i) std::thread([this] { loop(); }).detach();
    }

    /// What throws here would end the game; who asked for it finds nothing, as of a file that is broken.
    static std::string work(Job& job) {
        std::string failure;
        try {
            job.work();
        } catch (const std::exception& error) {
            failure = error.what();
        } catch (...) {
            failure = "unknown";
        }
        // Lets go of what the work has captured here, before the lock is taken again and before
        // the result can be seen by the main thread.
        job.work = nullptr;
        return failure;
    }

    void loop() {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return !waiting.empty(); });
            Job job = std::move(waiting.front());
            waiting.pop_front();
            // The lock is open while the work runs, or the threads would run one after the other
            // and run() would have to wait for them.
            lock.unlock();
            std::string failure = work(job);
            lock.lock();
            ready.push_back({job.number, job.turn, failure});
            finished.notify_all();
        }
    }
};

Pool& pool() {
    // Never deleted: the detached threads may still use the mutex and the queues while the process
    // ends.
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
        // A number whose callback was taken over is used again, so the table grows only to the
        // highest count of work pending at once.
        number = p.freeNumbers.back();
        p.freeNumbers.pop_back();
        p.callbacks[number] = done;
    }
    ++p.pending;
    std::lock_guard lock(p.mutex);
    p.waiting.push_back({std::move(work), number, ++p.turns});
    p.wake.notify_one();
}

static void takeOver(const Result& result) {
    Pool& p = pool();
    // Taken out of the table before it is called: the callback may itself call run, which can fill
    // this number again or move the whole table.
    Callback<> done = std::exchange(p.callbacks[result.number], {});
    p.freeNumbers.push_back(result.number);
    --p.pending;
    if (!result.failure.empty()) GDebug::error("Work in the background failed: " + result.failure);
    done();
}

void BackgroundWork::deliver(double milliseconds) {
    if (Clock::isStepped()) return;
    Pool& p = pool();
    auto start = std::chrono::steady_clock::now();
    while (p.pending) {
        Result result;
        {
            std::lock_guard lock(p.mutex);
            if (p.ready.empty()) return;
            // Moved out so that the lock is released before the callback; a callback that calls
            // run locks the same mutex.
            result = std::move(p.ready.front());
            p.ready.pop_front();
        }
        takeOver(result);
        // Looked at only after a result was taken over, so even 0 milliseconds lets one through.
        if (std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() >= milliseconds)
            return;
    }
}

int BackgroundWork::getPendingCount() { return pool().pending; }

void BackgroundWork::finish() {
    Pool& p = pool();
    // Goes round again because a callback may have begun new work.
    while (p.pending) {
        std::deque<Result> results;
        {
            std::unique_lock lock(p.mutex);
            // The pending count can't change during the wait, as only this thread changes it. Once
            // as many results are ready, no thread still works on any of them.
            p.finished.wait(lock, [&] { return int(p.ready.size()) == p.pending; });
            results.swap(p.ready);
        }
        // The threads finish in any order; sorting by turn makes the callbacks come in the same
        // order in every run.
        std::ranges::sort(results, {}, &Result::turn);
        for (const Result& result : results) takeOver(result);
    }
}
