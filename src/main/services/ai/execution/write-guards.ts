import { AiError, requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal, AiSourceGuard } from '@shared/ai/records';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { unsentLedger } from '../../sdk/offline/queues/unsent-ledger';
import { key, rowVersion, sourceVersion } from '../digests';
import { foodsByIds } from '../reads/catalog';
import type { AiReadSession } from '../reads/read-session';
import { resolveRef } from '../reads/resolve-ref';
import { AiReferences, CATALOG_PREFIX } from '../references';
import { sanitizeAiData } from '../sanitize';
import { endedRecords } from '../steps/ended-records';
import { pick, StepBuilder } from '../steps/step-builder';
import { refuseDoubledDoses } from '../steps/supplement-plans';
import { matchesRow } from './server-fields';

const DATA_CHANGED = 'Die Daten wurden seit der Vorschau geändert.';
const ASSIGNMENT_KEY = ['course_id', 'assigned_to', 'company_id'];
const ASSIGNMENT_FIELDS = [
  ...ASSIGNMENT_KEY,
  ...['id', 'assigned_by', 'due_date', 'updated_at', 'deleted_at'],
];

/** Phones write into these all day: only what a change replaces must still be as it was shown. */
const WRITTEN_ALL_DAY: readonly string[] = ['client_goals', 'profiles', 'tasks'];

/** What tells one to be deleted from the others. */
const TOLD_APART = 'title description target_value deadline due_date';

function isAsShown(step: AiChangeStep, row: UnknownRecord): boolean {
  const { table, operation, before = {}, expectedVersion } = step;
  if (!WRITTEN_ALL_DAY.includes(table)) return rowVersion(row) === expectedVersion;
  return operation === 'delete'
    ? matchesRow(table, pick(before, TOLD_APART), sanitizeAiData(row))
    : matchesRow(table, before, row);
}

async function guardedRow({ table, id, domain, catalog }: AiSourceGuard, reads: AiReadSession) {
  const source = { domain, table: catalog ? CATALOG_PREFIX + table : table, rowId: id };
  try {
    return (await resolveRef(source, reads)).row;
  } catch (error) {
    if (error instanceof AiError && error.code === 'not_found') return undefined;
    throw error;
  }
}

/** Everything that the preview showed must still be so on the server. */
export async function assertUnchanged({ steps, guards }: AiProposal, reads: AiReadSession) {
  for (const step of steps) {
    if (!step.targetId) continue;
    const { rows } = await reads.table(step.table, 'deleted_at' in step.values);
    const row = rows.find((each) => key(each) === step.targetId);
    requireAi(row && isAsShown(step, row), 'version_conflict', DATA_CHANGED);
  }
  const isFood = ({ table }: AiSourceGuard) => table === 'food_database';
  const foods = await foodsByIds(guards.filter(isFood).map(({ id }) => id));
  for (const guard of guards) {
    // Of those tables it is the target itself.
    if (WRITTEN_ALL_DAY.includes(guard.table)) continue;
    const row = isFood(guard)
      ? foods.find((food) => key(food) === guard.id)
      : await guardedRow(guard, reads);
    const isSame = row && sourceVersion(guard.table, row) === guard.version;
    requireAi(isSame, 'version_conflict', DATA_CHANGED);
  }
  const ended = await Promise.all(steps.map((step) => endedRecords(step, reads)));
  requireAi(
    ended
      .flat()
      .every(({ table, row }) => guards.some((g) => g.table === table && g.id === key(row))),
    'version_conflict',
    DATA_CHANGED,
  );
  // Another proposal that waited beside this one may ask for the same by now.
  await refuseDoubledDoses(new StepBuilder(reads, new AiReferences(), [...steps]));
}

/** Deleted ones included. */
const localAssignments = (assignment: UnknownRecord): UnknownRecord[] =>
  mirrorReader
    .rows('kb_assignments', {
      where: Object.fromEntries(ASSIGNMENT_KEY.map((key) => [key, textOrNull(assignment[key])])),
      includeDeleted: true,
    })
    .map((row) => ({ ...row }));

function assertOnlyActivePlan(step: AiChangeStep, proposal: AiProposal): void {
  const { id, targetId = id, values } = step;
  const { clientId, contractId } = proposal.context;
  const { start_date } = { ...mirrorReader.get('nutrition_plans', targetId), ...values };
  const today = todayInZone(mirrorReader.get('profiles', clientId)?.timezone);
  // Until its first day it takes nobody's place.
  if ((dateOnly(start_date) ?? today) > today) return;
  const active = mirrorReader.rows('nutrition_plans', {
    where: {
      client_contract_id: contractId,
      id: { not: targetId },
      is_active: true,
      is_template: { not: true },
    },
  });
  const ended = proposal.steps.filter((each) => each.values.is_active === false);
  requireAi(
    active.every((plan) => ended.some((each) => each.targetId === plan.id)),
    'version_conflict',
    'Ein anderer lokaler Ernährungsplan ist aktiv; synchronisiere und bereite den Vorschlag erneut vor.',
  );
}

function assertAssignmentAsPreviewed({ values, assignment }: AiChangeStep): void {
  const [local, second] = localAssignments(assignment ?? values);
  const seen = Object.fromEntries(ASSIGNMENT_FIELDS.map((f) => [f, assignment?.[f] ?? null]));
  requireAi(
    assignment ? local && !second && matchesRow('kb_assignments', seen, local) : !local,
    'version_conflict',
    'Die lokale Kurszuweisung wurde seit der Vorschau verändert.',
  );
}

/** Runs inside the write's transaction, so it sees exactly what the write commits against. */
export function localWriteGuard(step: AiChangeStep, proposal: AiProposal): void {
  const { table, targetId, values } = step;
  if (table === 'nutrition_plans' && values.is_active === true)
    assertOnlyActivePlan(step, proposal);
  if (table === 'kb_assignments') assertAssignmentAsPreviewed(step);
  requireAi(
    !targetId || !(unsentLedger.get(table, targetId) || storedOutbox.isPending(table, targetId)),
    'version_conflict',
    'Für dieses Ziel sind noch andere Änderungen ausstehend.',
  );
}
