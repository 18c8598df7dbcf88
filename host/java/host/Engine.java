package host;

import android.graphics.Bitmap;
import com.vendra.android.libraries.quillmark.core.FilterChain;
import com.vendra.android.libraries.quillmark.core.NativeCore;
import com.vendra.android.libraries.quillmark.core.NativeFilterParameter;
import com.vendra.android.libraries.quillmark.core.RenderContext;
import com.vendra.android.libraries.quillmark.core.Tile;
import java.util.List;

/** The library as an app drives it: on one thread with a GL context. */
final class Engine {
  private static final int NEAREST = 0x2600, RGBA = 0x1908, CLAMP_TO_EDGE = 0x812F;

  final NativeCore core;

  Engine() {
    long context = HostGl.createContext();
    if (context == 0 || !HostGl.makeCurrent(context)) {
      throw new Misuse("No OpenGL ES here. The package libgl1-mesa-dri brings one that needs no graphics card.");
    }
    core = new NativeCore();
    core.pictures = new HostPictures()::draw;
  }

  /** Whether this build of the library has the filter. */
  boolean knows(Effect effect) {
    NativeFilterParameter parameter = Edit.create(effect.type);
    boolean known = parameter.getFloatKeys().length > 0 || effect == Effect.CONTROL_POINTS;
    parameter.dispose();
    return known;
  }

  /** At which resolution filters take frames, scratches and the like. */
  static final int PREVIEW = 2, FULL = 3;

  /** The photo with the edits in order, cropped and straightened as the chain says. */
  Bitmap render(Bitmap photo, List<Edit> edits, FilterChain chain, int resolution) {
    core.source = photo;
    NativeFilterParameter points = null;
    for (Edit edit : edits) {
      NativeFilterParameter parameter = edit.toParameter(this);
      if (edit.effect != Effect.CONTROL_POINTS) {
        chain.add(parameter);
        continue;
      }
      // All control points in a row belong to one edit.
      if (points == null) chain.add(points = Edit.create(edit.effect.type));
      points.addSubParameters(parameter);
    }
    return core.renderFilterChain(photo, chain, resolution, false);
  }

  /** Retro sets the values of a style only on the filter that draws on screen. */
  void applyRetroStyle(NativeFilterParameter parameter) {
    core.activateOnScreenFilter(parameter.getFilterType(), false);
    Bitmap small = core.scaleImage(core.source, 1, 1);
    int texture = core.createRGBX8TextureFromBitmap(NEAREST, RGBA, CLAMP_TO_EDGE, small, 0, 0, 1, 1);
    HostGl.bindTarget(1, 1);
    RenderContext context = new RenderContext(1, 1, 1, 1, 1, 1, texture);
    Tile tile = new Tile(0, 0, 1, 1, texture, null);
    try {
      // Its pictures are prepared on a worker.
      while (core.onscreenFilterTileToScreen(parameter, context, tile, 1, 1, true, false, 0, 0, 1, 1)
             != parameter.getFilterType()) {
        if (!core.awaitRerender(10_000)) return;
      }
    } catch (InterruptedException e) {
      Thread.currentThread().interrupt();
    }
    core.nativeContextAction(parameter.getHandle(), 6);
    core.deleteTexture(texture);
    core.deactivateOnScreenFilter();
  }
}
