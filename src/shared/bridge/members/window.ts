import type { Release } from '../../core/release';
import { bareRequest, own, request } from '../member';

export type WindowStateChange = 'maximized' | 'unmaximized';

export interface WindowState {
  readonly maximized: boolean;
  readonly fullscreen: boolean;
}

/** The application and the calling window. */
export const windowMembers = {
  platform: own<string>(''),
  getAppVersion: bareRequest<[], string>('app:getVersion'),
  /** A page notices that the machine is in another zone; a running process doesn't. */
  setTimezone: request<[timezone: string]>('app:setTimezone'),
  openMicrophoneSettings: request('app:openMicrophoneSettings'),

  minimizeWindow: request('window:minimize'),
  maximizeWindow: request('window:maximize'),
  closeWindow: request('window:close'),
  setResizable: request<[resizable: boolean]>('window:setResizable'),
  setSize: request<[width: number, height: number]>('window:setSize'),
  getWindowState: bareRequest<[], WindowState>('window:getState'),
  onWindowStateChange: own<(listener: (state: WindowStateChange) => void) => Release>('window-'),
};
