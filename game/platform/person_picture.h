#pragma once
#include <string>

struct Sprite;

// The picture of a person of the social network: a round pattern of 200 × 200 pixels, drawn once from his id.
const Sprite* PersonPicture(const std::string& personId);
bool IsPersonPictureDrawn(const std::string& personId);
