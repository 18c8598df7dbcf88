#include "ebs_ObjectSSet.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "ebs_ObjectSet.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"

[[noreturn]] static void refuse( const char* signatureA, const ebs_Object* objectA, const char* typeA )
{
    ert_raiseError( "%s:\ncannot convert '%s' to %s", signatureA, objectA ? objectA->classId().name() : "ebs_NoClass",
                    typeA );
}

static double toDouble( const ebs_Object* objectA, const char* signatureA, const char* typeA = "double" )
{
    if( const auto* const value = ebs_as<ebs_DoubleObj>( objectA ) )
        return value->value();
    if( const auto* const value = ebs_as<ebs_FloatObj>( objectA ) )
        return value->value();
    if( const auto* const value = ebs_as<ebs_IntObj>( objectA ) )
        return value->value();
    if( const auto* const value = ebs_as<ebs_Int64Obj>( objectA ) )
        return double( value->value() );
    if( const auto* const value = ebs_as<ebs_StringObj>( objectA ) )
        return ebs_parseDouble( value->value().text() );
    refuse( signatureA, objectA, typeA );
}

// The low 32 bits.
static int32 toInt32( const ebs_Object* objectA, const char* signatureA )
{
    if( const auto* const value = ebs_as<ebs_Int64Obj>( objectA ) )
        return int32( value->value() );
    if( const auto* const value = ebs_as<ebs_StringObj>( objectA ) )
        return int32( ebs_parseInt64( value->value().text() ) );
    return int32( ebs_saturate<int64>( toDouble( objectA, signatureA, "int32" ) ) );
}

void ebs_ObjectISet::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    entries( f );
}

bool ebs_ObjectISet::convert( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<ebs_ObjectSet>( &objectA );
    const ebs_ObjectSet copies = other ? *other : ebs_ObjectSet(); // the other may belong to an element
    for( int32 i = 0; i < copies.size(); ++i )
        set( copies.id( i ) ).share( copies.objectPtr( copies.id( i ) ) );
    return other;
}

int32 ebs_ObjectISet::toInt32( int64 idA ) const
{
    return ::toInt32( objectRef( idA ).get(), "int32 ebs_ObjectISet::toInt32( int64 idA ) const" );
}

int32 ebs_ObjectISet::indexedToInt32( int32 indexA ) const
{
    return ::toInt32( at( indexA ), "int32 ebs_ObjectISet::indexedToInt32( int32 indexA ) const" );
}

double ebs_ObjectISet::indexedToDouble( int32 indexA ) const
{
    return ::toDouble( at( indexA ), "double ebs_ObjectISet::indexedToDouble( int32 indexA ) const" );
}

void ebs_ObjectSSet::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    entries( f );
}

void ebs_ObjectSSet::assign( const ebs_ObjectSSet& otherA )
{
    const ebs_ObjectSSet copies = otherA; // the other may belong to an element
    for( int32 i = 0; i < copies.size(); ++i )
        set( copies.key( i ) ).share( copies.objectPtr( i ) );
}

double ebs_ObjectSSet::toDouble( const ebs_String& stringA ) const
{
    return ::toDouble( objectRef( stringA ).get(),
                       "double ebs_ObjectSSet::toDouble( const ebs_String& stringA ) const" );
}

float ebs_ObjectSSet::toFloat( const ebs_String& stringA ) const
{
    return float( ::toDouble( objectRef( stringA ).get(),
                              "float ebs_ObjectSSet::toFloat( const ebs_String& stringA ) const", "float" ) );
}

bool ebs_ObjectSSet::toBool( const ebs_String& stringA ) const
{
    const ebs_Object* const object = objectRef( stringA ).get();
    if( const auto* const value = ebs_as<ebs_BoolObj>( object ) )
        return value->value();
    if( const auto* const value = ebs_as<ebs_Int64Obj>( object ) )
        return value->value() != 0;
    if( const auto* const value = ebs_as<ebs_IntObj>( object ) )
        return value->value() != 0;
    refuse( "bool ebs_ObjectSSet::toBool( const ebs_String& stringA ) const", object, "bool" );
}

const ebs_String& ebs_ObjectSSet::toString( const ebs_String& stringA ) const
{
    const ebs_Object* const object = objectRef( stringA ).get();
    if( const auto* const value = ebs_as<ebs_StringObj>( object ) )
        return value->value();
    refuse( "const ebs_String& ebs_ObjectSSet::toString( const ebs_String& stringA ) const", object,
            "const ebs_String&" );
}
