/*
 * Shows the score as a number and as a filling bar, with the stars of the ranks placed along it. A
 * loaded level fixes the full score and the stars' places; later events move the bar or light and
 * dim the stars. Score and rank arrive separately, so the stars follow the announced rank and not
 * the bar.
 */
#include "screens/mission/score_panel.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/level_data.h"
#include "pve/gameplay_controller_pve.h"

namespace {
constexpr float starTime = 0.3f;  // seconds
constexpr Vector3 litScale{3, 3, 3};
constexpr SoundId starSounds[] = {SoundId::gameplay_1_star_collected, SoundId::gameplay_2_star_collected,
                                  SoundId::gameplay_3_star_collected};
}  // namespace

void LevelRankStar::Initialize() { _starIcon->SetColor(_fadeOutColor); }

void LevelRankStar::Show() {
    Tweens::CancelAll(_starIcon->object);  // after a revert it may light again while it is still large
    // The ping-pong returns to the scale it began with: without this, a star caught at 2 would
    // stay at 2.
    _starIcon->object->SetLocalScale({1, 1, 1});
    ScaleTo(_starIcon->object, litScale, starTime).WithEase(Ease::InOutBounce).PingPong(1);
    ColorTo(_starIcon, {1, 1, 1, 1}, starTime);
}

void LevelRankStar::Hide() { ColorTo(_starIcon, _fadeOutColor, starTime); }

void LevelRankProgress::Initialize(const std::vector<int>& scorePerRank) {
    // The last star's score fills the bar: three stars with 1000, 2500 and 5000 give 5000. With
    // fewer scores than stars it is 0, which keeps the bar empty and the stars where they are.
    _fullScore =
        scorePerRank.size() < _rankStars.size() ? 0 : std::max(0, scorePerRank[_rankStars.size() - 1]);
    UpdateProgressBar(0);
    for (LevelRankStar* star : _rankStars) star->Initialize();
    if (_fullScore == 0) return;
    // Both ends are read before the loop, since the loop moves the stars they are read from.
    const Vector2 first = _rankStars.front()->object->Rect()->AnchoredPosition();
    const float width = _rankStars.back()->object->Rect()->AnchoredPosition().x - first.x;
    for (size_t i = 0; i < _rankStars.size(); ++i) {
        // With 1000 of 5000 the share is 0.2, so between x = 0 and x = 300 the star goes to 60.
        // The last star has share 1 and stays.
        float share = std::clamp(float(scorePerRank[i]) / float(_fullScore), 0.0f, 1.0f);
        _rankStars[i]->object->Rect()->SetAnchoredPosition({first.x + width * share, first.y});
    }
}

void LevelRankProgress::UpdateProgressBar(int currentScore) {
    // Beyond the full score the bar stays full: 6000 of 5000 still gives 1. Without a full score
    // the division is avoided.
    _barFill->fillAmount = _fullScore > 0 ? std::min(float(currentScore) / float(_fullScore), 1.0f) : 0;
}

void LevelRankProgress::RankAchieved(int rank) {
    // Ranks count from 1 and stars from 0: a fall from 3 to 1 hides indices 1 and 2, and a rise to
    // 2 lights index 1.
    if (rank < _currentRank)
        for (size_t i = size_t(rank); i < _rankStars.size(); ++i) _rankStars[i]->Hide();
    if (rank > _currentRank) _rankStars[size_t(rank - 1)]->Show();
    _currentRank = rank;
}

// Already now: the level is announced only once, by the scene that follows this one.
void UIScorePVEPanel::Awake() {
    GameplayControllerPVE::onLevelLoaded.Add(
        this, [this](const LevelData& level) { _levelRankProgress->Initialize(level.ScorePerRank); });
    GameplayControllerPVE::onScoreChanged.Add(this, &UIScorePVEPanel::OnScoreChanged);
    GameplayControllerPVE::onRankChanged.Add(this, &UIScorePVEPanel::OnRankChanged);
    _scoreLabel->SetText("0");
}

void UIScorePVEPanel::OnScoreChanged(int score) {
    _scoreLabel->SetText(Format("{0:n0}", score));
    _levelRankProgress->UpdateProgressBar(score);
}

void UIScorePVEPanel::OnRankChanged(int rank) {
    _levelRankProgress->RankAchieved(rank);
    // Rank 1 plays the first sound. Rank 0 has none and would index before the array, and a rank
    // above 3 would read past its end.
    if (rank > 0) PlaySound(starSounds[rank - 1]);
}

REGISTER(LevelRankStar);
REGISTER(LevelRankProgress);
REGISTER(UIScorePVEPanel);
