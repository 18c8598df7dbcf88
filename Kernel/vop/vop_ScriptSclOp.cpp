#include "vop_ScriptSclOp.h"

#include "ebs_Fields.h"

#include <cmath>
#include <cstring>
#include <vector>

void vop_ScriptSclOp::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    if( !f.text() || !f.reading() )
    {
        f.block( [&] { f( "string = ", stringE ); } );
        return;
    }
    f.in().expect( "{" );
    if( f.in().acceptKey( "string" ) )
    {
        stringE.read( f.in() );
        f.in().expect( "}" );
        return;
    }
    stringE = ""; // older data hold the text itself
    for( char c; !f.in().accept( "}" ) && f.in().get( c ); )
        stringE += c;
}

namespace
{

constexpr const char* signatureHigh = "double vop_ScriptSclOp::parseHigh( const char** sA, double xA )";
constexpr const char* signatureLow = "double vop_ScriptSclOp::parseLow( const char** sA, double xA )";
constexpr const char* signatureBlock = "double vop_ScriptSclOp::parseBlock( const char** sA, double xA )";
constexpr const char* signatureVec = "ets_DoubleVec vop_ScriptSclOp::parseVec( const char** sA, double xA )";

// Works out an expression as it reads it.
class Parser
{
public:
    Parser( const char* textA, double xA ) : nextE( textA ), xE( xA ) {}
    const char* rest() const { return nextE; }

    double sum()
    {
        if( ++depthE > 200 )
            fail( signatureHigh, "the expression is nested too deep" );
        double value = product();
        for( skipBlanks(); *nextE == '+' || *nextE == '-'; skipBlanks() )
            value += *nextE++ == '+' ? product() : -product();
        if( *nextE && *nextE != ')' && *nextE != ',' )
            ert_raiseError( "%s:\ninvalid termination at position '%s'", signatureHigh, nextE );
        --depthE;
        return value;
    }

private:
    using Function = double ( * )( double );

    [[noreturn]] void fail( const char* signatureA, const char* textA = "" ) const
    {
        ert_raiseError( "%s:\nparse error at position '%s'%s%s", signatureA, nextE, *textA ? "\n" : "", textA );
    }
    void skipBlanks()
    {
        while( *nextE == ' ' || *nextE == '\t' || *nextE == '\n' || *nextE == '\r' )
            ++nextE;
    }
    bool accept( const char* wordA )
    {
        const size_t length = std::strlen( wordA );
        if( std::strncmp( nextE, wordA, length ) )
            return false;
        nextE += length;
        return true;
    }

    double product()
    {
        if( ++depthE > 200 )
            fail( signatureLow, "the expression is nested too deep" );
        double value = primary();
        skipBlanks();
        if( accept( "*" ) )
            value *= product();
        else if( accept( "/" ) )
            value /= product();
        --depthE;
        return value;
    }

    double primary()
    {
        skipBlanks();
        if( *nextE >= '0' && *nextE <= '9' )
            return number();
        if( accept( "x" ) )
            return xE;
        if( accept( "PI" ) )
            return M_PI;
        if( accept( "+" ) )
            return product();
        if( accept( "-" ) )
            return -product();
        if( *nextE == '(' )
            return list( signatureBlock, false )[0];
        return function();
    }

    double function()
    {
        static const struct
        {
            const char* name;
            Function function;
        } functions[] = { { "abs", std::fabs },  { "asin", std::asin }, { "acos", std::acos }, { "atan", std::atan },
                          { "cos", std::cos },   { "exp", std::exp },   { "log", std::log },   { "sin", std::sin },
                          { "sqrt", std::sqrt }, { "tan", std::tan } };
        for( const auto& row : functions )
            if( accept( row.name ) )
                return row.function( list( signatureBlock, false )[0] );
        if( accept( "max" ) )
        {
            const std::vector<double> values = list( signatureVec, true );
            return *std::max_element( values.begin(), values.end() );
        }
        if( accept( "min" ) )
        {
            const std::vector<double> values = list( signatureVec, true );
            return *std::min_element( values.begin(), values.end() );
        }
        if( !accept( "pow" ) )
            fail( signatureLow );
        const std::vector<double> values = list( signatureVec, true );
        if( values.size() != 2 )
            fail( signatureLow, "pow requires two arguments\n" );
        return std::pow( values[0], values[1] );
    }

    // Expressions between parentheses.
    std::vector<double> list( const char* signatureA, bool mayHoldSeveralA )
    {
        skipBlanks();
        if( !accept( "(" ) )
            fail( signatureA, "'(' expected\n" );
        std::vector<double> values = { sum() };
        while( mayHoldSeveralA && accept( "," ) )
            values.push_back( sum() );
        if( !accept( ")" ) )
            fail( signatureA, "')' expected\n" );
        return values;
    }

    double digits( int32& countA )
    {
        double value = 0;
        for( countA = 0; *nextE >= '0' && *nextE <= '9'; ++countA )
            value = value * 10 + ( *nextE++ - '0' );
        return value;
    }

    double number()
    {
        int32 count;
        double value = digits( count );
        if( accept( "." ) )
        {
            const double fraction = digits( count );
            value += std::pow( 10.0, -count ) * fraction;
        }
        if( !accept( "e" ) && !accept( "E" ) )
            return value;
        const bool isNegative = accept( "-" );
        if( !isNegative )
            accept( "+" );
        const double exponent = digits( count );
        return value * std::pow( 10.0, isNegative ? -exponent : exponent );
    }

    const char* nextE;
    double xE;
    int32 depthE = 0;
};

} // namespace

float vop_ScriptSclOp::map( float valA ) const
{
    Parser parser( stringE.text(), valA );
    const double value = parser.sum();
    if( *parser.rest() )
        ert_raiseError( "%s:\nPremature completion of expression '%s' at '%s'.\nPossibly a closing bracket is missing.",
                        "float vop_ScriptSclOp::map( float valA ) const", stringE.text(), parser.rest() );
    return float( value );
}
