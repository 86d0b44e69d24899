# Equations of growth and decay. SymPy solves exp(-5730*t) = 1/2 as the power 5730 of exp(t), which
# ends with imaginary numbers or never. So one power becomes the unknown, in which they are short
# polynomials: 9**x - 4*3**x + 3 = 0 is u**2 - 4*u + 3 = 0.
from sympy import *
from sympy.core.assumptions import check_assumptions
from sympy.polys.polyerrors import BasePolynomialError


def ___tvSolveExponentials(difference, unknown):
    """The real solutions; nothing where there are none, or where the unknown is elsewhere, too."""
    powers = [part for part in difference.atoms(Pow, exp) if part.exp.has(unknown)]
    exponents = [(power.exp * log(power.base)).expand() for power in powers]
    rates = [exponent.coeff(unknown) for exponent in exponents]
    if not rates or not all(rate.is_number and rate.is_real and rate for rate in rates):
        return None
    steps = [___tvFindFraction(rate / rates[0]) for rate in rates]
    if None in steps:
        return None
    step = gcd_list(steps) * sign(rates[0])
    power = Dummy(positive=True)
    exchanged = {
        part: exp(exponent - rate * unknown) * power ** (own / step)
        for part, exponent, rate, own in zip(powers, exponents, rates, steps)
    }
    polynomial = difference.xreplace(exchanged)
    if polynomial.has(unknown):
        rate = ___tvFindFraction(rates[0]) if rates[0].has(Float) else rates[0]
        return _solveBothWays(difference, unknown, rate) if rate and len(powers) == 1 else None
    values = [log(value) / (rates[0] * step) for value in _solvePlain(polynomial, [power])]
    return [_shorten(value) for value in values if check_assumptions(value, unknown) != False] or None


def ___tvSolvePower(difference, unknown):
    """The rate in K = P*(1 + r)**10. SymPy multiplies that out, and has no formula then. The complex
    solutions would fill lines."""
    if difference.free_symbols == {unknown} or difference.has(I):
        return None
    for power in difference.atoms(Pow):
        base, exponent = power.args
        value = Dummy()
        rest = difference.subs(power, value)
        if not exponent.is_Integer or abs(exponent) < 5 or rest.has(unknown):
            continue
        if rest.is_rational_function(value):
            # k/V, not 1/(V/k), for the r in V = k/r**6.
            numbers = [number ** sign(exponent) for number in _solveExactly(rest, [value])]
            roots = [number ** (1 / abs(exponent)) for number in numbers]
            both = [-root for root in roots if exponent % 2 == 0] + roots
            return [solution for root in both for solution in _solvePlain(base - root, [unknown])]
    return None


def _solveBothWays(difference, unknown, rate):
    """SymPy finds one solution of x*exp(-x) = 1/5, and both of -x*exp(x) = 1/5."""
    letter = Dummy(real=True)
    found = []
    for unit in (rate, -rate):
        values = _solveExactly(difference.subs(unknown, letter / unit), [letter])
        for value in [_shorten(value / unit) for value in values if _isReal(_compute(value))]:
            isKnown = any(_isClose(N(value), N(known)) for known in found)
            if not isKnown and check_assumptions(value, unknown) != False:
                found.append(value)
    return sorted(found, key=N) or None


def _shorten(value):
    """SymPy keeps log(8)/log(2)."""
    fraction = ___tvFindFraction(value)
    return value if fraction is None else fraction
