#include <filter.fsh>

uniform sampler2D mixTexture;  // the whole picture
uniform float mixFactor;

void main() { gl_FragColor = mix(texture2D(sourceTexture, textureCoord), texture2D(mixTexture, imageCoord), mixFactor); }
