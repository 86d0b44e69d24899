import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";

/** What a request computes with as one text, for what concerns all of it. Upright words stand in
 * quotes, the fields and the lines of blocks between bars. */
export function writeRequest(request: CasRequest): string {
  const { assumptions = [], expr } = request;
  return [expr, "to" in request ? request.to : [], ...assumptions].map(write).join("|");
}

/** The R of U_R says nothing about other ones. */
const write = (blocks: CasBlocks): string =>
  blocks
    .map((block) => {
      if (block.type === "composite") {
        const contents = blockContents
          .listWritten(block)
          .filter(({ place }) => place.key !== "indexValue");
        const lines = contents.flatMap(({ editor }) => editor.lines);
        return `[${lines.map((line) => write(line.blocks)).join("|")}]`;
      }
      if (block.type) return block.text.replace(/\\\w+/, "");
      return block.style?.mathType === "\\mathrm"
        ? block.text.replace(/\p{L}+/gu, '"$&"')
        : block.text;
    })
    .join("");
