#include "server/Workers.h"

#include <thread>

#include "engine/core/Log.h"

namespace server {

// A queue of jobs with its thread, and its own connection to the store if it is given a way to one.
class Workers::Lane {
public:
    Lane(Workers& owner, Storage storage, bool hasThread) : owner_(owner), storage_(std::move(storage)) {
        if (hasThread) thread_ = std::jthread([this](std::stop_token stop) { Serve(stop); });
    }

    void Add(Job job) {
        ++owner_.underWay_;
        if (!thread_.joinable()) return Do({std::move(job)});
        {
            const std::lock_guard guard(lock_);
            waiting_.push_back(std::move(job));
        }
        hasWork_.notify_one();
    }

private:
    void Serve(std::stop_token stop) {
        std::unique_lock guard(lock_);
        while (hasWork_.wait(guard, stop, [this] { return !waiting_.empty(); })) {
            const auto end = waiting_.begin() + std::ptrdiff_t(std::min(waiting_.size(), storage_.jobsInTransaction));
            std::vector<Job> jobs(std::make_move_iterator(waiting_.begin()), std::make_move_iterator(end));
            waiting_.erase(waiting_.begin(), end);
            guard.unlock();
            Do(std::move(jobs));
            guard.lock();
        }
    }

    void Do(std::vector<Job> jobs) {
        const auto doAll = [&] {
            for (Job& job : jobs) {
                try {
                    job.work(store_.get());
                } catch (const Refusal& refusal) {
                    job.outcome = refusal;
                }
            }
        };
        try {
            if (storage_.connect && !store_) store_ = std::make_unique<Store>(storage_.connect());
            store_ ? store_->InTransaction(doAll) : doAll();
            if (!lastFault_.empty()) Log::Info("server: the store works again");
            lastFault_.clear();
        } catch (const std::exception& fault) {
            if (lastFault_ != fault.what()) Log::Error("server: " + (lastFault_ = fault.what()));
            for (Job& job : jobs) job.outcome = {Error::ServerFault, "the server cannot do that now"};
        }
        owner_.Completed(jobs);
    }

    Workers& owner_;
    const Storage storage_;
    std::unique_ptr<Store> store_;
    std::string lastFault_;  // one that lasts is logged once
    std::mutex lock_;
    std::condition_variable_any hasWork_;
    std::deque<Job> waiting_;
    std::jthread thread_;
};

Workers::Workers(Storage storage, bool hasThreads, std::function<void()> wake) : wake_(std::move(wake)) {
    for (size_t i = 0; i < (hasThreads ? storage.connections : 1); ++i)
        storeLanes_.push_back(std::make_unique<Lane>(*this, storage, hasThreads));
    asideLane_ = std::make_unique<Lane>(*this, Storage{}, hasThreads);
}

Workers::~Workers() = default;

void Workers::InStore(size_t lane, std::function<void(Store&)> work, Then then) {
    storeLanes_[lane % storeLanes_.size()]->Add(
        {[work = std::move(work)](Store* store) { work(*store); }, std::move(then)});
}

void Workers::Aside(std::function<void()> work, Then then) {
    asideLane_->Add({[work = std::move(work)](Store*) { work(); }, std::move(then)});
}

void Workers::Completed(std::vector<Job>& jobs) {
    const std::lock_guard guard(lock_);
    if (completed_.empty() && wake_) wake_();
    for (Job& job : jobs) completed_.push_back(std::move(job));
    jobs.clear();
    hasCompleted_.notify_one();
}

void Workers::Pump() {
    while (underWay_ > 0) {
        std::vector<Job> jobs;
        {
            const std::lock_guard guard(lock_);
            jobs.swap(completed_);
        }
        if (jobs.empty()) return;
        underWay_ -= jobs.size();
        for (const Job& job : jobs)
            if (job.then) job.then(job.outcome);
        if (wake_) return;  // it will be called again, and battles get their turn in between
    }
}

void Workers::Finish() {
    for (Pump(); underWay_ > 0; Pump()) {
        std::unique_lock guard(lock_);
        hasCompleted_.wait(guard, [this] { return !completed_.empty(); });
    }
}

}  // namespace server
