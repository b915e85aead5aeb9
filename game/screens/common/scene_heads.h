/*
 * Four controllers that inherit all they do from UISceneController and describe no members of
 * their own. A change to that base class therefore reaches each of them alike.
 */
#pragma once
#include "ui/framework/ui_scene_controller.h"

// Heads of scenes that add nothing but their names.

class UICommonSceneController : public UISceneController {
    BOOST_DESCRIBE_CLASS(UICommonSceneController, (UISceneController), (), (), ())
};

class UILoginSceneController : public UISceneController {
    BOOST_DESCRIBE_CLASS(UILoginSceneController, (UISceneController), (), (), ())
};

class UITivaneSceneController : public UISceneController {
    BOOST_DESCRIBE_CLASS(UITivaneSceneController, (UISceneController), (), (), ())
};

class TivaneSceneController : public UISceneController {
    BOOST_DESCRIBE_CLASS(TivaneSceneController, (UISceneController), (), (), ())
};
