#include <texturedraw_vsh.vsh>
