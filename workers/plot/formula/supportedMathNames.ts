const constants =
  `e E false Infinity LN10 LN2 LOG10E LOG2E NaN null phi pi PI SQRT1_2 SQRT2 tau true
  version`.split(/\s+/);

const functions =
  `unaryMinus unaryPlus abs addScalar cbrt ceil cube exp expm1 fix floor gcd lcm log10
  log2 mod multiplyScalar multiply sign sqrt square subtract xgcd divideScalar pow log log1p add norm
  divide bitAnd bitNot bitOr bitXor leftShift rightArithShift rightLogShift and not or xor index matrix
  subset combinations gamma acos acosh acot acoth acsc acsch asec asech asin asinh atan atan2 atanh cos
  cosh cot coth csc csch sec sech sin sinh tan tanh chain simplify derivative rationalize nthRoot round
  hypot stirlingS2 bellNumbers catalan composition number string boolean map range size partitionSelect
  combinationsWithRep factorial multinomial permutations pickRandom random randomInt equalScalar compare
  compareNatural compareText equal equalText smaller smallerEq larger largerEq deepEqual unequal erf mode
  prod max min sum mean median mad variance quantileSeq std format print clone isNumeric hasNumericValue
  typeOf isPrime numeric reviver ln sinc factorial2 breakMark NotANumber`.split(/\s+/);

const known = new Set([...constants, ...functions]);
const knownConstants = new Set(constants);

/**
 * The names that are read as one word; the letters of any other are a product. That a name is known
 * doesn't mean that it can be computed.
 */
export const supportedMathNames = {
  functions: functions as readonly string[],
  isSupported: (name: string): boolean => known.has(name),
  isConstant: (name: string): boolean => knownConstants.has(name),
  /** Words that stand for a number. */
  isSupportedVariableNames: (name: string): boolean => name === "pi" || name === "deg",
};
