/*
 * Builds the rows that creating, renewing and templating contracts have in common, so that their
 * defaults and ownership columns agree. The factory binds one caller and returns functions that
 * each write one row. Contracts come first, because assignments, field values and goals take the
 * written contract and copy its id. contractFor settles which contract and dates apply and then
 * hands over to contract, which checks the dates.
 */
import type { V2AttachContractGoalRequest } from '@shared/contracts/contract-types';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly, isDayKey } from '@shared/days/civil-day';
import { consentCategoryOf, metricUnitFor } from '@shared/metrics/catalogue';
import { bareMetricKey } from '@shared/metrics/keys';
import { preparedContract } from '../clients/new-client';
import { badRequest } from '../http/refusal';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';

/**
 * A contract can be written only with a start; contractFor accepts the looser type below and fills
 * the start in.
 */
type ContractColumns = UnknownRecord & { start_date: string; end_date?: string | null };
type OptionalDates = UnknownRecord & { start_date?: string | null; end_date?: string | null };

/**
 * The rows that several contract routes write. The calling route has checked the caller's rights.
 */
export function contractWriter({ database, reach }: ServerParts, caller: Caller) {
  // Ownership columns come from the caller, not from a request body.
  const origin = { company_id: reach.company(caller), created_by: caller.userId };
  const write = {
    contract(columns: ContractColumns): Row {
      const { start_date, end_date = null } = columns;
      // Day keys compare correctly as text. Equal days pass, so a contract may last a single day.
      if (
        !isDayKey(start_date) ||
        (end_date !== null && !(isDayKey(end_date) && end_date >= start_date))
      ) {
        throw badRequest('A contract must not end before it starts', { field: 'end_date' });
      }
      const started_at = `${start_date}T00:00:00.000000Z`;
      // Columns given by the caller override the status and origin above them, which is how a
      // prepared contract keeps its created_by. The end comes after them, so that an undefined one
      // is stored as null.
      return database.write('client_contracts', {
        status: 'active',
        ...origin,
        ...columns,
        end_date,
        started_at,
      });
    },

    /**
     * Completes the contract that is being prepared for this client, if any: beside a second one, the
     * plans and trainers of the first would be lost from sight.
     */
    contractFor(client_id: string, { start_date, end_date, ...columns }: OptionalDates): Row {
      const prepared = preparedContract(database, client_id);
      // A given start brings its own end, even a missing one, so the prepared end is dropped with
      // it. Without a start, the prepared start or today applies, and the prepared end fills in
      // for a missing one.
      const dates = start_date
        ? { start_date, end_date }
        : {
            start_date: dateOnly(prepared?.start_date) ?? database.clock.today(),
            end_date: end_date ?? dateOnly(prepared?.end_date),
          };
      const {
        id,
        title = null,
        status = 'active',
        created_by = caller.userId,
      }: Partial<Row> = prepared ?? {};
      // With the id the write completes the prepared row; without it a new one is created. The id
      // is left out entirely when nothing is prepared.
      const known = { ...(id !== undefined && { id }), title, status, created_by };
      return write.contract({ client_id, ...known, ...columns, ...dates });
    },

    assignment: (contract: Row, trainer_id: unknown): Row =>
      database.write('client_trainer_assignments', {
        client_contract_id: contract.id,
        trainer_id,
        assigned_at: database.clock.instant(),
        ...origin,
      }),

    // Takes a template seed or a stored row alike. Only the definition and the value are picked,
    // so copying a row does not carry over its id or its old contract.
    fieldValue: (contract: Row, { field_definition_id, value }: UnknownRecord): Row =>
      database.write('custom_field_values', {
        client_contract_id: contract.id,
        field_definition_id,
        value,
        company_id: origin.company_id,
        updated_by: caller.userId,
      }),

    /** Starts at the client's latest reading. Without consent for its metric it is locked, at zero. */
    goal(
      contract: Row,
      { metric_key, title, target_value = null }: V2AttachContractGoalRequest,
    ): Row {
      const ofClient = (row: Row) => row.user_id === contract.client_id;
      // Undefined for a metric that belongs to no consent category; such a goal is never locked.
      const category = consentCategoryOf(metric_key);
      const grants = database.find(
        'health_data_consent',
        (row) => ofClient(row) && row.category === category && !row.revoked_at,
      );
      const isLocked = category !== undefined && grants.length === 0;
      // Sorted by time of measurement, not by order of entry, so a reading added late for an
      // earlier day does not become the starting point.
      const latest = database
        .find(
          'metric_entries',
          (row) => ofClient(row) && row.metric_key === bareMetricKey(metric_key),
        )
        .sort((a, b) => String(a.measured_at).localeCompare(String(b.measured_at)))
        .at(-1);
      // With a latest reading of 82 and a valid grant the goal starts at 82. Without the grant it
      // starts at 0 and is marked consent_missing, so the reading does not leak into the goal. A
      // client without readings starts at 0 as well, but unlocked.
      const value = isLocked ? 0 : (latest?.value_number ?? 0);
      return database.write('client_goals', {
        user_id: contract.client_id,
        contract_id: contract.id,
        title,
        status: 'active',
        unit: metricUnitFor(metric_key),
        linked_metric_keys: JSON.stringify([metric_key]),
        start_value: value,
        current_value: value,
        target_value,
        deadline: contract.end_date ?? null,
        consent_state: isLocked ? 'consent_missing' : null,
        ...origin,
      });
    },
  };
  return write;
}
