/*
 * Stops a step with a version_conflict if the local data no longer fits its proposal. Activating a
 * nutrition plan and assigning a course have checks of their own, which read the mirror; after
 * them, a step that has a target must find no other change of it waiting in the queues. Nothing is
 * written here, so a refusal leaves the data as it was.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { editRulesOf } from '../../sdk/offline/edits/rules-by-table';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { unsentLedger } from '../../sdk/offline/queues/unsent-ledger';
import { rowVersion } from '../digests';

function assertOnlyActivePlan(step: AiChangeStep, proposal: AiProposal): void {
  // A new plan has no targetId, so its own id takes that place.
  const { table, id, targetId = id, values } = step;
  // The plan as the write will leave it: the stored row, overlaid with the step's values.
  const plan = { ...mirrorReader.get('nutrition_plans', targetId), ...values };
  // Until its first day it takes nobody's place, nor on that day if it was proposed before.
  const { clientId } = proposal.context;
  const today = todayInZone(mirrorReader.get('profiles', clientId)?.timezone, proposal.createdAt);
  const start = dateOnly(proposal.payload.start_date ?? plan.start_date);
  // Proposed on 1 March, a plan from 2 March on returns here, while one from 1 March on, or
  // without a first day, is checked.
  if ((start ?? today) > today) return;
  const moment = mainSdkService.getOfflineRepo(table).moment();
  const edit = { before: null, change: plan };
  const others = editRulesOf(table).others?.(targetId, edit, moment) ?? [];
  const active = mirrorReader.rows('nutrition_plans', {
    where: { id: { in: others.map((each) => each.id) }, is_active: true },
  });
  // Another active plan is fine if this proposal ends it. If A and B are active and only A is
  // ended, B causes the conflict.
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
  // Deleted rows count as well, so an assignment deleted earlier isn't taken for a missing one.
  const found = mirrorReader.rows('kb_assignments', { where, includeDeleted: true });
  const versions = found.map((row) => rowVersion({ ...row }));
  // With a target there must be one row, at the expected version. Without one there must be none,
  // and then versions[0] is undefined, as expectedVersion has to be.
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
