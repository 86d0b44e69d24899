# Numbers modulo n, as number theory means them. For SymPy's `Mod` 1/3 mod 7 is 1/3, and a power is
# worked out whole before it is divided, which may never end.
from sympy import *
from sympy.core.parameters import evaluate
from sympy.ntheory.residue_ntheory import polynomial_congruence


class ___tvMod(Mod):
    """Modulo 7, 1/3 is the 5 that gives 1 with 3."""

    @classmethod
    def eval(cls, value, divisor):
        # Modulo 1, people ask for what stands behind the point.
        if not divisor.is_Integer or abs(divisor) <= 1:
            return Mod.eval(value.doit(), divisor)
        residue = _findResidue(value, divisor)
        if residue is not None:
            return residue
        value = value.doit()
        if value.is_Rational:
            if igcd(value.q, divisor) > 1:
                raise ValueError(f"{value.q} has no inverse modulo {divisor}")
            return _findResidue(value, divisor)
        # SymPy would take a fraction apart, and the letters in it are still to become numbers.
        return None if fraction(together(value))[1] != 1 else Mod.eval(value, divisor)


def ___tvAsWritten(read):
    """Numbers whose powers nobody works out."""
    with evaluate(False):
        return read()


def _findResidue(value, divisor):
    """Nothing for other things than whole numbers and their inverses."""
    if value.is_Rational and igcd(value.q, divisor) == 1:
        return Integer(value.p * pow(value.q, -1, int(divisor)) % divisor)
    if value.is_Pow:
        base, exponent = _findResidue(value.base, divisor), value.exp.doit()
        isPower = base is not None and exponent.is_Integer and (exponent >= 0 or igcd(base, divisor) == 1)
        return Integer(pow(int(base), int(exponent), int(divisor))) if isPower else None
    if value.is_Add or value.is_Mul:
        parts = [_findResidue(part, divisor) for part in value.args]
        return None if None in parts else value.func(*parts) % divisor
    return None


def ___tvSolveCongruence(difference, unknown):
    """The whole numbers that solve it, as 3 mod 7."""
    remainders = [remainder for remainder in difference.atoms(Mod) if remainder.has(unknown)]
    if not remainders:
        return None
    value, divisor = remainders[0].args
    factor = difference.coeff(remainders[0])
    wanted = -(difference - factor * remainders[0]) / factor if factor else S.NaN
    isClear = value.free_symbols == {unknown} and value.is_polynomial(unknown)
    factors = Poly(value - wanted, unknown).all_coeffs() if isClear and wanted.is_Rational else [S.NaN]
    if not divisor.is_Integer or not all(number.is_Rational for number in factors):
        raise ValueError("Only a congruence with powers of one letter can be solved")
    if not wanted.is_Integer or wanted % divisor != wanted:
        return []
    polynomial = Poly([___tvMod(number, divisor) for number in factors], unknown).as_expr()
    if polynomial == 0:
        raise ValueError(_everyValue)
    solutions = polynomial_congruence(polynomial, abs(divisor)) if polynomial.has(unknown) else []
    return [Mod(solution, abs(divisor), evaluate=False) for solution in solutions]
