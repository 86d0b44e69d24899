import { util } from "@citation-js/core";
import locales from "@citation-js/plugin-csl/lib-mjs/locales.json";
import type { Engine } from "citeproc";
import { logService } from "../../model/environment/logService.ts";
import type { CslObject, CslStyleRef } from "../../model/records/citationRecords.ts";
import { authorNames } from "./authorNames.ts";
import { cslLoader } from "./cslLoader.ts";
import { cslStyles } from "./cslStyles.ts";
import { writtenEntries } from "./writtenEntries.ts";

// In a file of its own and unchanged, as its licence asks.
const { default: CSL } = await import("citeproc");

export interface CitationHtmlResult {
  /** False when nothing is cited. */
  readonly html: string | false;
  readonly isNumericFormat: boolean;
}

/** The entries' texts and, at the same positions, their CSL ids. */
export type BibliographyHtmlResult = readonly [html: readonly string[], ids: readonly string[]];

export const cslLocales = ["en-US", "es-ES", "de-DE", "fr-FR", "nl-NL"] as const;

const nothingCited: CitationHtmlResult = { html: false, isNumericFormat: false };

/**
 * Renders citations and bibliographies as HTML text, in the order and with the numbers that the
 * style gives them.
 */
export const citationEngine = {
  toCiteAssumeStyleLoaded(
    style: CslStyleRef,
    locale: string,
    cslObjs: readonly CslObject[],
    citedIds: readonly string[],
  ): CitationHtmlResult {
    if (citedIds.length === 0) return nothingCited;
    try {
      const { engine, isNumericFormat } = getEngine(style.key, locale, cslObjs);
      const html = engine.makeCitationCluster(citedIds.map((id) => ({ id })));
      return { html: authorNames.write(html), isNumericFormat };
    } catch (error) {
      logService.error(error);
      const html = "<div>Cound not render citation with this style</div>";
      return { html, isNumericFormat: false };
    }
  },

  toBibliographyAssumeStyleLoaded(
    style: CslStyleRef,
    locale: string,
    cslObjs: readonly CslObject[],
  ): BibliographyHtmlResult {
    if (cslObjs.length === 0) return [[], []];
    try {
      const { engine, isNumericFormat } = getEngine(style.key, locale, cslObjs);
      const result = engine.makeBibliography();
      if (!result) throw new Error("The style has no bibliography.");
      const [{ entry_ids: entryIds }, entries] = result;
      const ids = entryIds.map(([id = ""]) => id);
      const items = new Map(cslObjs.map((item) => [String(item.id), item]));
      const write = (html: string, index: number) =>
        writtenEntries.write(authorNames.write(html), items.get(ids[index] ?? ""), isNumericFormat);
      return [entries.map(write), ids];
    } catch (error) {
      logService.error(error);
      return [["<div>Cound not render bibliography with this style</div>"], ["error-id"]];
    }
  },

  /** Gives the style's XML, for the document to keep; built-in styles need none. */
  async loadStyle(style: CslStyleRef): Promise<string | undefined> {
    return cslStyles.isBuiltIn(style.key) ? undefined : cslLoader.fetchCsl(style);
  },

  getCslStyleXml: (key: string): string | undefined =>
    cslStyles.getBuiltInXml(key) ?? cslLoader.getCachedCsl(key),

  /** Throws what is wrong with it. */
  validateXml(xml: string): void {
    cslStyles.parse(xml);
    const engine = createEngine(xml, "en-US", [{ id: "id1", type: "book", title: "Title" }]);
    engine.updateItems(["id1"]);
    engine.makeBibliography();
  },
};

interface PreparedEngine {
  readonly engine: Engine;
  readonly isNumericFormat: boolean;
}

interface EngineCache extends PreparedEngine {
  readonly xml: string;
  readonly locale: string;
  readonly cslObjs: readonly CslObject[];
}

/**
 * Telling the authors and years of many items apart takes up to a second. An update renders every
 * citation from one list of items, so the engine of the last list is kept.
 */
let lastCiteCacheObjs: EngineCache | undefined;

function getEngine(
  styleKey: string,
  locale: string,
  cslObjs: readonly CslObject[],
): PreparedEngine {
  const xml = citationEngine.getCslStyleXml(styleKey);
  if (!xml) throw new Error(`The style ${styleKey} is not loaded.`);
  const last = lastCiteCacheObjs;
  if (last?.cslObjs === cslObjs && last.xml === xml && last.locale === locale) return last;
  const isNumericFormat = isNumeric(cslStyles.parse(xml));
  const engine = createEngine(xml, locale, cslObjs);
  // All of them, also for a single citation: it has to say "2001a" where the list does.
  engine.updateItems(getIds(cslObjs));
  if (isNumericFormat) numberByBibliography(engine);
  lastCiteCacheObjs = { xml, locale, cslObjs, engine, isNumericFormat };
  return lastCiteCacheObjs;
}

function createEngine(xml: string, locale: string, cslObjs: readonly CslObject[]): Engine {
  const items = new Map(
    util
      .downgradeCsl(cslObjs.map(countEdition).map(encodeApostrophes).map(authorNames.markIn))
      .map((item) => [String(item.id), item]),
  );
  const known: Readonly<Record<string, string>> = locales;
  return new CSL.Engine(
    {
      retrieveItem: (id) => items.get(String(id)),
      retrieveLocale: (name) => known[name] ?? locales["en-US"],
    },
    xml,
    locale,
    true,
  );
}

const ordinals = "first second third fourth fifth sixth seventh eighth ninth tenth".split(" ");

/** BibTeX wants a word, behind which styles would leave out that it is an edition. */
function countEdition(item: CslObject): CslObject {
  const edition = ordinals.indexOf(String(item.edition).toLowerCase()) + 1;
  return edition ? { ...item, edition } : item;
}

/** The processor makes typographic ones of them, which lead elsewhere. */
const encodeApostrophes = (item: CslObject): CslObject =>
  Object.fromEntries(
    Object.entries(item).map(([field, value]) => [
      field,
      /^(URL|DOI)$/.test(field) && typeof value === "string" ? value.replaceAll("'", "%27") : value,
    ]),
  );

const getIds = (cslObjs: readonly CslObject[]) => [...new Set(cslObjs.map(({ id }) => String(id)))];

function isNumeric(style: Element): boolean {
  const category = style.querySelector("info > category[citation-format]");
  return category?.getAttribute("citation-format") === "numeric";
}

/** Items get their numbers in the order in which they are registered, which is the user's at first. */
function numberByBibliography(engine: Engine): void {
  const result = engine.makeBibliography();
  if (!result) return;
  const order = result[0].entry_ids.flatMap(([id]) => (id === undefined ? [] : [id]));
  engine.updateItems([]);
  engine.updateItems(order);
}
