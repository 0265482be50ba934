import type { StoreDatabase } from '../store/connection';

const INSTANT = /^(\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2})(?:\.(\d{1,9}))?(Z|[+-]\d{2}:\d{2})$/;

/**
 * The one form in which instants compare as text: UTC, to the second, nine fraction digits, `Z`.
 * The fraction stays as written, so that no digit beyond the millisecond is lost.
 */
export function dailyMirrorTimestamp(value: unknown): string | null {
  const parts = typeof value === 'string' ? INSTANT.exec(value) : null;
  if (!parts) return null;
  const [, local = '', fraction = '', zone = ''] = parts;
  const instant = Date.parse(`${local}${zone}`);
  if (Number.isNaN(instant)) return null;
  const utc = new Date(instant).toISOString().slice(0, 19);
  return `${utc}.${fraction.padEnd(9, '0')}Z`;
}

/** When the server computed a response, in a form that compares. */
export function evidenceTime(asOf: string): string {
  const time = dailyMirrorTimestamp(asOf);
  if (time === null) throw new Error('Daily mirror evidence has no valid time');
  return time;
}

const registered = new WeakSet<StoreDatabase>();

export function registerDailyStamp(db: StoreDatabase): void {
  if (registered.has(db)) return;
  db.function('qvd_daily_stamp', { deterministic: true }, dailyMirrorTimestamp);
  registered.add(db);
}
