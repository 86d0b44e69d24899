import type { ListDefaultsProvider } from "../records/types.ts";

/** The markers of new lists for each level, or the name of the built-in ones. */
export interface ListItemDefaults {
  readonly orders: "order" | readonly string[];
  readonly unorders: "unorder" | readonly string[];
}

/** Where the user's settings keep them. */
interface SettingsWithListDefaults {
  readonly complexObject?:
    | { readonly liDefaults?: Partial<ListItemDefaults> | null | undefined }
    | null
    | undefined;
}

/** The markers that new lists get; each editor has its own. */
export class LiDefaultsService implements ListDefaultsProvider {
  private settings: SettingsWithListDefaults | null | undefined;

  updateSettings(settings: SettingsWithListDefaults | null | undefined): void {
    this.settings = settings;
  }

  getOrderDefaults = () => this.settings?.complexObject?.liDefaults?.orders ?? "order";
  getUnOrderDefaults = () => this.settings?.complexObject?.liDefaults?.unorders ?? "unorder";
}
