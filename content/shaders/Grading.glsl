// Gives every colour another one, out of a table.
uniform sampler3D _LUTTex;
uniform float _LUTVisibility;

void main() {
    vec4 seen = texture(picture, at);
    vec3 wanted = seen.rgb;
#ifdef HIGH_COLOR_RANGE
    wanted = clamp(wanted, 0.0, 1.0);
#endif
    float size = float(textureSize(_LUTTex, 0).x);
    vec3 graded = texture(_LUTTex, (wanted * (size - 1.0) + 0.5) / size).rgb; // from middle to middle
    color = vec4(mix(seen.rgb, graded, _LUTVisibility), seen.a);
}
