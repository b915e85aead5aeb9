#pragma once
#include "core/collections/priority_queue.h"
#include "core/game_state.h"
#include "engine/objects/behaviour.h"
#include "social/popup_data.h"

class InitData;
struct ArenaChallengePopUpDM;
struct Type;

// Brings challenges and notices to the player one at a time, the most important first, and never in a duel.
// It stands beside their popup, which sleeps until it is first opened.
class PopUpQueue : public Behaviour {
public:
    using Item = std::shared_ptr<Challenges::PopUpData>;

    static PopUpQueue* Instance() { return _instance; }

    void Awake() override;
    void Add(const Item& item, bool showNow, bool important);
    void Remove(Challenges::PopUpData::Type type);
    void ShowNext();
    // What is on the screen goes as if its time were up; what the opponent has said of a duel, without a
    // word.
    void GiveWayToDuel(const std::string& opponentId = {});

    int Count() const { return _queue.Count(); }
    Challenges::PopUpData* Current() const;  // on the screen, or covered

private:
    static inline Ref<PopUpQueue> _instance;
    Ref<InitData> _initData;
    PriorityQueue<Challenges::PopUpData::Type, Item> _queue;
    std::shared_ptr<ArenaChallengePopUpDM> _current;

    bool IsReady() const;
    bool MustWait() const;
    static bool AwaitsRefresh();
    void MakeRoom();
    void OnPopupClosed(const Type& type);

    BOOST_DESCRIBE_CLASS(PopUpQueue, (Behaviour), (), (), (_initData))
};
