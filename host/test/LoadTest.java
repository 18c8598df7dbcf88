import static org.junit.Assert.*;

import com.vendra.android.libraries.quillmark.core.NativeCore;
import host.Colours;
import java.io.File;
import java.lang.ref.WeakReference;
import java.net.URL;
import java.net.URLClassLoader;
import org.junit.Test;

public class LoadTest {
  /** What an app does with the library, whichever class loader brought it. */
  public static class Use implements Runnable {
    @Override
    public void run() {
      NativeCore.load();
      float[] histogram = new NativeCore().calculateImageHistogram(Colours.draw(30, 20, (x, y) -> 0xFF808080));
      assertTrue(histogram.length > 0);
    }
  }

  private static WeakReference<ClassLoader> useInClassLoaderOfItsOwn() throws Exception {
    String[] folders = System.getProperty("java.class.path").split(File.pathSeparator);
    URL[] classPath = new URL[folders.length];
    for (int i = 0; i < folders.length; ++i) classPath[i] = new File(folders[i]).toURI().toURL();
    try (URLClassLoader loader = new URLClassLoader(classPath, ClassLoader.getPlatformClassLoader())) {
      ((Runnable) loader.loadClass("LoadTest$Use").getDeclaredConstructor().newInstance()).run();
      return new WeakReference<>(loader);
    }
  }

  /** The VM gives the library free a moment after the class loader that had it is gone. */
  private static WeakReference<ClassLoader> useOnceItIsFree() throws Exception {
    for (int tries = 0; ; ++tries) {
      try {
        return useInClassLoaderOfItsOwn();
      } catch (UnsatisfiedLinkError e) {
        if (tries == 500) throw e;
        Thread.sleep(20);
      }
    }
  }

  /** The VM lets a second class loader have a library only once the first has gone and JNI_OnUnload has run. */
  @Test
  public void theLibraryCanBeLoadedAgain() throws Exception {
    for (int time = 0; time < 3; ++time) {
      WeakReference<ClassLoader> loader = useOnceItIsFree();
      for (int i = 0; i < 1000 && loader.get() != null; ++i) {
        System.gc();
        Thread.sleep(20);
      }
      assertNull("still in use", loader.get());
    }
  }
}
