// A written drawing is a tree of plain records until it becomes text.

type AttributeValue = string | number | undefined;

export interface SvgElement {
  readonly name: string;
  readonly attributes: Readonly<Record<string, AttributeValue>>;
  readonly children: readonly (SvgElement | string)[];
}

export function svgElement(
  name: string,
  attributes: SvgElement["attributes"],
  children: SvgElement["children"] = [],
): SvgElement {
  return { name, attributes, children };
}

/** Attributes without a value are left out. */
export function writeSvg({ name, attributes, children }: SvgElement): string {
  const written = Object.entries(attributes)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => ` ${key}="${escapeText(formatValue(value))}"`)
    .join("");
  if (children.length === 0) return `<${name}${written}/>`;
  const content = children.map((child) =>
    typeof child === "string" ? escapeText(child) : writeSvg(child),
  );
  return `<${name}${written}>${content.join("")}</${name}>`;
}

/** Thousandths of a pixel can't be seen, and measured numbers have many digits. */
function round(value: number): number {
  return Math.round(value * 1000) / 1000;
}

function formatValue(value: AttributeValue): string {
  return typeof value === "number" ? String(round(value)) : (value ?? "");
}

const entities: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
};

/** A document with a control character in it can't be opened at all. */
function escapeText(text: string): string {
  return text
    .replace(/[&<>"]/g, (character) => entities[character] ?? "")
    .replace(/[^\t\n\r\x20-\uffff]/g, "");
}
