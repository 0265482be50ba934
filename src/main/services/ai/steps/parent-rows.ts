import { requireAi } from '@shared/ai/ai-error';
import type { AiRecord } from '../reads/read-session';
import { type StepBuilder, TARGET_CHANGED } from './step-builder';

/** Resolves a row to be changed that must be a child of the given parent. */
export async function childTarget(
  builder: StepBuilder,
  ref: string | undefined,
  table: string,
  [parent, parentId]: readonly [column: string, id: unknown],
): Promise<AiRecord | undefined> {
  if (ref === undefined) return undefined;
  const record = await builder.resolveTarget(ref);
  const isChild = record.table === table && record.row[parent] === parentId;
  requireAi(isChild, 'version_conflict', TARGET_CHANGED);
  return record;
}

/** The parent of a new row is named by a reference; an existing row keeps the one it has. */
export async function parentId(
  builder: StepBuilder,
  [column, table]: readonly [column: string, table: string],
  ref: string | undefined,
  refusal: string,
): Promise<unknown> {
  const kept = builder.target?.row[column];
  if (kept && ref === undefined) return kept;
  const { id } = await builder.ownRow(table, ref, refusal);
  requireAi(!kept || kept === id, 'invalid_input', 'Ein Eintrag kann nicht verschoben werden.');
  return id;
}
