import { requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal, AiSourceGuard } from '@shared/ai/records';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { editRulesOf } from '../../sdk/offline/edits/rules-by-table';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { unsentLedger } from '../../sdk/offline/queues/unsent-ledger';
import { key, rowVersion, sourceVersion } from '../digests';
import { foodsByIds } from '../reads/catalog';
import type { AiReadSession, AiRecord } from '../reads/read-session';
import { resolveRef } from '../reads/resolve-ref';
import { AiReferences, CATALOG_PREFIX } from '../references';
import { sanitizeAiData } from '../sanitize';
import { endedRecords } from '../steps/ended-records';
import { refuseNeverDue, validatePlanDates } from '../steps/plan-fields';
import { omit, StepBuilder } from '../steps/step-builder';
import { refuseDoubledDoses } from '../steps/supplement-plans';
import { matchesRow, matchesServerField } from './server-fields';

const DATA_CHANGED = 'Die Daten wurden seit der Vorschau geändert.';

/** A change of these rests on what it leaves, too: that a plan runs, the rest of a dose, a pinned text. */
const WHOLE =
  'workout_plans workout_exercises supplement_plan_items client_notes progression_rules'.split(' ');

/** What phones and the server write into a row, and exercises that come before it. */
const MOVING = 'updated_at sync_version status completed_at current_value order_index'.split(' ');

function isAsShown(step: AiChangeStep, row: UnknownRecord, isAlone: boolean): boolean {
  const { table, operation, before = {}, values, expectedVersion } = step;
  // Another approval may have written the same already, or moved an exercise on to there.
  if (operation === 'update')
    return Object.keys(values).every((name) =>
      [before, values].some((shown) => matchesServerField(table, name, shown[name], row[name])),
    );
  // What takes the place of another has to come where that one was.
  const isSame = isAlone && matchesRow(table, omit(sanitizeAiData(row), MOVING), before);
  return isSame || rowVersion(row) === expectedVersion;
}

/** Everything that the preview showed must still be so on the server. */
export async function assertUnchanged({ steps, guards }: AiProposal, reads: AiReadSession) {
  for (const step of steps) {
    if (!step.targetId) continue;
    const { rows } = await reads.table(step.table, 'deleted_at' in step.values);
    const row = rows.find((each) => key(each) === step.targetId);
    requireAi(row && isAsShown(step, row, !steps[1]), 'version_conflict', DATA_CHANGED);
    const { start_date, end_date } = step.values;
    if (start_date || end_date) validatePlanDates({ ...row, ...step.values });
  }
  const isFood = ({ table }: AiSourceGuard) => table === 'food_database';
  const foods = await foodsByIds(guards.filter(isFood).map(({ id }) => id));
  const day = textOrNull(steps.find(({ table }) => table === 'schedule_change')?.values.date);
  for (const guard of guards) {
    const { domain, table, id: rowId, catalog, version } = guard;
    if (!WHOLE.includes(table) && steps.some(({ targetId }) => targetId === rowId)) continue;
    const source = { domain, table: catalog ? CATALOG_PREFIX + table : table, rowId };
    const row = isFood(guard)
      ? { ...foods.find((food) => key(food) === rowId) }
      : (await resolveRef(source, reads)).row;
    const versions = [rowVersion(row), sourceVersion(table, row, day)];
    requireAi(versions.includes(version), 'version_conflict', DATA_CHANGED);
  }
  const ended = (await Promise.all(steps.map((step) => endedRecords(step, reads)))).flat();
  const isShown = ({ table, row }: AiRecord) =>
    guards.some((guard) => guard.table === table && guard.id === key(row));
  requireAi(ended.every(isShown), 'version_conflict', DATA_CHANGED);
  // Another proposal that waited beside this one may ask for the same by now.
  const builder = new StepBuilder(reads, new AiReferences(), [...steps]);
  await refuseDoubledDoses(builder);
  await refuseNeverDue(builder);
}

function assertOnlyActivePlan(step: AiChangeStep, proposal: AiProposal): void {
  const { table, id, targetId = id, values } = step;
  const plan = { ...mirrorReader.get('nutrition_plans', targetId), ...values };
  // Until its first day it takes nobody's place, nor on that day if it was proposed before.
  const { clientId } = proposal.context;
  const today = todayInZone(mirrorReader.get('profiles', clientId)?.timezone, proposal.createdAt);
  if ((dateOnly(plan.start_date) ?? today) > today) return;
  const moment = mainSdkService.getOfflineRepo(table).moment();
  const edit = { before: null, change: plan };
  const others = editRulesOf(table).others?.(targetId, edit, moment) ?? [];
  const active = mirrorReader.rows('nutrition_plans', {
    where: { id: { in: others.map((each) => each.id) }, is_active: true },
  });
  const ended = proposal.steps.filter((each) => each.values.is_active === false);
  requireAi(
    active.every((plan) => ended.some((each) => each.targetId === plan.id)),
    'version_conflict',
    'Ein anderer lokaler Ernährungsplan ist aktiv; synchronisiere und bereite den Vorschlag erneut vor.',
  );
}

function assertAssignmentAsPreviewed(step: AiChangeStep): void {
  const { course_id, assigned_to, company_id }: UnknownRecord = { ...step.before, ...step.values };
  const [course, client, company] = [course_id, assigned_to, company_id].map(textOrNull);
  const where = { course_id: course, assigned_to: client, company_id: company };
  const found = mirrorReader.rows('kb_assignments', { where, includeDeleted: true });
  const versions = found.map((row) => rowVersion({ ...row }));
  requireAi(
    versions.length === (step.targetId ? 1 : 0) && versions[0] === step.expectedVersion,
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
