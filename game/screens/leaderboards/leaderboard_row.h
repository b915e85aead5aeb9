#pragma once
#include "ui/elements/pro_list.h"

class AvatarFrame;
class Image;
class QVLeaderboardEntry;
class Text;

struct UIRankingPlayerPanelDM : ProListElementDM {
    std::string Name;
    int Score = 0;

    BOOST_DESCRIBE_CLASS(UIRankingPlayerPanelDM, (ProListElementDM), (Name, Score), (), ())
};

// A name and a score in a list.
class UIRankingPlayerPanel : public ViewOf<UIRankingPlayerPanelDM, ProListElement> {
public:
    void OnRecycle() override;

private:
    Ref<Text> _name, _score;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIRankingPlayerPanel, (ProListElement), (), (), (_name, _score))
};

// The same with place, medal and picture.
class LeaderboardRow : public UIRankingPlayerPanel {
public:
    void Show(const QVLeaderboardEntry* entry);  // none stands for the places that are left out

private:
    Ref<Image> _plate, _medal, _picture;
    Ref<AvatarFrame> _face;
    Ref<Text> _place;
    Ref<Object> _gap;

    BOOST_DESCRIBE_CLASS(LeaderboardRow, (UIRankingPlayerPanel), (), (),
                         (_plate, _medal, _picture, _face, _place, _gap))
};
