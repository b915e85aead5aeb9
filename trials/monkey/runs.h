#pragma once
#include "trials/monkey/diary.h"

// Each wants a process of its own, goes on from the diary, and leaves the new one in the plan's file.
void RunAlone(const Plan& plan, const Diary& diary);  // until the program is ended or killed
void RunAPair(const Plan& plan, Diary diary);         // to the plan's end
