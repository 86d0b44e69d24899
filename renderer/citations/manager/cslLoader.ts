import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { CslStyleRef } from "../../model/records/citationRecords.ts";
import { httpClient } from "../../services/httpClient.ts";
import { cslStyles } from "./cslStyles.ts";

interface CachedStyle extends CslStyleRef {
  readonly cslStyleStr: string;
}

/** By style key; in the order in which they came. */
const cachedCslMap = new Map<string, CachedStyle>();
let meta: Promise<readonly CslStyleRef[]> | undefined;

/** The catalogue of published styles, and the styles that the page has seen since it was loaded. */
export const cslLoader = {
  /** After a failure the next call tries again. */
  fetchMetas(): Promise<readonly CslStyleRef[]> {
    meta ??= fetchCatalogue().catch((error) => {
      meta = undefined;
      throw error;
    });
    return meta;
  },

  async fetchCsl(style: CslStyleRef): Promise<string> {
    const known = cachedCslMap.get(style.key);
    if (known) return known.cslStyleStr;
    const xml = await fetchStyle(style.key);
    cslLoader.addStyleToCache(style, xml);
    return xml;
  },

  addStyleToCache({ display, key }: CslStyleRef, cslStyleStr: string): void {
    // Whatever a document brings under their names, the built-in styles stay what they are.
    if (!cslStyles.isBuiltIn(key)) cachedCslMap.set(key, { key, display, cslStyleStr });
  },

  /** Until it is fetched again: a document may have brought another text under its name. */
  forgetStyle(key: string): void {
    cachedCslMap.delete(key);
  },

  getCachedCsl: (key: string): string | undefined => cachedCslMap.get(key)?.cslStyleStr,

  getCacheBibData: (): readonly CslStyleRef[] =>
    Array.from(cachedCslMap.values(), ({ display, key }) => ({ key, display })),

  getBaseUrl: (): string => (appEnvironment.isTestEnv() ? "/api/test" : "/resources"),
};

/** One member for each style: "#" and its key, with the title in `t`. */
async function fetchCatalogue(): Promise<readonly CslStyleRef[]> {
  const address = `${cslLoader.getBaseUrl()}/csl-styles/csl-style-info.json`;
  const catalogue: unknown = await (await httpClient.httpGet(address)).json();
  if (typeof catalogue !== "object" || !catalogue) throw new Error("The catalogue is damaged.");
  return Object.entries(catalogue).flatMap(([name, info]) => {
    const title: unknown = info?.t;
    return typeof title === "string" ? [{ key: name.slice(1), display: title }] : [];
  });
}

/** Most journals only name the style of their publisher. */
async function fetchStyle(key: string): Promise<string> {
  const xml = await fetchStyleFile(key);
  const parent = cslStyles.parse(xml).querySelector('info > link[rel="independent-parent"]');
  const parentKey = parent?.getAttribute("href")?.split("/").pop();
  return parentKey ? fetchStyleFile(parentKey) : xml;
}

async function fetchStyleFile(key: string): Promise<string> {
  const file = `${encodeURIComponent(key)}.csl`;
  return (await httpClient.httpGet(`${cslLoader.getBaseUrl()}/csl-styles/styles/${file}`)).text();
}
