export type DesktopOperation =
  'startup' | 'ipc.request' | 'storage.read' | 'storage.write' | (string & {});

export interface PerformanceMetadata {
  readonly table?: string;
  readonly phase?: string;
  readonly count?: number;
  readonly [key: string]: string | number | boolean | undefined;
}
