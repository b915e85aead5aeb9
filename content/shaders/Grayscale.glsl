uniform float _Saturation;  // 0 is gray, 1 leaves the colors as they are

void main() {
    vec4 seen = texture(picture, at, -0.5) * tint;
    color = vec4(mix(vec3(dot(seen.rgb, vec3(0.3, 0.59, 0.11))), seen.rgb, _Saturation), seen.a);
}
