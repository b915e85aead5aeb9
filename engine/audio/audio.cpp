#include "engine/audio/audio.h"

void Audio::Start() {}
void Audio::Stop() {}
void Audio::Update() {}
