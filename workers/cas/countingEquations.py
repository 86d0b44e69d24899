# Under a factorial of the unknown stand whole numbers. For others SymPy would solve gamma functions.
from sympy import *


def ___tvSolveCounting(difference, unknown):
    if not any(part.has(unknown) for part in difference.atoms(factorial, binomial)):
        return None
    plain = combsimp(expand_func(difference))
    isPlain = plain.is_rational_function(unknown)
    if plain.free_symbols != {unknown}:
        return _solvePlain(plain, [unknown]) if isPlain else None
    # A factorial that stays is soon larger than anything that people compare it with.
    values = _solvePlain(plain, [unknown]) if isPlain else range(100)
    whole = sorted({round(re(N(value))) for value in values})
    found = [Integer(value) for value in whole if value >= 0 and difference.subs(unknown, value) == 0]
    return found if found or isPlain else None
