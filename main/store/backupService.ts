/** What the page is told of the backup folder. */
export interface BackupAnalysis {
  readonly durationFromLastBackupInSeconds: number;
  readonly backupFileCount: number;
  readonly backupFileSizeSumInMb: number;
}
