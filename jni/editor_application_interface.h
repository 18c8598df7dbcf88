#pragma once

#include <jni.h>

#include "base/application_if.h"

namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni {

// Gives a bitmap back to the host. Any thread may, whatever becomes of the editor meanwhile.
void RecycleBitmap(JNIEnv* env, jobject native_core, jobject bitmap);

// Calls the host's NativeCore object, from any thread that is attached to the Java VM.
class AndroidApplicationIF : public filter::ApplicationIF {
 public:
  AndroidApplicationIF(JNIEnv* env, jobject native_core);
  ~AndroidApplicationIF() override;

  Image LoadBitmapResource(const std::string& name, int32_t type) override;
  Image GetScaledSrcImage(int width, int height, int32_t type) override;
  Image GetPreviewSrcImage(int width, int height, int32_t type) override;
  Image CreateAutorotatedTexture(const std::string& name, int32_t type, int32_t size, float aspect_ratio) override;
  bool LoadRawResource(const std::string& name, std::vector<uint8_t>* bytes) override;
  bool GetCompare() override;
  void RequestRerender() override;
  std::unique_ptr<base::image::ImageHistogram> GetPreviewHistogram() override;
  JavaVM* GetJavaVM() override { return vm_; }
  std::string GetSourceImageExtraString(int32_t image_id) override;
  std::string GetPath(int32_t kind) override;
  jobject OpenInputStream(const std::string& uri) override;
  int64_t GetStreamLength(const std::string& uri) override;
  void OnPreviewProgressChanged(float step, float steps) override;
  void OnFilterChainProgressChanged(int32_t filter_type, float step, float steps) override;
  bool VisitScaledSrcImage(ImageDataVisitor* visitor) override;
  Image LoadParameterBitmap(const filterchain::FilterParameter& parameter) override;

 private:
  struct Method;
  template <class Result, class... Arguments>
  Result Call(const Method& method, const Arguments&... arguments);
  template <class Function, class... Arguments>
  bool UseBitmap(const Function& use, const Method& method, const Arguments&... arguments);
  template <class... Arguments>
  Image CallForImage(int32_t type, const Method& method, const Arguments&... arguments);

  JavaVM* vm_ = nullptr;
  const jobject native_core_;  // a global reference
};

}  // namespace brisel_mobile_tamm::filtering::libraries_quillmark_jni
