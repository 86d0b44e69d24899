// Citations and bibliography entries are stored as they were rendered.

export interface CslNode {
  readonly node: CslTreeNode;
}

type CslTreeNode =
  | { readonly type: "text"; readonly text: string }
  | { readonly type: "linkable"; readonly nodes: readonly (string | { readonly text: string })[] }
  | {
      readonly type: "html";
      readonly children: readonly CslTreeNode[];
      readonly attributes?: { readonly className?: string | undefined } | undefined;
    };

/** The plain text of stored citations or entries, a line for each. */
export const cslNodeTextRenderer = {
  render: (nodes: readonly CslNode[]): string => nodes.map(({ node }) => toText(node)).join("\n"),
};

function toText(node: CslTreeNode): string {
  switch (node.type) {
    case "text":
      return node.text;
    case "linkable":
      return node.nodes.map((run) => (typeof run === "string" ? run : run.text)).join("");
    case "html": {
      const text = node.children.map(toText).join("");
      // The number of an entry stands in a column of its own.
      return node.attributes?.className === "csl-left-margin" ? `${text.trimEnd()} ` : text;
    }
  }
}
