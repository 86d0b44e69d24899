# Equations with sines of the unknown. SymPy forgets solutions, as π for sin(2*x) = sin(x), and may
# look for a formula over minutes. So a period of the curve is searched, and SymPy only names angles.
from itertools import pairwise

import mpmath
from sympy import *
from sympy.core.assumptions import check_assumptions
from sympy.functions.elementary.trigonometric import TrigonometricFunction


def ___tvSolvePeriod(difference, unknown):
    """All solutions of one period of the sines; nothing where there is none, as for x = cos(x)."""
    letter = Dummy(real=True)
    curve = nsimplify(difference, rational=True).subs(unknown, letter)
    marks = {part: Dummy() for part in curve.atoms(TrigonometricFunction)}
    plain = curve.xreplace(marks)
    if curve.free_symbols != {letter} or plain.free_symbols != set(marks.values()):
        return None
    if not plain.is_rational_function():
        return None
    period = periodicity(Add(*[mark * part for part, mark in marks.items()]), letter)
    if not period:
        return None
    formulas = [S.Zero, *_findFormulas(curve, letter, plain, marks)]
    start = -period if unknown.is_positive == False else 0
    angles = [start + _nameAngle(place, period, formulas) for place in _findAngles(curve, letter, period)]
    return [
        N(angle, 10) if difference.has(Float) else angle
        for angle in angles
        if check_assumptions(angle, unknown) != False and not curve.subs(letter, angle).has(nan, zoo)
    ]


def _findFormulas(curve, letter, plain, marks):
    """Short ones are those for one function, and for a*sin(x) + b*cos(x) = c."""
    angle = next(iter(marks)).args[0]
    isSum = set(marks) == {sin(angle), cos(angle)}
    if len(marks) > 1 and not (isSum and Poly(numer(together(plain)), *marks.values()).total_degree() == 1):
        return []
    values = _solveExactly(curve, [letter])
    return [value for value in values if _getLength(value) <= _longest and _isReal(_compute(value))]


def _nameAngle(place, period, formulas):
    """Each is some part of the period away from an angle that has a formula, or it is a number."""
    for formula in formulas:
        part = ___tvFindFraction((place - N(formula, 30)) / period)
        if part is not None:
            return formula + part * period
    return N(place, 10)


def _findAngles(curve, letter, period):
    """Where the curve crosses 0, or touches it where it is highest or lowest."""
    height, slope = [_compile(part, letter) for part in (curve, diff(curve, letter))]
    isZero = lambda place: abs(height(place)) < 1e-20
    with mpmath.workdps(50):
        length = mpmath.mpmathify(N(period, 50))
        # No step is at an angle where people's curves have a zero or a pole.
        steps = [length * (step - mpmath.sqrt(0.1)) / 500 for step in range(501)]
        if isZero(steps[0]):
            # It is 0 everywhere.
            return []
        peaks = _findCrossings(slope, steps)
        crossings = _findCrossings(height, sorted([*steps, *peaks]))
        places = sorted(filter(isZero, [*peaks, *crossings]))
        # Rounding may make a touch and two crossings of one.
        return [
            sympify(place)
            for place, before in zip(places, [-length, *places])
            if place - before > length * 1e-12
        ]


def _compile(curve, letter):
    """Who narrows in on a pole may meet it."""
    compute = lambdify(letter, curve, "mpmath")

    def computeOrPass(place):
        try:
            return compute(place)
        except ZeroDivisionError:
            return mpmath.inf

    return computeOrPass


def _findCrossings(curve, steps):
    crossings = []
    for start, end in pairwise(steps):
        isNegative = curve(start) < 0
        if isNegative == (curve(end) < 0):
            continue
        for _ in range(150):
            middle = (start + end) / 2
            start, end = (middle, end) if (curve(middle) < 0) == isNegative else (start, middle)
        crossings.append(end)
    return crossings
