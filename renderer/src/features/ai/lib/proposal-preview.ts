/*
 * Prepares a proposal for reading: a heading, the sessions it adds, and the field changes of each
 * step. Field values become text here, so whoever shows them needs no knowledge of their types.
 */
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { asArray, asRecord, isText } from '@shared/core/guards';
import { NO_VALUE } from '@/lib/format';

/** Bookkeeping that the application fills in; the trainer decides nothing by it. */
const HIDDEN_FIELD =
  /^(baseline|(company|user|author|creator|client|client_contract|contract)_id|(created|assigned)_by)$/;

export const withBlanks = (name: string): string => name.replaceAll('_', ' ');

export function headingOf({ payload, rationale }: AiProposal): string {
  // The order is the priority. Empty strings are skipped too, so a blank `name` lets `title`
  // through, and the rationale serves when no text is left.
  const texts = [payload.name, payload.title, payload.body, payload.comment];
  return texts.filter(isText).find(Boolean) ?? rationale;
}

/** The new ones. Of one that changes, the payload doesn't name all exercises. */
export const sessionsOf = ({ payload: { sessions } }: AiProposal) =>
  asArray(sessions)
    .map(asRecord)
    .filter(({ workout_ref }) => !workout_ref)
    .map(({ name, entries }) => ({ name: String(name), count: asArray(entries).length }));

/**
 * Null and undefined show the placeholder, while `0`, `false` and an empty string stay as they
 * are.
 */
function valueText(value: unknown, indent?: number): string {
  if (value === null || value === undefined) return NO_VALUE;
  return typeof value === 'object' ? JSON.stringify(value, null, indent) : String(value);
}

/**
 * An undefined `before` means that the field wasn't recorded, whereas a recorded null becomes the
 * placeholder. Hidden fields are matched by raw name, before underscores turn into blanks.
 */
export const changesOf = ({ values, before = {} }: AiChangeStep) =>
  Object.entries(values)
    .filter(([field]) => !HIDDEN_FIELD.test(field))
    .map(([field, value]) => ({
      field: withBlanks(field),
      before: field in before ? valueText(before[field]) : undefined,
      after: valueText(value, 2),
    }));
