#include <cstring>

#include "base/image/crop.h"
#include "base/image/reorient.h"
#include "base/image/scale.h"
#include "base/opengles2/context.h"
#include "base/opengles2/offscreen_renderer.h"
#include "base/opengles2/texture.h"
#include "base/port/logging.h"
#include "base/strings/string_printf.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/autotune/autotune.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filters.h"
#include "filtering/filterchain/filter_chain_renderer.h"
#include "filtering/transforms/parameter_transforms.h"
#include "jni/editor_application_interface.h"
#include "jni/handle.h"
#include "jni/imagedata_wrapper_android_bitmap.h"
#include "jni/jni_util.h"
#include "jni/native_name.h"

// The natives of the Java class NativeCore. All run on the host's GL thread with its context current, and leave it so.
namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {
namespace {

using base::image::CreateJavaBitmap;
using base::image::ImageDataWrapper;
using base::image::ImageDataWrapperAndroidBitmap;
using base::opengles2::Context;
using base::opengles2::OffscreenRendererRenderBuffer;
using base::opengles2::ScopedContextRestorer;
using base::thread::WorkerThreadPool;
using filter::EmptyFilter;
using filter::FilterRegistry;
using filter::RenderContext;
using filter::TileInfo;
using filterchain::FilterParameter;

constexpr int32_t kControlPoints = 3;
constexpr int32_t kBlackAndWhite = 7;

// The context that the editor draws in off screen, and what it draws into.
struct Offscreen {
  std::unique_ptr<Context> context = Context::Create();
  OffscreenRendererRenderBuffer target;

  ~Offscreen() { context->MakeCurrent(); }
};

// What lives from one native to the next. Never destroyed: at exit neither GL nor the Java VM can be called.
auto& application = *new std::unique_ptr<AndroidApplicationIF>;
auto& offscreen = *new std::unique_ptr<Offscreen>;
auto& default_filter = *new std::unique_ptr<EmptyFilter>;    // draws while the chosen one can't
auto& onscreen_filter = *new std::unique_ptr<EmptyFilter>;   // none for type 1
auto& offscreen_filter = *new std::unique_ptr<EmptyFilter>;  // for renders into bitmaps
bool default_filter_is_external = false;
bool onscreen_filter_is_prepared = false;

AndroidApplicationIF* EnsureApplicationIF(JNIEnv* env, jobject core) {
  if (!application) application = std::make_unique<AndroidApplicationIF>(env, core);
  return application.get();
}

// Makes it on first use. The caller's context stays current.
bool EnsureOffscreen(const char* native) {
  if (offscreen) return true;
  const ScopedContextRestorer restorer;
  if (!Context::GetCurrent()->IsValid()) {
    LOG(ERROR) << base::StringPrintf("%s failed (no current context)", native);
    return false;
  }
  auto created = std::make_unique<Offscreen>();
  if (!created->context->IsValid()) return false;
  offscreen = std::move(created);
  return true;
}

void EnsureDefaultFilter(JNIEnv* env, jobject core, bool external_texture) {
  if (default_filter && default_filter_is_external == external_texture) return;
  default_filter = FilterRegistry::GetInstance().CreateFilter(1, EnsureApplicationIF(env, core), external_texture);
  default_filter_is_external = external_texture;
}

// With the context current that it draws in: some drivers crash when another one deletes what is in use there.
void ReplaceOffscreenFilter(int32_t type) {
  const ScopedContextRestorer restorer;
  if (offscreen) offscreen->context->MakeCurrent();
  offscreen_filter.reset();
  if (type) offscreen_filter = FilterRegistry::GetInstance().CreateOffscreenFilter(type, application.get());
}

bool ActivateOffscreenFilter(JNIEnv* env, jobject core, const char* native, int32_t type) {
  if (offscreen_filter && offscreen_filter->GetFilterType() == type) return true;
  if (!EnsureOffscreen(native)) return false;
  EnsureApplicationIF(env, core);
  ReplaceOffscreenFilter(type);
  return offscreen_filter != nullptr;
}

// Some filters draw on screen through their off-screen twin too, where the host asks for that look.
void ActivateOffscreenTwin(JNIEnv* env, jobject core, const char* native, int32_t type) {
  if (type == kControlPoints || type == kBlackAndWhite) ActivateOffscreenFilter(env, core, native, type);
}

void DeactivateOnscreenFilter() {
  onscreen_filter.reset();
  default_filter.reset();
  onscreen_filter_is_prepared = false;
}

EmptyFilter* SelectOnscreenFilter(bool use_offscreen_variant) {
  if (!onscreen_filter || application->GetCompare()) return default_filter.get();
  if (use_offscreen_variant && offscreen_filter) {
    const int32_t type = offscreen_filter->GetFilterType();
    if (type == kControlPoints || type == kBlackAndWhite) return offscreen_filter.get();
  }
  return onscreen_filter.get();
}

// Prepares a filter until the results of its job, if it has one, are there.
void PrepareCompletely(const FilterParameter& parameter, const RenderContext& context, EmptyFilter* filter) {
  filter->Prepare(parameter, context);
  WorkerThreadPool::GetInstance(application.get()).WaitForMainWorker();
  filter->Prepare(parameter, context);
}

void SetSize(int width, int height, RenderContext* context) {
  context->hundredPercentWidth = context->scaledWidth = width;
  context->hundredPercentHeight = context->scaledHeight = height;
}

// What the off-screen filter makes of one tile, as a new bitmap.
jobject RenderTileToBitmap(JNIEnv* env, const FilterParameter& parameter, const RenderContext& context,
                           const TileInfo& tile) {
  PrepareCompletely(parameter, context, offscreen_filter.get());
  offscreen->target.SetSize(tile.width, tile.height);
  offscreen_filter->RenderImage(parameter, context, tile, &offscreen->target);
  ImageDataWrapper pixels(tile.width, tile.height);
  offscreen->target.ReadPixels(pixels.data());
  return CreateJavaBitmap(env, pixels);
}

bool CanHavePixels(const char* native, int width, int height) {
  if (width >= 1 && height >= 1 && base::image::SizeIsSafe(width, height)) return true;
  LOG(ERROR) << native << ": wrong size " << width << " x " << height;
  return false;
}

bool CanRenderOffscreen(const char* native, int width, int height) {
  if (offscreen && offscreen_filter) return CanHavePixels(native, width, height);
  LOG(ERROR) << native << ": no off-screen context or filter";
  return false;
}

// One log line tells why a bitmap isn't.
bool IsReadable(const char* native, const ImageDataWrapperAndroidBitmap& image) {
  if (!image.data()) LOG(ERROR) << native << ": " << image.failure();
  return image.data() != nullptr;
}

GLuint CreateTextureFromRegion(const char* native, GLenum filter, GLenum format, GLenum wrap,
                               const ImageDataWrapperAndroidBitmap& image, const base::image::PixelRect& region) {
  if (!IsReadable(native, image)) return 0;
  const std::unique_ptr<ImageDataWrapper> pixels = base::image::CropImage(image, region);
  if (!pixels) {
    LOG(ERROR) << native << ": the region is not inside the bitmap";
    return 0;
  }
  return base::opengles2::CreateTextureFromPixels(region.width, region.height, filter, format, wrap, pixels->data());
}

jobject RenderChainToBitmap(JNIEnv* env, const char* native, jobject chain, int mode, ImageDataWrapper* image) {
  const auto native_chain = FilterChainFromJava(env, chain);
  if (!native_chain) {
    LOG(ERROR) << native << ": no filter chain";
    return nullptr;
  }
  filterchain::FilterChainRenderer renderer(application.get());
  if (!renderer.IsValid()) return nullptr;
  const bool is_reduced = mode == filter::kRenderScaleSmall || mode == filter::kRenderScalePreview;
  renderer.Render(*native_chain, is_reduced ? mode : filter::kRenderScaleFull, image);
  return CreateJavaBitmap(env, *image);
}

std::unique_ptr<ImageDataWrapper> CopyOfBitmap(JNIEnv* env, const char* native, jobject bitmap) {
  const ImageDataWrapperAndroidBitmap image(env, bitmap);
  return IsReadable(native, image) ? image.Clone() : nullptr;
}

const filterchain::FilterParameterDescriptor& DescriptorOf(int32_t type) {
  static const filterchain::FilterParameterDescriptor nothing(0, {});
  const auto* descriptor = FilterRegistry::GetInstance().GetDescriptor(type);
  return descriptor ? *descriptor : nothing;
}

}  // namespace

#define NATIVE(type, method) QUILLMARK_NATIVE(type, NativeCore, method)

NATIVE(void, verifyLibraryHasBeenLoadedProperly)(JNIEnv*, jobject) {}

NATIVE(jint, initOffscreenContext)(JNIEnv*, jobject) {
  if (!EnsureOffscreen(__func__)) return -1;
  offscreen->context->MakeCurrent();
  return 0;
}

NATIVE(void, deleteOffscreenContext)(JNIEnv*, jobject) { offscreen.reset(); }

NATIVE(jboolean, offscreenContextMakeCurrent)(JNIEnv*, jobject) {
  return offscreen && offscreen->context->MakeCurrent();
}

NATIVE(jint, activateOnScreenFilter)(JNIEnv* env, jobject core, jint type, jboolean external_texture) {
  EnsureDefaultFilter(env, core, external_texture);
  if (onscreen_filter && onscreen_filter->GetFilterType() == type) {
    onscreen_filter->InvalidateCache();  // the picture may be another
    if (!offscreen_filter) ActivateOffscreenTwin(env, core, __func__, type);
    return 1;
  }
  onscreen_filter.reset();
  onscreen_filter_is_prepared = false;
  if (type == 1) return 0;
  onscreen_filter = FilterRegistry::GetInstance().CreateFilter(type, application.get(), external_texture);
  ActivateOffscreenTwin(env, core, __func__, type);
  return 0;
}

NATIVE(jint, activateOffScreenFilter)(JNIEnv* env, jobject core, jint type) {
  return ActivateOffscreenFilter(env, core, __func__, type) ? 0 : -1;
}

NATIVE(void, deactivateOnScreenFilter)(JNIEnv*, jobject) { DeactivateOnscreenFilter(); }

NATIVE(void, deactivateOffScreenFilter)(JNIEnv*, jobject) { ReplaceOffscreenFilter(0); }

// No filter keeps anything of the surface.
NATIVE(void, onSurfaceChanged)(JNIEnv*, jobject) {}

NATIVE(void, offscreenPrepareToApplyImage)(JNIEnv* env, jobject core) {
  WorkerThreadPool::GetInstance(EnsureApplicationIF(env, core)).WaitForMainWorker();
  if (onscreen_filter && onscreen_filter->GetFilterType() == kControlPoints) DeactivateOnscreenFilter();
}

// Filters start their jobs themselves when they are prepared, so there is nothing to preprocess or to cancel.
NATIVE(jboolean, preprocessFilter)(JNIEnv*, jobject, jlong, jint, jint) {
  if (!onscreen_filter) LOG(ERROR) << "The Filter must be initialized before calling Preprocess";
  return false;
}

NATIVE(void, setCancelPreprocess)(JNIEnv*, jobject, jboolean) {}

NATIVE(jint, onscreenFilterTileToScreen)
(JNIEnv* env, jobject core, jobject java_parameter, jobject render_context, jobject tile, jint target_width,
 jint target_height, jboolean prepare, jboolean use_offscreen_variant, jint x, jint y, jint width, jint height) {
  if (!default_filter) EnsureDefaultFilter(env, core, false);
  const RenderContext context = RenderContextFromJava(env, render_context);
  const auto parameter = FilterParameterFromJava(env, java_parameter);
  parameter->SetParameterFloat(450, use_offscreen_variant ? 1 : 0);

  EmptyFilter* filter = SelectOnscreenFilter(use_offscreen_variant);
  if (prepare) onscreen_filter_is_prepared = filter->Prepare(*parameter, context);
  if (!onscreen_filter_is_prepared) {
    filter = default_filter.get();
    filter->Prepare(*parameter, context);
  }
  filter->RenderTile(*parameter, context, TileInfoFromJava(env, tile), target_width, target_height, x, y, width,
                     height);
  if (filter->ContextAction(parameter.get(), 8) != 0) CopyFilterParameterToJava(env, java_parameter, *parameter);
  return filter->GetFilterType();
}

NATIVE(jint, nativeContextAction)(JNIEnv*, jobject, jlong parameter, jint action) {
  if (!onscreen_filter || !onscreen_filter_is_prepared || !parameter) return -1;
  return onscreen_filter->ContextAction(FromHandle<FilterParameter>(parameter), action);
}

NATIVE(void, deleteTexture)(JNIEnv*, jobject, jint texture) { base::opengles2::DeleteTexture(texture); }

NATIVE(jint, createRGBX8TextureFromBitmap)
(JNIEnv* env, jobject, jint filter, jint format, jint wrap, jobject bitmap, jint x, jint y, jint width, jint height) {
  const ImageDataWrapperAndroidBitmap image(env, bitmap);
  const GLuint texture = CreateTextureFromRegion(__func__, filter, format, wrap, image, {x, y, width, height});
  return texture ? static_cast<jint>(texture) : -1;
}

NATIVE(void, setRenderScaleMode)(JNIEnv*, jobject, jint mode) { filter::SetRenderScaleMode(mode); }

NATIVE(jboolean, frameShouldShuffle)(JNIEnv*, jobject, jint frame) { return filter::FrameShouldShuffle(frame); }

NATIVE(jobject, offscreenFilterPreviewToBitmap)
(JNIEnv* env, jobject, jobject java_parameter, jobject render_context, jint width, jint height) {
  if (!CanRenderOffscreen(__func__, width, height)) return nullptr;
  const ScopedContextRestorer restorer;
  offscreen->context->MakeCurrent();
  RenderContext context = RenderContextFromJava(env, render_context);
  SetSize(width, height, &context);
  TileInfo tile;
  tile.width = width;
  tile.height = height;
  tile.sourceTexture = context.previewSrcTexture;
  filter::SetRenderScaleMode(filter::kRenderScaleSmall);
  const jobject bitmap = RenderTileToBitmap(env, *FilterParameterFromJava(env, java_parameter), context, tile);
  filter::ResetRenderScaleMode();
  return bitmap;
}

NATIVE(jobject, offscreenFilterHundredPercentRegion)
(JNIEnv* env, jobject, jobject java_parameter, jobject source, jint x, jint y, jint width, jint height) {
  if (!CanRenderOffscreen(__func__, width, height)) return nullptr;
  const ScopedContextRestorer restorer;
  offscreen->context->MakeCurrent();
  const ImageDataWrapperAndroidBitmap image(env, source);
  TileInfo tile;
  tile.x = x, tile.y = y, tile.width = width, tile.height = height;
  tile.sourceTexture =
      CreateTextureFromRegion(__func__, GL_NEAREST, GL_RGBA, GL_CLAMP_TO_EDGE, image, {x, y, width, height});
  if (!tile.sourceTexture) return nullptr;
  RenderContext context;
  SetSize(image.width(), image.height(), &context);
  const jobject bitmap = RenderTileToBitmap(env, *FilterParameterFromJava(env, java_parameter), context, tile);
  base::opengles2::DeleteTexture(tile.sourceTexture);
  return bitmap;
}

NATIVE(jboolean, createOnscreenOutputHistogram)
(JNIEnv* env, jobject core, jobject java_parameter, jobject render_context, jfloatArray output) {
  if (!output || env->GetArrayLength(output) < kHistogramValues) {
    LOG(ERROR) << __func__ << ": no room for " << kHistogramValues << " values";
    return false;
  }
  EnsureApplicationIF(env, core);
  EmptyFilter* filter = SelectOnscreenFilter(false);
  RenderContext context = RenderContextFromJava(env, render_context);
  const int width = context.previewWidth, height = context.previewHeight;
  if (!filter || !context.previewSrcTexture || width < 1 || height < 1 || !EnsureOffscreen(__func__)) return false;
  const ScopedContextRestorer restorer;
  offscreen->context->MakeCurrent();
  SetSize(width, height, &context);
  const auto parameter = FilterParameterFromJava(env, java_parameter);
  PrepareCompletely(*parameter, context, filter);
  TileInfo tile;
  tile.width = width;
  tile.height = height;
  tile.sourceTexture = context.previewSrcTexture;
  offscreen->target.SetSize(width, height);
  filter->RenderImage(*parameter, context, tile, &offscreen->target);
  ImageDataWrapper pixels(width, height);
  offscreen->target.ReadPixels(pixels.data());
  HistogramToJavaFloatArray(env, pixels, output);
  return true;
}

NATIVE(void, cleanUp)(JNIEnv*, jobject) {
  DeactivateOnscreenFilter();
  ReplaceOffscreenFilter(0);
  offscreen.reset();
  WorkerThreadPool::ShutDown();  // its jobs may still call the host
  application.reset();
}

NATIVE(jobject, renderFilterChain)
(JNIEnv* env, jobject core, jobject source, jobject chain, jint mode, jboolean recycle) {
  const auto image = CopyOfBitmap(env, __func__, source);
  if (!image) return nullptr;
  EnsureApplicationIF(env, core);
  if (recycle) application->RecycleBitmap(env, source);
  return RenderChainToBitmap(env, __func__, chain, mode, image.get());
}

NATIVE(jobject, renderFilterChainWithoutSource)
(JNIEnv* env, jobject core, jint width, jint height, jobject chain, jint mode) {
  if (!CanHavePixels(__func__, width, height)) return nullptr;
  EnsureApplicationIF(env, core);
  ImageDataWrapper blank(width, height);
  std::memset(blank.data(), 0, size_t{1} * blank.stride() * height);
  return RenderChainToBitmap(env, __func__, chain, mode, &blank);
}

NATIVE(jint, renderFilterChainToStream)(JNIEnv*, jobject) { return 0; }

NATIVE(jobject, rotateImage)(JNIEnv* env, jobject core, jobject source, jint turns, jboolean recycle) {
  if (turns == 0) return source;
  std::unique_ptr<ImageDataWrapper> turned;
  {
    const ImageDataWrapperAndroidBitmap image(env, source);
    if (!IsReadable(__func__, image)) return nullptr;
    turned = base::image::ReorientImage(image, base::image::Orientation(turns >= 1 && turns <= 3 ? turns : 0));
  }
  if (recycle) EnsureApplicationIF(env, core)->RecycleBitmap(env, source);
  return CreateJavaBitmap(env, *turned);
}

NATIVE(jobject, scaleImage)(JNIEnv* env, jobject, jobject source, jint width, jint height) {
  const ImageDataWrapperAndroidBitmap image(env, source);
  if (!IsReadable(__func__, image)) return nullptr;
  const auto scaled = base::image::ScaleImageDown(image, width, height);
  return scaled ? CreateJavaBitmap(env, *scaled) : nullptr;
}

NATIVE(jfloatArray, calculateImageHistogram)(JNIEnv* env, jobject, jobject source) {
  const ImageDataWrapperAndroidBitmap image(env, source);
  if (!IsReadable(__func__, image)) return nullptr;
  const jfloatArray histogram = env->NewFloatArray(kHistogramValues);
  HistogramToJavaFloatArray(env, image, histogram);
  return histogram;
}

NATIVE(jfloatArray, calculateAutoTune)(JNIEnv* env, jobject, jobject source) {
  const ImageDataWrapperAndroidBitmap image(env, source);
  if (!IsReadable(__func__, image)) return nullptr;
  const auto values = autotune::AutoTune(image);
  const jfloatArray array = env->NewFloatArray(values.size());
  env->SetFloatArrayRegion(array, 0, values.size(), values.data());
  return array;
}

NATIVE(jfloat, getMinValue)(JNIEnv*, jobject, jint type, jint key) { return DescriptorOf(type).GetMinValue(key); }

NATIVE(jfloat, getMaxValue)(JNIEnv*, jobject, jint type, jint key) { return DescriptorOf(type).GetMaxValue(key); }

NATIVE(jfloat, getDefaultValue)(JNIEnv*, jobject, jint type, jint key) {
  return DescriptorOf(type).GetDefaultValue(key);
}

NATIVE(void, transformFilterParameterToImageSpace)(JNIEnv* env, jobject, jobject chain, jobject java_parameter) {
  const auto parameter = FilterParameterFromJava(env, java_parameter);
  CopyFilterParameterToJava(env, java_parameter,
                            *transforms::MapParameterToImageSpace(ReadFilterChainGeometry(env, chain), *parameter));
}

NATIVE(jfloatArray, getWhiteBalanceFromRgb)(JNIEnv*, jobject) { return nullptr; }

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
