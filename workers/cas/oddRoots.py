# Equations and comparisons with odd roots of the unknown. The cube root of -8 is -2 here, as at
# school. SymPy means a complex number, and finds no solution where x**(1/3) is -2.
from itertools import pairwise

from sympy import *


def ___tvHasOddRoot(expr, unknown):
    return any(_isOddRoot(part) and part.base.has(unknown) for part in expr.atoms(Pow))


def ___tvSolveOddRoots(expr, unknown):
    if isinstance(expr, (Equality, Expr)):
        return _solveEquation(*_separateRoots(expr), unknown)
    places = [_findPlaces(relation, unknown) for relation in And.make_args(expr)]
    return Intersection(*places).as_relational(unknown)


def _isOddRoot(part):
    return part.is_Pow and part.exp.is_Rational and part.exp.q % 2 == 1 < part.exp.q


def _separateRoots(expr):
    """Each root becomes an unknown of its own, with the equation that says what it is."""
    roots = {}

    def separate(root):
        unknown = roots.setdefault((root.base, root.exp.q), Dummy(real=True))
        return unknown**root.exp.p

    difference = expr.lhs - expr.rhs if isinstance(expr, Relational) else expr
    plain = difference.replace(_isOddRoot, separate)
    return [plain, *[root**degree - base for (base, degree), root in roots.items()]], [*roots.values()]


def _solveEquation(equations, roots, unknown):
    solutions = solve(equations, [unknown, *roots], dict=True)
    values = dict.fromkeys(solution[unknown] for solution in solutions if unknown in solution)
    return [value for value in values if not value.is_number or _isReal(_compute(value))]


def _findPlaces(relation, unknown):
    """Where a comparison holds. It only changes at the solutions of the equation, as there are no
    gaps in between."""
    equations, roots = _separateRoots(relation)
    isWhole = all(equation.is_polynomial(unknown, *roots) for equation in equations)
    if not isWhole or relation.free_symbols != {unknown}:
        raise NotImplementedError("No algorithms are implemented to solve this inequality")
    bounds = sorted(_exchangeRoots(_solveEquation(equations, roots, unknown)))
    difference = relation.lhs - relation.rhs

    def holds(place):
        return relation.func(_compute(__realRoots(difference.subs(unknown, place))), 0)

    places = [
        Interval.open(start, end)
        for start, end in pairwise([-oo, *bounds, oo])
        if holds(_findBetween(start, end))
    ]
    return Union(*places, FiniteSet(*bounds) if relation.func(0, 0) else S.EmptySet)


def _findBetween(start, end):
    if start.is_finite and end.is_finite:
        return Rational(str(N((start + end) / 2)))
    return floor(end) - 1 if end.is_finite else ceiling(start) + 1 if start.is_finite else S.Zero
