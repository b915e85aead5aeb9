// Colour that reaches in from the rim, and leaves the middle clear.
uniform float _Visibility;

void main() {
    vec2 far = second * second;
    color = tint * (0.85 * _Visibility * smoothstep(0.45, 1.15, sqrt(length(far))));
}
