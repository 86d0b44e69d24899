# The operations as people at a desk mean them. SymPy takes every letter for a complex number, and
# answers with what holds for those; generated programs call these functions in place of its own.
import sys
from functools import partial
from itertools import pairwise

from sympy import *
from sympy.core.function import AppliedUndef
from sympy.core.relational import Relational
from sympy.functions.elementary.trigonometric import TrigonometricFunction
from sympy.logic.boolalg import BooleanFunction
from sympy.polys.polyerrors import BasePolynomialError
from sympy.solvers import solvers

# Otherwise SymPy leaves out the solutions of a system that have no formula.
solvers.solve_poly_system = partial(solve_poly_system, strict=True)

# As many as a document can show.
sys.set_int_max_str_digits(100_000)

_everyValue = "Every value is a solution"
_more = Symbol("…")
_longestSolution = 30


def _knowing(run, facts, *args):
    """Runs with letters that know something of themselves, and gives the plain ones back."""
    letters = Tuple(*flatten(args)).free_symbols
    known = {
        letter: Symbol(letter.name, **facts(letter))
        for letter in letters
        if isinstance(letter, Symbol) and letter == Symbol(letter.name)
    }
    plain = {letter: name for name, letter in known.items()}
    return _exchange(run(*[_exchange(arg, known) for arg in args]), plain)


def _exchange(value, letters):
    if isinstance(value, (list, tuple)):
        return type(value)(_exchange(item, letters) for item in value)
    if isinstance(value, dict):
        return {_exchange(key, letters): _exchange(item, letters) for key, item in value.items()}
    return value.xreplace(letters) if hasattr(value, "xreplace") else value


def _real(_):
    return {"real": True}


def _positive(_):
    return {"positive": True}


def _forPositiveLetters(operation):
    """The rules for powers hold for positive numbers only. |x| is one for every x, and stays."""

    def run(expr):
        real = _knowing(lambda value: value, _real, expr)
        bars = {part: Dummy(positive=True) for part in real.atoms(Abs)}
        value = _knowing(operation, _positive, real.xreplace(bars))
        return value.xreplace({letter: part for part, letter in bars.items()})

    return run


def _onSides(operation):
    """SymPy refuses some equations, and finds y = -x false for positive letters."""

    def run(expr):
        return expr.func(*map(run, expr.args)) if isinstance(expr, Relational) else operation(expr)

    return run


def _diff(expr, *variables):
    if isinstance(expr, (Relational, BooleanFunction)):
        raise ValueError("A comparison has no slope")
    expr = ___tvReadDivisors(expr)
    slope = _knowing(_diffReal, _real, expr, *variables) if expr.has(Abs) else diff(expr, *variables)
    if slope.has(S.NaN) and expr.has(___tvDivisorFunction):
        raise ValueError("The gcd and lcm of whole numbers have no slope")
    return slope.replace(Mul, _joinPowers)


def _joinPowers(*factors):
    """SymPy leaves n*x**n/x. Powers of numbers stay apart, as in 2*x*2**(x**2)."""
    numbers = [factor for factor in factors if factor.as_base_exp()[0].is_number]
    others = [factor for factor in factors if factor not in numbers]
    return Mul(*numbers, powsimp(Mul(*others), combine="exp"))


def _diffReal(expr, *variables):
    slope = diff(expr, *variables)
    # The slope of ln|x| is 1/x, and no quotient of a sign.
    plain = simplify(slope.replace(sign, lambda value: value / Abs(value)))
    return slope if plain.has(Abs) else plain


def _integrate(expr, *limits):
    variables = {limit[0] if isinstance(limit, (tuple, Tuple)) else limit for limit in limits}
    signed = set().union(*[part.free_symbols for part in expr.atoms(Abs, sign)])
    facts = lambda letter: _real(letter) if letter in variables | signed else _positive(letter)
    limits = [Tuple(*limit) if isinstance(limit, tuple) else limit for limit in limits]
    value = ___tvIntegrate(lambda way, *args: _knowing(way, facts, *args), expr, *limits)
    isEndless = value.has(oo, -oo)
    if value.has(S.NaN, S.ComplexInfinity, AccumBounds) or (isEndless and value.has(I)):
        raise ValueError("The integral has no value")
    return __realRoots(value)


def _simplify(expr):
    """An equation stays as it was written, with its sides worked out, unless that says all: 2x + 3 = 7 is
    x = 2. SymPy would bring one of several letters to the front, be it a unit."""
    if isinstance(expr, ___tvChain):
        return _simplifyChain(expr)
    value = _simplifyWhole(expr)
    if not isinstance(expr, Relational) or not isinstance(value, Relational):
        return _computeMixed(value)
    if not value.lhs.is_Symbol or not value.rhs.is_number:
        value = _balance(expr.func(*map(_simplifyWhole, expr.args)))
    return value.func(*map(_computeMixed, value.args))


def _balance(relation):
    """What both sides have is taken away: 2x + 5 = 2y + 7 is x = y + 1."""
    isOfNumbers = all(isinstance(side, Expr) and not side.is_Matrix for side in relation.args)
    if not isinstance(relation, Relational) or not isOfNumbers:
        return relation
    # The text of a number has no traces of its computation: 0.1 + 0.2 - 0.3 is 0.
    readTerms = lambda side: {part: S(str(n)) for part, n in side.as_coefficients_dict().items()}
    left, right = sides = list(map(readTerms, relation.args))
    for part in left.keys() & right.keys():
        # A side that is 0 stays so.
        less = min(left[part], right[part]) if left[part] and right[part] else 0
        left[part] -= less
        right[part] -= less
    numbers = [number for side in sides for number in side.values() if number]
    factor = 1
    if numbers and all(number.is_Rational for number in numbers):
        factor = Rational(igcd(0, *[n.p for n in numbers]), igcd(0, *[n.q for n in numbers]))
    sums = [Add(*[part * number / factor for part, number in side.items()]) for side in sides]
    value = relation.func(*sums)
    isNegative = isinstance(value, Relational) and all(number < 0 for number in numbers)
    return value.reversedsign if isNegative else value


def _computeMixed(value):
    """Who writes 0.5 + ln(2) wants a number."""
    return value.n() if isinstance(value, Expr) and _isMixed(value) and not value.has(I) else value


def _isMixed(value):
    """Decimals beside numbers that have none, as in 0.85*sqrt(3)."""
    hasRoot = any(not power.exp.is_Integer for power in value.atoms(Pow))
    return value.is_number and value.has(Float) and (hasRoot or value.has(Function, NumberSymbol))


_relations = {"=": Eq, "<": Lt, ">": Gt, "≤": Le, "≥": Ge, "≠": Ne, "∈": Contains}


def _simplifyChain(chain):
    sides = [_computeMixed(_simplifyWhole(side)) for side in chain.args[::2]]
    signs = chain.args[1::2]
    holds = And(*[_relations[sign.name](*pair) for sign, pair in zip(signs, pairwise(sides))])
    parts = [part for pair in zip(signs, sides[1:]) for part in pair]
    return ___tvChain(sides[0], *parts) if holds != True and chain.free_symbols else holds


def _simplifyWhole(expr):
    """Under a factorial stand whole numbers; for others SymPy would write gamma functions."""
    counted = set().union(*[part.free_symbols for part in expr.atoms(factorial, binomial)])
    if not counted:
        return _partLengths(simplify(expr))
    facts = lambda letter: {"integer": True, "nonnegative": True} if letter in counted else {}
    return _knowing(lambda known: simplify(combsimp(known)), facts, expr)


def _partLengths(value):
    """SymPy makes |a⃗b⃗| of |a⃗||b⃗|, as if they were numbers."""

    def isJoined(part):
        isProduct = isinstance(part, Abs) and part.args[0].is_Mul
        factors = part.args[0].args if isProduct else ()
        return any(str(factor).split("|")[0].endswith("vec") for factor in factors)

    return value.replace(isJoined, lambda part: Mul(*map(Abs, part.args[0].args)))


def _factor(expr):
    if not isinstance(expr, Integer) or abs(expr) <= 1:
        return factor(___tvReadDivisors(expr))
    powers = sorted(factorint(expr).items())
    return Mul(*[Pow(*power, evaluate=False) if power[1] > 1 else power[0] for power in powers], evaluate=False)


def _apart(expr):
    """The card has no field for a variable, and SymPy refuses to choose one of several letters."""
    # Beside s, the exp(-s) of a delay is a factor like any other.
    factors = {part: Dummy() for part in expr.atoms(Function)}
    plain = expr.xreplace(factors)
    letters = {str(letter): letter for letter in fraction(together(plain))[1].free_symbols}
    if not letters:
        return expr
    usual = [letters[name] for name in "xtszy" if name in letters]
    value = apart(plain, *(letters.values() if len(letters) == 1 else usual[:1]))
    return value.xreplace({letter: part for part, letter in factors.items()})


def _limit(expr, variable, target, side="+-"):
    """SymPy alone would look from the right only, and find that 1/x becomes infinite at 0."""
    value = limit(expr, variable, target, side)
    if value is S.ComplexInfinity:
        isFalling = limit(expr, variable, target, "+") is S.NegativeInfinity
        left, right = ("∞", "−∞") if isFalling else ("−∞", "∞")
        raise ValueError(f"The limit is {left} from the left, but {right} from the right")
    if value.has(AccumBounds, S.NaN):
        raise ValueError("The limit does not exist")
    return value


def _solve(expr, *variables):
    if expr == True:
        raise ValueError(_everyValue)
    if expr == False:
        return []
    if isinstance(expr, (And, Relational)) and _repeats(expr, variables):
        _requirePeriod(expr, variables)
    unknowns = _getUnknowns(expr, variables)
    functions = expr.atoms(AppliedUndef) if isinstance(expr, Equality) else ()
    for part in functions:
        if part.free_symbols.intersection(flatten(variables)):
            name, *_ = str(part.func).split("|")
            raise ValueError(f"Unknown function:{name}")
    if len(unknowns) == 1 and ___tvHasOddRoot(expr, *unknowns):
        solution = ___tvSolveOddRoots(expr, *unknowns)
    else:
        solution = _solvePlain(expr, variables)
    if isinstance(solution, (Relational, BooleanFunction)) or solution in (True, False):
        solution = _exchangeRoots(_withoutInfinity(solution))
        isOpen = isinstance(solution, Relational) and not unknowns & set(solution.args)
        if variables and isOpen:
            # It depends on the sign of a letter, and SymPy gives back what it got.
            raise NotImplementedError("No algorithms are implemented to solve this inequality")
        return [solution, _more] if solution != [] and _repeats(expr, variables) else solution
    if isinstance(expr, Equality) and not solution and simplify(expr.lhs - expr.rhs) == 0:
        raise ValueError(_everyValue)
    # A matrix is solved for all its letters then.
    if isinstance(expr, Equality) and not expr.has(*unknowns) and not expr.lhs.is_Matrix:
        raise ValueError("This variable isn't in the equation")
    solution = _exchangeRoots(solution)
    if isinstance(solution, list):
        solution = [value for value in solution if not any(map(_isHiddenImaginary, flatten([value])))]
        solution = _shortenNumbers(solution)
    hasMore = isinstance(solution, list) and solution and _repeats(expr, variables)
    return [*solution, _more] if hasMore and not _areAll(expr, unknowns) else solution


def _areAll(expr, unknowns):
    """Unlike sin(x) = 1/2, x = cos(x) has no solutions in other periods."""
    difference = _getDifference(expr)
    outside = difference.replace(lambda part: isinstance(part, TrigonometricFunction), lambda _: Dummy())
    return outside.has(*unknowns) and _findCertainRoots(expr, unknowns) is not None


def _findCertainRoots(expr, unknowns):
    difference = _getDifference(expr)
    isOne = len(unknowns) == 1 and isinstance(difference, Expr)
    return ___tvFindCertainRoots(difference, *unknowns) if isOne else None


def _getDifference(expr):
    return expr.lhs - expr.rhs if isinstance(expr, Equality) else expr


def _solvePlain(expr, variables):
    unknowns = _getUnknowns(expr, variables)
    difference = _getDifference(expr)
    if len(unknowns) == 1 and isinstance(difference, Expr):
        for solveKind in _solveKinds:
            solution = solveKind(difference, *unknowns)
            if solution is not None:
                return solution
    points = ___tvFindNumericPoints(expr, flatten(variables)) if isinstance(expr, Tuple) else None
    return _solveExactly(expr, variables) if points is None else points


_solveKinds = (
    ___tvSolveComplex,
    ___tvSolveCounting,
    ___tvSolveCongruence,
    ___tvFindNumericRoots,
    ___tvSolvePeriod,
    ___tvSolveExponentials,
    ___tvSolvePower,
)


def _solveExactly(expr, variables):
    parts = list(expr.args) if isinstance(expr, And) else expr
    # Nor may it leave out those of one equation.
    findAll = partial(solve, incomplete=False)
    try:
        solution = findAll(parts, *variables)
    except (NotImplementedError, BasePolynomialError):
        numbers = _findCertainRoots(expr, _getUnknowns(expr, variables))
        solution = _knowing(findAll, _real, parts, *variables) if numbers is None else numbers
    if isinstance(solution, list):
        solution = list(map(_shortenParts, solution))
    if isinstance(solution, list) and len(variables) == 1 and isinstance(variables[0], Symbol):
        return [value for value in solution if _canHold(expr, variables[0], value)]
    return solution


def _shortenParts(solution):
    """Of several unknowns SymPy leaves one as the others were put into it."""
    shorten = lambda value: min(value, cancel(value), key=count_ops)
    if isinstance(solution, dict):
        return {letter: shorten(value) for letter, value in solution.items()}
    return tuple(map(shorten, solution)) if isinstance(solution, tuple) else solution


def _requirePeriod(expr, variables):
    """SymPy solves an inequality for one period, whether there is one or not."""
    unknowns = _getUnknowns(expr, variables)
    for part in expr.atoms(Relational) - expr.atoms(Equality, Unequality):
        if any(periodicity(part.lhs - part.rhs, unknown) is None for unknown in unknowns):
            raise NotImplementedError("No algorithms are implemented to solve this inequality")


def _canHold(expr, variable, value):
    """Squaring an equation with a root adds solutions, which SymPy only finds out for numbers."""
    if not isinstance(expr, (Equality, Expr)) or not isinstance(value, Expr) or not value.free_symbols:
        return True
    rest = _getDifference(expr).subs(variable, value)
    numbers = [___tvGetNumbers(rest.free_symbols, scale) for scale in (1, -1, 0.1, -0.1, 10)]
    rests = [_compute(rest.subs(values)) for values in numbers]
    return any(number is None or not number.is_finite or abs(number) < 1e-9 for number in rests)


def _withoutInfinity(solution):
    """That x is less than infinity says nothing."""
    bounds = {
        part: true
        for part in solution.atoms(Relational)
        if part.has(oo, -oo) and not isinstance(part, (Equality, Unequality))
    }
    solution = solution.xreplace(bounds)
    if solution == True:
        raise ValueError(_everyValue)
    return [] if solution == False else solution


def _exchangeRoots(solution):
    """The roots that have no formula to read are given as numbers."""
    if isinstance(solution, (list, tuple)):
        return type(solution)(_exchangeRoots(item) for item in solution)
    if isinstance(solution, dict):
        return {key: _exchangeRoots(item) for key, item in solution.items()}
    # "NaN" stands for the letters that allow no solution.
    cases = [case for case in getattr(solution, "args", ()) if not case.has(S.NaN)]
    if isinstance(solution, Piecewise) and len(cases) == 1:
        solution = cases[0].expr
    if solution.has(I) and solution.is_number:
        # Three real roots of a cubic equation have no formula without imaginary numbers.
        number = solution.n(10, chop=True)
        return number if number.is_real else solution
    roots = {root: root.n(10) for root in solution.atoms(CRootOf)}
    value = solution.xreplace(roots).replace(exp, _shortenPower).replace(log, _lowerPower)
    # A decimal number makes one of all that it is multiplied with.
    return value.replace(_isMixed, N)


def _shortenNumbers(solutions):
    """Formulas that fill lines, as those of x**5 = -1, say less than numbers."""
    numbers = [value for value in solutions if isinstance(value, Expr) and value.is_number]
    if all(count_ops(value) <= _longestSolution for value in numbers):
        return solutions
    return [value.n(10) if value in numbers and not value.is_Rational else value for value in solutions]


def _shortenPower(exponent):
    """exp(x*log(10)) is 10**x."""
    logs = [part for part in Mul.make_args(exponent) if isinstance(part, log) and part.is_number]
    return logs[0].args[0] ** (exponent / logs[0]) if len(logs) == 1 else exp(exponent)


def _lowerPower(number):
    """log(2**x) is x*log(2)."""
    isPower = number.is_Pow and number.is_number and number.base.is_positive and number.exp.is_real
    return number.exp * log(number.base) if isPower else log(number)


def _isHiddenImaginary(value):
    """As asin(2), which nobody takes for a solution."""
    if not isinstance(value, Expr) or not value.is_number or value.has(I):
        return False
    number = _compute(value)
    return number is not None and abs(im(number)) > 1e-12


def _repeats(expr, variables):
    """A sine has its value again and again, of which SymPy gives the first places."""
    unknowns = _getUnknowns(expr, variables)
    return any(part.free_symbols & unknowns for part in expr.atoms(TrigonometricFunction))


def _getUnknowns(expr, variables):
    return set(flatten(variables)) or expr.free_symbols


___tvOperations = {
    "diff": _diff,
    "integrate": _integrate,
    "simplify": _simplify,
    "factor": _factor,
    "apart": _onSides(_apart),
    "ratsimp": _onSides(ratsimp),
    "limit": _limit,
    "solve": _solve,
    "expand_log": partial(expand_log, force=True),
    "logcombine": partial(logcombine, force=True),
    "powdenest": _onSides(_forPositiveLetters(powdenest)),
    "expand_power_base": _onSides(_forPositiveLetters(expand_power_base)),
}
