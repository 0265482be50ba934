/*
 * Measures how often and how promptly a client and the staff are in touch, from notes and chat
 * messages. Both are first put in order of time, on which the first and last entries and the
 * pairing of messages with answers rely. `waitsOf` then yields the waiting times from which the
 * response time and both response rates are taken.
 */
import type { CommunicationAnalytics } from '@shared/analytics/client-analytics';
import { groupBy } from '@shared/core/group-by';
import { mean, percentOf } from '@shared/core/numbers';
import { DAY_MS, HOUR_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import type { ClientData } from './client-data';
import { between, calendarDaysSince, daysBefore, isoInstant, type Timed } from './time-spans';

type CommunicationRows = Pick<
  ClientData,
  'clientId' | 'notes' | 'chatMessages' | 'staffIds' | 'now' | 'timeZone' | 'today'
>;
type Message = ClientData['chatMessages'][number] & Timed;

/** Oldest first. */
const timed = <Row extends { readonly created_at?: string | null }>(
  rows: readonly Row[],
): (Row & Timed)[] =>
  rows
    .flatMap((row) => {
      // Rows without a readable time can't be placed and are left out here, though the totals
      // further down still count them.
      const at = instantMs(row.created_at);
      return at === null ? [] : [{ ...row, at }];
    })
    .sort((a, b) => a.at - b.at);

/**
 * How long each message of either side waited for the other side's next one; infinity if it still does.
 * Nobody is late yet with an answer to one of the last day.
 */
function waitsOf(messages: readonly Message[], { clientId, staffIds, now }: CommunicationRows) {
  // Filed under the side that waited, so `waits.client` tells how fast the staff answer, and
  // `waits.staff` how fast the client does.
  const waits = { client: [] as number[], staff: [] as number[] };
  for (const conversation of groupBy(messages, (message) => message.conversation_id).values()) {
    // Going backwards, `next` holds each side's nearest later message. If the client writes at
    // 10:00 and 10:05 and staff answer at 12:00, the waits are 120 and 115 minutes.
    const next = { client: Infinity, staff: Infinity };
    for (const { sender_id, at } of conversation.toReversed()) {
      const isClient = sender_id === clientId;
      // A sender who is neither the client nor staff doesn't end anyone's wait.
      if (!isClient && !staffIds.has(sender_id ?? '')) continue;
      const [side, other] = isClient
        ? (['client', 'staff'] as const)
        : (['staff', 'client'] as const);
      if (next[other] < Infinity || at <= now - DAY_MS) waits[side].push(next[other] - at);
      next[side] = at;
    }
  }
  return waits;
}

/**
 * An unanswered message waits for infinity, so it lowers the rate. A wait of exactly a day still
 * counts as answered in time.
 */
const answeredWithinADay = (waits: readonly number[]) =>
  percentOf(waits.filter((wait) => wait <= DAY_MS).length, waits.length);

export function computeCommunicationAnalytics(data: CommunicationRows): CommunicationAnalytics {
  const { now } = data;
  const [notes, messages] = [timed(data.notes), timed(data.chatMessages)];
  const [lastNote, lastMessage] = [notes.at(-1), messages.at(-1)];
  const lastOfStaff = messages.findLast(({ sender_id }) => data.staffIds.has(sender_id ?? ''));
  // At least one, or two notes of the same minute would extrapolate to thousands.
  const months = Math.max(1, ((lastNote?.at ?? 0) - (notes[0]?.at ?? 0)) / (30 * DAY_MS));
  const waits = waitsOf(messages, data);
  // Six notes spread over 90 days make 2 a month. The average response time leaves out unanswered
  // messages and is 0 when none was answered.
  return {
    notes: {
      total: data.notes.length,
      last30Days: between(notes, daysBefore(now, 30)).length,
      avgNotesPerMonth: data.notes.length / months,
      ...(lastNote && {
        lastNoteDate: isoInstant(lastNote.at),
        daysSinceLastNote: calendarDaysSince(lastNote.at, data),
      }),
    },
    messages: {
      total: data.chatMessages.length,
      last30Days: between(messages, daysBefore(now, 30)).length,
      avgMessagesPerWeek: between(messages, daysBefore(now, 7)).length,
      avgResponseTime: (mean(waits.client.filter(Number.isFinite)) ?? 0) / HOUR_MS,
      ...(lastMessage && {
        lastMessageDate: isoInstant(lastMessage.at),
        daysSinceLastMessage: calendarDaysSince(lastMessage.at, data),
      }),
      ...(lastOfStaff && { daysSinceStaffMessage: calendarDaysSince(lastOfStaff.at, data) }),
    },
    engagement: {
      clientResponsiveness: answeredWithinADay(waits.staff),
      trainerResponseRate: answeredWithinADay(waits.client),
    },
  };
}
