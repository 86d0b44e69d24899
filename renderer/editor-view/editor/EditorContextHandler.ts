/*
 * Gives block views their shared settings, theme colours, editor functions and stored values. The
 * colours are worked out from `darkMode` at each call, so a new setting shows when a view next
 * asks; nothing here notifies the views. Stored values go one of two ways by scope: into a map
 * shared by the page, or to the document's provider if the editor has one.
 */
import type { BatchUpdater, FixedContextHandler, MathTypeFuncs, PersistentData } from "../types.ts";

/** Keeps data with a document, for as long as the document is open. */
export interface DocPersistableDataProvider {
  create<T>(key: string, initial: T): PersistentData<T>;
}

/** The services that one editor gives to all its block views. */
export class EditorContextHandler implements FixedContextHandler {
  darkMode = false;
  codeSectionFontSize = 15;
  private mathTypeFuncs: MathTypeFuncs | undefined;
  private readonly batchUpdater: BatchUpdater;
  private readonly docPersistableDataProvider: DocPersistableDataProvider | undefined;

  constructor(batchUpdater: BatchUpdater, provider?: DocPersistableDataProvider) {
    this.batchUpdater = batchUpdater;
    this.docPersistableDataProvider = provider;
  }

  getMtFuncs(): MathTypeFuncs {
    // The cast hides that this is undefined until `setMtFuncs` has run, so that call must come
    // first.
    return this.mathTypeFuncs as MathTypeFuncs;
  }

  setMtFuncs(funcs: MathTypeFuncs): void {
    this.mathTypeFuncs = funcs;
  }

  getBatchUpdater = (): BatchUpdater => this.batchUpdater;
  getCodeSectionFontSize = (): number => this.codeSectionFontSize;
  isDarkMode = (): boolean => this.darkMode;

  getOutlineSelected = () =>
    this.darkMode ? "1px solid rgba(210, 208, 208, 0.3)" : "1px solid rgba(93, 92, 92, 0.3)";
  getDefaultBorderColor = () => (this.darkMode ? "#e0e0e0" : "#000");
  getMainThemeColor = () => (this.darkMode ? "#1e1e1e" : "#FFF");
  getTextCursorColor = () => (this.darkMode ? "#e0e0e0" : "#000");
  getMathCursorColor = () => (this.darkMode ? "#03b703" : "#008000");
  getSelectedMathBg = () => (this.darkMode ? "#2a352a" : "rgb(244, 249, 244)");

  createPersistentData<T>(scope: string, key: string, initial: T): PersistentData<T> {
    if (scope === "instance") return new InstancePersistentData(key, initial);
    // Any scope other than "instance" lands here, and "print" is the one key accepted; it also
    // needs a provider, or the call throws.
    if (key !== "print") throw new Error("not supported");
    if (!this.docPersistableDataProvider) {
      throw new Error("not supported document persistable data");
    }
    return this.docPersistableDataProvider.create(key, initial);
  }
}

/** A value shared by the whole page under its key; the first creator's value wins. */
class InstancePersistentData<T> implements PersistentData<T> {
  /**
   * Static, so editors that use the same key read and overwrite the same value, and must agree on
   * its type.
   */
  private static readonly values = new Map<string, unknown>();
  private readonly key: string;

  constructor(key: string, initial: T) {
    this.key = key;
    const { values } = InstancePersistentData;
    // A stored null counts as absent, so a later creator may still fill it.
    if (values.get(key) == null && initial) values.set(key, initial);
  }

  get(): T {
    return InstancePersistentData.values.get(this.key) as T;
  }

  set(value: T): T {
    InstancePersistentData.values.set(this.key, value);
    return value;
  }
}
