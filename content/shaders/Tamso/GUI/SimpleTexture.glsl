// A texture as it is. Its material knows it as "_MainTex", too.
void main() { color = texture(picture, at) * tint; }
