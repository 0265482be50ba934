export type { SyncChangeSet } from './sdk/change-set';
