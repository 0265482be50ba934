export const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** 4:05, 75:00. Rounds first, so that it never shows 4:60. */
export function formatMinutesSeconds(seconds: number): string {
  const whole = Math.round(seconds);
  return `${Math.floor(whole / 60)}:${twoDigits(whole % 60)}`;
}
