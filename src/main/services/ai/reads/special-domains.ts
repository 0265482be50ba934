/*
 * Gathers the records of domains that no table of their own backs, from server endpoints, the
 * local mirror and the services behind the screens. `specialDomain` picks the reader for a domain
 * and turns a denial into `scope_denied`. The readers narrow what they find to the client, and
 * where rows can belong to another contract, to the one in the context. They finish through
 * `dataset`, whose notes tell what was cut off, left out or limited to certain days.
 */
import { AiError } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/domain-sources';
import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { addDays, eachDay, earlierDay, laterDay } from '@shared/days/civil-day';
import type { DayTerm } from '@shared/days/day-term';
import { CORRELATION_WINDOW_DAYS } from '@shared/insights/correlations';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import type { IntakeSubmission, IntakeSubmissionPage } from '@shared/surveys/intake';
import { type ClientFrame, clientFrame } from '../../activity/client-frame';
import { buildFeedPage } from '../../activity/feed/feed-page';
import { loadAdherenceBundle } from '../../activity/rails/adherence-bundle';
import { sessionRecordsService } from '../../activity/session-records-service';
import { getStaffInsightsSummary } from '../../analytics/server/insights-client';
import { directConversationsWith } from '../../conversations/conversation-list';
import { getMessages } from '../../conversations/message-page';
import { heavyTurn } from '../../heavy-turn';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint, fetchList, fetchRecord, recordsOf } from '../../sdk/call-endpoint';
import { isDenial } from './clients';
import {
  type AiDataset,
  type AiReadSession,
  type AiRecord,
  asRecords,
  isInScope,
  OTHER_CONTRACTS,
  rowsOf,
} from './read-session';

/**
 * With 100 submissions to a page, `intake` looks through 5000 at most.
 */
const MAX_INTAKE_PAGES = 50;
const MAX_MESSAGES = 1000;
const MAX_VIDEOS = 50;
const MAX_FEED_ROWS = 200;
const JUDGED_DAYS = 90;

/** With a gap, the dataset is partial and tells the assistant why. */
function dataset(records: readonly AiRecord[], ...gaps: (string | false | undefined)[]): AiDataset {
  // A gap that is false, undefined or empty vanishes here, so callers can pass `condition && text`
  // and get a note just when the condition holds.
  const notes = gaps.flatMap((gap) => gap || []);
  return { records, status: notes.length > 0 ? 'partial' : 'complete', notes };
}

async function intake({ context }: AiReadSession): Promise<AiDataset> {
  const ofClient: IntakeSubmission[] = [];
  let cursor: string | undefined;
  for (let count = 0; count < MAX_INTAKE_PAGES; count++) {
    const page = await fetchRecord<IntakeSubmissionPage>(ApiEndpoints.staffListIntakeSubmissions, {
      query: { status: 'adopted', limit: 100, cursor },
    });
    ofClient.push(...page.items.filter(({ adopted }) => adopted?.client_id === context.clientId));
    cursor = page.cursor;
    if (!cursor) break;
  }
  // The client's submissions are narrowed to the contract in a second step, because the difference
  // between the two counts is what reveals other contracts.
  const own = ofClient.filter(({ adopted }) => adopted?.contract_id === context.contractId);
  // The details are requested together, and one failed request fails the whole domain.
  const details = await Promise.all(
    own.map(({ id }) =>
      fetchRecord<UnknownRecord>('GET /api/v2/staff/intake-submissions/:id', { params: { id } }),
    ),
  );
  // `match` is a guess, and may name another client.
  const rows = details.map(({ match: _, ...submission }) => submission);
  // A cursor left over means that the loop ended at its page limit and not at the last page.
  return dataset(
    asRecords('intake_submissions', rows),
    cursor && 'Ältere Anfragen fehlen.',
    own.length < ofClient.length && OTHER_CONTRACTS,
  );
}

/** Direct conversations only: a group holds what other clients wrote. */
function messages({ context }: AiReadSession): AiDataset {
  const ofClient = directConversationsWith(context.identity.actorId, context.clientId);
  const threads = ofClient
    .filter((row) => isInScope({ table: 'chat_conversations', row: { ...row } }, context))
    // Without the time of the last message, which would outdate every proposed reply.
    .map(({ id, title }) => ({
      row: { id, title },
      sent: getMessages(id, { limit: MAX_MESSAGES }),
    }));
  // A conversation of exactly 1000 messages gets the note as well, since a full page can't tell
  // whether older ones exist.
  return dataset(
    threads.flatMap(({ row, sent }) => [
      { table: 'chat_conversations', row },
      ...asRecords(
        'chat_messages',
        sent.map(({ _reactions, ...message }) => message),
      ),
    ]),
    threads.some(({ sent }) => sent.length === MAX_MESSAGES) &&
      `Nur die neuesten ${MAX_MESSAGES} Nachrichten je Unterhaltung.`,
    threads.length < ofClient.length && OTHER_CONTRACTS,
  );
}

async function videoFeedback(reads: AiReadSession): Promise<AiDataset> {
  // The sets come from the session's own dataset of `workout_sessions`, so they are the same ones
  // that domain reads.
  const sessions = await reads.dataset('workout_sessions');
  // Newest first, so that the cut to `MAX_VIDEOS` drops the oldest. `filter` has already made a
  // new array, which keeps the sort from reordering the dataset.
  const filmed = rowsOf(sessions, 'workout_session_sets')
    .filter((set) => textOrNull(set.video_media_id))
    .sort((a, b) => String(b.created_at).localeCompare(String(a.created_at)));
  const records: AiRecord[] = [];
  for (const { id, video_media_id, created_at } of filmed.slice(0, MAX_VIDEOS)) {
    // A denial becomes `undefined` and skips this video alone. Left uncaught, it would reach
    // `specialDomain` and deny the whole domain for one withheld video. Other errors do end the
    // read.
    const response = await callEndpoint('GET /api/v2/media/:mediaId/annotations', {
      params: { mediaId: String(video_media_id) },
      headers: { 'X-Annotation-Actor': reads.context.identity.actorId },
    }).catch((error) => {
      if (!isDenial(error)) throw error;
    });
    // The video was deleted or is withheld.
    if (!response) continue;
    records.push(
      { table: 'set_videos', row: { id: video_media_id, workout_session_set_id: id, created_at } },
      ...asRecords('video_annotations', recordsOf(asRecord(response).annotations)),
    );
  }
  const hasGap = filmed.length > MAX_VIDEOS;
  return dataset(records, hasGap && `Höchstens die neuesten ${MAX_VIDEOS} Videos.`);
}

async function insights({ context: { clientId } }: AiReadSession): Promise<AiDataset> {
  const { today } = clientFrame(mirrorReader, clientId);
  const summary = await getStaffInsightsSummary(clientId, { preset: '4w' }, today);
  // Sorted, the first and last day give the range for the note. Without any days that note is
  // dropped.
  const days = (summary.adherence?.days ?? []).map(({ day }) => day).sort();
  // The last note has no condition, so this dataset is `partial` even when nothing failed.
  return dataset(
    [{ table: 'insights_summary', row: { ...summary, id: clientId } }],
    days[0] && `Kalorien und Protein gelten für ${days[0]} bis ${days.at(-1)}.`,
    `Zusammenhänge gelten für die letzten ${CORRELATION_WINDOW_DAYS} Tage, Rekorde für alle.`,
  );
}

async function finance({ context }: AiReadSession): Promise<AiDataset> {
  const purchases = await fetchList<UnknownRecord>('GET /api/v1/coaching/purchases');
  const ofClient = purchases.filter(({ buyer_id }) => buyer_id === context.clientId);
  const own = asRecords('coaching_purchases', ofClient).filter((each) => isInScope(each, context));
  // Purchases without a buyer are looked for in the whole list, so the note can appear although
  // none of them belongs to this client.
  return dataset(
    own,
    own.length < ofClient.length && OTHER_CONTRACTS,
    // A name is not enough to tell two clients apart.
    purchases.some(({ buyer_id }) => !buyer_id) && 'Käufe ohne Klientenkennung fehlen.',
  );
}

/** How much the client did of what a day asked for, as it was planned then. The running day isn't over. */
function judgedDays(client: ClientFrame, { from, to }: DayTerm): AiRecord[] {
  // The last known day itself is left out. If it and today are both 2024-04-10 and the term began
  // long ago and is still open, the range runs from 2024-01-11 to 2024-04-09, which is 90 days.
  const end = earlierDay(to ?? client.today, addDays(client.lastKnownDay, -1));
  const start = laterDay(from ?? '', addDays(client.lastKnownDay, -JUDGED_DAYS));
  // A term that ended before this window, or began after it, leaves no day to judge.
  if (end < start) return [];
  const days = eachDay(start, end);
  // Rates are matched to days by position, so both must come from this one list.
  const rates = loadAdherenceBundle(client, { start, end }).ratesByDay(days);
  return days.map((date, index) => {
    const { training, nutrition, supplement } = rates[index] ?? {};
    const row = { training_percent: training, diary_percent: nutrition, doses_percent: supplement };
    return { table: 'activity_days', row: { id: date, date, ...row } };
  });
}

async function activityFeed({ context }: AiReadSession): Promise<AiDataset> {
  const { clientId, contractId } = context;
  const personalRecords = await sessionRecordsService.sessionPersonalRecords(clientId);
  // Nothing is awaited after this, so the frame, the feed page and the judged days are built in
  // one go, with no other work changing the mirror between them.
  await heavyTurn();
  const client = clientFrame(mirrorReader, clientId);
  // An entry names no contract, but its day tells.
  const term = client.terms.get(contractId);
  const others = client.terms.size > 1 && OTHER_CONTRACTS;
  // Without a term no day can be assigned to the contract, so nothing is shown rather than entries
  // of another one.
  if (!term) return dataset([], others);
  const { rows, nextCursor } = buildFeedPage(
    client,
    { limit: MAX_FEED_ROWS, language: 'de', from: term.from, to: term.to },
    personalRecords,
  );
  // `performed_at` is among the fields by which `isInPeriod` dates a row; it carries the feed's
  // own sort time, so a period selects entries by that.
  const entries = rows.map((row) => ({
    table: 'activity_feed',
    row: { ...row, id: row.event_id, performed_at: row.sort_ts },
  }));
  return dataset(
    [...entries, ...judgedDays(client, term)],
    `activity_days: die letzten ${JUDGED_DAYS} Tage, beurteilt nach dem, was an jedem galt. 0 heißt versäumt, null, dass nichts fällig war.`,
    nextCursor !== null && `Nur die neuesten ${MAX_FEED_ROWS} Einträge.`,
    others,
  );
}

const READERS: Partial<Record<AiDomain, (reads: AiReadSession) => AiDataset | Promise<AiDataset>>> =
  {
    intake,
    messages,
    video_feedback: videoFeedback,
    insights,
    finance,
    activity_feed: activityFeed,
  };

/** The domains without tables of their own, read as their screens read them. */
export async function specialDomain(domain: AiDomain, reads: AiReadSession): Promise<AiDataset> {
  const read = READERS[domain];
  // Reaching this is a mistake in the calling code, so it is a plain error and not an `AiError`.
  if (!read) throw new Error(`${domain} is read from its tables`);
  try {
    // The `await` matters: a promise returned without it would reject outside this `try`, and
    // denials would go out untranslated.
    return await read(reads);
  } catch (error) {
    if (!isDenial(error)) throw error;
    throw new AiError(
      'scope_denied',
      'Dem Trainer fehlt die Berechtigung für diesen Datenbereich.',
    );
  }
}
