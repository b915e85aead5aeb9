// Colour that reaches in from the rim, and leaves the middle clear.
uniform float _Visibility;

void main() {
    vec2 far = second * second;
    color = tint * (0.75 * _Visibility * smoothstep(0.6, 1.2, sqrt(length(far))));
}
