// To which tone a pixel belongs in its neighbourhood, from the curves of LocalStructureCurves.
uniform sampler2D structureHistogramTexture;  // a row of tiles is a row of texels, 64 a tile
uniform vec2 structureCountTiles;             // tiles in the texture
uniform vec2 structureExtent;                 // tiles that the picture covers; its edge cuts the last ones

float tileLevel(vec2 tile, float bin) {
  float low = floor(bin), high = min(low + 1.0, 63.0);
  float start = tile.x * 64.0 + 0.5, row = (tile.y + 0.5) / structureCountTiles.y, width = structureCountTiles.x * 64.0;
  return mix(texture2D(structureHistogramTexture, vec2((start + low) / width, row)).a,
             texture2D(structureHistogramTexture, vec2((start + high) / width, row)).a, bin - low);
}

// Four tiles and two bins are blended: with fewer, tiles or bands show in skies.
float level(float tone) {
  vec2 place = clamp(imageCoord * structureExtent - 0.5, vec2(0.0), structureCountTiles - 1.0);
  vec2 first = floor(place), next = min(first + 1.0, structureCountTiles - 1.0), part = place - first;
  float bin = 63.0 * clamp(tone, 0.0, 1.0);
  float value = mix(mix(tileLevel(first, bin), tileLevel(vec2(next.x, first.y), bin), part.x),
                    mix(tileLevel(vec2(first.x, next.y), bin), tileLevel(next, bin), part.x), part.y);
  return (255.0 * value - 2.0) / 252.0;  // the curves count a bin as four levels, from its middle
}

// Leaves noise alone and tames edges.
float core(float s) { return s * smoothstep(0.003, 0.035, abs(s)) / (1.0 + 2.5 * abs(s)); }
