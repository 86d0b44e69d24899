# Who writes a conjugate, or |z - i|, thinks of all complex numbers, while SymPy looks at the real ones.
# So the real and the imaginary part become two unknowns.
from sympy import *


def ___tvSolveComplex(difference, unknown):
    """Nothing for |x| = 2, which is meant for real numbers."""
    kinds = (conjugate, re, im, arg, *([Abs] if difference.has(I) else []))
    isComplex = any(part.has(unknown) for part in difference.atoms(*kinds))
    if not isComplex or difference.free_symbols != {unknown}:
        return None
    parts = symbols("a b", cls=Dummy, real=True)
    number = parts[0] + I * parts[1]
    bars = {part: Dummy(real=True) for part in difference.atoms(Abs)}
    lengths = {letter: part.subs(unknown, number) for part, letter in bars.items()}
    sides = difference.xreplace(bars).subs(unknown, number).as_real_imag()
    found = solve([side.xreplace(lengths) for side in sides if side != 0], parts, dict=True)
    values = [number.subs(solution) for solution in found]
    if any(value.free_symbols for value in values):
        raise ValueError("solve cannot represent interval solutions")
    return values
