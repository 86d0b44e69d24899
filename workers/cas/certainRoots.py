# Equations that mix functions, as x = cos(x), have no formula. Their solutions are numbers, and only
# given when none can be missing: the bounds of a curve over a whole part of the line are computed, and
# where it only rises or only falls, it crosses 0 once at most.
import mpmath
from mpmath import iv
from sympy import *
from sympy.calculus.util import continuous_domain
from sympy.core.assumptions import check_assumptions

_bounding = {name: getattr(iv, name) for name in ("mpf", "exp", "log", "sin", "cos", "sqrt", "pi", "e")}


def ___tvFindCertainRoots(difference, unknown):
    """All real solutions; nothing where that isn't sure, as for x*sin(x) = 1."""
    letter = Dummy(real=True)
    curve = nsimplify(difference, rational=True).subs(unknown, letter)
    # Others jump, so that they may pass 0 without a crossing.
    isSmooth = all(isinstance(part, (exp, log, sin, cos)) for part in curve.atoms(Function))
    if curve.free_symbols != {letter} or not isSmooth:
        return None
    try:
        domain = continuous_domain(curve, letter, Interval(-oo, oo))
        top = numer(together(curve))
        slopes = [lambdify(letter, diff(top, letter, order), [_bounding, "mpmath"]) for order in range(4)]
        places = _findPlacesOfSign(slopes, Union.make_args(domain))
    except (AttributeError, NotImplementedError, TypeError, ValueError):
        return None
    if places is None:
        return None
    height = _compile(top, letter)
    with mpmath.workdps(30):
        roots = [sympify(root) for ends in places for root in _findCrossings(height, ends)]
    exact = [_findExact(curve, letter, root) for root in sorted(roots)]
    return [root for root in exact if check_assumptions(root, unknown) != False]


def _findExact(curve, letter, root):
    fraction = ___tvFindFraction(root)
    return N(root, 10) if fraction is None or curve.subs(letter, fraction) != 0 else fraction


def _findPlacesOfSign(slopes, parts):
    """Parts of the line with one crossing each."""
    rest = [tuple(mpmath.mpf(float(end)) for end in part.args[:2]) for part in parts]
    found = []
    for _ in range(200):
        if not rest:
            return found
        start, end = rest.pop()
        if 0 not in _bound(slopes, start, end):
            continue
        ends = [_bound(slopes[:1], place, place) for place in (start, end) if mpmath.isfinite(place)]
        isClear = len(ends) == 2 and not any(0 in height for height in ends)
        if isClear and 0 not in _bound(slopes[1:], start, end):
            found.append((start, end))
            continue
        middle = _findMiddle(start, end)
        rest += [(start, middle), (middle, end)]
    return None


def _findMiddle(start, end):
    """No number that people write, as the curve is 0 at many of those."""
    if mpmath.isinf(start) and mpmath.isinf(end):
        return mpmath.mpf("0.1234567")
    if mpmath.isinf(end):
        return start + 1.234567 * (1 + abs(start))
    if mpmath.isinf(start):
        return end - 1.234567 * (1 + abs(end))
    return start + 0.4876543 * (end - start)


def _bound(slopes, start, end):
    """Of the first one; the others are its slopes, which tell more where they keep their sign."""
    curve, *others = slopes
    everything = iv.mpf([-mpmath.inf, mpmath.inf])
    try:
        bounds = curve(iv.mpf([start, end]))
    except (ArithmeticError, mpmath.libmp.ComplexResult):
        bounds = everything
    slope = _bound(others, start, end) if others and 0 in bounds and start < end else everything
    if 0 in slope:
        return bounds
    first, last = [
        everything if mpmath.isinf(place) else _bound(slopes[:1], place, place) for place in (start, end)
    ]
    lowest, highest = (first, last) if slope > 0 else (last, first)
    return iv.mpf([max(lowest.a, bounds.a), min(highest.b, bounds.b)])
