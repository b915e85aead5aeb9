/*
 * Checks how members are found and used by their names as text: properties, methods, overloads and
 * aliases. The component under test is a subclass that adds nothing, so each lookup also has to
 * reach what the base class describes.
 */
#include "engine/objects/by_name.h"
#include "base/register.h"
#include "tests/engine/engine_test.h"

namespace {
struct Settings : Behaviour {
    int opened = 0;
    bool Music() const { return _music; }
    void SetMusic(bool on) { _music = on; }
    // Shares its name with the setter but toggles instead.
    void SetMusic() { _music = !_music; }
    void ShowEmoticon() { ++opened; }

private:
    bool _music = false;
    // The casts pick one overload each, as the bare name would be ambiguous.
    BOOST_DESCRIBE_CLASS(Settings, (Behaviour),
                         (opened, Music, (void(bool))SetMusic, (void())SetMusic, ShowEmoticon), (), ())
};
struct LoudSettings : Settings {
    BOOST_DESCRIBE_CLASS(LoudSettings, (Settings), (), (), ())
};

class ByName : public EngineTest {};
}  // namespace
REGISTER(Settings);
REGISTER_ALIAS(Settings, ShowEmotikon, ShowEmoticon);
REGISTER_ALIAS(Settings, Count, opened);
REGISTER(LoudSettings);

TEST_F(ByName, ASetterIsNoMethod) {
    Value settings(Object::Create("Settings")->Add<LoudSettings>());
    // A value given to the property goes to the setter. The same method name without a value picks
    // the toggle, which turns the music off again.
    NamedMember::Find(settings, "Music").Command("true");
    EXPECT_TRUE(NamedMember::Find(settings, "Music").Read().As<bool>());
    NamedMember::Find(settings, "SetMusic").Command();
    EXPECT_FALSE(NamedMember::Find(settings, "Music").Read().As<bool>());
}

TEST_F(ByName, AnAliasLeadsToItsMember) {
    Value settings(Object::Create("Settings")->Add<LoudSettings>());
    NamedMember::Find(settings, "ShowEmotikon").Command();
    EXPECT_EQ(NamedMember::Find(settings, "Count").Read().As<int>(), 1);
    // Case matters, and the error names the object's actual class, not the base that holds the
    // members.
    EXPECT_FALSE(NamedMember::Find(settings, "count"));
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"Member not found ! count LoudSettings"});
}
