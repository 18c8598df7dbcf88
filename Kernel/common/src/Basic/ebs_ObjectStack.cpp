#include "ebs_ObjectStack.h"

#include "ebs_Fields.h"

ebs_ObjectStack::~ebs_ObjectStack()
{
    if( sizeE != 0 )
        ert_printMessage( "ebs_ObjectStack::~ebs_ObjectStack():\nStack is not empty at destruction.\nThis can be an "
                          "indiaction for a stack leak.\nPlease check the code where this instance was used.\n" );
}

void ebs_ObjectStack::free()
{
    arrE.free();
    sizeE = 0;
}

void ebs_ObjectStack::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "arr =  ", arrE );
            f( "size = ", sizeE );
            f( "look ahead steps = ", lookAheadStepsE );
        } );
    f.check( sizeE >= 0 && sizeE <= arrE.size(), "the stack must hold as many objects as it has" );
}

ebs_Object& ebs_ObjectStack::push( const ebs_ClassId& cidA )
{
    if( sizeE == arrE.size() )
        arrE.append();
    ebs_ObjectRef& pushed = arrE[sizeE++];
    const int32 end = sizeE + std::clamp( lookAheadStepsE, 0, arrE.size() - sizeE );
    for( int32 i = sizeE - 1; i < end; ++i )
        if( arrE[i] && arrE[i].get()->isKindOf( cidA ) )
        {
            std::swap( pushed, arrE[i] );
            return *pushed.get();
        }
    return pushed.create( cidA );
}

ebs_ObjectRef& ebs_ObjectStack::pop()
{
    if( sizeE == 0 )
        ert_raiseError( "%s:\nStack is empty.", "ebs_ObjectRef& ebs_ObjectStack::pop()" );
    return arrE[--sizeE];
}

void ebs_ObjectStack::pop( int32 sizeA )
{
    if( sizeE < sizeA )
        ert_raiseError( "%s:\nStack size (%i) is smaller than sizeA (%i).", "void ebs_ObjectStack::pop( int32 sizeA )",
                        sizeE, sizeA );
    sizeE -= sizeA;
}
