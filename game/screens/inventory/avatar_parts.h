#pragma once
#include <string>
#include "engine/objects/behaviour.h"

class AvatarItem;
class Image;
class Text;
struct SkillDataPVP;

// An avatar's cards on the way to his next level: green, and yellow with an arrow when they are enough.
class CardProgressBar : public Behaviour {
public:
    void Show(const AvatarItem& avatar);
    void Show(int count, int needed);  // nothing is needed at the top level
    float Fill() const;                // 0 to 1
    void SetFill(float share);

private:
    Ref<Image> _fill;
    Ref<Text> _label;
    Ref<Object> _arrow;

    BOOST_DESCRIBE_CLASS(CardProgressBar, (Behaviour), (), (), (_fill, _label, _arrow))
};

// Puts a skill's numbers at a level into one of its texts, as {0} and {2}. {1} and {3} are what each gains
// until `next`, in green; {4} and {5} both numbers at `next`, for words that go by them.
std::string SkillText(const std::string& key, const SkillDataPVP& skill, int level, int next);
