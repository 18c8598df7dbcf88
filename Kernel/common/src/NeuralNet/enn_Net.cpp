/*
 * Supplies what networks, nodes and layers do when a class does not override a method: mostly an
 * error that names the class or the method. The exceptions build on other virtual methods.
 * recallActivity() takes the first element of recall(), and the batchLearn() overloads without
 * weights call those with weights. A class therefore gains both forms of a batch by overriding the
 * weighted one. enn_input() is the common check that turns an object into an input.
 */
#include "enn_Net.h"

#include "ebs_Fields.h"

void enn_Net::fields( ebs_Fields& f )
{
    ebs_String tag;
    // Older data carry a tag here. It is read into a local and dropped, so that the fields behind
    // it are found.
    if( f.version( record(), 101 ) < 101 )
        f( "tag = ", tag );
}

// The second text completes the signature, so one function serves both overloads of paint().
[[noreturn]] static void refusePaint( const char* classA, const char* sizesA )
{
    ert_raiseError( "%s::paint( const egr_Graphics&, int32, int32%s ): not implemented", classA, sizesA );
}

void enn_Net::paint( const egr_Graphics&, int32, int32 ) const
{
    refusePaint( "enn_Net", "" );
}
void enn_Net::paint( const egr_Graphics&, int32, int32, int32, int32 ) const
{
    refusePaint( "enn_Net", ", int32, int32" );
}
void enn_Node::paint( const egr_Graphics&, int32, int32 ) const
{
    refusePaint( "enn_Node", "" );
}
void enn_Node::paint( const egr_Graphics&, int32, int32, int32, int32 ) const
{
    refusePaint( "enn_Node", ", int32, int32" );
}
void enn_Layer::paint( const egr_Graphics&, int32, int32 ) const
{
    refusePaint( "enn_Layer", "" );
}
void enn_Layer::paint( const egr_Graphics&, int32, int32, int32, int32 ) const
{
    refusePaint( "enn_Layer", ", int32, int32" );
}

const ebs_FloatArr& enn_Net::recall( const ebs_Object& ) const
{
    ert_raiseError( "const ebs_FloatArr& enn_NetPtr::recall( const ebs_Object& inObjA ) const:\n"
                    "This function is not available in %s",
                    classId().name() );
}

float enn_Net::recallActivity( const ebs_Object& inObjA ) const
{
    const ebs_FloatArr& activities = recall( inObjA );
    // Must come before the access, since an empty answer has no first element.
    if( activities.size() == 0 )
        ert_raiseError( "enn_Net: the network has no outputs" );
    return activities[0];
}

// Being noreturn, it lets the overloads of learn() end without a return value.
[[noreturn]] static void refuseLearning( const enn_Net& netA )
{
    ert_raiseError( "const ebs_FloatArr& enn_Net::learn( ... ) const:\nThis function is not available in %s",
                    netA.classId().name() );
}

const ebs_FloatArr& enn_Net::learn( const ebs_Object&, const ebs_FloatArr&, const enn_LearnParam& )
{
    refuseLearning( *this );
}

float enn_Net::learn( const ebs_Object&, float, const enn_LearnParam& )
{
    refuseLearning( *this );
}

// The weights add up to 1 whatever the size: four examples get 0.25 each.
static ebs_FloatArr equalWeights( int32 sizeA )
{
    ebs_FloatArr weights;
    weights.size( sizeA );
    weights.fill( float( 1.0 / sizeA ) );
    return weights;
}

float enn_Net::batchLearn( const ebs_Object& inObjA, const ebs_FloatArrArr& refArrArrA,
                           const enn_LearnParam& learnParamA )
{
    // A virtual call, with one weight for each example. It ends in the error below unless the
    // class overrides the weighted overload.
    return batchLearn( inObjA, refArrArrA, equalWeights( refArrArrA.size() ), learnParamA );
}

float enn_Net::batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                           const enn_LearnParam& learnParamA )
{
    return batchLearn( inObjA, refActivityArrA, equalWeights( refActivityArrA.size() ), learnParamA );
}

float enn_Net::batchLearn( const ebs_Object&, const ebs_FloatArrArr&, const ebs_FloatArr&, const enn_LearnParam& )
{
    ert_raiseError( "float enn_Net::batchLearn( const ebs_Object& inObjA, const ebs_FloatArrArr& refArrArrA, const "
                    "ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA ):\nFunction is not available in %s",
                    classId().name() );
}

// enn_MlpNode overrides this one but not the overload above, as it has a single output and so
// needs one number per example.
float enn_Net::batchLearn( const ebs_Object&, const ebs_FloatArr&, const ebs_FloatArr&, const enn_LearnParam& )
{
    ert_raiseError( "float enn_Net::batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA, const "
                    "ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA ):\nFunction is not available in %s",
                    classId().name() );
}

// Returns the caller's own object and no copy, so the result lives only as long as inObjA.
const ebs_FloatArr& enn_input( const ebs_Object& inObjA, int32 inNodesA )
{
    const auto* const input = ebs_as<ebs_FloatArr>( &inObjA );
    if( !input )
        ert_raiseError( "enn_Net: the input is '%s' and no ebs_FloatArr", inObjA.classId().name() );
    // Longer inputs pass: three elements serve two nodes, but one element does not.
    if( input->size() < inNodesA )
        ert_raiseError( "enn_Net: the input has %i elements for %i nodes", input->size(), inNodesA );
    return *input;
}
