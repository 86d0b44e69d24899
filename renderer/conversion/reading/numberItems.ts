import type { LineModel } from "../../model/records/types.ts";
import { listBullets } from "../../model/styles/listBullets.ts";

/**
 * Items that bring their own marks, such as "a)" and "b)", are numbered where these count up.
 * @param lines of one list, whose marks stand in their texts
 */
export function numberItems(lines: readonly LineModel[], level: number): readonly LineModel[] {
  const first = lines[0]?.blocks[0]?.text.match(/^\S{1,8}(?= )/)?.[0] ?? "";
  const listType = listBullets.defaultOrder.map((mark, index) => (index === level ? first : mark));
  const isNumber = listBullets.isOrderListType(listType, level);
  if (!isNumber || listBullets.getBuletText(listType, level, [0, 0, 0, 0]) !== first) return lines;
  let count = 0;
  return lines.map((line) => {
    if (line.style?.listType !== "order" || (line.style.indentIndex ?? 0) !== level) return line;
    const { listTypeSkip, ...style } = line.style;
    const [block, ...others] = line.blocks;
    const mark = `${listBullets.getBuletText(listType, level, Array(4).fill(count))} `;
    if (!block || !listTypeSkip || !block.text.startsWith(mark)) {
      return { ...line, style: { ...line.style, listType } };
    }
    count += 1;
    const text = block.text.slice(mark.length);
    const blocks = text ? [{ ...block, text }, ...others] : others;
    return { ...line, blocks, style: { ...style, listType } } as LineModel;
  });
}
