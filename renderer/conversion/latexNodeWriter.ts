/*
 * Turns a tree of nodes into LaTeX by recursion. fromElement chooses by the type of a node and
 * returns to itself for the children, directly or through the functions for environments and
 * options. No state is kept between calls.
 */
import type { LatexNode, LatexNodeOption } from "../symbols/types.ts";

type Environment = Extract<LatexNode, { readonly type: "environment" }>;

/** Writes the trees that some composites build in place of text. It escapes nothing. */
export const latexNodeWriter = { fromElement, fromEnvironment, fromOptions, fromOption };

function fromElement(node: LatexNode): string {
  switch (node.type) {
    case "raw-element":
      return node.rawText;
    case "group":
      return node.elements.map(fromElement).join(node.delimiter ?? "");
    case "tabular":
      // Separators stand between rows only; the last row ends without one.
      return node.rows.map(fromElement).join("\\\\\n");
    case "tabular-row":
      return node.cells.map(fromElement).join("&");
    case "group-by-lines":
      return node.lines.map(fromElement).join("\n");
    case "environment":
      return fromEnvironment(node);
    case "inline-environment": {
      // A missing element gets no braces, so later ones move up: with element and element3 alone,
      // two arguments are written.
      const elements = [node.element, node.element2, node.element3].filter((element) => !!element);
      const args = elements.map((element) => `{${fromElement(element)}}`);
      return `\\${node.name}${fromOptions(node.options)}${args.join("")}`;
    }
    default:
      return "";
  }
}

function fromEnvironment({ name, options, element }: Environment): string {
  return `\\begin{${name}}${fromOptions(options)}\n${fromElement(element)}\n\\end{${name}}`;
}

function fromOptions(options: readonly LatexNodeOption[] = []): string {
  return options.map(fromOption).join("");
}

function fromOption({ bracketType, element }: LatexNodeOption): string {
  const text = fromElement(element);
  // Every bracket type other than "brace" gives square brackets.
  return bracketType === "brace" ? `{${text}}` : `[${text}]`;
}
