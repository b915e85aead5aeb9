#pragma once
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

class Database;

// Hands work to the relay thread. Any thread may call it.
using PostToRelay = std::function<void(std::function<void()>)>;

// All work on the database, in order, on a thread of its own. Whatever gathers while the disk is busy shares
// the next commit, so the disk's wait is paid once for many.
class Committer {
public:
    struct Job {
        std::function<void(Database&)> work;      // an exception fails the whole group
        std::function<void(bool isOnDisk)> done;  // on the relay thread; may be none
    };

    // Without `post` there is no thread, and Step does the work.
    Committer(Database& db, PostToRelay post);
    ~Committer();  // finishes the work that waits

    void Add(Job job);
    bool Step();  // false when there was nothing to do

private:
    Database& _db;
    PostToRelay _post;
    std::mutex _lock;
    std::condition_variable _wake;
    std::vector<Job> _waiting;
    bool _isEnding = false;
    std::thread _thread;

    void Work();
    bool Commit(const std::vector<Job>& group);
};
