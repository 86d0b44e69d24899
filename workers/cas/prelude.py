# What a generated program finds around it, beside `___tvSympyExprDump` of results/exprDump.py. The
# terminal has the same names, but in a namespace of its own: whatever is typed there can't spoil
# the operations.
import ast
import json
from contextlib import contextmanager
from functools import partial

import __main__
from pyodide.code import CodeRunner, eval_code
from sympy import *
from sympy import assuming as ___tvAssuming
from sympy.assumptions import AppliedPredicate
from sympy.functions.combinatorial.numbers import udivisor_sigma
from sympy.functions.elementary import exponential, hyperbolic, miscellaneous, trigonometric
from sympy.printing.str import sstr
from sympy.tensor.functions import TensorProduct


class _TvExactNumbers(ast.NodeTransformer):
    """Turns 1/2 into a half where Python would make it 0.5."""

    def visit_Constant(self, node):
        if type(node.value) not in (int, float):
            return node
        number = ast.Name("sympify", ast.Load())
        return ast.copy_location(ast.Call(number, [node], []), node)


def ___tvRunProgram(source):
    runner = CodeRunner(source)
    runner.ast = ast.fix_missing_locations(_TvExactNumbers().visit(runner.ast))
    names = {**vars(__main__), **globals()}
    names["assuming"] = partial(___tvAssumingEverywhere, names)
    return runner.compile().run(names)


@contextmanager
def ___tvAssumingEverywhere(names, *assumptions):
    """SymPy's `assuming` is heard by `ask` and `refine` alone. What a symbol knows of itself counts
    everywhere: for a positive x, the root of its square is x, and x**2 = 4 has one solution."""
    facts = {}
    for assumption in assumptions:
        if isinstance(assumption, AppliedPredicate) and isinstance(assumption.arguments[0], Symbol):
            facts.setdefault(assumption.arguments[0], {})[assumption.function.name] = True
    known = {symbol: Symbol(symbol.name, **fact) for symbol, fact in facts.items()}
    for name, value in names.items():
        if isinstance(value, (Basic, MatrixBase)):
            names[name] = value.xreplace(known)
    with ___tvAssuming(*[assumption.xreplace(known) for assumption in assumptions]):
        yield


def ___tvRunRaw(source):
    value = eval_code(source, vars(__main__))
    return "" if value is None else str(value)


def __log10(number):
    return log(number, 10)


def __log2(number):
    return log(number, 2)


# The signs that stand before a term with an index: sums, products, unions …


def __summation(term, *limits):
    return summation(term, *limits)


def __product(term, *limits):
    return product(term, *limits)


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
