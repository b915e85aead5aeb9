/*
 * Registers the two behaviours; TestClass, a plain struct, is not among them.
 */
#include "spare/devtools/fixtures.h"
#include "base/register.h"

REGISTER(TestCompression);
REGISTER(EditorCameraScreenShoot);
