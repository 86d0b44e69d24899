# Equations of growth and decay. SymPy solves exp(-5730*t) = 1/2 as the power 5730 of exp(t), which
# ends with imaginary numbers or never; in another unit of t it is simple. And 1.004**t = 2 has no
# solution for it, while exp(t*log(1.004)) = 2 has one.
from sympy import *


def ___tvScaleExponents(expr, unknown):
    """The equation for the unknown times a number, and that number."""
    same = expr, 1
    powers = [part for part in expr.atoms(Pow, exp) if part.exp.has(unknown)]
    isDecimal = any(power.base.is_Float for power in powers)
    exponents = [(power.exp * log(power.base) if isDecimal else power.exp).expand() for power in powers]
    rates = [exponent.coeff(unknown) for exponent in exponents]
    rests = [(exponent - rate * unknown).expand() for exponent, rate in zip(exponents, rates)]
    isLinear = not any(part.has(unknown) for part in [*rests, *[power.base for power in powers]])
    if not rates or not isLinear or not all(rate.is_number and rate.is_real and rate for rate in rates):
        return same
    ratios = [Rational(float(rate / rates[0])).limit_denominator(100) for rate in rates]
    if any(abs(ratio - rate / rates[0]) > 1e-9 or abs(ratio) > 100 for ratio, rate in zip(ratios, rates)):
        return same
    unit = gcd_list(ratios)
    scale = unit * rates[0]
    marks = {power: Dummy() for power in powers}
    scaled = {
        marks[power]: (E if isDecimal else power.base) ** (ratio / unit * unknown + rest)
        for power, ratio, rest in zip(powers, ratios, rests)
    }
    return expr.xreplace(marks).subs(unknown, unknown / scale).xreplace(scaled), scale
