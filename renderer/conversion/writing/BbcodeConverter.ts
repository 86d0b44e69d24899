/*
 * Writes a document's lines as a forum post by overriding the steps of the plain text converter
 * that need tags. Each step appends to the text in the shared state, which also remembers the open
 * lists and the current alignment. Tags therefore have to be closed through that state: plain
 * lines and sections first close all open lists, and a change of alignment closes the old tag
 * before it opens the new one.
 */
import type { LineModel, ListType } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import type { BlockWrap, StylePair } from "../../symbols/types.ts";
import type { LatexWriteState } from "./LatexConverter.ts";
import { addNewLineStrAtEnd } from "./latexLines.ts";
import { PlainTextLatexConverter, writeIndented } from "./PlainTextLatexConverter.ts";

/** The tag of a style by its key and value; a size has a number. */
const styleTags: Readonly<Record<string, string>> = {
  "isBold true": "b",
  "isItalic true": "i",
  "textDecoration underline": "u",
  "textDecoration line-through": "s",
  "fontSize \\tiny": "size=1",
  "fontSize \\scriptsize": "size=1",
  "fontSize \\footnotesize": "size=1",
  "fontSize \\small": "size=1",
  "fontSize \\normalsize": "size=2",
  "fontSize \\large": "size=3",
  "fontSize \\Large": "size=4",
  "fontSize \\LARGE": "size=5",
  "fontSize \\huge": "size=6",
  "fontSize \\Huge": "size=7",
};
/**
 * Picked by the depth of the item; deeper than four levels the list has no mark.
 */
const listMarks = ["=1", "=a", "=i", "=A"];
const sectionSizes = [4, 3, 2];

/** Posts of forums: text with tags in brackets, mathematics as LaTeX. */
class BbcodeConverter extends PlainTextLatexConverter {
  override getTextType() {
    return "bbcode" as const;
  }

  protected override openTextStyles({ styles }: BlockWrap): string {
    // A style without a tag, such as a color, writes nothing here and nothing when it closes, so
    // the pairs still match.
    return styles.map((style) => writeTag(getStyleTag(style))).join("");
  }

  protected override closeTextStyles({ closeStyles }: BlockWrap): string {
    return closeStyles.map((style) => writeEndTag(getStyleTag(style))).join("");
  }

  protected override handleLineAlign(
    state: LatexWriteState,
    align: LatexWriteState["align"],
  ): void {
    // Only center and right have a tag; going from one untagged alignment to another updates the
    // state and writes nothing.
    const [before, after] = [getAlignTag(state.align), getAlignTag(align)];
    state.align = align;
    if (before === after) return;
    if (before) {
      const closed = addNewLineStrAtEnd(state.currentStr, writeEndTag(before));
      const empty = `${writeTag(before)}\n${writeEndTag(before)}`;
      // Drops a pair that would enclose nothing but a line break.
      state.currentStr = closed.endsWith(empty) ? closed.slice(0, -empty.length) : closed;
      state.currentStr += writeTag(after);
    } else state.currentStr = addNewLineStrAtEnd(state.currentStr, writeTag(after));
  }

  protected override toLatexTextLine(line: LineModel, text: string, state: LatexWriteState): void {
    // Decided before lists are closed, so the first line of a post has no break before it.
    let separator = state.currentStr && "\n";
    // Lists close before the alignment changes, which keeps the two kinds of tags from crossing.
    state.currentStr += this.popAllIndents(state);
    const align = blockStyles.getLineStyle(line, "align");
    if (getAlignTag(align) !== getAlignTag(state.align)) {
      separator = "";
      this.handleLineAlign(state, align);
    }
    state.currentStr += separator + text;
  }

  protected override processListItem(
    line: LineModel,
    text: string,
    listType: ListType,
    state: LatexWriteState,
  ): void {
    const name = typeof listType === "string" ? listType : "unorder";
    const indent = blockStyles.getLineStyle(line, "indentIndex", 0);
    const begin = `[list${listType === "unorder" ? "" : (listMarks[indent] ?? "")}]`;
    // This is -1 while no list is open, so an item with indent 0 opens the first one.
    const depth = state.indents.length - 1;
    if (depth < indent) {
      state.currentStr = addNewLineStrAtEnd(state.currentStr, begin);
      state.indents.push(name);
    } else {
      // From depth 2 back to indent 0 this closes two lists; at equal depth it closes none.
      state.currentStr += this.popAllIndents(state, depth - indent);
      // Another kind of list at the same depth ends the open one and takes over its place in
      // `indents`.
      if (state.indents.at(-1) !== name) {
        state.currentStr = addNewLineStrAtEnd(state.currentStr, `[/list]${begin}`);
        state.indents[state.indents.length - 1] = name;
      }
    }
    // A line that skips its mark goes on under the item before it.
    state.currentStr += blockStyles.getLineStyle(line, "listTypeSkip") ? "\n" : "\n[*] ";
    state.currentStr += text;
  }

  protected override popAllIndents(state: LatexWriteState, count = state.indents.length): string {
    // `splice` removes the innermost entries from the state, and their number gives the closing
    // tags. Calling this without appending the result would leave lists open in the text.
    return "\n[/list]".repeat(state.indents.splice(state.indents.length - count).length);
  }

  protected override processSection(line: LineModel, text: string, state: LatexWriteState): void {
    // The levels 0, 1 and 2 get the sizes 4, 3 and 2; deeper ones stay at 2.
    const size = sectionSizes[blockStyles.getLineStyle(line, "indentIndex", 0)] ?? 2;
    state.currentStr += this.popAllIndents(state);
    const content = writeIndented(line, text, state);
    state.currentStr += `[size=${size}][b]${content}[/b][/size]`;
  }
}

export const bbcodeConverter = new BbcodeConverter();

function getStyleTag({ key, value }: StylePair): string | undefined {
  // The lookup needs key and value in one string, such as "isBold true". An object as the value
  // leaves the second half empty, which matches no entry.
  return styleTags[`${key} ${typeof value === "object" ? "" : value}`];
}

function getAlignTag(align: LatexWriteState["align"]): string | undefined {
  return align === "center" || align === "right" ? align : undefined;
}

function writeTag(tag: string | undefined): string {
  return tag ? `[${tag}]` : "";
}

function writeEndTag(tag: string | undefined): string {
  // A closing tag has no value: "size=4" is closed by "[/size]".
  return tag ? `[/${tag.replace(/=.*/, "")}]` : "";
}
