/*
 * Turns the finished result tree into editor blocks by recursion. `c` picks the way to write a
 * node by its type: the larger kinds go to a writer of their own, which comes back to `c` or `m`
 * for its operands, and the small ones are written here. Whoever places a node inside another
 * decides on the brackets, since `c` itself adds none around what it returns.
 */
import { decimalComma } from "../../../renderer/model/records/decimalComma.ts";
import type { Block } from "../../../renderer/model/records/types.ts";
import { AddWriter } from "./AddWriter.ts";
import { BigOperatorWriter } from "./BigOperatorWriter.ts";
import { BinaryOpWriter } from "./BinaryOpWriter.ts";
import { casBlockFactory } from "./casBlockFactory.ts";
import { DerivativeWriter } from "./DerivativeWriter.ts";
import { GenericFuncWriter } from "./GenericFuncWriter.ts";
import { IntegralWriter } from "./IntegralWriter.ts";
import { MulWriter } from "./MulWriter.ts";
import { OrderWriter } from "./OrderWriter.ts";
import { PowWriter } from "./PowWriter.ts";
import { prChecker, precedence } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import { prKit } from "./prKit.ts";
import { SubsWriter } from "./SubsWriter.ts";
import type {
  Blocks,
  ConversionOps,
  NodeWriter,
  PrFrac,
  PrListOf,
  PrMatrix,
  PrNode,
  PrOverSymbol,
  PrSqrt,
  PrUnaryOp,
  PrVar,
  ResultVocabulary,
  WrittenNode,
} from "./types.ts";
import { VarListWriter } from "./VarListWriter.ts";

const { compositeBlock, joinBlocks, textBlock } = casBlockFactory;

/**
 * What `c` leaves to its default case. A new node type without a case of its own ends up there, so
 * it has to be added here and in `writeComposite`.
 */
type CompositeNode =
  PrFrac | PrSqrt | PrOverSymbol | PrMatrix | PrListOf<"Binomial" | "PrescriptIdx" | "Piecewise">;

/** Writes the finished tree as editor blocks. */
export class BlockWriter implements NodeWriter {
  readonly ops: ConversionOps;
  readonly vocabulary: ResultVocabulary;
  /**
   * Field initializers run before the constructor's body, so the writers receive this object while
   * `vocabulary` and `ops` are still unset. They may keep the reference, but must not read those
   * two until something is written.
   */
  readonly genericFunc = new GenericFuncWriter(this);
  private readonly mul = new MulWriter(this);
  private readonly add = new AddWriter(this);
  private readonly pow = new PowWriter(this);
  private readonly varList = new VarListWriter(this);
  private readonly binaryOp = new BinaryOpWriter(this);
  private readonly derivative = new DerivativeWriter(this);
  private readonly integral = new IntegralWriter(this);
  private readonly bigOperator = new BigOperatorWriter(this);
  private readonly order = new OrderWriter(this);
  private readonly subs = new SubsWriter(this);

  constructor(vocabulary: ResultVocabulary, ops: ConversionOps) {
    this.vocabulary = vocabulary;
    this.ops = ops;
  }

  c(node: PrNode): WrittenNode {
    switch (node.type) {
      case "Var":
        return { blocks: writeVar(this.writeNumber(node)) };
      case "JsonData":
        return { blocks: [textBlock(node.data)] };
      case "Mul":
        return this.mul.convert(node);
      case "Add":
        return this.add.convert(node);
      case "Pow":
        return this.pow.convert(node);
      case "Index":
        return this.pow.convertIndex(node);
      case "VarList":
        return this.varList.convert(node);
      case "BinaryOp":
        return this.binaryOp.convert(node);
      case "GenericFunc":
        return this.genericFunc.convert(node);
      case "Derivative":
        return this.derivative.convert(node);
      case "Integral":
        return this.integral.convert(node);
      case "Sum":
      case "Product":
      case "Limit":
        return this.bigOperator.convert(node);
      case "Order":
        return this.order.convert(node);
      case "Subs":
        return this.subs.convert(node);
      case "Relational": {
        // The tree keeps equality as "==", which is shown as a single sign.
        const sign = node.op === "==" ? "=" : node.op;
        return { blocks: prCommon.opJoin(this, precedence.relation, node.symbols, sign) };
      }
      case "UnaryOp":
        return { blocks: this.writeUnary(node) };
      case "Quantity":
        // Being a quantity matters only while the tree is worked on; what gets written is the node
        // inside.
        return this.c(node.pr);
      default:
        return { blocks: [this.writeComposite(node)] };
    }
  }

  /**
   * Writes nodes one by one, without separators or brackets, and keeps their order, so that
   * callers can match the results to the nodes by position.
   */
  m(nodes: readonly PrNode[]): readonly Blocks[] {
    return nodes.map((node) => this.c(node).blocks);
  }

  private writeUnary({ nativeType, op, position, symbols: [operand] }: PrUnaryOp): Blocks {
    const written = this.c(operand);
    const { prOp, prPowerIndex } = prChecker.check(operand, written);
    // A negation needs brackets only around an operand that falls into parts. Other unary signs
    // are stricter and put them around everything that doesn't count as one unit, as an exponent
    // would need it.
    const needsBrackets = nativeType === "Not" ? prChecker.isParts(prOp) : prPowerIndex !== "unit";
    const blocks = prCommon.wrapIf(needsBrackets, written.blocks);
    const sign = [textBlock(op)];
    return joinBlocks(position === "before" ? [sign, blocks] : [blocks, sign]);
  }

  /** What is one block with its children inside. */
  private writeComposite(node: CompositeNode): Block {
    // The children in the order of the symbols: numerator and denominator of a fraction, radicand
    // and degree of a root. A missing child becomes an empty list.
    const [first = [], second = []] = this.m(node.symbols);
    switch (node.type) {
      case "Frac":
        return casBlockFactory.fracBlock(first, second);
      case "Sqrt":
        // The degree is only set if the node has one, so a square root has no `sub1` element at
        // all.
        return compositeBlock("\\sqrt", {
          ...(node.symbols[1] && { sub1: second }),
          value: first,
        });
      case "Binomial":
        return casBlockFactory.binomBlock(first, second);
      case "PrescriptIdx":
        return compositeBlock("\\prescript", { indexValue: first });
      case "OverSymbol":
        return casBlockFactory.over(first, node.accent);
      case "Matrix": {
        const cells = this.m(node.symbols);
        // The cells are stored row by row in one list. With 2 rows and 3 columns, the row with
        // index 1 takes the cells from 3 up to, but not including, 6.
        const rows = Array.from({ length: node.row }, (_, row) =>
          cells.slice(row * node.column, (row + 1) * node.column),
        );
        return casBlockFactory.matrixFromTexts(rows, node.bracket);
      }
      case "Piecewise": {
        // Each piece is a list of a value and its condition, which become the two cells of a row.
        const rows = node.symbols.map((piece) => this.m(prKit.extractIfVarList(piece)));
        return casBlockFactory.matrixFromTexts(rows, undefined, "\\cases");
      }
    }
  }

  private writeNumber(node: PrVar): PrVar {
    // Only floats are changed, so a point in the name of anything else stays. The node is copied,
    // since the tree itself should keep the point.
    const hasComma = node.nativeType === "Float" && this.ops.float.decimalSeprator === "comma";
    return hasComma ? { ...node, name: node.name.replace(".", decimalComma) } : node;
  }
}

function writeVar(node: PrVar): Blocks {
  // No line holds an empty text.
  if (!node.name) return [];
  // Normal text gets a block of its own kind; any other name carries the style that is read from
  // the node.
  return [
    node.normalText
      ? casBlockFactory.normalText(node.name)
      : textBlock(node.name, casBlockFactory.style(node)),
  ];
}
