/*
 * Makes fixed values to send between players: a running duel, a player's properties, and a picture
 * with its PNG encoding. Nothing here depends on chance or a clock, so two calls with the same
 * arguments give equal contents, and a decoded copy can be compared with a second call.
 */
#pragma once
#include <png.h>
#include "engine/draw/bitmap.h"
#include "profile/player_props.h"
#include "pvp/online/game.h"

// Values that travel between the players, with no two members alike.

inline Game SampleGame(int objectsOfASide) {
    Game game{.CurrentTurn = 9, .CurrentWave = 5, .CurrentPlayer = PlayerType::Top};
    game.TopPlayer = {
        .Id = 1, .Score = 120, .BallPosition = {0.1f, 6.3f, 0}, .BallCount = 14, .Energy = 3, .Health = 70};
    game.BottomPlayer = {
        .Id = 2, .Score = 85, .BallPosition = {-2.7f, -6.3f, 0}, .BallCount = 11, .Energy = 8, .Health = 45};
    // Even numbers go to the bottom player and odd ones to the top, so each board gets
    // objectsOfASide objects. Every third one, from 0 on, is a coin.
    for (int i = 0; i < 2 * objectsOfASide; ++i) {
        ArenaObjectModelPtr model = i % 3 ? std::make_shared<BrickObjectModel>(ObjectType::HalfBrick)
                                          : std::make_shared<ArenaObjectModel>(ObjectType::Coin);
        // Seven to a row: object 9 stands at X 2, Y 1.
        model->PositionX = i % 7;
        model->PositionY = i / 7;
        model->Value = 20 + i;
        model->MaxValue = 400 + i;
        model->Rotation = uint8_t(i % 4);
        model->Frozen = i % 5;
        (i % 2 ? game.TopPlayer : game.BottomPlayer).Board.objects.push_back(model);
    }
    game.BrickTypes = {{1, 0, 2}, {}, {22}};
    game.BrickTypesCurrent = {{3, 3}};
    game.BonusTypes = {7, 4};
    game.TurnsWithoutShootingBricks = 2;
    game.TurnsWithoutKnightBricks = 4;
    game.TurnsWithoutTankBricks = 6;
    return game;
}

inline PlayerProps SampleProps() {
    PlayerProps props;
    // In UTF-8 these 8 characters take 12 bytes, so a length counted in characters would cut the
    // name short.
    props.Name = "Żaneta 🐺";
    props.AvatarLevel = 3;
    props.AvatarId = "wolf";
    props.BallId = "comet";
    props.BallCount = 12;
    props.PlayfabId = "0123456789ABCDEF";
    props.SkillId = "howl";
    props.Health = 140;
    props.Luck = 0.15f;
    props.Trophies = 870;
    props.ABTestGroupName = std::string(200, 'g');  // a length of two bytes
    props.isVip = true;
    return props;
}

// Red above blue.
inline Bitmap SampleBitmap(int width, int height) {
    Bitmap bitmap{width, height};
    // An odd height gives blue the extra row: of 5 rows, 2 are red and 3 blue.
    for (int y = 0; y < height; ++y)
        bitmap.pixels.insert(bitmap.pixels.end(), size_t(width),
                             y < height / 2 ? Pixel{255, 0, 0, 255} : Pixel{0, 0, 255, 255});
    return bitmap;
}

inline std::string ToPng(const Bitmap& bitmap) {
    png_image png{.version = PNG_IMAGE_VERSION,
                  .width = unsigned(bitmap.width),
                  .height = unsigned(bitmap.height),
                  .format = PNG_FORMAT_RGBA};
    // The macro gives an upper bound. The call below puts the true length into size, and the rest
    // is cut off.
    std::string file(PNG_IMAGE_PNG_SIZE_MAX(png), 0);
    size_t size = file.size();
    png_image_write_to_memory(&png, file.data(), &size, 0, bitmap.pixels.data(), 0, nullptr);
    return file.substr(0, size);
}
