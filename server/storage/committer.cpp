/*
 * Gathers jobs from other threads and runs each gathered group in one transaction. Add queues a
 * job under the lock; Work takes the whole queue, commits it and posts the outcome, so that each
 * done runs where the post takes it. With no post, Step does the same on the caller's thread.
 */
#include "server/storage/committer.h"
#include <utility>
#include "base/log.h"
#include "server/storage/database.h"

namespace {
// Each by itself: a line that isn't told waits for ever.
void Finish(const std::vector<Committer::Job>& group, bool isOnDisk) {
    for (const Committer::Job& job : group) {
        try {
            if (job.done) job.done(isOnDisk);
        } catch (const std::exception& error) {
            LogError("What follows a commit has failed: ", error.what());
        }
    }
}
}  // namespace

Committer::Committer(Database& db, PostToRelay post) : _db(db), _post(std::move(post)) {
    if (_post) _thread = std::thread(&Committer::Work, this);
}

Committer::~Committer() {
    {
        std::lock_guard lock(_lock);
        _isEnding = true;
    }
    _wake.notify_one();
    if (_thread.joinable()) _thread.join();
    // Work leaves at the end without taking what still waits, so it is committed here, once no
    // other thread of this class uses the database. No done is called for it.
    if (!_waiting.empty()) Commit(_waiting);
}

void Committer::Add(Job job) {
    {
        std::lock_guard lock(_lock);
        _waiting.push_back(std::move(job));
    }
    _wake.notify_one();
}

bool Committer::Step() {
    // The queue is emptied first, so a job that a done adds waits for the next Step.
    std::vector<Job> group = std::exchange(_waiting, {});
    if (!group.empty()) Finish(group, Commit(group));
    return !group.empty();
}

void Committer::Work() {
    while (true) {
        std::vector<Job> group;
        {
            std::unique_lock lock(_lock);
            _wake.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
            if (_isEnding) return;
            // Under the lock the vectors only change places, so Add needn't wait for the disk.
            group.swap(_waiting);
        }
        bool isOnDisk = Commit(group);
        _post([group = std::move(group), isOnDisk] { Finish(group, isOnDisk); });
    }
}

bool Committer::Commit(const std::vector<Job>& group) {
    try {
        if (_db.InTransaction()) _db.Run("ROLLBACK");  // what a failed group has left
        _db.Run("BEGIN IMMEDIATE");
        for (const Job& job : group) {
            // Without a transaction each further statement would commit by itself, and a group
            // that fails could be there in part.
            job.work(_db);
            // SQLite drops the transaction by itself when the disk is full.
            if (!_db.InTransaction()) throw DatabaseError("the transaction was dropped");
        }
        _db.Run("COMMIT");
        return true;
    } catch (const std::exception& error) {
        LogError("The database took none of ", group.size(), " calls: ", error.what());
        return false;
    }
}
