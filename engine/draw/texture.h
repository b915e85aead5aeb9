#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct Pixel {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    constexpr bool operator==(const Pixel&) const = default;
};

// A picture that the game can write and show. Row 0 is the upper one. Textures live until the program ends:
// hold them as plain pointers.
class Texture {
public:
    static Texture* Create(int width, int height);           // transparent
    static Texture* CreateLettering(int width, int height);  // drawn pixel by pixel, never much smaller

    // A table of colours for shaders, `size` slices of size x size, each below the one before: red runs along
    // the rows, green down, and blue from slice to slice.
    static Texture* CreateTable(int size);
    static bool CanUseTables();

    static Texture* Keep(std::unique_ptr<Texture> texture);
    virtual ~Texture() = default;

    int Width() const { return _width; }
    int Height() const { return _height; }
    std::span<const Pixel> Pixels() const { return _pixels; }  // row after row; none in a page of the atlas
    std::span<Pixel> Write() { return _pixels; }
    void Upload() { Upload(0, _height); }  // shows what was written
    void Upload(int firstRow, int endRow);
    uint64_t Version() const { return _version; }  // of what it shows; no other texture ever has the same

    virtual void Bind() const;      // for the drawing that follows
    static void ReleaseGraphics();  // before the window closes

protected:
    enum class Kind { Written, Lettering, Page, Table, Target };
    Texture(Kind kind, int width, int height) : _kind(kind), _width(width), _height(height) {}
    void Allocate(int width, int height, int levels) const;  // in graphics memory, and binds it

    mutable unsigned _handle = 0;

private:
    friend class RenderTarget;
    static Texture* CreateWritten(Kind kind, int width, int height);
    static uint64_t NewVersion();
    void Send() const;
    void BindTable() const;

    const Kind _kind;
    const int _width, _height;
    mutable std::vector<Pixel> _pixels;
    mutable int _changedFrom = 0, _changedTo = 0;  // rows that the graphics memory lacks
    uint64_t _version = NewVersion();
};
