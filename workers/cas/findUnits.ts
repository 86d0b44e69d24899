import type { CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";

/** An upright T may stand for a transposed matrix. */
const unitLetters = "ACFHJKLNSVWghlmstΩ";

/** What is typed upright in a request. `letters` are those that it has in italics, too: in "N = 5 N" they
 * are different things. */
export function findUnits(request: CasRequest) {
  const names = new Set<string>();
  let variables = "";
  const { assumptions = [], expr } = request;
  const written = [...expr, ...("to" in request ? request.to : []), ...assumptions.flat()];
  blockContents.visitBlocks(modelFactory.createEditorWithSingleLineBlocks(written), (block) => {
    if (block.type) return;
    if (block.style?.mathType !== "\\mathrm") variables += block.text;
    else for (const name of block.text.match(/\p{L}+/gu) ?? []) names.add(name);
  });
  const letters = [...unitLetters].filter((name) => names.has(name) && variables.includes(name));
  return { names, letters };
}
