import { type CasFieldModels, casFieldModels } from "./casFieldModels.ts";
import { type CasFieldName, casOperations } from "./casOperations.ts";
import type { CasBlocks, CasInfoError, CasOperationType, CasRequest } from "./types.ts";

/** The request of a card for the expression, or what its fields lack. */
export function buildCasRequest(
  type: CasOperationType,
  expr: CasBlocks,
  models: CasFieldModels,
): CasRequest | CasInfoError {
  const { title = "", fields = [] } = casOperations.find((other) => other.type === type) ?? {};
  const values = fields.map((name): [CasFieldName, CasBlocks] => [
    name,
    casFieldModels.getBlocks(models, casFieldModels.keyOf(type, name)),
  ]);
  const filled = values.filter(([, blocks]) => blocks.length > 0);
  if (filled.length < fields.length && type !== "solve") {
    return { type: "info-error", msg: `${title} requires ${describeFields(type)}.` };
  }
  // The catalogue gives each type the fields that its request has.
  return { type, expr, ...Object.fromEntries(filled) } as CasRequest;
}

/** What is assumed for every run, one entry a line. */
export function addAssumptions(request: CasRequest, models: CasFieldModels): CasRequest {
  const lines = models[casFieldModels.assumptionsKey]?.lines ?? [];
  return { ...request, assumptions: lines.map(({ blocks }) => blocks) };
}

function describeFields(type: CasOperationType): string {
  switch (type) {
    case "substitute":
      return "both From and To values";
    case "limit":
      return "both a variable and a target value";
    case "sum":
    case "product":
      return "variable, from, and to values";
    case "refine":
      return "an assumption";
    default:
      return "a variable";
  }
}
