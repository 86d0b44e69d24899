# Integrals that hold, and read like those of a handbook. SymPy alone finds 0 for 1/(x**2 + b*x + c)
# with positive letters, a negative area below |cos x|, and pages for x**2*sqrt(a - x). So each is
# compared with numbers before anybody sees it, and other ways are tried where they differ. What
# can't be computed, such as f(x), isn't compared.
from functools import partial
from itertools import cycle

import mpmath
from sympy import *

# Also far from 0, where a formula for one period of a sine may be wrong.
_places = [
    Float(text, 30)
    for text in ("0.37", "1.31", "2.89", "-0.43", "-1.27", "-3.1", "7.93", "-8.21", "16.3")
]
_values = [Float(text, 30) for text in ("1.37", "0.71", "2.3", "1.9", "0.53")]
_step = Float("1e-9", 30)
_longest = 25


def ___tvIntegrate(know, expr, *limits):
    """`know` runs an operation with letters that know something of themselves."""
    variable, *ends = limits[0] if isinstance(limits[0], (tuple, Tuple)) else limits
    letters = Tuple(expr, *ends).free_symbols - {variable}
    # Somebody may have said that a letter is a whole number.
    isPlain = all(letter == Symbol(letter.name) for letter in letters)
    isComparable = isPlain and isinstance(expr, Expr) and len(limits) == 1 and len(ends) != 1
    numbers = ___tvGetNumbers(letters)
    curve, *places = [part.subs(numbers) for part in (expr, *ends)]
    area = _measureArea(curve, variable, *places) if isComparable and ends else None

    def holds(value):
        if not isComparable:
            return True
        if ends:
            return _isArea(value.subs(numbers), area)
        return _isAntiderivative(value.subs(numbers), curve, variable)

    found = []
    unsolved = None
    byHand = partial(integrate, manual=True)
    for way in (partial(know, integrate), partial(know, byHand), integrate):
        if found and way is integrate:
            break
        try:
            value = way(expr, *limits)
        except (NotImplementedError, ValueError, TypeError):
            continue
        if value.has(Integral):
            unsolved = unsolved or value
            continue
        turned = value if ends else _turnLogarithms(value, curve, variable, numbers)
        options = _getOptions(turned, expr)
        # What is right for positive numbers only is often right with |x| for all of them.
        mirrored = [] if ends else [options[0].subs(variable, Abs(variable))]
        found += [option for option in [*options, *mirrored] if holds(option)][:1]
        if found and _getLength(found[0]) <= _longest:
            return found[0]
    if found:
        shortest = min(found, key=_getLength)
        simple = know(simplify, shortest)
        return simple if _getLength(simple) < _getLength(shortest) and holds(simple) else shortest
    if unsolved:
        return unsolved
    if area is not None and not letters:
        return area.n(10)
    raise ValueError("No formula was found for this integral")


def _getOptions(value, expr):
    """Of two cases the imaginary one can go when the other one is right for every real number."""
    folded = piecewise_fold(value) if value.has(Piecewise) and not expr.has(I) else value
    cases = folded.args if isinstance(folded, Piecewise) else ()
    real = [case for case, _ in cases if not case.has(I)]
    return [*real, value] if len(real) == 1 < len(cases) else [value]


def _turnLogarithms(value, curve, variable, numbers):
    """That of cos x - 1 is never real; with the other sign it only differs by a constant."""
    places = [place for place in _places if _isReal(_compute(curve.subs(variable, place)))]

    def turn(inner):
        signs = [_compute(inner.subs({**numbers, variable: place})) for place in places]
        isNegative = signs and all(number and number.is_negative for number in signs)
        return log(-inner if isNegative else inner)

    return value.replace(log, turn)


def _getLength(value):
    """How long it is to read; imaginary numbers in it bother more than a long formula."""
    return count_ops(value) + (100 if value.has(I, RootSum) else 0)


def _isAntiderivative(value, expr, variable):
    """Whether the slope is the expression wherever that is a real number."""
    for place in _places:
        expected = _compute(expr.subs(variable, place))
        if not _isReal(expected):
            continue
        ends = [_compute(value.subs(variable, place + way)) for way in (_step, -_step)]
        if None not in ends and not _isClose((ends[0] - ends[1]) / (2 * _step), expected):
            return False
    return True


def _isArea(value, area):
    number = None if area is None else _compute(value)
    return number is None or _isClose(number, area)


def _measureArea(expr, variable, start, end):
    """Nothing where that can't be done. mpmath alone gets three digits right below a curve with a
    corner; so each part is divided until its two parts have the same area as the whole."""
    try:
        curve = lambdify(variable, expr, "mpmath")
        measure = lambda *ends: (*ends, mpmath.quad(curve, ends, maxdegree=5))
        rest = [measure(*[mpmath.mpmathify(N(place)) for place in (start, end)])]
        shortest = abs(rest[0][1] - rest[0][0]) * 1e-14
        area = 0
        for _ in range(2000):
            if not rest:
                return sympify(area)
            start, end, whole = rest.pop()
            middle = start + 0.41 * (end - start)
            parts = [measure(start, middle), measure(middle, end)]
            both = parts[0][2] + parts[1][2]
            if abs(both - whole) <= 1e-12 * (1 + abs(area)):
                area += both
            elif abs(end - start) < shortest:
                return None
            else:
                rest += parts
    except Exception:
        return None


def ___tvGetNumbers(letters, scale=1):
    """To try a formula with."""
    return {
        letter: scale * number
        for letter, number in zip(sorted(letters, key=str), cycle(_values))
    }


def _compute(value):
    """Nothing where there is more than numbers in it."""
    try:
        number = N(value, 20)
        return number if all(part.is_Number for part in number.as_real_imag()) else None
    except Exception:
        return None


def _isReal(number):
    return number is not None and number.is_finite and abs(im(number)) <= 1e-12


def _isClose(one, other):
    way = abs(one - other)
    return bool(way.is_finite and way <= 1e-6 * (1 + abs(one) + abs(other)))
