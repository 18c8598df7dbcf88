#pragma once

#include <fstream>
#include <map>
#include <string>

// The texts of a samples.txt by their classes; ebs_ClassTest.h tells its form.
inline std::map<std::string, std::string> ebs_samples( const std::string& fileA )
{
    std::ifstream file( fileA );
    std::map<std::string, std::string> texts;
    std::string* text = nullptr;
    for( std::string line; std::getline( file, line ); )
    {
        if( line.rfind( "=== ", 0 ) == 0 )
            text = &texts[line.substr( 4 )];
        else if( text && !line.empty() && line.back() == '\\' )
            *text += line.substr( 0, line.size() - 1 );
        else if( text )
            *text += line + "\n";
    }
    return texts;
}
