/*
 * Turns program work that has been given up into a dead letter and broadcasts it. An adoption
 * first gets its display name from the catalogue and then takes the general path, which describes
 * the row, finds its client and adds the verdict.
 */
import type { UnknownRecord } from '@shared/core/guards';
import type { ProgramAdoptionRecord } from '@shared/programs/program-adoption';
import { findProgramTemplate } from '@shared/programs/program-catalog';
import { broadcast } from '../../broadcast';
import { sdkStorage } from '../../persistence/sdk-storage';
import { captureIdentity } from '../../sdk/identity-guard';
import type { Verdict } from '../../sdk/offline/change/pending-change';
import { aboutRow, clientOf } from '../../sdk/offline/change/row-defaults';
import { deadLetterOf } from '../../sdk/offline/dead-letter';
import { shownLanguage } from '../../shown-language';

interface DroppedProgram {
  readonly id: string;
  /**
   * Left out, it counts as a plan instance, which is what an adoption relies on.
   */
  readonly table?: 'client_plan_instances' | 'program_templates';
  readonly name: string | null;
  readonly contract: string | null;
  readonly changedAt: string;
  /** What its author had written, where nothing else keeps it. */
  readonly written?: UnknownRecord;
}

/** Program work has queues of its own, but what they give up comes back like any other record. */
export function announceDroppedProgram(program: DroppedProgram, verdict: Partial<Verdict>): void {
  const { id, table = 'client_plan_instances', name, contract, changedAt, written } = program;
  const row = { name, client_contract_id: contract };
  const read = (from: string, key: string) => sdkStorage.getRawRowById(from, key);
  const about = aboutRow(table, row, read, captureIdentity().userId, shownLanguage());
  // The row may no longer be stored, so the change is put together from the arguments alone;
  // without written content its data is an empty object.
  const change = { id, table, about, timestamp: changedAt, retryCount: 0, data: { ...written } };
  broadcast(
    'onSyncDeadLetter',
    deadLetterOf(sdkStorage, {
      change: { ...change, operation: 'update' },
      verdict,
      clientId: clientOf(table, row, read),
    }),
  );
}

export function announceDroppedAdoption(
  { id, program, request }: ProgramAdoptionRecord,
  verdict: Partial<Verdict>,
): void {
  // The lookup needs the exact content version. If the catalogue lacks it, the name is null and
  // the letter still goes out.
  const template = findProgramTemplate(request.template_id, request.content_version);
  const name = template?.name[shownLanguage()] ?? null;
  const { client_contract_id: contract, created_at: changedAt } = program;
  announceDroppedProgram({ id, name, contract, changedAt, written: { name } }, verdict);
}
