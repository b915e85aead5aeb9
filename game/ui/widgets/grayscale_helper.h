#pragma once
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Image;
class Material;
class ProButton;

// Greys out a part of the interface, with its button.
class GrayscaleHelper : public Behaviour {
public:
    void SetGrayscale(bool on);

private:
    Ref<Material> _grayscaleMaterial, _normalMaterial;
    std::vector<Ref<Image>> _images;
    Ref<ProButton> _button;
    bool _overrideColor = false;  // the images are white otherwise
    Color _grayscaleColor{0.7f, 0.7f, 0.7f, 1};

    BOOST_DESCRIBE_CLASS(GrayscaleHelper, (Behaviour), (SetGrayscale), (),
                         (_grayscaleMaterial, _normalMaterial, _images, _button, _overrideColor,
                          _grayscaleColor))
};
