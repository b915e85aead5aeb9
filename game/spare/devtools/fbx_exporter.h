#pragma once
#include <string>
#include <vector>
#include "base/math/vector.h"

// Normals, colours and both UV channels go by vertex.
struct ExportedMesh {
    std::string name;
    std::vector<Vector3> vertices;
    std::vector<int> triangles;  // three vertices each
    std::vector<Vector3> normals;
    std::vector<Color> colors;
    std::vector<Vector2> uv, uv2;
};

// Writes meshes as one model into an ASCII FBX 6.1 file.
struct FBXExporter {
    // Throws std::invalid_argument without a mesh, and std::system_error when the file can't be written.
    static void ExportMesh(const std::vector<ExportedMesh>& meshes, const std::string& path);
    static std::string FBXHeader();
    static std::string FBXFooter();
};
