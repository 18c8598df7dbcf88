#include "vcl_BinClassifierModule.h"

#include "ebs_Fields.h"
#include "vcl_BinClassifier.h"
#include "vcl_ModuleParts.h"
#include "vde_ModuleParts.h"

void vcl_BinClassifierModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "classifier =       ", classifierE );
    f.optional( "pass color image = ", passColorImageE );
}

void vcl_BinClassifierModule::reset()
{
    if( classifierE )
        classifierE.get()->reset();
}

const void* vcl_BinClassifierModule::execute( const ebs_String& commandA, const void* argPtrA )
{
    if( !isCommand( commandA ) )
        return epi_Module::execute( commandA, argPtrA );
    const char* const signature =
        "const void* vcl_BinClassifierModule::execute( const ebs_String& commandA, const void* argPtrA )";
    if( argPtrA && *static_cast<const int32*>( argPtrA ) != 0 )
        ert_raiseError( "%s:\nindex out of range", signature );
    return vde_attached<const vcl_BinClassifier>( classifierE, "classifier", signature ).classTag();
}

void vcl_BinClassifierModule::inProcess() const
{
    const auto& classifier = vde_attached<const vcl_BinClassifier>( classifierE, "classifier",
                                                                    "void vcl_BinClassifierModule::inProcess() const" );
    const vcl_Face face = vcl_getImageGraph( dcr(), passColorImageE );
    vcl_setResult( dcr(), classifier.process( *face.image, *face.graph ), classifier.classTag() );
}
