/*
 * Decides from the settings and the local clock whether a notification shows and whether it is
 * silent, with quiet hours compared as minutes of the day.
 */
import type { NotificationGateState } from '../bridge/members/notifications';

export const DEFAULT_NOTIFICATION_GATE: NotificationGateState = {
  enabled: true,
  sound: true,
  messages: true,
  quietHoursEnabled: false,
  quietHoursFrom: '22:00',
  quietHoursTo: '08:00',
};

/** Minutes after midnight; seconds, as the server sends them, are ignored. */
export function parseHHMM(text: string): number | null {
  const match = /^(\d{1,2}):(\d{1,2})(?::|$)/.exec(text.trim());
  // Without a match both are NaN, which fails the comparisons below and so gives null, as does
  // "24:00".
  const [hours, minutes] = [Number(match?.[1]), Number(match?.[2])];
  return hours <= 23 && minutes <= 59 ? hours * 60 + minutes : null;
}

/** In local time; the end is exclusive. Unreadable or equal bounds silence nothing. */
export function isWithinQuietHours(from: string, to: string, at = new Date()): boolean {
  const [start, end] = [parseHHMM(from), parseHHMM(to)];
  if (start === null || end === null) return false;
  const minute = at.getHours() * 60 + at.getMinutes();
  // From 22:00 to 08:00 is 1320 to 480, so the span crosses midnight: 23:30 (1410) passes the
  // first test and 07:59 (479) the second.
  return start <= end ? start <= minute && minute < end : minute >= start || minute < end;
}

export function decideNotification(
  gate: NotificationGateState,
  at = new Date(),
): { readonly show: boolean; readonly silent: boolean } {
  const isQuiet =
    gate.quietHoursEnabled && isWithinQuietHours(gate.quietHoursFrom, gate.quietHoursTo, at);
  const show = gate.enabled && !isQuiet;
  return { show, silent: !show || !gate.sound };
}
