import type { EditorModel } from "../../model/records/types.ts";
import { mapOperations } from "./mapFields.ts";
import { joinPart, mergePart, prunePart, unlessEmpty } from "./operationParts.ts";
import { type StructureDs, structureDs } from "./StructureDs.ts";
import { type OperationHandler, structureMs } from "./StructureMs.ts";
import type { ToggleElementsOperation } from "./types.ts";

// A group that is folded swaps its content with a placeholder. The two are shared by what they are,
// so that folding moves nothing and what others write meanwhile lands in the right one.

interface Model {
  readonly elements?: { readonly value?: EditorModel | undefined } | undefined;
  readonly hiddenData?: EditorModel | undefined;
  readonly collapsed?: boolean | undefined;
}

interface Editors {
  /** What shows while the group is unfolded. */
  readonly primary?: EditorModel | undefined;
  readonly secondary?: EditorModel | undefined;
}

export function toggleElementsDs(
  elementsDs: StructureDs<"map">,
  othersDs: StructureDs<"map">,
): StructureDs<"togem"> {
  return structureDs<"togem", Model>("togem", ({ data, next, content, parent }, context) => {
    const elements = elementsDs(
      {
        data: combineToggleElements(data),
        next: combineToggleElements(next),
        crdt: content?.elements,
        parent,
      },
      context,
    );
    const others = othersDs(
      { data: otherFields(data), next: otherFields(next), crdt: content?.others, parent },
      context,
    );
    return {
      content: { elements: elements.crdt, others: others.crdt },
      op: unlessEmpty({ type: "toemu", elementsMap: elements.op, others: others.op }),
    };
  });
}

const toggleElementsOperations: OperationHandler<ToggleElementsOperation> = {
  join: (earlier, later) => ({
    type: "toemu",
    elementsMap: joinPart(mapOperations, earlier.elementsMap, later.elementsMap),
    others: joinPart(mapOperations, earlier.others, later.others),
  }),
  prune: ({ elementsMap, others }, isExpired) =>
    unlessEmpty({
      type: "toemu",
      elementsMap: prunePart(mapOperations, elementsMap, isExpired),
      others: prunePart(mapOperations, others, isExpired),
    }),
};

export const toggleElementsMs = structureMs<"togem", Model>(
  "togem",
  toggleElementsOperations,
  ({ data, content, parent, op }, context) => {
    const elements = mergePart(
      combineToggleElements(data),
      content?.elements,
      parent,
      op.elementsMap,
      context,
    );
    const others = mergePart(otherFields(data), content?.others, parent, op.others, context);
    const { primary, secondary } = elements.data as Editors;
    const rest = others.data as Model;
    const [value, hiddenData] = rest.collapsed ? [secondary, primary] : [primary, secondary];
    return {
      content: { elements: elements.crdt, others: others.crdt },
      data: { ...data, ...rest, elements: { value }, hiddenData },
    };
  },
);

function combineToggleElements({ elements, hiddenData, collapsed }: Model): Editors {
  const value = elements?.value;
  if (!hiddenData) return { primary: value };
  return collapsed
    ? { primary: hiddenData, secondary: value }
    : { primary: value, secondary: hiddenData };
}

function otherFields({ elements: _elements, hiddenData: _hidden, ...others }: Model): object {
  return others;
}
