// A picture in a colour that the material holds, so that a new one costs no new quads.
uniform vec4 _Color;

void main() { color = texture(picture, at, -0.5) * tint * vec4(_Color.rgb * _Color.a, _Color.a); }
