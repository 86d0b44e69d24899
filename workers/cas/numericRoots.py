# Equations such as those for the rate of an annuity. They have no formula worth reading, and SymPy
# may look for one over minutes. So their solutions are numbers.
from sympy import *
from sympy.core.assumptions import check_assumptions
from sympy.polys.polyerrors import BasePolynomialError

# People who look for poles of a system want complex solutions, too.
_highestWithComplex = 10
_precision = Rational(1, 10**15)


def ___tvFindNumericRoots(difference, unknown):
    """Nothing where SymPy finds formulas soon, as for all powers of x**6."""
    if difference.free_symbols != {unknown} or not difference.is_rational_function(unknown):
        return None
    parts = fraction(together(nsimplify(difference, rational=True)))
    try:
        top, bottom = [Poly(part, unknown, domain=QQ) for part in parts]
    except BasePolynomialError:
        return None
    top = top.sqf_part()
    # Where the denominator is 0, too, there is no solution.
    top = top.quo(top.gcd(bottom))
    if not any(map(_isWithoutFormula, _listFactors(top))):
        return None
    if top.degree() <= _highestWithComplex:
        roots = top.nroots(n=10)
    else:
        places = top.intervals(eps=_precision)
        roots = [N((start + end) / 2, 10) for (start, end), _ in places]
    return [root for root in roots if check_assumptions(root, unknown) != False]


def ___tvFindNumericPoints(equations, unknowns):
    """Where curves meet. Nothing where SymPy finds formulas soon."""
    if equations.free_symbols != set(unknowns) or not all(part.is_Equality for part in equations):
        return None
    curves = [nsimplify(part.lhs - part.rhs, rational=True) for part in equations]
    if not all(curve.is_polynomial(*unknowns) for curve in curves):
        return None
    *others, last = groebner(curves, *unknowns, order="lex").exprs
    *first, letter = unknowns
    # Mostly the last unknown has an equation of its own, and says what the others are.
    values = dict(solve_linear(part, symbols=[unknown]) for part, unknown in zip(others, first))
    if last.free_symbols != {letter} or Tuple(*values.values()).free_symbols - {letter}:
        return None
    poly = Poly(last, letter, domain=QQ).sqf_part()
    # Those of a cubic equation for x**2 are too long to be put into another equation.
    isShort = lambda part: part.degree() <= 4 and not _isWithoutFormula(part)
    if list(values) != first or all(map(isShort, _listFactors(poly))):
        return None
    points = [
        [N(value, 10, chop=True) for value in (*[other.subs(letter, root) for other in values.values()], root)]
        for root in poly.nroots(n=30, maxsteps=200)
    ]
    return [
        tuple(point)
        for point in points
        if all(check_assumptions(value, unknown) != False for value, unknown in zip(point, unknowns))
    ]


def _listFactors(poly):
    """Monthly rates over decades make a polynomial that takes minutes to factor."""
    return [factor for factor, _ in poly.factor_list()[1]] if poly.degree() <= 50 else [poly]


def _isWithoutFormula(poly):
    """Those of x**3 = 5 and (x + 1)**3 = 5 are short, and those of x**5 = 32."""
    degree = poly.degree()
    if degree <= 2 or _dividesBinomial(poly):
        return False
    if degree in (3, 4):
        poly = poly.shift(-poly.nth(degree - 1) / (degree * poly.LC()))
    return igcd(*[power for (power,) in poly.monoms()]) == 1


def _dividesBinomial(poly):
    """As x**4 + 2*x**3 + 4*x**2 + 8*x + 16 divides x**5 - 32."""
    size = root(abs(poly.nth(0) / poly.LC()), poly.degree())
    return bool(size.is_Rational and size) and poly.compose(Poly(size * poly.gen)).monic().is_cyclotomic


# Those of most matrices with three rows have no formula to read either.


def ___tvListEigenvalues(matrix):
    """Each as often as it counts."""
    if _hasEigenformulas(matrix):
        return [value for value, count in matrix.eigenvals().items() for _ in range(count)]
    return matrix.charpoly().nroots(n=10)


def ___tvListEigenvectors(matrix):
    """Each value with its vectors."""
    if _hasEigenformulas(matrix):
        return [(value, *vectors) for value, _, vectors in matrix.eigenvects()]
    return [
        (value.n(10, chop=True), *[(vector / max(vector, key=Abs)).n(10, chop=True) for vector in vectors])
        for value, _, vectors in matrix.n().eigenvects()
    ]


def _hasEigenformulas(matrix):
    polynomial = matrix.charpoly()
    return ___tvFindNumericRoots(polynomial.as_expr(), polynomial.gen) is None
