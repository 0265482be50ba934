import type { SdkStorageService } from '../sdk-storage';

/** The part of the store that the reader uses; nothing in it writes. */
export type ReaderStore = Pick<
  SdkStorageService,
  | 'getAnalyticsScopeRevision'
  | 'getLocalReadRevision'
  | 'getMirrorOwner'
  | 'getRowById'
  | 'getRowsSql'
  | 'getSyncCursor'
  | 'rawSelect'
  | 'readSourceOf'
  | 'selectRecords'
  | 'subjectsLosingRows'
  | 'warnIfScanning'
>;
