#include "vcl_MultiClassifierModule.h"

#include "ebs_Fields.h"
#include "ebs_IntAssoc.h"
#include "ebs_ScalarObj.h"
#include "ets_FloatVec.h"
#include "vcl_ModuleParts.h"
#include "vcl_MultiClassifier.h"
#include "vde_ModuleParts.h"

#include <limits>

void vcl_MultiClassifierModule::RecordId::fields( ebs_Fields& f )
{
    if( !f.reading() || !f.text() || !f.in().isNext( "\"" ) )
    {
        f.value( value );
        return;
    }
    ebs_String name;
    f.value( name );
    value = ebs_names( epi_DCRID() ).value( name.text() );
}

void vcl_MultiClassifierModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "classifier =       ", classifierE );
    f( "class type assoc = ", classTypeAssocE );
    f( "pass color image = ", passColorImageE );
    f.optional( "class value dcr id = ", classValueDcrIdE );
}

void vcl_MultiClassifierModule::reset()
{
    if( classifierE )
        classifierE.get()->reset();
}

const char* vcl_MultiClassifierModule::classTag( int32 classIdxA, const char* signatureA ) const
{
    const auto& classifier = vde_attached<const vcl_MultiClassifier>( classifierE, "classifier", signatureA );
    const int32 classCount = classifier.classCount();
    if( classIdxA < 0 || classIdxA >= classCount )
        ert_raiseError( "%s:\nindex (%i) out of range [0,%i]", signatureA, classIdxA, classCount - 1 );
    return classifier.classTag( classIdxA );
}

int32 vcl_MultiClassifierModule::classType( int32 classIdxA ) const
{
    int32 type = 0;
    const bool isMapped =
        classTypeAssocE &&
        classTypeAssocE.object<ebs_IntAssoc>().key(
            classTag( classIdxA, "int32 vcl_MultiClassifierModule::classType( int32 classIdxA ) const" ), type );
    return isMapped ? type : classIdxA + 32768;
}

bool vcl_MultiClassifierModule::isCommand( const ebs_String& commandA ) const
{
    return commandA == "get number of classes" || commandA == "get class tag" || commandA == "get class type";
}

const void* vcl_MultiClassifierModule::execute( const ebs_String& commandA, const void* argPtrA )
{
    const char* const signature =
        "const void* vcl_MultiClassifierModule::execute( const ebs_String& commandA, const void* argPtrA )";
    const bool asksForCount = commandA == "get number of classes";
    if( !isCommand( commandA ) || !( argPtrA || asksForCount ) )
        return epi_Module::execute( commandA, argPtrA );
    *answerE = 0;
    if( !classifierE )
        return asksForCount ? nullptr : &*answerE;

    const auto& classifier = vde_attached<const vcl_MultiClassifier>( classifierE, "classifier", signature );
    if( asksForCount )
        *answerE = classifier.classCount();
    else if( commandA == "get class tag" )
        return classTag( *static_cast<const int32*>( argPtrA ), signature );
    else
        *answerE = classType( *static_cast<const int32*>( argPtrA ) );
    return &*answerE;
}

void vcl_MultiClassifierModule::inProcess() const
{
    const auto& classifier = vde_attached<const vcl_MultiClassifier>(
        classifierE, "classifier", "void vcl_MultiClassifierModule::inProcess() const" );
    const vcl_Face face = vcl_getImageGraph( dcr(), passColorImageE );
    const float none = std::numeric_limits<float>::lowest();
    ets_FloatVec values;
    int32 bestIndex = -1;
    float bestValue = none;
    const float confidence = classifier.process( *face.image, *face.graph, values, &bestIndex, &bestValue );

    dcr().remove( epi_CLASS_VALUE );
    dcr().remove( epi_CLASS_TYPE );
    dcr().remove( 526 ); // what another version leaves there
    if( bestValue != none )
    {
        dcr().set( epi_CLASS_VALUE, ebs_FloatObj( bestValue ) );
        if( classValueDcrIdE.value >= 0 )
            dcr().set( uint32( classValueDcrIdE.value ), ebs_FloatObj( bestValue ) );
    }
    if( bestIndex != -1 )
        dcr().set( epi_CLASS_TYPE, ebs_IntObj( classType( bestIndex ) ) );
    auto& classInfo = dcr().set<ebs_ObjectSet>( epi_CLASS_INFO );
    for( int32 i = 0; i < values.size(); ++i )
        classInfo.set( classType( i ), ebs_FloatObj( values[i] ) );
    dcr().confidence( confidence );
}
