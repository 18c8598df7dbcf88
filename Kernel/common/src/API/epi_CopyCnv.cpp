/*
 * Applies a list of actions to the records of the carrier, each of which copies, shares or removes
 * one. The list comes from text, one command per line up to "end_of_list", or from binary data,
 * three integers per action. Processing runs through it in order, so an action sees what the
 * earlier ones left behind.
 */
#include "epi_CopyCnv.h"

#include "ebs_Command.h"
#include "ebs_Fields.h"
#include "ebs_IntArr.h"

static epi_DCRID idOf( const ebs_String& nameA )
{
    return epi_DCRID( ebs_names( epi_DCRID() ).value( nameA.text() ) );
}

void epi_CopyCnv::Action::writeText( esm_OutStream& outA ) const
{
    const ebs_Names& names = ebs_names( epi_DCRID() );
    // The destination alone marks a removal, so kind is not looked at here or in inProcess.
    if( destination == epi_UNUSED )
        outA.write( ebs_String( "remove    %s\n", names.name( source ) ).text() );
    else
        outA.write( ebs_String( "%-10s%s\tto %s\n", kind == COPY ? "copy" : "reference", names.name( source ),
                                names.name( destination ) )
                        .text() );
}

void epi_CopyCnv::Action::readText( const ebs_String& lineA )
{
    ebs_Command line( lineA );
    const ebs_String word = line.nextToken();
    if( word != "remove" && word != "copy" && word != "reference" )
        ert_raiseError( "unhandled command '%s'", word.text() );
    kind = word == "reference" ? REFERENCE : COPY;
    source = idOf( line.nextToken() );
    // The word "to" may be left out: "copy A B" reads like "copy A to B".
    if( line.token( 1 ) == "to" )
        line.nextToken();
    destination = word == "remove" ? epi_UNUSED : idOf( line.nextToken() );
}

void epi_CopyCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 200, ebs_NAMED );
    if( f.text() && f.reading() )
    {
        // Emptied first, so that reading again replaces the list instead of adding to it.
        actionsE.size( 0 );
        while( !f.in().accept( "end_of_list" ) )
        {
            ebs_String line;
            line.readLine( f.in() );
            actionsE.append().readText( line );
        }
    }
    else if( f.text() )
    {
        for( const Action& action : actionsE )
            action.writeText( f.out() );
        f.line( "end_of_list" );
    }
    else
        binaryActions( f );
    endFields( f, record() );
}

void epi_CopyCnv::binaryActions( ebs_Fields& f )
{
    int32 count = actionsE.size();
    if( f.reading() )
        actionsE.size( f.in().count( ebs_leastBytes<ebs_IntArr> ) );
    else
        f.value( count );
    // One loop serves both directions: the values are filled from the action, then written or
    // overwritten by f.value, then put back.
    for( Action& action : actionsE )
    {
        ebs_IntArr values;
        values.size( 3 );
        values[0] = action.kind;
        values[1] = action.source;
        values[2] = action.destination;
        f.value( values );
        // Reading may change the size of the array; fewer than three values would make the
        // indexing below run past its end, while further ones are ignored.
        if( values.size() < 3 )
            ert_raiseError( "ebs_String epi_CopyCnv::convert( const ebs_IntArr& actionA ) const:actionA has size '%i' "
                            "< 3 ",
                            values.size() );
        action = { values[0], epi_DCRID( values[1] ), epi_DCRID( values[2] ) };
    }
}

void epi_CopyCnv::inProcess() const
{
    for( const Action& action : actionsE )
    {
        if( action.destination == epi_UNUSED )
        {
            dcr().remove( action.source );
            continue;
        }
        const ebs_ObjectRef& source = dcr().records().objectRef( action.source );
        // Complete before the destination is touched, so an action whose source and destination
        // are the same still reads the old record.
        ebs_ObjectRef result;
        if( action.kind == COPY )
            result = source;
        else
            result.share( source.pointer() );
        dcr().set( action.destination ) = std::move( result );
    }
}
