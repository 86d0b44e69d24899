import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import { uprightText } from "../typed-math/uprightText.ts";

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
      const upright = uprightText(block);
      if (upright !== undefined) return upright.replace(/\p{L}+/gu, '"$&"');
      if (block.type === "composite") {
        const contents = blockContents
          .listWritten(block)
          .filter(({ place }) => place.key !== "indexValue");
        const lines = contents.flatMap(({ editor }) => editor.lines);
        return `[${lines.map((line) => write(line.blocks)).join("|")}]`;
      }
      return block.type ? block.text.replace(/\\\w+/, "") : block.text;
    })
    .join("");
