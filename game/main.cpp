#include <cstdio>
#include "engine/app.h"
#include "engine/scene.h"
#include "options.h"

int main(int count, char** arguments) {
    Options options;
    if (!Options::Parse(count, arguments, options)) {
        std::fputs(Options::Usage().c_str(), stderr);
        return 2;
    }
    App::Start(options.app);
    bool found = Scenes::Load(options.scene);
    if (found) App::Run();
    App::Stop();
    return found ? 0 : 1;
}
