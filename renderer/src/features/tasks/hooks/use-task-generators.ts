/*
 * Reads, creates, edits and deletes a company's task generators, and keeps the per-client
 * overrides of their triggers. Rows pass through toTaskGeneratorListItem both for the list and for
 * the check on what a trainer may touch. Update and delete first fetch the stored row over IPC and
 * check it, while create checks the row that it is about to send. A refused write rejects before
 * anything is stored, with an error that carries a 403 or 404 status or with StaleRuleError.
 */
import { containsText } from '@shared/text/contains-text';
import { useMemo } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityPageAdvanced, useEntityWrites } from '@/hooks/use-entity';
import { ipc, unwrap } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { useAuthStore } from '@/stores/auth-store';
import type { TaskGeneratorFormData } from '../lib/generator-form';
import { type GeneratorRow, toTaskGeneratorListItem } from '../lib/generator-model';
import { buildGeneratorWritePayload, editGenerator } from '../lib/generator-payload';
import { isOwnPersonalRecurringTask, recurringTaskSourceKey } from '../lib/personal-recurring';
import { queryState, useCompanyRows, useRowsWhere } from './use-company-rows';

/**
 * The log query asks for this many rows from offset 0, newest first, so older runs are absent from
 * its result.
 */
const NEWEST_RUNS = 100;

export function useTaskGenerators({ search = '' } = {}) {
  const query = useCompanyRows('taskGenerators', 'name');
  const generators = useMemo(
    () =>
      (query.data ?? [])
        .map(toTaskGeneratorListItem)
        .filter(({ name }) => containsText(search, name)),
    [query.data, search],
  );
  return { generators, ...queryState(query) };
}

export const useGeneratorLogs = (generatorId: string) =>
  useEntityPageAdvanced('taskGenerationLogs', {
    filters: [whereEquals('generator_id', generatorId)],
    orderBy: 'generated_at',
    orderDir: 'DESC',
    offset: 0,
    limit: NEWEST_RUNS,
  });

/** Another author changed the rule after the draft was begun. */
export class StaleRuleError extends Error {}

/** The status picks the message that the user reads. */
const refusal = (status: 403 | 404, text: string) => Object.assign(new Error(text), { status });

/** Returns the row as it is now, provided that this user may change it. */
function useGeneratorSource() {
  const { userId, companyId, role } = useAuthStore();
  return async function assertGeneratorSource(id: string): Promise<GeneratorRow> {
    const row = unwrap(await ipc.entity('taskGenerators').get(id));
    // A row of another company gets the same 404 as an absent one, so the answer doesn't reveal
    // that the id exists.
    if (!row || row.company_id !== companyId) throw refusal(404, 'No such generator');
    // Only the trainer role is held to its own personal recurring tasks. Any other role passes
    // once the company matches.
    if (
      role === 'trainer' &&
      !isOwnPersonalRecurringTask(toTaskGeneratorListItem(row), userId, companyId)
    )
      throw refusal(403, "Not the trainer's own recurring task");
    return row;
  };
}

export function useCreateTaskGenerator() {
  const { userId, companyId, role } = useAuthStore();
  const { create } = useEntityWrites('taskGenerators');
  return async (form: TaskGeneratorFormData) => {
    // The company, the creator and the zero count follow the spread, so they win over equal keys
    // in the payload.
    const row = {
      ...buildGeneratorWritePayload(form),
      company_id: companyId,
      creator_id: userId,
      total_tasks_generated: 0,
    };
    // The check takes the finished row, not the form, because the form holds neither the company
    // nor the creator.
    if (
      role === 'trainer' &&
      !isOwnPersonalRecurringTask(toTaskGeneratorListItem(row), userId, companyId)
    )
      throw refusal(403, 'A trainer creates only personal recurring tasks');
    return create(row);
  };
}

export function useUpdateTaskGenerator() {
  const sourceOf = useGeneratorSource();
  const { update } = useEntityWrites('taskGenerators');
  /**
   * Takes the changed fields, and the form as it was `before`. With `sourceKey`, fails when the stored
   * rule has another key now.
   */
  return async (
    id: string,
    changes: Partial<TaskGeneratorFormData>,
    sourceKey?: string,
    before?: TaskGeneratorFormData,
  ) => {
    const stored = await sourceOf(id);
    // Without a sourceKey this is falsy and no keys are compared; the outcome then depends on
    // editGenerator alone.
    const isStale =
      sourceKey && sourceKey !== recurringTaskSourceKey(toTaskGeneratorListItem(stored));
    const edit = isStale ? null : editGenerator(stored, changes, before);
    // No edit means either that the keys differ or that editGenerator returned nothing. Both end
    // in the same error, and update isn't called.
    if (!edit) throw new StaleRuleError();
    return update(id, edit);
  };
}

export function useDeleteTaskGenerator() {
  const sourceOf = useGeneratorSource();
  const { remove } = useEntityWrites('taskGenerators');
  // The removal is chained to the check, so a refusal rejects the promise and the row stays.
  return (id: string) => sourceOf(id).then(() => remove(id));
}

/** Those of one generator, and those that hold for all. */
export function useTriggerOverrides(generatorId: string) {
  const { data, ...query } = useRowsWhere(
    'triggerClientOverrides',
    'company_id',
    useCompanyId(),
    'created_at',
    'DESC',
  );
  // With overrides for "g1", for "g2" and for no generator, the id "g1" keeps the first and the
  // third. The data stays undefined while the query has none.
  return {
    ...query,
    data: data?.filter(({ generator_id }) => !generator_id || generator_id === generatorId),
  };
}

interface NewTriggerOverride {
  readonly generatorId: string;
  readonly clientId: string;
  readonly overrideType: 'snoozed' | 'disabled';
  readonly snoozeUntil?: string | undefined;
  readonly reason: string;
}

export function useCreateTriggerOverride() {
  const { create } = useEntityWrites('triggerClientOverrides');
  // An absent or empty snoozeUntil spreads nothing, so the new row has no snooze_until key at all.
  return (override: NewTriggerOverride) =>
    create({
      generator_id: override.generatorId,
      client_id: override.clientId,
      override_type: override.overrideType,
      ...(override.snoozeUntil && { snooze_until: override.snoozeUntil }),
      reason: override.reason,
    });
}

export const useDeleteTriggerOverride = () => useEntityWrites('triggerClientOverrides').remove;
