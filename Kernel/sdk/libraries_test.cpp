#include "ebs_Object.h"
#include "ert_Error.h"
#include "vcf_lib.h"
#include "vcr_lib.h"
#include "vcs_lib.h"
#include "vfh_lib.h"
#include "vfv_lib.h"
#include "vgc_lib.h"
#include "vin_lib.h"
#include "vmm_lib.h"
#include "vqc_lib.h"

#include <gtest/gtest.h>

// Starting a library links its classes to their bases, so one that is missing or comes too late is an error here.
TEST( Libraries, StartWithAllThatTheyNeed )
{
    for( const auto start : { vin_initLib, vqc_initLib, vcf_initLib, vcs_initLib, vfh_initLib, vfv_initLib, vgc_initLib,
                              vmm_initLib, vcr_initLib, vin_initLib } )
        start();

    int32 libraries = 0;
    for( const int32 branch : { 0, 1 } )
        for( int32 i = 0; i < ebs_branchId( branch ).size(); ++i )
            libraries += ebs_branchId( branch ).libId( i ).size() > 0;
    EXPECT_EQ( libraries, 34 );

    const struct
    {
        const char* name;
        uint32 id;
        const char* base;
    } classes[] = { { "ets_FloatVec", 0x1014, "ebs_FloatArr" },
                    { "epi_ModuleList", 0xB010, "epi_Module" },
                    { "vde_DetectorModule", 0x41F00B, "epi_Module" },
                    { "vin_Int8NetDetector", 0x432024, "vtp_Detector" },
                    { "vop_Fourier32ImgVecMap", 0x42C00F, "eim_ImageVecMap" },
                    { "vfh_TwinArrRelator", 0x41501A, "evc_ArrRelator" },
                    { "vcr_DistributedClustererJob", 0x43100B, "ebs_Job" } };
    for( const auto& row : classes )
    {
        EXPECT_EQ( ebs_classId( row.name ).id(), row.id ) << row.name;
        EXPECT_TRUE( ebs_classId( row.name ).isKindOf( ebs_classId( row.base ) ) ) << row.name;
    }
}

TEST( Libraries, RefuseWhatTheyCannotCreate )
{
    std::string text;
    EXPECT_FALSE( ert_attempt( [] { vcf_create( 0x427006 ); }, text ) );
    EXPECT_EQ( text,
               "ert_Error ebs_Object* vcf_create( uint32 classIdA ): creation of class 'vcf_Feature' is disabled or "
               "not implemented" );
    EXPECT_FALSE( ert_attempt( [] { vcf_create( 0x427012 ); }, text ) );
    EXPECT_EQ( text,
               "ert_Error ebs_Object* vcf_create( uint32 classIdA ): cannot create class of type number '4354066' "
               "class is not registred" );
}
