#include "vcf_lib.h"

#define K_LIBRARY vcf
#define K_INIT vcf_initLib
#include "ebs_ClassTest.h"
