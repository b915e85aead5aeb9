#pragma once
#include "ui/framework/ui_view.h"

class Image;
class Text;

// A star on the score's bar.
class LevelRankStar : public Behaviour {
public:
    void Initialize();  // faded
    void Show();
    void Hide();

private:
    Color _fadeOutColor;
    Ref<Image> _starIcon;

    BOOST_DESCRIBE_CLASS(LevelRankStar, (Behaviour), (), (), (_fadeOutColor, _starIcon))
};

// The way to the third star. The scene puts the first star at its beginning and the third at its end.
class LevelRankProgress : public Behaviour {
public:
    void Initialize(const std::vector<int>& scorePerRank);
    void UpdateProgressBar(int currentScore);
    void RankAchieved(int rank);

private:
    std::vector<Ref<LevelRankStar>> _rankStars;
    Ref<Image> _barFill;
    int _fullScore = 0;  // 0 for a level without a third star
    int _currentRank = 0;

    BOOST_DESCRIBE_CLASS(LevelRankProgress, (Behaviour), (), (), (_rankStars, _barFill))
};

// A mission's score and stars, above the board.
class UIScorePVEPanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    void Awake() override;

private:
    Ref<Text> _scoreLabel;
    Ref<LevelRankProgress> _levelRankProgress;

    void OnScoreChanged(int score);
    void OnRankChanged(int rank);

    BOOST_DESCRIBE_CLASS(UIScorePVEPanel, (UIPanel), (), (), (_scoreLabel, _levelRankProgress))
};
