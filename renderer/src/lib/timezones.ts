const FALLBACK_TIMEZONES = `UTC Europe/London Europe/Berlin Europe/Paris Europe/Madrid Europe/Rome
  Europe/Zurich Europe/Vienna Europe/Amsterdam Europe/Warsaw Europe/Istanbul Europe/Moscow
  America/New_York America/Chicago America/Denver America/Los_Angeles America/Sao_Paulo Asia/Dubai
  Asia/Kolkata Asia/Singapore Asia/Shanghai Asia/Tokyo Australia/Sydney Pacific/Auckland`.split(
  /\s+/,
);

/** With daylight saving in either hemisphere, some of these months differ from the others. */
const PROBE_MONTHS = [0, 3, 6, 9];

export function detectMachineTimezone(): string | undefined {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone.trim() || undefined;
  } catch {
    return undefined;
  }
}

export const detectTimezone = (): string => detectMachineTimezone() ?? 'UTC';

function wallClocks(timeZone: string, instants: readonly number[]): string | undefined {
  try {
    const clock = new Intl.DateTimeFormat('en-GB', {
      timeZone,
      dateStyle: 'short',
      timeStyle: 'short',
    });
    return instants.map((instant) => clock.format(instant)).join();
  } catch {
    return undefined;
  }
}

/** Whether two zones show the same wall clock all year. An unknown zone equals only itself. */
export function zonesBehaveIdentically(a: string, b: string, now = new Date()): boolean {
  if (a === b) return true;
  const seasons = PROBE_MONTHS.map((month) => Date.UTC(now.getUTCFullYear(), month, 15, 12));
  const instants = [now.getTime(), ...seasons];
  const clocks = wallClocks(a, instants);
  return clocks !== undefined && clocks === wallClocks(b, instants);
}

export const zoneLabel = (zone: string): string => zone.replaceAll('_', ' ');

/** The options of a time-zone picker; `current` is among them even when the platform lacks it. */
export function getTimezoneOptions(current?: string | null): { value: string; label: string }[] {
  const known = Intl.supportedValuesOf?.('timeZone') ?? [];
  const zones = new Set(known.length > 0 ? known : FALLBACK_TIMEZONES);
  if (current) zones.add(current);
  return [...zones]
    .sort((a, b) => a.localeCompare(b))
    .map((value) => ({ value, label: zoneLabel(value) }));
}
