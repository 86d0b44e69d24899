# Typed decimals are exact: 1.1**2 - 1.21 is 0, while the floats of Python leave 2e-16. So programs compute
# with fractions, and their results are written with decimals again. What the formula itself has without
# a point stays as it is, as the third in x/3 + 0.5.
from functools import partial

from mpmath.libmp import prec_to_dps
from sympy import *
from sympy.core.relational import Relational

# Longer fractions can't be shown, and take minutes.
_longestFraction = 10_000
# Those of a result that somebody copied from another program
_mostDigits = 17
_raiseFraction = Rational._eval_power


def _raiseShortly(fraction, exponent):
    length = max(abs(fraction.p), fraction.q).bit_length() * 0.3
    isLong = exponent.is_Rational and length * abs(exponent) > _longestFraction
    return Float(fraction, 30) ** exponent if isLong else _raiseFraction(fraction, exponent)


Rational._eval_power = _raiseShortly


def ___tvGetDecimalOperations(names, readFormula, decimals):
    """What a program with decimals calls in place of others. `readFormula` gives its formula with floats,
    which make one of all that they are computed with."""
    longest = max(len(text.split("e")[0].replace(".", "").lstrip("0")) for text in decimals)
    digits = min(max(10, longest), _mostDigits)
    typed = set(map(Rational, decimals))

    def solveDecimals(expr, *variables):
        unknowns = _getUnknowns(expr, variables)
        isTyped = lambda part: part.is_Pow and not part.exp.is_Integer and abs(part.exp) in typed
        hasPower = any(isTyped(part) and part.has(*unknowns) for part in expr.atoms(Pow))
        if not hasPower:
            return _sortNumbers(_solve(expr, *variables))
        solution = _solveRealPower(_getDifference(expr), *unknowns) if len(unknowns) == 1 else None
        if solution is None:
            # With x**(21/10), SymPy looks for the tenth root of x for minutes.
            isLong = lambda part: isTyped(part) and part.exp.q > 2
            solution = _solve(expr.replace(isLong, lambda part: part.base ** Float(part.exp)), *variables)
        return _sortNumbers(solution)

    def finish(result):
        return ___tvFinish(_writeResult(result, readFormula(), names["oriExpr"], typed, max(15, digits)))

    return {
        "simplify": _simplifyGrowth,
        "solve": solveDecimals,
        "___tvFinish": finish,
        "___tvSympyExprDump": partial(___tvSympyExprDump, digits=digits),
    }


def _simplifyGrowth(expr):
    """SymPy makes 97**x/100**x of 0.97**x."""
    isGrowth = lambda part: part.base.is_Rational and not part.base.is_Integer and not part.exp.is_number
    powers = {part for part in expr.atoms(Pow) if isGrowth(part)}
    bases = {base: Dummy(positive=True) for base in {part.base for part in powers}}
    value = _simplify(expr.xreplace({part: bases[part.base] ** part.exp for part in powers}))
    return value.xreplace({letter: base for base, letter in bases.items()})


def _solveRealPower(difference, unknown):
    """The volume in p*V**1.4 = c is no complex number."""
    powers = [part for part in difference.atoms(Pow) if part.has(unknown) and part.exp.is_Rational and not part.exp.is_Integer]
    value = Dummy(positive=True)
    rest = difference.subs(powers[0], value) if len(powers) == 1 else unknown
    if rest.has(unknown) or not rest.is_rational_function(value):
        return None
    base, exponent = powers[0].args
    values = [number ** (1 / exponent) for number in _solveExactly(rest, [value])]
    return values if base == unknown else [found for number in values for found in _solvePlain(base - number, [unknown])]


def _sortNumbers(solution):
    """SymPy sorts formulas otherwise."""

    def rank(value):
        number = _compute(value)
        return re(number) if _isReal(number) else oo

    areNumbers = isinstance(solution, list) and all(isinstance(value, Expr) and value.is_number for value in solution)
    return sorted(solution, key=rank) if areNumbers else solution


def _writeResult(result, formula, *others):
    if isinstance(result, ___tvChain) and isinstance(formula, ___tvChain):
        # In p = 3/8 = 0.375, each side is written in its own way.
        return ___tvChain(*[_writeResult(*pair, *others) for pair in zip(result.args, formula.args)])
    return _DecimalWriter(formula, *others).write(result)


class _DecimalWriter:
    """Compares a result with its formula, once with floats and once with fractions."""

    def __init__(self, formula, exactFormula, typed, digits):
        self.typed = typed
        self.digits = digits
        self.plainParts = set()
        self.readPlainParts(formula)
        # Beside 0.5*x, a half is written alike.
        self.plainParts -= {number for number in typed if formula.has(Float(number))}
        self.denominators = {part.q for part in self.plainParts if part.is_Rational}
        self.hasDecimalPowers = any(power.exp.is_Float for power in formula.atoms(Pow))
        self.sums = {_measureSum(part)[1]: part for part in exactFormula.atoms(Add)}

    def readPlainParts(self, part):
        """The half in a root is none."""
        if isinstance(part, Expr) and not part.has(Float):
            self.plainParts |= {part, -part}
        if isinstance(part, Expr) and part.is_number:
            return
        isPower = isinstance(part, Pow) and part.exp.is_Number
        parts = part.args if isinstance(part, Basic) else part
        for item in parts[:1] if isPower else parts:
            self.readPlainParts(item)

    def write(self, part):
        if isinstance(part, (list, tuple)):
            return type(part)(map(self.write, part))
        if isinstance(part, dict):
            return {self.write(key): self.write(value) for key, value in part.items()}
        if isinstance(part, MatrixBase):
            return part.applyfunc(self.write)
        if not isinstance(part, Basic) or part in self.plainParts:
            return part
        if isinstance(part, Expr) and part.is_number:
            return self.compute(part)
        if isinstance(part, (Mul, Pow)):
            return self.writeProduct(part)
        args = [self.writeTerm(arg) if part.is_Add else self.write(arg) for arg in part.args]
        if args == list(part.args):
            return part
        return part.func(*args, evaluate=False) if isinstance(part, Relational) else part.func(*args)

    def compute(self, number):
        if number.is_Integer and abs(number) < 10**15:
            return number
        digits = min([self.digits, *[prec_to_dps(part._prec) for part in number.atoms(Float)]])
        parts = number.n(digits).as_real_imag()
        # What is 0 has no digit that holds.
        real, imaginary = [0 if part.is_Float and part._prec == 1 else part for part in parts]
        return real + imaginary * I

    def writeTerm(self, term):
        """Beside letters, numbers may stay as they are: 0.5*sqrt(2)*x + sqrt(2)."""
        if term.is_Mul:
            return self.writeProduct(term)
        isTyped = term.is_Rational and not _isDecimal(term) and term.q in self.denominators
        return term if isTyped else self.write(term)

    def writeProduct(self, product):
        """With x + 0.5 where SymPy has (2*x + 1)/2."""
        if product in self.plainParts:
            return product
        number = S.One
        others = []
        sums = []
        parts = Mul.make_args(product)
        # Only who factors 0.5*x + 0.5*y gets a number before a sum.
        typedSums = {} if len(parts) == 2 and parts[1].is_Add else self.sums
        for part in parts:
            base, exponent = part.args if part.is_Pow else (part, S.One)
            if part.is_Rational:
                number *= part
            elif base.is_Add and not base.is_number and exponent.is_Rational:
                factor, base = _shortenSum(base, typedSums)
                number *= factor**exponent
                (sums if exponent == 1 else others).append((base, exponent))
            else:
                others.append((base, exponent))
        isFraction = any(exponent.is_negative for _, exponent in others)
        if isFraction and len(sums) == 1:
            sums = [(Add(*[term * number for term in sums[0][0].args]), S.One)]
            number = S.One
        factors = [self.writePower(*power) for power in others + sums]
        number = self.writeTerm(number)
        if isFraction and number.is_Integer and not any(factor.has(Float) for factor in factors):
            # The next number that is put in makes no fraction of it.
            number = Float(number)
        isSum = len(factors) == 1 and factors[0].is_Add
        return Mul(number, *factors, evaluate=not isSum) if number != 1 or not isSum else factors[0]

    def writePower(self, base, exponent):
        power = base**exponent
        if exponent == 1 or power in self.plainParts:
            return self.write(power)
        if power.is_number:
            return power if exponent.is_Integer and base in self.plainParts else self.compute(power)
        if base.is_Integer and 1 / base in self.typed and exponent.could_extract_minus_sign():
            # SymPy has 2**(-x) for 0.5**x.
            base, exponent = 1 / base, -exponent
        isDecimal = not exponent.is_Rational or self.hasDecimalPowers and _isDecimal(exponent)
        return self.write(base) ** (self.write(exponent) if isDecimal else exponent)


def _shortenSum(total, typedSums):
    """As it was typed, or else beginning with x, and the factor that is left."""
    size, ratios = _measureSum(total)
    first = total.as_ordered_terms()[0].as_coeff_Mul()[0]
    short = typedSums.get(ratios) or Add(*[term / first for term in total.args])
    factor = size / _measureSum(short)[0]
    # A minus sign has no root.
    return (factor, short) if factor > 0 else (-factor, -short)


def _measureSum(total):
    """One of its numbers, and how the others compare with it."""
    terms = total.as_coefficients_dict()
    size = terms[min(terms, key=default_sort_key)]
    return size, frozenset((term, number / size) for term, number in terms.items())


def _isDecimal(fraction):
    """Whether its digits end."""
    return 10 ** fraction.q.bit_length() % fraction.q == 0
