# The names that generated programs use, beside `___tvSympyExprDump` of results/exprDump.py.
import json
from itertools import combinations

from sympy import *
from sympy.core.function import AppliedUndef
from sympy.core.symbol import Str
from sympy.functions.elementary import exponential, hyperbolic, miscellaneous, trigonometric
from sympy.printing.str import sstr
from sympy.tensor.functions import TensorProduct

try:
    from sympy.functions.combinatorial.numbers import udivisor_sigma
except ImportError:  # before SymPy 1.13, which older systems have
    from sympy.ntheory.factor_ import udivisor_sigma


def __log10(number):
    return log(number, 10)


def __log2(number):
    return log(number, 2)


def __root(base, degree=2):
    return __power(base, 1 / sympify(degree))


def __power(base, exponent):
    """As in plots and at school, an odd root of a negative number is a number."""
    if base.is_number and base.is_extended_negative and exponent.is_Rational and exponent.q % 2:
        return (-1) ** exponent.p * (-base) ** exponent
    return base**exponent


class ___tvChain(Basic):
    """a = b < c, where SymPy has only a = b and b < c. Every second argument is a sign."""

    def __new__(cls, *args):
        # Only a matrix that can't change takes part in substitutions.
        first, *others = map(sympify, args)
        parts = [first]
        for sign, side in zip(others[::2], others[1::2]):
            # In M = 4*2 = 8 the last side says nothing new, but in p = 3/8 = 0.375 it does. Of decimals,
            # that shows in their text.
            areNumbers = all(isinstance(value, (Integer, Float)) for value in (parts[-1], side))
            isSame = str(parts[-1]) == str(side) or areNumbers and Eq(parts[-1], side) == True
            if sign.name != "=" or not isSame:
                parts += [sign, side]
        return super().__new__(cls, *parts) if len(parts) > 1 else true


def ___tvSubstitute(expr, old, new):
    if isinstance(expr, Equality):
        left, right = [___tvSubstitute(side, old, new) for side in expr.args]
        # SymPy would call a matrix and its name different.
        return Eq(left, right, evaluate=isinstance(left, MatrixBase) == isinstance(right, MatrixBase))
    if isinstance(new, MatrixBase):
        # What stood there for a matrix with a name
        for named, compute in ((Abs(old), __bars), (Function("det")(old), det)):
            expr = expr.subs(named, compute(new)) if expr.has(named) else expr
    value = expr.subs(old, new)
    # SymPy divides each term of (x + y)/2, and finds no x + y there.
    isHidden = value == expr and old.is_Add and isinstance(expr, Expr)
    return together(expr).subs(old, new) if isHidden else value


def ___tvFindFraction(number):
    """The short one that a number is, if any."""
    if not number.is_number:
        return None
    fraction = Rational(float(number)).limit_denominator(100)
    return fraction if abs(fraction) <= 100 and abs(fraction - number) < 1e-12 else None


def __realRoots(expr):
    """For what a substitution made."""
    return expr.replace(lambda part: part.is_Pow and part.base.is_number, lambda part: __power(*part.args))


def ___tvRequireValue(result):
    """SymPy computes on with 1/0."""
    if result in (S.ComplexInfinity, S.NaN):
        raise ValueError("This has no value, as 1/0 has none")


def __det(matrix):
    """Nothing is known of the A in "det A = 3", where it only has a name."""
    return Function("det")(matrix) if isinstance(matrix, Symbol) else det(matrix)


def __bars(matrix):
    """Between bars a vector stands for its length, and any other matrix for its determinant."""
    return matrix.norm() if 1 in matrix.shape and matrix.shape != (1, 1) else det(matrix)


class ___tvDivisorFunction(Function):
    """The n of gcd(n, 6) is an unknown number, which SymPy would take for a polynomial that has no divisor
    in common with 6. So it stays as written until all values are known, or `doit` finds that they don't
    matter."""

    @classmethod
    def eval(cls, *args):
        values = flatten(args, cls=FiniteSet)
        return cls.compute(values) if all(value.is_Rational for value in values) else None

    def doit(self, **_):
        values = [value.doit() for value in flatten(self.args, cls=FiniteSet)]
        result = self.compute(values)
        isOneOfThem = any(expand(value**2 - result**2) == 0 for value in values)
        areMultiples = result != 0 and all(cancel(value / result).is_number for value in values)
        # x + 1 and x - 1 are polynomials, n + 1 and n - 1 are whole numbers, as is what stands beside 6.
        areWhole = not {str(letter) for letter in self.free_symbols}.isdisjoint("abcdijklmnpq")
        areTerms = all(value.is_polynomial() and not value.is_number for value in values)
        arePolynomials = not areWhole and areTerms and any(value.has(Add, Pow) for value in values)
        return result if isOneOfThem or areMultiples or arePolynomials else self

    _eval_expand_basic = doit

    def fdiff(self, _):
        """With a slope, SymPy would solve gcd(n + 3, 6) = 3 like a linear equation."""
        return S.NaN


def ___tvReadDivisors(expr):
    """For operations that don't look into functions."""
    return expr.replace(lambda part: isinstance(part, ___tvDivisorFunction), lambda part: part.doit())


__gcd = type("gcd", (___tvDivisorFunction,), {"compute": staticmethod(gcd_list)})
__lcm = type("lcm", (___tvDivisorFunction,), {"compute": staticmethod(lcm_list)})


def __cbrt(number):
    return __root(number, S(3))


def __square(number):
    return number**2


def __cube(number):
    return number**3


def __expm1(number):
    return exp(number) - 1


def __log1p(number):
    return log(1 + number)


def __hypot(*numbers):
    return sqrt(Add(*[number**2 for number in numbers]))


def __fix(number):
    return sign(number) * floor(Abs(number))


def __round(number):
    return sign(number) * floor(Abs(number) + S.Half)


def __mean(*numbers):
    return Add(*numbers) / len(numbers)


# The signs that stand before a term with an index: sums, products, unions …

__summation = summation
__product = product


def __big_union(term, *limits):
    return Union(*___tvEachTerm(term, *limits))


def __big_intersection(term, *limits):
    return Intersection(*___tvEachTerm(term, *limits))


def __big_or(term, *limits):
    return Or(*___tvEachTerm(term, *limits))


def __big_and(term, *limits):
    return And(*___tvEachTerm(term, *limits))


def ___tvEachTerm(term, limit=None):
    if limit is None or not all(bound.is_Integer for bound in limit[1:]):
        raise ValueError("This operator needs an index with whole numbers as its bounds")
    index, first, last = limit
    return [term.subs(index, value) for value in range(first, last + 1)]


def ___tvSolveSystem(solve, system, letters):
    """For as many letters as there are equations: the first ones that leave none out. In E(x) = K(x),
    the functions have unknown values, too."""
    present = [letter for letter in letters if system.has(letter)]
    present[1:1] = sorted((part for part in system.atoms(AppliedUndef) if part.free_symbols), key=str)
    equations = [equation for equation in ___tvListEquations(system) if equation.free_symbols]
    if any(equation.is_Relational and not equation.is_Equality for equation in equations):
        return solve(system, *present[:1])
    choices = combinations(present, min(len(equations), len(present)))
    fitting = (choice for choice in choices if all(part.has(*choice) for part in equations))
    unknowns = next(fitting, present)
    solution = solve(system, list(unknowns))
    if isinstance(solution, dict):
        return {letter: solution[letter] for letter in unknowns if letter in solution}
    return [dict(zip(unknowns, item)) if isinstance(item, tuple) else item for item in solution]


def ___tvListEquations(system):
    """The product of a row and a column is a number, so that not every equation with them has several."""
    if isinstance(system, Equality) and system.lhs.is_Matrix and system.rhs.is_Matrix:
        return list(system.lhs - system.rhs)
    return list(system) if isinstance(system, Tuple) or system.is_Matrix else [system]


def ___tvNameUnknowns(solution):
    """x = 1, y = 2 where `solve` says {x: 1, y: 2}."""
    if isinstance(solution, dict):
        return [Eq(*pair, evaluate=False) for pair in solution.items()]
    if isinstance(solution, list):
        return [tuple(___tvNameUnknowns(item)) if isinstance(item, dict) else item for item in solution]
    return solution
