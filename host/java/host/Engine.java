package host;

import android.graphics.Bitmap;
import com.vendra.android.libraries.quillmark.core.FilterChain;
import com.vendra.android.libraries.quillmark.core.NativeCore;
import com.vendra.android.libraries.quillmark.core.NativeFilterParameter;
import com.vendra.android.libraries.quillmark.core.RenderContext;
import com.vendra.android.libraries.quillmark.core.Tile;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.Paths;
import java.util.List;
import java.util.Map;

/**
 * The library as an app drives it: on one thread with a GL context. HostGl and Misuse are for the desktop: an app has
 * such a thread, and its own way to tell people what is wrong.
 */
final class Engine {
  /** At which resolution filters take frames, scratches and the like. */
  static final int PREVIEW = 2, FULL = 3;

  private static final int NEAREST = 0x2600, RGBA = 0x1908, CLAMP_TO_EDGE = 0x812F;

  final NativeCore core;

  Engine() {
    long context = HostGl.createContext();
    if (context == 0 || !HostGl.makeCurrent(context)) {
      throw new Misuse("No OpenGL ES here. The package libgl1-mesa-dri brings one that needs no graphics card.");
    }
    core = new NativeCore();
    core.pictures = new HostPictures()::draw;
    addFaceModels(core.rawResources);
  }

  /** By the names under which the library asks for them. It does without those that are empty, but wants an answer. */
  private static void addFaceModels(Map<String, byte[]> resources) {
    for (String name : new String[] {"face_age", "face_beard", "face_female"}) resources.put(name, new byte[0]);
    Path folder = Paths.get(System.getProperty("quillmark.facemodels"));
    try {
      for (String name : new String[] {"face_finder", "face_landmarks"}) {
        resources.put(name, Files.readAllBytes(folder.resolve(name + ".bin")));
      }
    } catch (IOException e) {
      throw new Misuse("A face model can't be read: " + e.getMessage());
    }
  }

  /** The photo with the edits in order, cropped and straightened as the chain says. */
  Bitmap render(Bitmap photo, List<Edit> edits, FilterChain chain, int resolution) {
    core.source = photo;
    NativeFilterParameter points = null;
    for (Edit edit : edits) {
      NativeFilterParameter parameter = edit.toParameter(this);
      if (edit.effect != Effect.CONTROL_POINTS) {
        chain.add(parameter);
        points = null;
        continue;
      }
      // All control points in a row belong to one edit.
      if (points == null) chain.add(points = NativeFilterParameter.create(edit.effect.type));
      points.addSubParameters(parameter);
    }
    core.previewProgress.clear();
    Bitmap result = core.renderFilterChain(photo, chain, resolution, false);
    // When auto-enhance fails, it leaves the picture as it was and its progress is negative.
    if (result == null || core.previewProgress.contains(-1f)) {
      throw new Misuse("The picture could not be edited; QUILLMARK_LOG=0 ./run ... tells why.");
    }
    return result;
  }

  /** Retro sets the values of a style only on the filter that draws on screen. */
  void applyRetroStyle(NativeFilterParameter parameter) {
    preview(parameter, 1, 1);
    core.nativeContextAction(parameter.getHandle(), 6);
    core.deactivateOnScreenFilter();
  }

  /** What auto-enhance's preview finds. */
  Faces findFaces(Bitmap photo) {
    core.source = photo;
    NativeFilterParameter parameter = Edit.parse(Effect.AUTO_ENHANCE.title()).toParameter(this);
    preview(parameter, photo.getWidth(), photo.getHeight());
    core.deactivateOnScreenFilter();
    if (!parameter.hasBufferKey(201)) {
      throw new Misuse("Faces could not be searched; QUILLMARK_LOG=0 ./run ... tells why.");
    }
    return new Faces(parameter.getParameterBuffer(201));
  }

  /** Has the filter work on the photo in that size, as for a screen, until it is ready. One pixel of it is drawn. */
  private void preview(NativeFilterParameter parameter, int width, int height) {
    core.activateOnScreenFilter(parameter.getFilterType(), false);
    Bitmap small = core.scaleImage(core.source, 1, 1);
    int texture = core.createRGBX8TextureFromBitmap(NEAREST, RGBA, CLAMP_TO_EDGE, small, 0, 0, 1, 1);
    HostGl.bindTarget(1, 1);
    RenderContext context = new RenderContext(width, height, width, height, 1, 1, texture);
    Tile tile = new Tile(0, 0, 1, 1, texture, null);
    try {
      // The filter gets ready on a worker.
      while (core.onscreenFilterTileToScreen(parameter, context, tile, 1, 1, true, false, 0, 0, 1, 1)
             != parameter.getFilterType()) {
        if (!core.awaitRerender(10_000)) break;
      }
    } catch (InterruptedException e) {
      Thread.currentThread().interrupt();
    }
    core.deleteTexture(texture);
  }
}
