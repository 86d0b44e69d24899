// Converters colour program code with commands in it, and tell the environment by its "commandchars".

/** What they write for the signs that commands are made of. */
const signs: Readonly<Record<string, string>> = {
  textbackslash: "\\",
  PYZbs: "\\",
  PYZus: "_",
  PYZob: "{",
  PYZcb: "}",
  PYZca: "^",
  PYZam: "&",
  PYZlt: "<",
  PYZgt: ">",
  PYZsh: "#",
  PYZpc: "%",
  PYZdl: "$",
  PYZhy: "-",
  PYZsq: "'",
  PYZdq: '"',
  PYZti: "~",
};
const innermost = /\\([a-zA-Z]+)((?:\{[^{}\\]*\})+)(?!\{)/g;
const deepest = 5;

/** The code alone: of each command its last argument, which is what it colours. */
export function readMarkedCode(marked: string): string {
  // Signs that the code has itself stand aside until the commands are gone
  const own = ["{", "}", "\\"];
  let code = marked.replace(/\\([{}\\])/g, (_, sign: string) => toMark(own.indexOf(sign)));
  for (let depth = 0; depth < deepest; depth += 1) {
    code = code.replace(innermost, (_, name: string, groups: string) => {
      const sign = Object.hasOwn(signs, name) ? (signs[name] as string) : undefined;
      const place = own.indexOf(sign ?? "");
      if (sign !== undefined) return place < 0 ? sign : toMark(place);
      return groups.slice(groups.lastIndexOf("{") + 1, -1);
    });
  }
  return code.replace(/[\ufdd0-\ufdd2]/g, (mark) => own[mark.charCodeAt(0) - 0xfdd0] as string);
}

const toMark = (index: number): string => String.fromCharCode(0xfdd0 + index);
