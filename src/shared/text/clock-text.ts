export const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** 4:05, 75:00. Rounds first, so that it never shows 4:60. */
export function formatMinutesSeconds(seconds: number): string {
  const whole = Math.round(seconds);
  return `${Math.floor(whole / 60)}:${twoDigits(whole % 60)}`;
}

/** "5:30", "5.30" and "5,30" are the same; a bare number are minutes. Null for "5,5", which could be either. */
export function parseMinutesSeconds(text: string): number | null {
  const [, minutes, seconds] = /^(\d{1,5})(?:[:.,]([0-5]\d)?)?$/.exec(text.trim()) ?? [];
  return minutes === undefined ? null : Number(minutes) * 60 + Number(seconds ?? 0);
}

/** 4:05, and from an hour on 1:04:05. */
export function formatHoursMinutesSeconds(seconds: number): string {
  const whole = Math.floor(seconds);
  const rest = formatMinutesSeconds(whole % 3600);
  return whole < 3600 ? rest : `${Math.floor(whole / 3600)}:${rest.padStart(5, '0')}`;
}

/** 7h 32m, 45m */
export function formatHoursMinutes(minutes: number): string {
  const whole = Math.round(minutes);
  const hours = Math.floor(whole / 60);
  return hours ? `${hours}h ${twoDigits(whole % 60)}m` : `${whole}m`;
}

/** 7 h 20 min, 7 h, 48 min; or with smaller units 1 min 30 s. */
export function formatWithUnits(amount: number, small = 'min', large = 'h'): string {
  const whole = Math.round(amount);
  const parts = [
    whole >= 60 && `${Math.floor(whole / 60)} ${large}`,
    (whole % 60 > 0 || whole < 60) && `${whole % 60} ${small}`,
  ];
  return parts.filter(Boolean).join(' ');
}
