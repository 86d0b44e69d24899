// Plain text in LaTeX, in text and in mathematics.
import { graphemeText } from "../model/graphemeText.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { ConvertOptions } from "../symbols/types.ts";

const escaped = /^[$&%#_{}]$/;

const textSigns: Readonly<Record<string, string>> = {
  "~": "\\textasciitilde ",
  "^": "\\textasciicircum ",
  "\\": "\\textbackslash ",
};

const mathSpaces: Readonly<Record<string, string>> = {
  " ": "\\ ",
  "\u200a": "\\kern+0.01em ",
  "\u2007": "\\kern+0.4em ",
};

const mathSigns: Readonly<Record<string, string>> = {
  "<": "< ",
  ">": " >",
  "∧": "\\land ",
  "∨": "\\lor ",
  "∆": "\\Delta ",
  "~": "\\sim ",
  "^": "\\hat{}",
  "\\": "\\backslash ",
};

/** LaTeX takes a run of blanks for one, and drops those behind a command. */
export function escapeText(text: string, before = ""): string {
  let output = "";
  for (const cluster of splitClusters(text)) {
    if (cluster === " ") output += (output || before).endsWith(" ") ? "\\ " : " ";
    else output += escaped.test(cluster) ? `\\${cluster}` : (textSigns[cluster] ?? cluster);
  }
  return output;
}

export function escapeMath(text: string, options: ConvertOptions): string {
  return splitClusters(text)
    .map((cluster) => escapeMathCluster(cluster, options))
    .join("");
}

function escapeMathCluster(cluster: string, options: ConvertOptions): string {
  const space = mathSpaces[cluster];
  if (space) return options.ignoreSpace ? cluster : space;
  if (/^[a-z0-9]/i.test(cluster)) return cluster;
  if (escaped.test(cluster)) return `\\${cluster}`;
  const sign = mathSigns[cluster];
  if (sign) return sign;
  const custom = options.customMappingSymbols?.find(
    ({ symbol, type }) => !type && symbol === cluster,
  );
  const command = custom?.names[0] ?? symbolRegistry.getLatexTextCommandFromUnicode(cluster);
  if (!command) return cluster;
  return command === "\\vectimes" ? "\\times " : `${command} `;
}

function splitClusters(text: string): readonly string[] {
  const clusters = graphemeText.getGraphemeString({ text });
  return Array.from({ length: clusters.length }, (_, index) => clusters.clusterAt(index) ?? "");
}
