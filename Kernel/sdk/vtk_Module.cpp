#include "vtk_Module.h"

#include "esm_MemStream.h"
#include "evc_Relator.h"
#include "vbs_lib.h"
#include "vcf_lib.h"
#include "vcr_lib.h"
#include "vcs_lib.h"
#include "vfh_lib.h"
#include "vfr_lib.h"
#include "vfv_lib.h"
#include "vgc_lib.h"
#include "vin_lib.h"
#include "vlf_lib.h"
#include "vmm_lib.h"
#include "vpf_lib.h"
#include "vqc_lib.h"
#include "vtr_lib.h"

void vtk_initSdk()
{
    for( const auto start :
         { vbs_initLib, vfr_initLib, vfh_initLib, vpf_initLib, vqc_initLib, vgc_initLib, vlf_initLib, vcs_initLib,
           vcf_initLib, vfv_initLib, vtr_initLib, vmm_initLib, vcr_initLib, vin_initLib } )
        start();
}

static ebs_ObjectRef readObject( const void* bufferPtrA, uint32 bufferSizeA )
{
    ebs_ObjectRef object;
    esm_InMemStream in( bufferPtrA, bufferSizeA, esm_IO_AUTO );
    object.read( in );
    return object;
}

static const char* nameOf( const ebs_ObjectRef& objectA )
{
    return objectA ? objectA.get()->classId().name() : "ebs_NoClass";
}

void vtk_Module::in( const vtk_DCR& )
{
    vtk_report( "void vtk_Module::in( const vtk_DCR& dcrA ) const: function is not available" );
}
vtk_DCR vtk_Module::out()
{
    vtk_report( "vtk_DCR vtk_Module::out() const: function is not available" );
    return {};
}

epi_Module& vtk_GeneralModule::module()
{
    if( !moduleE )
        ert_raiseError( "epi_Module& vtk_GeneralModule::module(): module is not loaded" );
    return moduleE.object<epi_Module>();
}
const epi_Module& vtk_GeneralModule::module() const
{
    if( !moduleE )
        ert_raiseError( "const epi_Module& vtk_GeneralModule::module() const: module is not loaded" );
    return moduleE.object<epi_Module>();
}

bool vtk_GeneralModule::read( const void* bufferPtrA, uint32 bufferSizeA )
{
    ebs_ObjectRef object = readObject( bufferPtrA, bufferSizeA );
    if( !object.as<epi_Module>() )
    {
        vtk_report( "%s: invalid object '%s' in memory buffer",
                    "void vtk_GeneralModule::read( void* bufferPtrA, uint32 bufferSizeA )", nameOf( object ) );
        return false;
    }
    moduleE = std::move( object );
    return true;
}

void vtk_Relator::read( const void* bufferPtrA, uint32 bufferSizeA )
{
    const char* const signature = "void vtk_Relator::read( void* bufferPtrA, uint32 bufferSizeA )";
    relatorE = readObject( bufferPtrA, bufferSizeA );
    if( !relatorE.as<evc_Relator>() )
        ert_raiseError( "%s:\ninvalid relator module '%s'", signature, nameOf( relatorE ) );
    for( const char* outdated : { "vfr_SowGrowClusterRelator", "vfr_AdvancedSowGrowRelator" } )
        if( relatorE.get()->isKindOf( ebs_classId( outdated ) ) )
            ert_raiseError( "%s:\nRelators of class '%s' are outdated since this version of the SDK.\nPlease replace "
                            "the relator file by its successor.",
                            signature, outdated );
}
