/*
 * Draws the input fields of a worksheet operation and turns what they hold into a request for the
 * engine. Three components share the CasItemFields interface, so the owner can call getRequest
 * through one ref without knowing which is mounted. Each of them reads the blocks from mainBlock
 * when asked and keeps no copy. What is missing comes back as an info-error value with a message,
 * not as an exception.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import { type CasItemBlock, casItemBlocks } from "./casItemBlock.ts";
import type { CasInfoError, CasOperationType, CasRequest, PlainCasOperation } from "./types.ts";

export interface CasItemFieldsProps<Type extends CasOperationType = CasOperationType> {
  readonly type: Type;
  readonly mainBlock: CasItemBlock;
  readonly onRenderEditArea: (key: string, fontRatio?: number, style?: CSSProperties) => ReactNode;
}

/** The fields of an operation in a worksheet row, and the request that they make. */
export interface CasItemFields {
  getRequest(): CasRequest | CasInfoError;
}

type PlainType = PlainCasOperation;
/**
 * What remains are the operations with a first field vl1; "substitute" is left out because its two
 * fields have a component of their own.
 */
type VariableType = Exclude<CasOperationType, PlainType | "substitute">;

export class CasItemSubstituteFields
  extends Component<CasItemFieldsProps<"substitute">>
  implements CasItemFields
{
  getRequest(): CasRequest | CasInfoError {
    const { expr, vl1: from, vl2: to } = casItemBlocks(this.props.mainBlock);
    // The fields are checked before the expression, so with everything empty the message is about
    // From/To.
    if (!from || !to) return failure("From/To variable is missing");
    return expr ? { type: "substitute", expr, from, to } : failure(emptyExpression);
  }

  override render(): ReactNode {
    const { onRenderEditArea } = this.props;
    return (
      <>
        {onRenderEditArea("vl1", fieldRatio, { ...fieldStyle, marginLeft: 10 })}
        <span>➝</span>
        {onRenderEditArea("vl2", fieldRatio, fieldStyle)}
      </>
    );
  }
}

export class CasItemVariableFields
  extends Component<CasItemFieldsProps<VariableType>>
  implements CasItemFields
{
  getRequest(): CasRequest | CasInfoError {
    const { mainBlock, type } = this.props;
    const { expr, vl1: variable, vl2, vl3 } = casItemBlocks(mainBlock);
    if (!expr) return failure(emptyExpression);
    // Solve must be handled before the check below, as it is the one operation here that may run
    // without a variable.
    if (type === "solve") return variable ? { type, expr, variable } : { type, expr };
    if (!variable) {
      // All three fields are stored under the same names for each operation, so for refine vl1
      // holds an assumption and not a variable.
      return failure(type === "refine" ? "Assumption is missing" : "Variable is missing");
    }
    switch (type) {
      case "refine":
        return { type, expr, assumption: variable };
      case "limit":
        return vl2 ? { type, expr, variable, to: vl2 } : failure("Limit target is missing");
      case "sum":
      // Both bounds are needed: with vl2 filled and vl3 empty the answer is the message, not a
      // half-bounded request.
      case "product":
        return vl2 && vl3
          ? { type, expr, variable, from: vl2, to: vl3 }
          : failure("Bounds are missing");
      default:
        return { type, expr, variable };
    }
  }

  override render(): ReactNode {
    const { onRenderEditArea, type } = this.props;
    // The first label stands before vl1, and each further one before the next field. For sum,
    // "for" goes with vl1, "=" with vl2 and "to" with vl3, which is why the index is raised by 2.
    // An operation without an entry gets "with respect to" and a single field. The joints serve as
    // React keys, so they must differ within one operation.
    const [label, ...joints] = labels[type] ?? ["with respect to"];
    return (
      <>
        <span>{label}</span>
        {onRenderEditArea("vl1", fieldRatio, fieldStyle)}
        {joints.map((joint, index) => (
          <span key={joint} className="cas-item-bound">
            {joint}
            {onRenderEditArea(`vl${index + 2}`, fieldRatio, fieldStyle)}
          </span>
        ))}
      </>
    );
  }
}

export class CasItemExpressionFields
  extends Component<CasItemFieldsProps<PlainType>>
  implements CasItemFields
{
  getRequest(): CasRequest | CasInfoError {
    const { mainBlock, type } = this.props;
    const { expr } = casItemBlocks(mainBlock);
    return expr ? { type, expr } : failure(emptyExpression);
  }

  override render(): ReactNode {
    return <span className="cas-item-muted">current expression</span>;
  }
}

/** What stands before each field. */
const labels: Partial<Record<VariableType, readonly string[]>> = {
  solve: ["for"],
  refine: ["assuming"],
  limit: ["as", "→"],
  sum: ["for", "=", "to"],
  product: ["for", "=", "to"],
};

const emptyExpression = "Expression is empty";
const failure = (msg: string): CasInfoError => ({ type: "info-error", msg });

/**
 * With the base size of 17 in CasItemView this gives 17 * 0.88235 = 14.99995, which is rounded
 * there to 15.
 */
const fieldRatio = 0.88235;
const fieldStyle: CSSProperties = {
  border: "1px solid var(--ui-border-strong)",
  minWidth: 40,
  padding: "0px 2px 3px 2px",
};
