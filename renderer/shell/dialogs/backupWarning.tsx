import { Component, type ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { logService } from "../../model/environment/logService.ts";
import { httpClient } from "../../services/httpClient.ts";
import type { OfflineInfo } from "./OfflineSection.tsx";

/** The host's answer; empty before it has looked at the folder for the first time. */
interface BackupInfo {
  readonly backupFileCount?: number;
  readonly backupFileSizeSumInMb?: number;
  /** Why the last copy came to nothing. */
  readonly failure?: string;
}

/** The first copy of a run is written a minute after the start, others may follow every few hours. */
const delays = [10_000, 180_000];
const laterDelay = 3_600_000;
const mostFiles = 500;
const mostMegabytes = 10_000;

/** Says when the copies of the store fail or grow large: they are never removed without the user. */
export const backupWarning = {
  /** Tells each failure when it comes, and once that the copies are large. Returns what ends it. */
  startCheck(onWarning: (warning: ReactNode) => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let lastFailure: string | undefined;
    let isSizeTold = false;
    const check = async () => {
      const info = await readInfo();
      const { failure } = info;
      const sizeWarning = failure || isSizeTold ? undefined : describeSize(info);
      if (failure && failure !== lastFailure) onWarning(describeFailure(failure));
      if (sizeWarning) onWarning(sizeWarning);
      isSizeTold ||= !!sizeWarning;
      lastFailure = failure;
    };
    const checkLater = (round: number) => {
      timer = setTimeout(() => {
        checkLater(round + 1);
        check().catch(logService.warn);
      }, delays[round] ?? laterDelay);
    };
    if (appEnvironment.isDesktopEnv()) checkLater(0);
    return () => clearTimeout(timer);
  },
};

async function readInfo(): Promise<BackupInfo> {
  const answer = await httpClient.httpGet("/api/commands/backup-info");
  return answer.json();
}

function describeSize({ backupFileCount = 0, backupFileSizeSumInMb = 0 }: BackupInfo): ReactNode {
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

const describeFailure = (failure: string): ReactNode => (
  <>
    Backup Warning:
    <br />
    {/CORRUPT|NOTADB/.test(failure)
      ? "A part of your documents is damaged on the disk, so today's copy was not made. Older copies are safe; please keep them, and save what you need as .tolvane files."
      : "Today's copy of your documents could not be made. The documents themselves are safe."}{" "}
    ({failure}) Open <BackupFolderLink />
  </>
);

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
