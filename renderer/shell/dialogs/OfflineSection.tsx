/*
 * Shows the folders that the host uses and lets the user open them or choose others, beside the
 * current zoom level. The host's answer on mount fills both the state and a fixed copy of the
 * first values; later choices change only the state. Comparing the two decides whether a restart
 * is needed, and the parent is told the result through onLocationsChanged. Nothing is moved here:
 * the parent gets the chosen folders and sends them on itself.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { httpClient } from "../../services/httpClient.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { commandKeyName } from "../../ui/menus/commandKeys.ts";

/** Where the host keeps its files, and how much the window is enlarged. */
export interface OfflineInfo {
  readonly dataLocation: string;
  readonly dataBackupLocation: string;
  readonly appLogLocation: string;
  readonly serviceLogLocation: string;
  /** 0 is 100 %. */
  readonly zoomLevel: number;
}

/**
 * The two folders that can be changed; the log folders are only shown or left out.
 */
export type DataLocations = Pick<OfflineInfo, "dataLocation" | "dataBackupLocation">;

interface OfflineSectionProps {
  /** Gets nothing once both folders are those in use. */
  readonly onLocationsChanged: (locations: DataLocations | undefined) => void;
}

interface OfflineSectionState {
  /**
   * Empty until the host has answered. A folder that is still missing shows as an empty field with
   * its Open button disabled.
   */
  readonly offlineInfo: Partial<OfflineInfo>;
  /** Documents that the chosen data folder holds already. */
  readonly otherStore?: OtherStore | undefined;
  /**
   * The last failure to open a folder; the next success clears it.
   */
  readonly message?: string | undefined;
}

interface OtherStore {
  /** Milliseconds since 1970. */
  readonly lastChanged: number;
  /** Than the documents in use. */
  readonly isOlder: boolean;
}

interface LocationRow {
  readonly label: string;
  readonly key: "dataLocation" | "appLogLocation" | "dataBackupLocation";
  /** The host's command that asks for another folder. */
  readonly changeCommand?: string;
}

/**
 * A row without changeCommand keeps its Change button in the layout but hidden, so the fields stay
 * aligned.
 */
const rows: readonly LocationRow[] = [
  {
    label: "Data Location:",
    key: "dataLocation",
    changeCommand: "/api/commands/request-change-data-location",
  },
  { label: "App Log:", key: "appLogLocation" },
  {
    label: "Data Backup Location:",
    key: "dataBackupLocation",
    changeCommand: "/api/commands/change-data-backup-location",
  },
];

/** The folders of the program. New ones hold after the restart that follows the dialog's OK. */
export class OfflineSection extends Component<OfflineSectionProps, OfflineSectionState> {
  override state: OfflineSectionState = { offlineInfo: {} };
  /**
   * The folders in use, set once from the host's answer. Later choices must not touch it, or going
   * back to the old folder would still count as a move.
   */
  private first: Partial<OfflineInfo> = {};

  override async componentDidMount() {
    // Added before the request, so the section already listens while the answer is on its way.
    addEventListener("host-message", this.handleHostMessage);
    try {
      const answer = await httpClient.httpGet("/api/commands/offline-info");
      this.first = await answer.json();
      this.setState({ offlineInfo: this.first });
    } catch (error) {
      // Without an answer the fields just stay empty; the rest of the dialog goes on working.
      logService.warn(error);
    }
  }

  override componentWillUnmount() {
    // Removal needs the same function object that was added, which is why the handler is a field
    // with an arrow function.
    removeEventListener("host-message", this.handleHostMessage);
  }

  private readonly handleHostMessage = (event: Event) => {
    const { name, data } = (event as CustomEvent<{ name: string; data: unknown }>).detail;
    // The host sends other messages under the same event name, told apart by their name field.
    if (name !== "zoomLevel") return;
    // Merged into the latest state, so a zoom message doesn't undo a folder chosen shortly before.
    this.setState(({ offlineInfo }) => ({
      offlineInfo: { ...offlineInfo, zoomLevel: Number(data) },
    }));
  };

  private readonly open = async (key: LocationRow["key"]) => {
    try {
      const location = this.state.offlineInfo[key];
      await httpClient.httpPost("/api/commands/request-open-location", location);
      this.setState({ message: undefined });
    } catch (error) {
      this.setState({ message: (error as Error).message });
    }
  };

  /**
   * Asks the host for a folder and works out what the choice means against the folders in use.
   * With "/data" in use, choosing "/other" reports a move; choosing "/data" again reports
   * undefined and takes the note about existing documents away.
   */
  private async change({ key, changeCommand }: LocationRow) {
    if (!changeCommand) return;
    // A failed request is logged and leaves answer undefined. The next line then finds no
    // location, and nothing changes.
    const answer = await httpClient.httpGet(changeCommand).catch(logService.warn);
    const { location, exists, ...found } = (await answer?.json()) ?? {};
    // Read after the waiting, so that a zoom level or folder that came meanwhile isn't overwritten
    // by an older copy.
    const { offlineInfo: shown, otherStore } = this.state;
    if (!location || location === shown[key]) return;
    const offlineInfo = { ...shown, [key]: location };
    const { dataLocation = "", dataBackupLocation = "" } = offlineInfo;
    // Compared with the first folder, not the one shown before: after two changes in a row only
    // the distance from the folder in use counts.
    const isDataMoved = dataLocation !== this.first.dataLocation;
    const isMoved = isDataMoved || dataBackupLocation !== this.first.dataBackupLocation;
    // What the host found belongs to the data folder alone. A change of the backup folder keeps
    // what was known about the data folder.
    const chosenStore = key === "dataLocation" ? exists && found : otherStore;
    this.setState({ offlineInfo, otherStore: (isDataMoved && chosenStore) || undefined });
    // Both folders go along even when only one has changed.
    this.props.onLocationsChanged(isMoved ? { dataLocation, dataBackupLocation } : undefined);
  }

  private isMoved(): boolean {
    const { offlineInfo } = this.state;
    // Before the host's answer both sides are undefined, which counts as not moved. The zoom level
    // is no row and so never asks for a restart.
    return rows.some(({ key }) => offlineInfo[key] !== this.first[key]);
  }

  override render(): ReactNode {
    const { offlineInfo, otherStore, message } = this.state;
    const { zoomLevel } = offlineInfo;
    return (
      <>
        <div className="zoom-level">
          <span>App Zoom:</span>
          <output>{zoomLevel === undefined ? "" : Math.round(zoomLevel * 100) / 100}</output>
          <Icon name="info" size={14} />
          <small>
            Press {commandKeyName} = to increase, {commandKeyName} - (Minus) to decrease,{" "}
            {commandKeyName} 0 to reset Zoom Level
          </small>
        </div>
        {rows.map((row) => (
          <FormField
            key={row.key}
            label={row.label}
            action={
              <>
                <Button
                  aria-label={`Open ${row.label}`}
                  disabled={!offlineInfo[row.key]}
                  onClick={() => this.open(row.key)}
                >
                  Open
                </Button>
                <Button
                  aria-label={`Change ${row.label}`}
                  style={{ visibility: row.changeCommand ? undefined : "hidden" }}
                  onClick={() => this.change(row)}
                >
                  Change
                </Button>
              </>
            }
          >
            <TextInput
              readOnly
              // Its end tells one folder from another.
              inputRef={(field) => field?.scrollTo(field.scrollWidth, 0)}
              value={offlineInfo[row.key] ?? ""}
              title={offlineInfo[row.key]}
            />
          </FormField>
        ))}
        <div className="location-notes" role="status">
          {message}
          {this.isMoved() && <div>* Locations changed require restarting the app</div>}
          {otherStore && (
            <div>
              * Data exists in new location, and will be used after restart. It was last changed on{" "}
              {new Date(otherStore.lastChanged).toLocaleString()}
              {otherStore.isOlder &&
                "; the documents that you use now are newer, and stay in the present location"}
              .
            </div>
          )}
        </div>
      </>
    );
  }
}
