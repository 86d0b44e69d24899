import { Component, type ReactNode } from "react";
import { appEnvironment } from "../../model/appEnvironment.ts";
import { logService } from "../../model/logService.ts";
import { httpClient } from "../../services/httpClient.ts";
import type { OfflineInfo } from "./OfflineSection.tsx";

/** The host's answer; empty before it has looked at the folder for the first time. */
interface BackupInfo {
  readonly backupFileCount?: number;
  readonly backupFileSizeSumInMb?: number;
}

const delayAfterStart = 10_000;
const mostFiles = 500;
const mostMegabytes = 10_000;

/** Backups are never removed without the user, so somebody has to say when they grow large. */
export const backupWarning = {
  /** Gives what to tell the user, if anything. */
  async startCheck(): Promise<ReactNode> {
    if (!appEnvironment.isDesktopEnv()) return undefined;
    await new Promise((resolve) => setTimeout(resolve, delayAfterStart));
    const answer = await httpClient.httpGet("/api/commands/backup-info");
    return describe(await answer.json());
  },
};

function describe({ backupFileCount = 0, backupFileSizeSumInMb = 0 }: BackupInfo): ReactNode {
  const isCountHigh = backupFileCount > mostFiles;
  if (!isCountHigh && backupFileSizeSumInMb <= mostMegabytes) return undefined;
  return (
    <>
      Backup Warning:
      <br />
      {isCountHigh
        ? `There are more than ${mostFiles} backup files`
        : `There are ${backupFileCount} backup files, total size more than 10GB`}
      , you may need to remove some of them to save space. Open <BackupFolderLink />
    </>
  );
}

class BackupFolderLink extends Component {
  private folder: string | undefined;

  override async componentDidMount() {
    try {
      const answer = await httpClient.httpGet("/api/commands/offline-info");
      this.folder = ((await answer.json()) as OfflineInfo).dataBackupLocation;
    } catch (error) {
      logService.warn(error);
    }
  }

  private readonly open = () => {
    if (!this.folder) return;
    httpClient.httpPost("/api/commands/request-open-location", this.folder).catch(logService.warn);
  };

  override render(): ReactNode {
    return (
      <button type="button" className="message-link" onClick={this.open}>
        Backup Folder
      </button>
    );
  }
}
