#pragma once

// Memory for what lies between the stages of pipelines. While one of these exists, blocks of a photo's size pass from
// stage to stage instead of going back to the system, which needs longer to hand them out than most stages to fill them.
class ScratchMemory {
 public:
  ScratchMemory();
  ~ScratchMemory();
  ScratchMemory(const ScratchMemory&) = delete;
};
