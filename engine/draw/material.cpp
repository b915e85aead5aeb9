#include "engine/draw/material.h"
#include "engine/register.h"

REGISTER(Material);
