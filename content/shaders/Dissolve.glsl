// From a frozen picture (0) to the present one (1), in flakes.
uniform sampler2D _SnapshotTex;
uniform float _Progress;

float Noise(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }

void main() {
    const float softness = 0.15;
    vec2 place = at * vec2(18.0, 32.0);
    vec2 cell = floor(place), part = smoothstep(0.0, 1.0, fract(place));
    float flake = mix(mix(Noise(cell), Noise(cell + vec2(1, 0)), part.x),
                      mix(Noise(cell + vec2(0, 1)), Noise(cell + vec2(1, 1)), part.x), part.y);
    float share = clamp((_Progress * (1.0 + softness) - flake) / softness, 0.0, 1.0);
    color = mix(texture(_SnapshotTex, at), texture(picture, at), share);
}
