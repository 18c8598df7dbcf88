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

static void startAll()
{
    for( const auto start : { vin_initLib, vqc_initLib, vcf_initLib, vcs_initLib, vfh_initLib, vfv_initLib, vgc_initLib,
                              vmm_initLib, vcr_initLib, vin_initLib } )
        start();
}

// Starting a library links its classes to their bases, so one that is missing or comes too late is an error here.
TEST( Libraries, StartWithAllThatTheyNeed )
{
    startAll();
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

// Models are stored with them.
TEST( Libraries, KeepTheNumbersAndNamesOfTheirClasses )
{
    startAll();
    uint32 sum = 0, count = 0;
    for( const int32 branch : { 0, 1 } )
        for( int32 i = 0; i < ebs_branchId( branch ).size(); ++i )
        {
            const ebs_LibId& lib = ebs_branchId( branch ).libId( i );
            for( int32 k = 0; k < lib.size(); ++k, ++count )
                for( const char c : std::to_string( lib.classId( k ).id() ) + lib.classId( k ).name() )
                    sum = ( sum ^ uint8( c ) ) * 16777619;
        }
    EXPECT_EQ( sum, 845596070 )
        << "One of " << count << " classes has another number or name than in stored models, which would be read as "
        << "something else. What has changed in the rows of Kernel/**/*_classes.def, or in a K_TYPE? If classes only "
        << "came behind the others, this is their new sum.";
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
