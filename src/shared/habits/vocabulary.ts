/*
 * Names the kinds of habits and of their schedules, and converts list columns: arrayLiteral writes
 * the text in braces, and parseStringList reads it back, also on behalf of parseIntList.
 */
import { isText } from '../core/guards';

export const HABIT_KINDS = ['build', 'quit', 'limit'] as const;
export const HABIT_SCHEDULE_KINDS = ['daily', 'weekdays', 'weekly_target', 'rrule'] as const;

export const arrayLiteral = (items: readonly (string | number)[]): string | null =>
  items.length > 0 ? `{${items.join(',')}}` : null;

/** Array columns arrive as lists or as array literals such as `{"08:00","20:00"}`. */
export function parseStringList(value: unknown): string[] {
  // Items of a real list are only turned into strings; trimming, unquoting and dropping empty
  // pieces happen to text alone.
  if (Array.isArray(value)) return value.map(String);
  if (!isText(value)) return [];
  return value
    .replace(/[{}[\]]/g, '')
    .split(',')
    .map((piece) => piece.trim().replace(/^"|"$/g, ''))
    .filter(Boolean);
}

export const parseIntList = (value: unknown): number[] =>
  parseStringList(value)
    .map((piece) => Number.parseInt(piece, 10))
    .filter(Number.isFinite);
