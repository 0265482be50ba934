import { requireAi, requireInput } from '@shared/ai/ai-error';
import { wholeOf } from '@shared/sdk/schema/references';
import type { AiRecord } from '../reads/read-session';
import { type StepBuilder, TARGET_CHANGED } from './step-builder';

/** The column in which the rows of a table name what they are part of, and its table. */
export function linkOf(table: string) {
  const link = wholeOf(table);
  if (!link) throw new Error(`${table} is part of nothing`);
  return link;
}

/** Resolves a row to be changed that must be a part of the given parent. */
export async function childTarget(
  builder: StepBuilder,
  ref: string | undefined,
  table: string,
  parentId: unknown,
): Promise<AiRecord | undefined> {
  if (ref === undefined) return undefined;
  const record = await builder.resolveTarget(ref);
  const isChild = record.table === table && record.row[linkOf(table).column] === parentId;
  requireAi(isChild, 'version_conflict', TARGET_CHANGED);
  return record;
}

/** The parent of a new row is named by a reference; an existing row keeps the one it has. */
export async function parentId(
  builder: StepBuilder,
  table: string,
  ref: string | undefined,
  refusal: string,
): Promise<unknown> {
  const { column, table: parent } = linkOf(table);
  const kept = builder.target?.row[column];
  if (kept && ref === undefined) return kept;
  const { id } = await builder.ownRow(parent, ref, refusal);
  requireInput(!kept || kept === id, 'Ein Eintrag kann nicht verschoben werden.');
  return id;
}
