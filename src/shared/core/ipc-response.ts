/** The one response of every request channel between a page and the main process. */
export interface IpcSuccess<T = unknown> {
  readonly success: true;
  readonly data?: T;
  /** The tables that the data come from, for developers: only an unpackaged build names them. */
  readonly tablesRead?: readonly string[];
}

export interface IpcFailure {
  readonly success: false;
  /** A message for logs and for the page's error mapping, never shown raw. */
  readonly error?: string;
  readonly code?: string;
  readonly status?: number;
  readonly details?: Readonly<Record<string, unknown>>;
}

export type IpcResponse<T = unknown> = IpcSuccess<T> | IpcFailure;
