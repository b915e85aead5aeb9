// The material's own texture over the whole graphic.
uniform sampler2D _MainTex;

void main() { color = texture(_MainTex, at) * tint; }
