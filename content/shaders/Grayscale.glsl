void main() {
    vec4 seen = texture(picture, at, -0.5) * tint;
    color = vec4(vec3(dot(seen.rgb, vec3(0.3, 0.59, 0.11))), seen.a);
}
