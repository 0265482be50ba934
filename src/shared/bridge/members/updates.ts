import { bareRequest, event, request } from '../member';

export interface UpdateCheckStatus {
  readonly status:
    | 'unconfigured'
    | 'up-to-date'
    | 'checking'
    | 'update-available'
    | 'downloading'
    | 'update-downloaded'
    | 'error';
  readonly currentVersion: string;
  readonly latestVersion?: string;
  /** False when the user can only be offered a link. */
  readonly canInstall?: boolean;
  readonly percent?: number;
  readonly downloadUrl?: string;
  /** What the user replaces with the download. */
  readonly folder?: string;
  readonly error?: string;
  readonly policyChecked?: boolean;
  readonly outdated?: boolean;
  readonly recommendedVersion?: string;
  readonly recommendedDownloadUrl?: string;
}

export const updateMembers = {
  getUpdateStatus: bareRequest<[], UpdateCheckStatus>('update:getStatus'),
  checkForUpdate: request<[], UpdateCheckStatus>('update:checkNow'),
  /** True when the application restarts into a downloaded update. */
  quitAndInstall: request<[], boolean>('update:quitAndInstall'),
  onUpdateStatus: event<UpdateCheckStatus>('update:status'),
};
