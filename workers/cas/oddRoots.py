# Equations and comparisons with odd roots of the unknown. The cube root of -8 is -2 here, as at
# school. SymPy means a complex number, and finds no solution where x**(1/3) is -2.
from functools import partial
from itertools import pairwise

from sympy import *
from sympy.core.assumptions import check_assumptions
from sympy.polys.polyerrors import BasePolynomialError


def ___tvHasOddRoot(expr, unknown):
    return any(_isOddRoot(part) and part.base.has(unknown) for part in expr.atoms(Pow))


def ___tvSolveOddRoots(expr, unknown):
    if isinstance(expr, (Equality, Expr)):
        difference = _getDifference(expr)
        zeros = _findZeros(difference, unknown)
        return _solveSystem(difference, unknown) if zeros is None else zeros
    places = [_findPlaces(relation, unknown) for relation in And.make_args(expr)]
    return Intersection(*places).as_relational(unknown)


def _isOddRoot(part):
    return part.is_Pow and part.exp.is_Rational and part.exp.q % 2 == 1 < part.exp.q


def _separateRoots(expr):
    """Each root becomes an unknown of its own, with the equation that says what it is. One that
    stands in another comes first."""
    roots = {}

    def separate(root):
        unknown = roots.setdefault((root.base, root.exp.q), Dummy(real=True))
        return unknown**root.exp.p

    plain = expr.replace(_isOddRoot, separate)
    return plain, {root: root**degree - base for (base, degree), root in roots.items()}


def _findZeros(difference, unknown):
    """All of them, as long as there are only numbers and powers; else nothing."""
    if difference.free_symbols != {unknown}:
        return None
    rest, roots = _separateRoots(difference)
    try:
        for root, equation in reversed(roots.items()):
            rest = resultant(*[numer(together(part)) for part in (rest, equation)], root)
        zeros = [zero for zero, _ in Poly(rest, unknown).real_roots(multiple=False)]
    except (BasePolynomialError, NotImplementedError):
        return None
    if rest == 0:
        return None

    def isReal(zero):
        """Some belong to complex roots. The fifth root of a rounded 0 is no small number."""
        number = _compute(_evaluate(difference, unknown, zero))
        return number is not None and abs(number) < 1e-3

    return [zero for zero in zeros if isReal(zero) and check_assumptions(zero, unknown) != False]


def _evaluate(expr, unknown, number):
    return __realRoots(expr.subs(unknown, number))


def _solveSystem(difference, unknown):
    plain, roots = _separateRoots(difference)
    unknowns = [unknown, *roots]
    solutions = _knowing(partial(solve, dict=True), _real, [plain, *roots.values()], unknowns)
    if any(unknown not in solution for solution in solutions):
        raise ValueError(_everyValue)
    values = dict.fromkeys(solution[unknown] for solution in solutions)
    return [value for value in values if not value.is_number or _isReal(_compute(value))]


def _findPlaces(relation, unknown):
    """Where a comparison holds. It only changes at the zeros of the difference, as there are no gaps
    in between."""
    difference = relation.lhs - relation.rhs
    plain, roots = _separateRoots(difference)
    isWhole = all(part.is_polynomial(unknown, *roots) for part in (plain, *roots.values()))
    zeros = _findZeros(difference, unknown) if isWhole else None
    if zeros is None:
        raise NotImplementedError("No algorithms are implemented to solve this inequality")
    bounds = sorted(_exchangeRoots(zeros))
    places = [
        Interval.open(start, end)
        for start, end in pairwise([-oo, *bounds, oo])
        if relation.func(_compute(_evaluate(difference, unknown, _findBetween(start, end))), 0)
    ]
    return Union(*places, FiniteSet(*bounds) if relation.func(0, 0) else S.EmptySet)


def _findBetween(start, end):
    if start.is_finite and end.is_finite:
        return Rational(str(N((start + end) / 2)))
    return floor(end) - 1 if end.is_finite else ceiling(start) + 1 if start.is_finite else S.Zero
