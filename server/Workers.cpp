#include "server/Workers.h"

#include <unistd.h>

#include <algorithm>
#include <thread>
#include <utility>

#include "engine/core/Log.h"
#include "server/Secrets.h"

namespace server {

// Each takes 64 MB while it hashes a password. One stranger can keep them all at it, and a node may have little memory.
const size_t ASIDE_THREADS = std::clamp(std::thread::hardware_concurrency(), 2u, 4u);
constexpr int GIVING_WAY = 5;                    // to the core's thread, where processors are scarce
constexpr std::chrono::milliseconds TELLING{2};  // at once; then battles get their turn

// Jobs that wait for one thread, which has its own connection to the store if it is given a way to one.
class Workers::Lane {
public:
    Lane(Workers& owner, Storage storage, bool hasThread) : owner_(owner), storage_(std::move(storage)) {
        if (hasThread) thread_ = std::jthread([this](std::stop_token stop) { Serve(stop); });
    }

    void Add(const std::string& who, Job job, size_t rank = 0) {
        ++owner_.underWay_;
        if (!thread_.joinable()) return Do({std::move(job)});
        {
            const std::lock_guard guard(lock_);
            if (storage_.connect) rank = Gather(who, rank);
            queues_[rank].waiting[who].push_back(std::move(job));
        }
        hasWork_.notify_one();
    }

    // Somebody else waits who has asked for little of late.
    bool HasOthersThan(const Origin& origin) {
        const std::lock_guard guard(lock_);
        const auto first = queues_.find(0);
        return first != queues_.end() && std::ranges::any_of(first->second.waiting, [&](const auto& queue) {
                   const auto& account = queue.second.front().account;
                   return account && !account->IsOf(origin);
               });
    }

private:
    void Serve(std::stop_token stop) {
#ifdef __linux__  // elsewhere this holds for the whole process
        [[maybe_unused]] const int now = storage_.connect ? nice(GIVING_WAY) : 0;  // a password is waited for
#endif
        std::unique_lock guard(lock_);
        while (hasWork_.wait(guard, stop, [this] { return !queues_.empty(); })) {
            std::vector<Job> jobs;
            while (!queues_.empty() && jobs.size() < storage_.jobsInTransaction) jobs.push_back(TakeNext());
            guard.unlock();
            Do(std::move(jobs));
            guard.lock();
        }
    }

    // His jobs keep their order, so those that wait go along when his rank falls, and it rises once they are done.
    size_t Gather(const std::string& who, size_t rank) {
        std::deque<Job> own;
        for (auto queue = queues_.begin(); queue != queues_.end();) {
            auto& waiting = queue->second.waiting;
            if (auto found = waiting.extract(who)) {
                own = std::move(found.mapped());
                rank = std::max(rank, queue->first);
            }
            queue = waiting.empty() ? queues_.erase(queue) : std::next(queue);
        }
        if (!own.empty()) queues_[rank].waiting[who] = std::move(own);
        return rank;
    }

    Job TakeNext() {
        auto& [waiting, served] = queues_.begin()->second;
        auto next = waiting.begin();  // the server's own jobs: they follow from what others have done
        if (!next->first.empty()) {
            next = waiting.upper_bound(served);
            if (next == waiting.end()) next = waiting.begin();
            served = next->first;
        }
        Job job = std::move(next->second.front());
        next->second.pop_front();
        if (next->second.empty()) waiting.erase(next);
        if (waiting.empty()) queues_.erase(queues_.begin());
        return job;
    }

    void Do(std::vector<Job> jobs) {
        const auto doAll = [&] {
            for (Job& job : jobs) {
                const auto start = Clock::now();
                try {
                    job.work(store_.get());
                } catch (const Refusal& refusal) {
                    job.outcome = refusal;
                }
                job.taken = Clock::now() - start;
                ++owner_.worked_;
            }
        };
        try {
            if (storage_.connect && !store_) store_ = std::make_unique<Store>(storage_.connect());
            store_ ? store_->InTransaction(doAll) : doAll();
        } catch (const std::exception& fault) {
            std::string kind = fault.what();
            std::erase_if(kind, [](char letter) { return letter >= '0' && letter <= '9'; });
            if (lastFault_ != kind) Log::Error(std::string("server: ") + fault.what());
            lastFault_ = std::move(kind);
            for (Job& job : jobs) job.outcome = {Error::ServerFault, "the server cannot do that now"};
            nextLook_ = Clock::now() + std::chrono::seconds(1);
        }
        owner_.Completed(jobs);
        if (!lastFault_.empty() && Clock::now() > nextLook_) LookWhetherItWorksAgain();
    }

    // What only reads is done on a full disk, too.
    void LookWhetherItWorksAgain() {
        nextLook_ = Clock::now() + std::chrono::seconds(1);
        try {
            if (store_) store_->InTransaction([this] { store_->Probe(RandomToken(8)); });
            Log::Info("server: the store works again");
            lastFault_.clear();
        } catch (const std::exception&) {  // it does not
        }
    }

    Workers& owner_;
    const Storage storage_;
    std::unique_ptr<Store> store_;
    std::string lastFault_;  // one that lasts is logged once, whatever numbers it names
    Clock::time_point nextLook_;
    std::mutex lock_;
    std::condition_variable_any hasWork_;
    struct Queue {
        std::map<std::string, std::deque<Job>> waiting;  // by who has asked
        std::string served;                              // the last of them
    };
    std::map<size_t, Queue> queues_;  // by rank; none is empty
    std::jthread thread_;
};

Workers::Workers(Storage storage, bool hasThreads, std::function<void()> wake) : wake_(std::move(wake)) {
    for (size_t i = 0; i < (hasThreads ? storage.connections : 1); ++i)
        storeLanes_.push_back(std::make_unique<Lane>(*this, storage, hasThreads));
    for (size_t i = 0; i < (hasThreads ? ASIDE_THREADS : 1); ++i)
        asideLanes_.push_back(std::make_unique<Lane>(*this, Storage{}, hasThreads));
}

Workers::~Workers() = default;

void Workers::InStore(const Turn& turn, std::function<void(Store&)> work, Then then) {
    if (underWay_ == 0) lastAnswer_ = Clock::now();
    storeLanes_[turn.lane % storeLanes_.size()]->Add(
        turn.who,
        {[work = std::move(work)](Store* store) { work(*store); }, std::move(then), turn.account, Clock::now()},
        turn.account && turn.account->HasKeptStoreBusy());
}

void Workers::Aside(const Turn& turn, std::function<void()> work, Then then) {
    asideLanes_[turn.lane % asideLanes_.size()]->Add(
        turn.who, {[work = std::move(work)](Store*) { work(); }, std::move(then), turn.account},
        turn.account ? turn.account->CountPassword() : 0);
}

bool Workers::KeepsOthersWaiting(const Origin& origin) const {
    const auto hasOthers = [&](const std::unique_ptr<Lane>& lane) { return lane->HasOthersThan(origin); };
    return std::ranges::any_of(storeLanes_, hasOthers) || std::ranges::any_of(asideLanes_, hasOthers);
}

void Workers::Completed(std::vector<Job>& jobs) {
    const std::lock_guard guard(lock_);
    if (completed_.empty() && wake_) wake_();
    for (Job& job : jobs) completed_.push_back(std::move(job));
    jobs.clear();
    hasCompleted_.notify_one();
}

void Workers::Pump() {
    const auto start = Clock::now();
    while (underWay_ > 0) {
        if (toTell_.empty()) {
            const std::lock_guard guard(lock_);
            for (Job& job : completed_) toTell_.push_back(std::move(job));
            completed_.clear();
        }
        if (toTell_.empty()) return;
        if (wake_ && Clock::now() > start + TELLING) return wake_();
        const Job job = std::move(toTell_.front());
        toTell_.pop_front();
        --underWay_;
        lastAnswer_ = Clock::now();
        if (job.asked) slowest_ = std::max<Seconds>(slowest_, lastAnswer_ - *job.asked);
        if (job.account)
            job.account->Charge(Account::StoreSeconds, std::min(job.taken.count(), limits::MOST_SECONDS_OF_JOB));
        if (job.then) job.then(job.outcome);
    }
}

bool Workers::Finish(Seconds patience) {
    for (Pump(); underWay_ > 0; Pump()) {
        const size_t before = worked_;
        std::unique_lock guard(lock_);
        if (!hasCompleted_.wait_for(guard, std::chrono::duration_cast<Clock::duration>(patience),
                                    [this] { return !completed_.empty() || !toTell_.empty(); }) &&
            worked_ == before)
            return false;
    }
    return true;
}

Workers::Figures Workers::TakeFigures() {
    if (underWay_ > 0) slowest_ = std::max<Seconds>(slowest_, Clock::now() - lastAnswer_);
    return {underWay_, std::exchange(slowest_, {})};
}

}  // namespace server
