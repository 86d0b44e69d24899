# How the embedded runtime runs code: generated programs in a fresh copy of the prelude's names, the
# terminal's lines in a namespace that lasts. So nothing typed there can spoil the operations.
import ast
from contextlib import contextmanager
from functools import partial

import __main__
from pyodide.code import CodeRunner, eval_code
from sympy import assuming as ___tvAssuming
from sympy.assumptions import AppliedPredicate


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
    names.update(___tvOperations)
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
