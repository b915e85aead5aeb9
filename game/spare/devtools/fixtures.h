/*
 * Sample types whose fields cover text, references, vectors, colours, lists and numbers.
 */
#pragma once
#include <string>
#include <vector>
#include "base/math/vector.h"
#include "engine/objects/object.h"

// Things without behaviour, to try scene files and descriptions of classes with.

struct TestClass {
    std::string myString;
    Ref<Object> go;
    std::string go_id;
    Vector3 somePosition;
    Color color;
    std::vector<int> myArray{1, 2, 3};

    // The lists name the bases, then the public, protected and private members. A field missing
    // from them is invisible to code that reads the description.
    BOOST_DESCRIBE_CLASS(TestClass, (), (myString, go, go_id, somePosition, color, myArray), (), ())
};

class TestCompression : public Behaviour {
    BOOST_DESCRIBE_CLASS(TestCompression, (Behaviour), (), (), ())
};

class EditorCameraScreenShoot : public Behaviour {
public:
    int textureWidthResolution = 2048;

    BOOST_DESCRIBE_CLASS(EditorCameraScreenShoot, (Behaviour), (textureWidthResolution), (), ())
};
