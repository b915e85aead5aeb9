/*
 * Builds the whole file in memory as text and writes it in one go. ExportMesh joins the fixed
 * header, the definitions, the geometry, four layer elements, the closing sections and the fixed
 * footer. All meshes are merged into one list of vertices and one of polygon indices, so the
 * geometry and every layer must go through the meshes in the same order, with one entry for each
 * vertex, or the entries after a gap would belong to the wrong vertices.
 */
#include "spare/devtools/fbx_exporter.h"
#include <algorithm>
#include <stdexcept>
#include "base/file.h"
#include "base/log.h"

// The texts in here end their lines with LF, the file with CR LF.
namespace {
using Meshes = std::vector<ExportedMesh>;

// Counted with the extension. Beyond it the first mesh's name is used.
constexpr size_t longestName = 20;
// Both begin with the line feed, so they end the current line and indent the next one.
constexpr const char *shortIndent = "\n        ", *longIndent = "\n            ";

// The creation times are fixed text and don't tell when a file was exported.
constexpr const char* header = R"(; FBX 6.1.0 project file
; ----------------------------------------------------
FBXHeaderExtension:  {
    FBXHeaderVersion: 1003
    FBXVersion: 6100
    CreationTimeStamp:  {
        Version: 1000
        Year: 2009
        Month: 7
        Day: 22
        Hour: 9
        Minute: 3
        Second: 17
        Millisecond: 354
    }
    Creator: "FBX SDK/FBX Plugins version 2010.2"
    OtherFlags:  {
        FlagPLE: 0
    }
}
CreationTime: "2009-07-22 09:03:17:354"
Creator: "FBX SDK/FBX Plugins build 20090731"
; Document Description
;------------------------------------------------------------------
Document:  {
    Name: ""
}
; Document References
;------------------------------------------------------------------
References:  {
}
)";

constexpr const char* footer = R"(;Version 5 settings
;------------------------------------------------------------------

Version5:  {
    AmbientRenderSettings:  {
        Version: 101
        AmbientLightColor: 0,0,0,1
    }

    FogOptions:  {
        FogEnable: 0
        FogMode: 0
        FogDensity: 0.002
        FogStart: 0.3
        FogEnd: 1000
        FogColor: 1,1,1,1
    }
    Settings:  {
        FrameRate: "30"
        TimeFormat: 1
        SnapOnFrames: 0
        ReferenceTimeIndex: -1
        TimeLineStartTime: 0
        TimeLineStopTime: 153953860000
    }
    RendererSetting:  {
        DefaultCamera: "Producer Perspective"
        DefaultViewingMode: 0
    }
}
)";

// The text must come with bare line feeds. Converting it twice would put two carriage returns
// before each, which is why ExportMesh converts the body apart from the header and footer.
std::string WithCrLf(std::string_view text) {
    std::string result;
    for (char letter : text) {
        if (letter == '\n') result += '\r';
        result += letter;
    }
    return result;
}

// Each with a comma after it: a double has up to 15 digits, a float 7.
template <class... Number>
std::string Numbers(Number... numbers) {
    // Negative zero equals zero and so is replaced too. It comes up often, as mirroring negates
    // every x that is 0.
    std::string text = (Concat(numbers == 0 ? Number(0) : numbers, ",") + ...);  // no negative zero
    // Only exponents hold this letter: 1e-05 becomes 1E-05.
    std::ranges::replace(text, 'e', 'E');
    return text;
}

// Widened to double, the numbers are written with a double's digits. Negating x alone is what
// makes Geometry reverse the triangles.
std::string Mirrored(Vector3 v) { return Numbers<double, double, double>(-v.x, v.y, v.z); }
std::string Pair(Vector2 uv) { return Numbers<double, double>(uv.x, uv.y); }

// The line breaks after the first entry, and then after every so many.
std::string Listed(size_t count, size_t perLine, const char* lineBreak, auto entry) {
    std::string text;
    // With three to a line, the breaks follow entries 0, 3 and 6: the first line holds one entry
    // and the later ones three.
    for (size_t i = 0; i < count; ++i) text += Concat(entry(i), i % perLine == 0 ? lineBreak : "");
    return text;
}

// Stands in for a channel that a mesh lacks: one zero entry for each vertex, so that the entries
// of the meshes after it stay in step with their vertices.
std::string Zeros(const ExportedMesh& mesh, size_t perLine, const char* zero) {
    return Listed(mesh.vertices.size(), perLine, longIndent, [&](size_t) { return zero; });
}

std::string ModelName(const Meshes& meshes, const std::string& path) {
    // Without a slash, npos + 1 wraps to 0 and the whole path is the file name.
    const std::string file = path.substr(path.rfind('/') + 1);
    // "out/tree.fbx" gives "tree". A name without a dot is kept whole, as substr takes npos for
    // the rest of the text.
    return file.size() > longestName ? meshes.front().name : file.substr(0, file.rfind('.'));
}

// The total counts one model for each mesh and the global settings: two meshes give 3.
std::string Head(size_t meshCount, const std::string& name) {
    return Concat(R"(; Object definitions
;------------------------------------------------------------------
Definitions:  {
    Version: 100
    Count: )",
                  meshCount + 1, R"(
    ObjectType: "Model" {
        Count: )",
                  meshCount, R"(
    }

    ObjectType: "GlobalSettings" {
        Count: 1
    }
}

; Object properties
;------------------------------------------------------------------
Objects:  {
    Model: "Model::)",
                  name, R"(", "Mesh" {
        Version: 232
        Properties60:  {
            Property: "GeometricScaling", "Vector3D", "",1,1,1
            Property:"Show","bool","",1
            Property:"NegativePercentShapeSupport","bool","",1
            Property:"DefaultAttributeIndex","int","",0
            Property:"Visibility","Visibility","A+",1
            Property:"Color","ColorRGB","N",0.23921568627451,0.52156862745098,0.0235294117647059
            Property: "BBoxMin","Vector3D","N",0,0,0
            Property: "BBoxMax","Vector3D","N",0,0,0
        }
        MultiLayer: 1
        MultiTake: 1
        Shading: T
        Culling: "CullingOff"
)");
}

// The x axis is mirrored, and so the winding is reversed. A polygon's last index is complemented.
std::string Geometry(const Meshes& meshes) {
    std::string vertices, triangles;
    // The number of vertices in the meshes before this one. Each mesh counts its indices from 0,
    // while the file has a single list.
    int offset = 0;
    for (const ExportedMesh& mesh : meshes) {
        vertices += Listed(mesh.vertices.size(), 3, shortIndent,
                           [&](size_t i) { return Mirrored(mesh.vertices[i]); });
        // The division drops one or two indices left over at the end.
        triangles += Listed(mesh.triangles.size() / 3, 3, shortIndent, [&](size_t i) {
            const int* corner = &mesh.triangles[3 * i];
            // The second and third corners change places to undo the flip from mirroring. The
            // complement marks the polygon's end and keeps index 0 distinct, as ~0 is -1. After a
            // mesh of 4 vertices, the triangle 0, 1, 2 becomes 4, 6, -6.
            return Numbers(corner[0] + offset, corner[2] + offset, ~(corner[1] + offset));
        });
        // Must follow the triangles, which need the offset from before this mesh.
        offset += int(mesh.vertices.size());
    }
    return Concat("        Vertices: ", vertices, shortIndent, "PolygonVertexIndex: ", triangles, shortIndent,
                  "GeometryVersion: 124\n");
}

// Normals are mirrored like the vertices. Unlike the other layers they have no zeros to fall back
// on, so a mesh must bring one for each vertex.
std::string Normals(const ExportedMesh& mesh) {
    return Listed(mesh.normals.size(), 4, longIndent, [&](size_t i) { return Mirrored(mesh.normals[i]); });
}

std::string Colors(const ExportedMesh& mesh) {
    // With too few colours the whole mesh gets zeros, and those it has are not written.
    if (mesh.colors.size() < mesh.vertices.size()) return Zeros(mesh, 4, "0,0,0,0,");
    std::string text;
    for (Color color : mesh.colors) text += Numbers(color.r, color.g, color.b, color.a);
    return text;
}

std::string FirstUV(const ExportedMesh& mesh) {
    // As with colours, an incomplete channel is replaced as a whole.
    if (mesh.uv.size() < mesh.vertices.size()) return Zeros(mesh, 4, "0.0,0.0,");
    return Listed(mesh.uv.size(), 8, longIndent, [&](size_t i) { return Pair(mesh.uv[i]); });
}

std::string SecondUV(const ExportedMesh& mesh) {
    if (mesh.uv2.size() >= mesh.vertices.size())
        return Listed(mesh.uv2.size(), 1, longIndent, [&](size_t i) { return Pair(mesh.uv2[i]); }) +
               longIndent + longIndent;
    // No second channel at all is an ordinary case and passes silently. Only an incomplete one is
    // logged before zeros replace it.
    if (!mesh.uv2.empty()) LogInfo(mesh.name, " has less uv2 verticles then mesh verticles");
    return Zeros(mesh, 1, "0.0,0.0,");
}

// The kind carries the layer's index, as in "UV: 1". Since the mapping is by vertex and direct,
// entry n belongs to vertex n of the merged list, and entriesOf is called for one mesh at a time
// in the order Geometry uses.
std::string LayerElement(const Meshes& meshes, const char* kind, const char* name, const char* list,
                         std::string (*entriesOf)(const ExportedMesh&)) {
    std::string text = Concat("        LayerElement", kind, " {", longIndent, "Version: 101", longIndent,
                              "Name: \"", name, "\"", longIndent, "MappingInformationType: \"ByVertice\"",
                              longIndent, "ReferenceInformationType: \"Direct\"", longIndent, list, ": ");
    for (const ExportedMesh& mesh : meshes) text += entriesOf(mesh);
    return text + shortIndent + "}\n";
}

// Closes the model and the objects that Head left open, then writes the connections.
std::string Tail(size_t meshCount, const std::string& name) {
    std::string text = "        Layer: 0 {\n            Version: 100\n";
    for (const char* type : {"Normal", "Material", "Texture", "BumpTextures", "UV", "Color"})
        text += Concat("            LayerElement:  {", longIndent, "    Type: \"LayerElement", type, "\"",
                       longIndent, "    TypedIndex: 0", longIndent, "}\n");
    text += R"(        }
        NodeAttributeName: "Geometry::Mesh1"
    }
    GlobalSettings:  {
        Version: 1000
        Properties60:  {
            Property: "UpAxis", "int", "",1
            Property: "UpAxisSign", "int", "",1
            Property: "FrontAxis", "int", "",2
            Property: "FrontAxisSign", "int", "",1
            Property: "CoordAxis", "int", "",0
            Property: "CoordAxisSign", "int", "",1
            Property: "OriginalUpAxis", "int", "",1
            Property: "OriginalUpAxisSign", "int", "",1
            Property: "UnitScaleFactor", "double", "",1
        }
    }
}


; Object connections
;------------------------------------------------------------------

Connections:  {
)";
    // The name is the same each time, because the meshes share one model name; the number of lines
    // matches the model count in Head.
    for (size_t i = 0; i < meshCount; ++i)
        text += Concat("    Connect: \"OO\", \"Model::", name, "\", \"Model::Scene\"\n");
    return text + "}\n";
}
}  // namespace

std::string FBXExporter::FBXHeader() { return WithCrLf(header); }
std::string FBXExporter::FBXFooter() { return WithCrLf(footer); }

void FBXExporter::ExportMesh(const Meshes& meshes, const std::string& path) {
    // Comes first, since ModelName may read the first mesh.
    if (meshes.empty()) throw std::invalid_argument("There is no mesh to export to " + path);
    const std::string name = ModelName(meshes, path);
    const std::string body = Head(meshes.size(), name) + Geometry(meshes) +
                             LayerElement(meshes, "Normal: 0", "", "Normals", Normals) +
                             LayerElement(meshes, "Color: 0", "ColorChannel_1", "Colors", Colors) +
                             LayerElement(meshes, "UV: 0", "UVChannel_1", "UV", FirstUV) +
                             LayerElement(meshes, "UV: 1", "UVChannel_2", "UV", SecondUV) +
                             Tail(meshes.size(), name);
    WriteFile(path, FBXHeader() + WithCrLf(body) + FBXFooter());
    LogInfo("Finished exporting");
}
