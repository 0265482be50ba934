import type { TableName } from '@shared/sdk/generated/tables';
import type { Instant } from '../clock';
import type { JsonRecord } from '../http/request';
import type { NewAccount } from '../people/accounts';
import type { Row } from '../tables/stored-table';
import type { Seed } from './seed';

/** How much there is of everything. */
export interface DemoSize {
  readonly trainers: number;
  readonly clients: number;
  /** Measurements beside those of the two clients with a full history. */
  readonly extraMeasurements: number;
}

export type DemoSizeName = 'small' | 'company' | 'large';

export const SIZES: Readonly<Record<DemoSizeName, DemoSize>> = {
  /** For tests: everything there, little of it. */
  small: { trainers: 2, clients: 6, extraMeasurements: 0 },
  company: { trainers: 4, clients: 60, extraMeasurements: 0 },
  large: { trainers: 12, clients: 5000, extraMeasurements: 1_000_000 },
};

/** Takes the rows of the demo, each with the instant at which it was last changed. */
export interface DataSink {
  add(table: TableName, columns: JsonRecord, at: Instant): void;
}

/** Fills in what every row has, so that the data speak only of what is their own. */
export const rowSink = (put: (table: TableName, row: Row) => void): DataSink => ({
  add: (table, columns, at) =>
    put(table, { created_at: at, deleted_at: null, ...columns, updated_at: at, sync_version: 1 }),
});

export interface StaffMember {
  readonly id: string;
  readonly role: 'owner' | 'manager' | 'trainer';
  readonly name: string;
}

export interface Client {
  readonly id: string;
  readonly name: string;
  readonly gender: 'female' | 'male';
  readonly contractId: string;
  readonly trainerId: string;
  readonly active: boolean;
}

/** Somebody who can sign in. */
export interface DemoMember extends NewAccount {
  readonly userId: string;
  readonly role: string;
  readonly name: string;
}

/** Whom all other data are about. */
export interface People {
  readonly companyId: string;
  readonly owner: StaffMember;
  readonly manager: StaffMember;
  readonly trainers: readonly StaffMember[];
  readonly clients: readonly Client[];
  /** The passwords are the server's business. */
  readonly accounts: readonly DemoMember[];
}

export interface DataContext {
  readonly seed: Seed;
  readonly size: DemoSize;
  readonly sink: DataSink;
  readonly people: People;
}
