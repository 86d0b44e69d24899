/*
 * Builds the records that the dictionary dialogs start from and checks them before they are
 * stored. The source types on offer depend on the environment and on the kind of language, and a
 * new preset language takes the first of them.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { AddedDictionary, DictionarySource } from "../../model/records/types.ts";

export type DictionaryKind = AddedDictionary["type"];
type SourceType = DictionarySource["sourceType"];

/** What the user fills in for a new language, and what has to be there before it is stored. */
export const dictionaryRecords = {
  create(type: DictionaryKind): AddedDictionary {
    // The id identifies the language from here on, in the stored list and towards the host; the
    // code and the name may change.
    const id = `lang-${Math.random()}`;
    if (type === "preset-lang") {
      // This is "tv-url" when a dictionary host is set and "url" otherwise.
      const [sourceType = "url"] = dictionaryRecords.getSourceTypes(type);
      return { id, type, lang: "en-us", ver: 0, dic: dictionaryRecords.createSource(sourceType) };
    }
    // The ranges cover A to Z and a to z, so a switch from "all" to "custom" starts with something
    // usable.
    return {
      id,
      type,
      lang: "custom",
      name: "Custom",
      ver: 0,
      dic: dictionaryRecords.createSource("url"),
      unicodeRangesType: "all",
      unicodeRanges: [
        { from: 65, to: 90 },
        { from: 97, to: 122 },
      ],
    };
  },

  // Both paths start empty, so picking another source type in the editor also clears the paths of
  // the former one.
  createSource: (sourceType: SourceType): DictionarySource => ({
    sourceType,
    dicUrl: "",
    affUrl: "",
  }),

  /** The dictionary host knows preset languages only, and may not be set. */
  getSourceTypes(type: DictionaryKind): readonly SourceType[] {
    const hasHost = type === "preset-lang" && appEnvironment.getDictionaryHost() !== "";
    return [
      ...(hasHost ? (["tv-url"] as const) : []),
      "url",
      ...(appEnvironment.downloadAndUsingLocalDic() ? (["fs"] as const) : []),
    ];
  },

  findProblem({ dic, lang, name, type, ...defined }: AddedDictionary): string | undefined {
    if (type === "defined-lang") {
      if (!lang && !name) return "Language Code and Language Name are empty";
      if (!lang) return "Language Code is empty";
      if (!name) return "Language Name is empty";
      // One usable range is enough. Text that is no number is parsed as 0, so "abc" becomes 0 to 0
      // and does not count, while "65-90" does.
      const hasRange = defined.unicodeRanges?.some(({ from, to }) => from <= to && to > 0);
      if (defined.unicodeRangesType === "custom" && !hasRange) {
        return "Unicode Ranges is empty or in Wrong Format";
      }
    }
    // The addresses of this source are computed when they are needed, so empty paths are no
    // problem.
    if (dic?.sourceType === "tv-url") return undefined;
    // Past this line at least one path is filled in, so dic exists and the next lines can name the
    // one that is absent.
    if (!dic?.dicUrl && !dic?.affUrl) return ".dic and .aff are empty";
    if (!dic.affUrl) return ".aff is empty";
    return dic.dicUrl ? undefined : ".dic is empty";
  },
};
