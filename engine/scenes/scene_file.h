#pragma once
#include <string_view>

class Scene;
class Object;
class Asset;

// Scenes and templates are JSON files with comments. A template is one object, a scene a list of them:
//
//     {
//       "name": "Ball", "tag": "Ball", "layer": "Ball", "at": [0, -6], "angle": 45, "scale": 0.5,
//       "SpriteRenderer": {"sprite": "ball/normal", "color": "#ff8800", "enabled": false},
//       "Ball": {"trail": "Trail"}, // a reference: the child Trail
//       "children": [{"template": "Effects/Trail", "name": "Trail", "active": false}]
//     }
//
// - Lower-case entries are the object's own, capitalised ones its behaviours, added in this order. Several of
//   one class stand in a list: "AudioSource": [{...}, {...}].
// - "template" begins with a copy of that template. The other entries then change it, behaviours by class and
//   children by name, and add what it doesn't have yet.
// - References are paths from the object itself: "Label", "../Other", "/Root/Child", "" for itself; with
//   "#Text" for one behaviour among several that would fit. "template:Bricks/Normal" is a template.
// - Assets, sprites and the like go by their own paths, enumerations by name, colours as "#rrggbb" or
//   "#rrggbbaa", vectors as lists. Private members are open, too, and their underscore may be left out.
// - On a canvas, "rect" says where the object stands, in canvas units:
//     {"at": [0, 40], "size": [800, 600]}: from the middle of its parent;
//     {"anchor": "top", "at": [0, -20], "size": [800, 200]}: its upper edge is 20 below the parent's;
//     {"stretch": [20, 0, 20, 0]}: fills the parent but for margins, left, bottom, right and top;
//     {"anchor": "bottom", "stretchX": [0, 0], "size": [0, 220]}: a bar. "stretchY" is the other way.
//   An anchor may also be numbers, [x, y] or [left, bottom, right, top] in shares of the parent, and "pivot"
//   a point of its own.
//
// What is wrong in a file is logged with its place, and left out; the rest is still read.

// Builds the objects of content/scenes/<name>.json in the scene, still asleep. False, with the error logged,
// when the file can't be used at all.
bool ReadSceneFile(std::string_view name, Scene& scene);

// For Resources, which keeps what they give. None when the file can't be used.
Object* ReadTemplateFile(std::string_view path);
// The asset is handed out before its members are read: they may lead back to it.
void ReadAssetFile(std::string_view path, Asset*& asset);
