# The part of the worker's prelude that writes a SymPy result as plain data, so that it can leave
# Python as JSON. `DumpNode` in types.ts describes a node; `DumpReader` takes them up again.

_tvPlainKinds = set("""
    Exp1 ImaginaryUnit Pi EulerGamma Catalan GoldenRatio TribonacciConstant HBar
    Infinity NegativeInfinity ComplexInfinity NaN
    MatPow Inverse Transpose Adjoint Determinant KroneckerProduct TensorProduct HadamardProduct
    Abs Mod LambertW Ynm Znm Lambda AccumulationBounds
    Integral Sum Product Limit Subs Order Piecewise
    Equality Unequality StrictLessThan LessThan StrictGreaterThan GreaterThan
    And Or Xor Not Implies Equivalent
    EmptySet Naturals Naturals0 Integers Rationals Complexes UniversalSet
    Interval Union Intersection Complement SymmetricDifference ProductSet Contains
    ImageSet ConditionSet
""".split())


class _TvExprDump:
    """Plain kinds are written with their arguments as they are, others by a handler. Both go by the
    name of the object's class or its nearest base, so that modules which nobody has imported need
    no mention here."""

    def dump(self, expr):
        if isinstance(expr, type):
            return self.node("Symbol", name=expr.__name__)
        for name in (cls.__name__ for cls in type(expr).__mro__):
            if name in _tvPlainKinds:
                return self.node(name, expr.args)
            handler = getattr(self, "hdl_" + name, None)
            if handler:
                return handler(expr)
        return self.node("Str", value=str(expr))

    def node(self, func, args=(), **fields):
        given = {key: value for key, value in fields.items() if value is not None}
        return {"func": func, "args": self.argsMap(args), **given}

    def argsMap(self, args):
        return [self.dump(arg) for arg in args]

    def func(self, name, args):
        return self.node("GenericFunc", args, name=name)

    # Whatever is named nowhere: an atom by its text, the rest like a function

    def hdl_Basic(self, expr):
        if not expr.args:
            return self.node("Str", value=str(expr))
        return self.func(type(expr).__name__, expr.args)

    def hdl_Application(self, expr):
        return self.func(type(expr).__name__, expr.args)

    def hdl____tvChain(self, expr):
        return self.node("Chain", expr.args)

    # Names and numbers

    def hdl_Symbol(self, expr):
        return self.node("Symbol", name=expr.name)

    def hdl_MatrixSymbol(self, expr):
        return self.node("MatrixSymbol", name=expr.name)

    def hdl_IndexedBase(self, expr):
        return self.dump(expr.label)

    hdl_Idx = hdl_IndexedBase

    def hdl_Integer(self, expr):
        return self.node(type(expr).__name__, value=str(expr))

    def hdl_Rational(self, expr):
        return self.node("Rational", [expr.p, expr.q])

    def hdl_Float(self, expr, keepsPoint=False):
        text = sstr(expr, full_prec=False)
        # What was computed fills fifteen digits, of which the last may be a zero. Ten are enough, but for
        # large numbers and those that end there, as 2.5**10 does.
        digits = text.split("e")[0].strip("-0.").replace(".", "")
        if len(digits) >= 14 and abs(expr) < 10**6 and Rational(text) != Rational(expr):
            text = sstr(expr.n(10), full_prec=False)
        if text.endswith(".0") and not (keepsPoint and abs(expr) < 10**6):
            return self.node("Integer", value=text[:-2])
        return self.node("Float", value=text)

    # What Python itself has

    def hdl_int(self, value):
        return self.dump(sympify(value))

    hdl_float = hdl_complex = hdl_int

    def hdl_bool(self, value):
        return self.node("BooleanTrue" if value else "BooleanFalse")

    hdl_BooleanAtom = hdl_bool

    def hdl_NoneType(self, value):
        return self.node("NoneType")

    def hdl_str(self, text):
        return self.node("Str", value=text)

    def hdl_list(self, items):
        return self.node("List", items)

    def hdl_tuple(self, items):
        return self.node("Tuple", items)

    hdl_Tuple = hdl_ExprCondPair = hdl_tuple

    def hdl_set(self, items):
        return self.node("FiniteSet", ordered(items))

    hdl_frozenset = hdl_FiniteSet = hdl_set

    def hdl_dict(self, pairs):
        return self.func("dict", pairs.items())

    hdl_Dict = hdl_dict

    # Sums and products in the order in which SymPy prints them: that is how people write them,
    # while `args` has them in an order that is quick to compare

    def hdl_Add(self, expr):
        return self.node("Add", expr.as_ordered_terms(), ordered=True)

    def hdl_Mul(self, expr):
        first, *rest = expr.args
        # Numbers are gathered in front unless somebody wants to see them where they are.
        if (first.is_Integer and first == 1) or any(isinstance(factor, Number) for factor in rest):
            return self.node("Mul", expr.args, unevaluated=True)
        factors = expr.as_ordered_factors()
        letters = [factor for factor in factors if not factor.is_number]
        below = [factor for factor in letters if factor.is_Pow and factor.exp.is_negative]
        # A decimal one says nothing, unless it stands alone above a fraction bar.
        if not below or len(below) < len(letters):
            factors = [factor for factor in factors if factor != 1.0]
        if expr.is_commutative:
            factors = sorted(factors, key=self.rank)
        # See `keepsPoint` of types.ts.
        keepsPoint = lambda factor: below and isinstance(factor, Float)
        args = [self.hdl_Float(f, True) if keepsPoint(f) else self.dump(f) for f in factors]
        return {**self.node("Mul", ordered=True), "args": args}

    def rank(self, factor):
        """SymPy sorts π and i among the letters; "2πin" has them before."""
        if factor == I:
            return 1
        isConstant = isinstance(factor, (Number, NumberSymbol, Pow)) and factor.is_number
        return 0 if isConstant else 2

    def hdl_Pow(self, expr):
        base, exponent = expr.args
        isRoot = exponent.is_Rational and exponent.q % 2 and exponent.q > 1
        if isRoot and base.is_number and base.is_negative:
            # Everybody reads the cube root of -1 as -1, and SymPy means a complex one.
            return self.dump(exp(I * pi * exponent) * (-base) ** exponent)
        return self.node("Pow" if expr.is_commutative else "MatPow", expr.args)

    def hdl_MatAdd(self, expr):
        return self.node("Add", expr.args, ordered=True)

    def hdl_MatMul(self, expr):
        return self.node("Mul", expr.args, ordered=True)

    hdl_TensAdd = hdl_MatAdd
    hdl_TensMul = hdl_MatMul

    # Functions

    def hdl_Max(self, expr):
        return self.func("max", ordered(expr.args))

    def hdl_Min(self, expr):
        return self.func("min", ordered(expr.args))

    def hdl_Heaviside(self, expr):
        return self.func("Heaviside", expr.pargs)

    def hdl_hyper(self, expr):
        args = [len(expr.ap), len(expr.bq), expr.ap, expr.bq, expr.argument]
        return self.func("hyper", args)

    def hdl_meijerg(self, expr):
        args = [len(expr.ap), len(expr.bq), len(expr.bm), len(expr.an)]
        args += [expr.an, expr.aother, expr.bm, expr.bother, expr.argument]
        return self.func("meijerg", args)

    def hdl_AppliedPredicate(self, expr):
        return self.func(str(expr.function.name), expr.arguments)

    def hdl_ComplexRootOf(self, expr):
        return self.func("CRootOf", expr.args)

    def hdl_RootSum(self, expr):
        return self.func("RootSum", [expr.poly, expr.fun])

    def hdl_Poly(self, expr):
        return self.dump(expr.as_expr())

    hdl_PurePoly = hdl_Poly

    # Calculus

    def hdl_Derivative(self, expr):
        from sympy.printing.conventions import requires_partial

        return self.node("Derivative", expr.args, partial=requires_partial(expr))

    def transform(name, inversed=False):
        return lambda self, expr: self.node(
            "UnifiedTransform", expr.args, name=name, inversed=inversed
        )

    hdl_LaplaceTransform = transform("L")
    hdl_InverseLaplaceTransform = transform("L", True)
    hdl_FourierTransform = transform("F")
    hdl_InverseFourierTransform = transform("F", True)
    hdl_MellinTransform = transform("M")
    hdl_InverseMellinTransform = transform("M", True)
    hdl_SineTransform = transform("SIN")
    hdl_InverseSineTransform = transform("SIN", True)
    hdl_CosineTransform = transform("COS")
    hdl_InverseCosineTransform = transform("COS", True)

    # Sets

    def hdl_Reals(self, expr):
        return self.node("Reals")

    def hdl_ComplexRegion(self, expr):
        return self.node("ComplexRegion", [expr.expr, expr.variables, expr.psets])

    # Matrices, arrays, tensors

    def hdl_MatrixBase(self, expr):
        return self.node("Matrix", [expr.flat(), expr.shape])

    def hdl_NDimArray(self, expr):
        from sympy.tensor.array.arrayop import Flatten

        return self.node("NDimArray", [list(Flatten(expr)), expr.shape])

    def hdl_Indexed(self, expr):
        return self.node("Indexed", expr.args)

    hdl_MatrixElement = hdl_Indexed

    def hdl_Tensor(self, expr):
        return self.node("Tensor", [Symbol(expr.component.name), expr.get_indices()])

    def hdl_TensorElement(self, expr):
        tensor = expr.expr
        indices = tensor.get_indices()
        values = [expr.index_map.get(index) for index in indices]
        return self.node("Tensor", [Symbol(tensor.component.name), indices, values])

    def hdl_TensorIndex(self, expr):
        return self.node("TensorIndex", [Symbol(str(expr.name))], isUp=bool(expr.is_up))

    # Rings, fields, units

    def hdl_PolyElement(self, expr):
        ring = expr.ring
        parts = ["ring", ring.symbols, ring.ngens, ring.zero_monom]
        # Coefficients are numbers of the ring's own until they are translated.
        terms = [(monom, ring.domain.to_sympy(coeff)) for monom, coeff in expr.terms()]
        return self.node("PolyElement", [parts, terms])

    def hdl_FracElement(self, expr):
        return self.node("FracElement", [expr.numer, expr.denom])

    def hdl_Quantity(self, expr):
        latex = getattr(expr, "_latex_repr", None)
        return self.node("Quantity", [str(expr.name), str(expr.abbrev)], latex=latex)


def ___tvSympyExprDump(expr):
    return _TvExprDump().dump(expr)
