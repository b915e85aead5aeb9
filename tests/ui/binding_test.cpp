#include <gmock/gmock.h>
#include "engine/register.h"
#include "ui/binding/observable_object.h"

class Player : public ObservableObject {
public:
    int score = 0;
    std::string Name;
    bool SetScore(int value) { return Set(score, value, "Score"); }
    BOOST_DESCRIBE_CLASS(Player, (ObservableObject), (score, Name), (), ())
};
REGISTER(Player);

struct Listener : Referable {
    std::vector<std::string> heard;
    void Hear(const ObservableMessage& message) {
        heard.push_back(message.name + "=" + message.value.ToText());
    }
};

TEST(Binding, ModelAnnouncesOnlyWhatChanged) {
    Player player;
    Listener listener;
    player.onBindingUpdate.Add(&listener, &Listener::Hear);
    EXPECT_TRUE(player.SetScore(12));
    EXPECT_FALSE(player.SetScore(12));
    EXPECT_THAT(listener.heard, testing::ElementsAre("Score=12"));
    EXPECT_EQ(player.GetValue("score").As<int>(), 12);
}
