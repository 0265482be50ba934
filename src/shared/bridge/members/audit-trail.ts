import type { PagedResult } from '../../mirror/page-query';
import type { TableRow } from '../../sdk/table-row';
import { request } from '../member';

export type AuditRow = TableRow<'audit_log'>;

/** A change, with whom its record concerns and what that is called, as far as either is known. */
export type AuditEntry = AuditRow & {
  readonly personId: string | null;
  readonly title: string | null;
};

export interface AuditQuery {
  /** Instants; `since` is included and `before` is not. */
  readonly since?: string | undefined;
  readonly before?: string | undefined;
  readonly userId?: string | undefined;
  readonly table?: string | undefined;
  readonly offset?: number | undefined;
  readonly limit?: number | undefined;
}

export interface AuditPage extends PagedResult<AuditEntry> {
  /** Every author and table of the whole log, whatever the query: what the filters offer. */
  readonly userIds: readonly string[];
  readonly tables: readonly string[];
}

/** The company's log of changes. */
export const auditTrailMembers = {
  /** From the mirror, newest first. */
  getAuditPage: request<[query: AuditQuery], AuditPage>('auditTrail:page'),
  /** From the mirror: every change of a contract and of its goals. */
  getContractChanges: request<[contractId: string], readonly AuditRow[]>('auditTrail:contract'),
  /** Downloads what the server has added, and returns how many rows that was. */
  pullAuditTrail: request<[], number>('auditTrail:pull'),
};
