package host;

import android.graphics.Bitmap;
import java.util.HashMap;
import java.util.Map;
import java.util.function.Supplier;

/** The pictures that filters ask their host for: curves, frames, scratches. Each is drawn on first use. */
public final class HostPictures {
  private final Map<String, Supplier<Bitmap>> drawers = new HashMap<>();
  private final Map<String, Bitmap> drawn = new HashMap<>();

  public HostPictures() {
    CurvePictures.addTo(this);
    LightPictures.addTo(this);
    ScratchPictures.addTo(this);
    FramePictures.addTo(this);
  }

  void add(String name, Supplier<Bitmap> drawer) { drawers.put(name, drawer); }

  /** A new bitmap each time, since the library recycles what it gets; null for an unknown name. */
  public synchronized Bitmap draw(String name) {
    Supplier<Bitmap> drawer = drawers.get(name);
    if (drawer == null) return null;
    return drawn.computeIfAbsent(name, unused -> drawer.get()).copy(Bitmap.Config.ARGB_8888, true);
  }
}
