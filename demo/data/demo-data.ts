import type { UnknownRecord } from '@shared/core/guards';
import { type TableName, tableColumnAllowSets } from '@shared/sdk/schema/tables';
import type { Instant } from '../clock';
import type { Documents } from '../company/documents';
import type { MediaFile } from '../media/media-files';
import type { NewAccount } from '../people/accounts';
import { definitionOf } from '../tables/database';
import type { Row } from '../tables/stored-table';
import type { Seed } from './seed';

/** How much there is of everything. */
export interface DemoSize {
  readonly trainers: number;
  readonly clients: number;
  /** Whether there is more than people: notes, plans, tasks, chats and what clients recorded. */
  readonly content: boolean;
  /** Measurements beside those of the clients with a full history. */
  readonly extraMeasurements: number;
}

export type DemoSizeName = 'new' | 'small' | 'company' | 'large';

export const SIZES: Readonly<Record<DemoSizeName, DemoSize>> = {
  /** For tests: a company on its first day. */
  new: { trainers: 0, clients: 0, content: false, extraMeasurements: 0 },
  /** For tests: starts at once, and all tables but those of the people are empty. */
  small: { trainers: 2, clients: 6, content: false, extraMeasurements: 0 },
  company: { trainers: 4, clients: 60, content: true, extraMeasurements: 0 },
  large: { trainers: 12, clients: 5000, content: true, extraMeasurements: 1_000_000 },
};

/** Takes one row of the demo, with the instant at which it was last changed. */
export type AddRow = (table: TableName, columns: UnknownRecord, at: Instant) => void;

/** Fills in what every row has, so that the data state only what is specific to them. */
export const rowAdder = (put: (table: TableName, row: Row) => void, companyId: string): AddRow => {
  const ofCompany = (table: TableName) => tableColumnAllowSets.get(table)?.has('company_id');
  return (table, columns, at) =>
    put(table, {
      created_at: at,
      ...(definitionOf(table).softDelete !== false && { deleted_at: null }),
      ...(ofCompany(table) && { company_id: companyId }),
      ...columns,
      updated_at: at,
      sync_version: 1,
    });
};

export interface StaffMember {
  readonly id: string;
  readonly role: 'owner' | 'manager' | 'trainer';
  readonly name: string;
}

export interface Client {
  readonly id: string;
  readonly name: string;
  readonly email: string;
  readonly gender: 'female' | 'male';
  readonly contractId: string;
  readonly trainerId: string;
  readonly active: boolean;
  /** The days on which they were with the company, counted from today: both 0 or less. */
  readonly since: number;
  readonly until: number;
  readonly heightCm: number;
  readonly weightKg: number;
  /** Behind the company's clock; only of somebody abroad. */
  readonly hoursBehind: number;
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
  readonly add: AddRow;
  readonly addFile: (file: Omit<MediaFile, 'companyId'>) => void;
  /** For state that has no table. */
  readonly documents: Documents;
  readonly people: People;
}
