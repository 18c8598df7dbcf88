precision highp float;

uniform lowp sampler2D sourceTexture;

varying vec2 textureCoord;

void main() { gl_FragColor = texture2D(sourceTexture, textureCoord); }
