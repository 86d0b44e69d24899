/*
 * Detects, joins and merges changes of a composite in three parts: the map of all its elements,
 * the layout, which lists the keys on show, and the remaining fields. Before comparing or merging,
 * shown and set-aside elements are united, so hiding an element does not look like deleting it.
 * After a merge the layout divides them again. A layout is always exchanged whole, and the one
 * with the later site operation wins.
 */
import type { ElementMap } from "../../model/records/types.ts";
import { compareSiteOperation } from "./crdtIdentifiers.ts";
import { mapOperations } from "./mapFields.ts";
import { joinPart, mergePart, prunePart, unlessEmpty } from "./operationParts.ts";
import { type StructureDs, structureDs } from "./StructureDs.ts";
import { type OperationHandler, structureMs } from "./StructureMs.ts";
import type { ElementsLayout, Maybe, SiteOperation, TempElementsOperation } from "./types.ts";

// A composite that keeps elements aside while its layout has no place for them. Its elements are
// shared as one map, and which of them are on show is told beside it.

interface Model {
  readonly elements?: ElementMap | undefined;
  readonly ___tempElements?: ElementMap | undefined;
}

export function tempElementsDs(
  elementsDs: StructureDs<"map">,
  othersDs: StructureDs<"map">,
): StructureDs<"tem"> {
  return structureDs<"tem", Model>("tem", ({ data, next, content, parent }, context) => {
    const elements = elementsDs(
      { data: allElements(data), next: allElements(next), crdt: content?.elements, parent },
      context,
    );
    const others = othersDs(
      { data: otherFields(data), next: otherFields(next), crdt: content?.others, parent },
      context,
    );
    const keys = Object.keys(next.elements ?? {});
    // Only membership counts: going from a and b to b and a sends no layout, while adding or
    // hiding an element does.
    const isLaidOutAnew = !hasSameMembers(keys, Object.keys(data.elements ?? {}));
    // The complete list of keys is sent with its version, not the difference from the last one.
    const layout: ElementsLayout | undefined = isLaidOutAnew
      ? [context.common.currentSiteOperationInfo, keys]
      : undefined;
    return {
      content: {
        layout: layout ?? content?.layout ?? initialLayout(data, parent),
        elements: elements.crdt,
        others: others.crdt,
      },
      op: unlessEmpty({ type: "temu", layout, elementsMap: elements.op, others: others.op }),
    };
  });
}

const tempElementsOperations: OperationHandler<TempElementsOperation> = {
  join: (earlier, later) => ({
    type: "temu",
    layout: laterLayout(earlier.layout, later.layout),
    elementsMap: joinPart(mapOperations, earlier.elementsMap, later.elementsMap),
    others: joinPart(mapOperations, earlier.others, later.others),
  }),
  // The layout expires by the first number of its own site operation, independently of the two
  // maps.
  prune: ({ layout, elementsMap, others }, isExpired) =>
    unlessEmpty({
      type: "temu",
      layout: layout && !isExpired(layout[0][0]) ? layout : undefined,
      elementsMap: prunePart(mapOperations, elementsMap, isExpired),
      others: prunePart(mapOperations, others, isExpired),
    }),
};

export const tempElementsMs = structureMs<"tem", Model>(
  "tem",
  tempElementsOperations,
  ({ data, content, parent, op }, context) => {
    const elements = mergePart(
      allElements(data),
      content?.elements,
      parent,
      op.elementsMap,
      context,
    );
    const others = mergePart(otherFields(data), content?.others, parent, op.others, context);
    // Without shared content, the present elements count as a layout made at the parent, which the
    // incoming one is then measured against.
    const layout = laterLayout(content?.layout ?? initialLayout(data, parent), op.layout);
    const all = elements.data as ElementMap;
    // A listed key without an element is not shown but stays in the layout, so the element appears
    // once a later merge brings it.
    const shown = layout[1].filter((key) => all[key]);
    // With elements a, b and c and a layout of a, c and d, a and c are shown and b is set aside.
    // Nothing that was merged gets lost for want of a place.
    const aside = Object.keys(all).filter((key) => !shown.includes(key));
    // When nothing is set aside, ___tempElements is explicitly undefined, which overwrites the old
    // map that comes in with data.
    return {
      content: { layout, elements: elements.crdt, others: others.crdt },
      data: {
        ...data,
        ...(others.data as object),
        elements: pick(all, shown),
        ___tempElements: aside.length > 0 ? pick(all, aside) : undefined,
      },
    };
  },
);

/**
 * If a key is in both maps, the element on show wins, because it is spread last.
 */
const allElements = ({ elements, ___tempElements }: Model): ElementMap => ({
  ...___tempElements,
  ...elements,
});

function otherFields({ elements: _elements, ___tempElements: _temp, ...others }: Model): object {
  return others;
}

const initialLayout = ({ elements }: Model, parent: SiteOperation): ElementsLayout => [
  parent,
  Object.keys(elements ?? {}),
];

function laterLayout<T extends Maybe<ElementsLayout>>(
  earlier: T,
  later: Maybe<ElementsLayout>,
): T | ElementsLayout {
  if (!earlier || !later) return later ?? earlier;
  // If both have the same version, the second one is taken.
  return compareSiteOperation(earlier[0], later[0]) > 0 ? earlier : later;
}

const pick = (elements: ElementMap, keys: readonly string[]): ElementMap =>
  Object.fromEntries(keys.map((key) => [key, elements[key]]));

/**
 * Equal length and one-way inclusion suffice because the keys come from Object.keys and are
 * therefore distinct.
 */
const hasSameMembers = (a: readonly string[], b: readonly string[]): boolean =>
  a.length === b.length && a.every((key) => b.includes(key));
