/*
 * Carries out a text of commands on a feature. Spaces and tabs are dropped first, then the text is
 * cut at each ';' and the pieces are executed from left to right, so a command sees what the
 * earlier ones did. If one cannot be parsed, the changes made before it remain.
 */
#include "vlf_configure.h"

#include "ebs_Number.h"
#include "vlf_Feature.h"

#include <cstring>

static void execute( vlf_Feature& featureA, const char* commandA, const ebs_String& allA )
{
    // Finds the word anywhere in the command, so the order of the cases below matters:
    // "specsroll=" also contains "roll" and must be tried before it, as must "activestages=all"
    // before "activestages=".
    const auto has = [commandA]( const char* wordA ) { return std::strstr( commandA, wordA ) != nullptr; };
    // Skips as many characters as the word has, from the start of the command: "roll90" is read
    // from the 9 on.
    const auto angle = [commandA]( const char* wordA )
    { return float( ebs_parseDouble( commandA + std::strlen( wordA ) ) ); };
    const auto number = [&angle]( const char* wordA ) { return ebs_toInt32( angle( wordA ) ); };
    vlf_Specs specs;
    // The other specs are kept, since a command changes one field of this copy and the copy is put
    // back at the end.
    if( has( "specs" ) )
        specs = featureA.specs();

    // Clipping counts from all stages, not from those now active: with 20 stages "clipstages=2"
    // leaves 18 active, even when repeated.
    if( ebs_strEqual( commandA, "mirrorhor" ) )
        featureA.mirror( 0 );
    else if( ebs_strEqual( commandA, "mirrorver" ) )
        featureA.mirror( 90 );
    else if( has( "specsroll=" ) )
        specs.roll = float( number( "specsroll=" ) );
    else if( has( "roll" ) )
        featureA.roll( angle( "roll" ) );
    else if( has( "activestages=all" ) )
        featureA.resetActiveStages();
    else if( has( "activestages=" ) )
        featureA.activeStages( number( "activestages=" ) );
    else if( has( "clipstages=" ) )
        featureA.activeStages( featureA.stages() - number( "clipstages=" ) );
    else if( has( "specspan=" ) )
        specs.pan = float( number( "specspan=" ) );
    else if( has( "specstilt=" ) )
        specs.tilt = float( number( "specstilt=" ) );
    else
        ert_raiseError(
            "%s:\nCould not parse \"%s\"\nValid commads are:\nmirror [hor|vert]\nroll <angle(deg)>\n"
            "active stages = [all|<number>]\nclip stages = <number>\nspecs [pan|tilt|roll] = <angle(deg)>\n",
            "void vlf_configure( vlf_Feature& featureA, const ebs_String& commandA )", allA.text() );
    if( has( "specs" ) )
        featureA.specs( specs );
}

void vlf_configure( vlf_Feature& featureA, const ebs_String& commandA )
{
    // An empty text is accepted, but one of blanks alone fails below for want of a ';'.
    if( commandA.length() == 0 )
        return;
    ebs_String commands = commandA;
    commands.replace( " ", "" );
    commands.replace( "\t", "" );
    if( commands.length() == 0 || commands[commands.length() - 1] != ';' )
        ert_raiseError( "%s:\ncommand '%s' must terminate with ';'",
                        "void vlf_configure( vlf_Feature& featureA, const ebs_String& commandA )", commands.text() );
    // In "roll90;mirrorhor;" the pieces are 0 to 5 and 7 to 15. An empty piece, as in ";;",
    // matches no command and raises the error.
    for( int32 start = 0, end = 0; commands.find( ";", end, start ); start = end + 1 )
        execute( featureA, ebs_String( commands.substring( start, end - start ) ).text(), commands );
}
