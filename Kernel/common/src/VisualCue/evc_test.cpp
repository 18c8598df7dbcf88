#include "evc_lib.h"

#define K_LIBRARY evc
#define K_INIT evc_initLib
#include "ebs_ClassTest.h"

using namespace ebs_testing;
using evc = Library<evc_initLib>;

TEST_F( evc, WhatACueCannotDoFailsWithItsName )
{
    class Cue : public evc_Cue
    {
    public:
        using evc_Cue::operator=;
    } cue;
    EXPECT_EQ( raised( [&] { evc_Relator().sim( cue, evc_IdCue() ); } ),
               "ert_NotImplementedError float evc_Cue::sim( const evc_Cue& cueA ) const: cue 'evc_Cue' cannot compute "
               "similarity to 'evc_IdCue'; function is not implemented" );
    EXPECT_NE( raised( [] { evc_IdCue().formatId(); } ).find( "cidA = evc_Cue no object is referenced" ),
               std::string::npos );
}
