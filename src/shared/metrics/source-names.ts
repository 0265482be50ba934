/*
 * Turns a source identifier into a name, from the table of known apps where possible and otherwise
 * from the identifier's own most telling segment. Opaque identifiers are rejected first, so that
 * no hexadecimal string or number is shown as a name.
 */
import { isUuid } from '../core/guards';

/** By lower-case identifier. */
const HEALTH_SOURCE_DISPLAY_NAMES: ReadonlyMap<string, string> = new Map([
  ['com.apple.health', 'Apple Health'],
  ['com.garmin.android.apps.connectmobile', 'Garmin Connect'],
  ['com.garmin.connect.mobile', 'Garmin Connect'],
  ['com.google.android.apps.fitness', 'Google Fit'],
  ['com.sec.android.app.shealth', 'Samsung Health'],
]);

const GENERIC_SEGMENTS: ReadonlySet<string> = new Set(
  'com org net io de app apps android ios mobile client watchkitapp'.split(' '),
);

const isOpaqueSourceId = (id: string): boolean => isUuid(id) || /^([0-9a-f]{16,}|\d+)$/i.test(id);

/** A readable name for the app that wrote a value; null when its identifier carries none. */
export function healthSourceDisplayName(sourceId: string | null | undefined): string | null {
  const id = sourceId?.trim();
  if (!id || isOpaqueSourceId(id)) return null;
  const known = HEALTH_SOURCE_DISPLAY_NAMES.get(id.toLowerCase());
  if (known) return known;
  // Without a dot, or with a space, the text is taken as a name already.
  if (!id.includes('.') || id.includes(' ')) return id;

  const segments = id.split('.').filter(Boolean);
  // Phones append the id of the paired device to their own.
  if (isOpaqueSourceId(segments.at(-1) ?? '')) {
    const app = segments.slice(0, -1).join('.');
    // The shortened identifier starts over, so the table can still match it.
    return healthSourceDisplayName(app);
  }
  // `com.example.sleepCycle_pro.android` yields `sleepCycle_pro`, then "Sleep Cycle Pro". If all
  // segments are generic the last one serves: `com.app` gives "App".
  const name =
    segments.findLast((part) => !GENERIC_SEGMENTS.has(part.toLowerCase())) ?? segments.at(-1);
  const words = (name ?? '')
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .split(/[ _-]+/)
    .map((word) => word.replace(/[^a-z\d]/gi, ''))
    .filter(Boolean);
  return words.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join(' ') || null;
}
