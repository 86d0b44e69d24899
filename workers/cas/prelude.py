# What a generated program finds around it, beside `___tvSympyExprDump` of results/exprDump.py. The
# terminal has the same names, but in a namespace of its own: whatever is typed there can't spoil
# the operations.
import ast
import json

import __main__
from pyodide.code import CodeRunner, eval_code
from sympy import *
from sympy.functions.elementary import exponential, hyperbolic, miscellaneous, trigonometric
from sympy.printing.str import sstr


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
    return runner.compile().run({**vars(__main__), **globals()})


def ___tvRunRaw(source):
    value = eval_code(source, vars(__main__))
    return "" if value is None else str(value)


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
