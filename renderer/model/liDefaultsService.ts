import type { ListDefaultsProvider } from "../editor-view/types.ts";

/** Where the user's settings keep the markers of new lists. */
interface SettingsWithListDefaults {
  readonly complexObject?:
    | {
        readonly liDefaults?:
          | {
              readonly orders?: "order" | readonly string[] | undefined;
              readonly unorders?: "unorder" | readonly string[] | undefined;
            }
          | null
          | undefined;
      }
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
