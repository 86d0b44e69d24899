import type {
  CustomLanguage,
  CustomLanguageProvider,
  CustomLanguageSettings,
} from "../model/records/codeLanguageRecords.ts";
import type { ColorValue, CompositeBlock } from "../model/records/types.ts";
import type { SelectBoxItem } from "../ui/controls/SelectBox.tsx";

/** A `\code-section` as documents store it. What is absent is as by default. */
export interface CodeSectionBlock extends CompositeBlock {
  /** One of the languages below, or the whole record of one of the user's own. */
  readonly language?: string | CustomLanguage | undefined;
  readonly theme?: CodeTheme | undefined;
  readonly lineNumber?: boolean | undefined;
  /** In pixels; -1 is the size that the document has for code. */
  readonly fontSize?: number | undefined;
  readonly codeBlockStyle?: { readonly bgColor?: ColorValue | undefined } | undefined;
}

export type CodeTheme = "default" | "tomorrow-night";

export const defaultLanguage = "javascript";

const builtInLanguages = Object.entries({
  javascript: "Javascript",
  python: "Python",
  c: "C",
  markup: "Html/XML/SVG",
  css: "CSS",
  bash: "Bash",
  csharp: "CSharp",
  cpp: "C++",
  java: "Java",
  json: "Json",
  latex: "Latex",
  matlab: "Matlab",
  markdown: "Markdown",
  typescript: "Typescript",
  go: "Go",
  rust: "Rust",
  r: "R",
}).map(([key, value]) => ({ key, value }));

const listings = new Set(["python", "c", "markup", "bash", "cpp", "java", "matlab", "r"]);

const customPrefix = "custom-";

/** The languages of a code section, as its settings offer them. */
export const codeLanguages = {
  getLanguageKey({ language = defaultLanguage }: Pick<CodeSectionBlock, "language">): string {
    return typeof language === "string" ? language : customPrefix + language.id;
  },

  /** The built-in one that a text names as LaTeX does, such as "[language=C++]". */
  findNamedLanguage(text: string): string | undefined {
    const words: readonly string[] = text.toLowerCase().match(/[a-z+#]+/g) ?? [];
    return builtInLanguages.find(
      ({ key, value }) =>
        words.includes(key) || value.split("/").some((name) => words.includes(name.toLowerCase())),
    )?.key;
  },

  /** As LaTeX lists it; a name that its package lacks comes with a definition. */
  findListing(
    language: CodeSectionBlock["language"],
  ): { readonly name: string; readonly definition?: string } | undefined {
    const known = builtInLanguages.find(({ key }) => key === language);
    if (!known) return undefined;
    const [name = ""] = known.value.split("/");
    return listings.has(known.key)
      ? { name }
      : { name, definition: `\\lstdefinelanguage{${name}}{}` };
  },

  buildLangSelectItems(
    block: Pick<CodeSectionBlock, "language">,
    provider: CustomLanguageProvider | undefined,
  ): readonly SelectBoxItem<string>[] {
    const custom = (provider?.get()?.items ?? []).map(({ id, name }) => ({
      key: customPrefix + id,
      value: name || "Unnamed",
    }));
    const items = [...custom, ...builtInLanguages];
    const key = codeLanguages.getLanguageKey(block);
    const isForeign = typeof block.language === "object" && !items.some((item) => item.key === key);
    return isForeign ? [{ key, value: "Unknown (embedded)" }, ...items] : items;
  },

  /** What the block stores for a key of the list; nothing for a record that only the block has. */
  findLanguage(
    key: string,
    provider: CustomLanguageProvider | undefined,
  ): string | CustomLanguage | undefined {
    if (!key.startsWith(customPrefix)) return key;
    return codeLanguages.findCustomLanguage(key.slice(customPrefix.length), provider);
  },

  findCustomLanguage: (
    id: string,
    provider: CustomLanguageProvider | undefined,
  ): CustomLanguage | undefined => provider?.get()?.items.find((item) => item.id === id),
};

/** Of the user settings. What isn't the record of a language is left out. */
export function readCustomLanguages(stored: unknown): CustomLanguageSettings | undefined {
  const { items } = (stored ?? {}) as { readonly items?: unknown };
  if (!Array.isArray(items)) return undefined;
  return {
    ...(stored as CustomLanguageSettings),
    items: items.filter((item) => typeof item?.id === "string"),
  };
}
