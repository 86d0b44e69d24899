# Integrals that hold, and read like those of a handbook. SymPy alone finds 0 for 1/(x**2 + b*x + c)
# with positive letters, a negative area below |cos x|, and pages for x**2*sqrt(a - x). So each is
# compared with numbers before anybody sees it, and other ways are tried where they differ. What
# can't be computed, such as f(x), isn't compared.
from functools import partial
from itertools import cycle

import mpmath
from sympy import *

_places = [Float(text, 30) for text in ("0.37", "1.31", "2.89", "-0.43", "-1.27", "-3.1")]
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
        turned = value if ends else _turnLogarithms(value, variable, numbers)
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


def _turnLogarithms(value, variable, numbers):
    """That of cos x - 1 is never real; with the other sign it only differs by a constant."""

    def turn(inner):
        signs = [_compute(inner.subs({**numbers, variable: place})) for place in _places]
        return log(-inner if all(number and number.is_negative for number in signs) else inner)

    return value.replace(log, turn)


def _getLength(value):
    """How long it is to read; imaginary numbers in it bother more than a long formula."""
    return count_ops(value) + (100 if value.has(I, RootSum) else 0)


def _isAntiderivative(value, expr, variable):
    """Whether the slope is the expression wherever that is a real number."""
    for place in _places:
        expected = _compute(expr.subs(variable, place))
        if expected is None or not expected.is_finite or abs(im(expected)) > 1e-12:
            continue
        ends = [_compute(value.subs(variable, place + way)) for way in (_step, -_step)]
        if None not in ends and not _isClose((ends[0] - ends[1]) / (2 * _step), expected):
            return False
    return True


def _isArea(value, area):
    number = None if area is None else _compute(value)
    return number is None or _isClose(number, area, 1e-2)


def _measureArea(expr, variable, start, end):
    """Nothing unless two ways of measuring agree."""
    try:
        curve = lambdify(variable, expr, "mpmath")
        ends = [mpmath.mpmathify(N(place)) for place in (start, end)]
        measure = lambda share: mpmath.quad(curve, [ends[0], _between(*ends, share), ends[1]])
        one, other = [sympify(measure(share)) for share in (0.41, 0.57)]
    except Exception:
        return None
    return one if _isClose(one, other, 1e-3) else None


def _between(start, end, share):
    if mpmath.isinf(end):
        return share if mpmath.isinf(start) else start + share
    return end - share if mpmath.isinf(start) else start + share * (end - start)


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


def _isClose(one, other, tolerance=1e-6):
    way = abs(one - other)
    return bool(way.is_finite and way <= tolerance * (1 + abs(one) + abs(other)))
