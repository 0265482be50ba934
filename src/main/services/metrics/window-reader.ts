/*
 * Reads a client's metric entries for a bounded time window, page by page, and checks each page
 * before handing it on. The generator validates the window, then fetches, parses and yields until
 * the server reports no more. The account context taken at the start must still hold before and
 * after each request. The cursor of one page leads to the next, and limits on rows, bytes, pages
 * and time keep a read finite.
 */
import { parseJson } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import {
  isHeartRateKey,
  METRIC_WINDOW_LIMITS,
  METRIC_WINDOW_PROTOCOL,
} from '@shared/metrics/metric-window';
import type { TableRow } from '@shared/sdk/table-row';
import { z } from 'zod';
import { MetricEntriesRowSchema } from '../persistence/schema/row-schemas';
import { resolveEndpoint } from '../server-address';
import { boundedText, fetchMetrics, type MetricFetch } from './metric-fetch';
import {
  currentMetricReadContext,
  isSameContext,
  type MetricReadContext,
  serverUrl,
} from './read-context';

const ENDPOINT = { path: '/api/v2/staff/clients/:client/metric-entries/window' };
const TIMEOUT_MS = 20_000;
const MAX_KEY_LENGTH = 100;
const MAX_CURSOR_LENGTH = 4096;

export type MetricEntry = TableRow<'metric_entries'>;

export interface MetricWindow {
  readonly subject: string;
  readonly keys: readonly string[];
  /** ISO instants; `to` is excluded. */
  readonly from: string;
  readonly to: string;
}

export interface MetricWindowPage {
  readonly data: readonly MetricEntry[];
  /** The requested keys that the client doesn't share with this viewer. */
  readonly withheld: readonly string[];
}

const pageSchema = z.object({
  protocol: z.literal(METRIC_WINDOW_PROTOCOL),
  from: z.string(),
  to: z.string(),
  data: z.array(z.looseObject({ id: z.string() })).max(METRIC_WINDOW_LIMITS.rows),
  has_more: z.boolean(),
  withheld: z.array(z.string()),
  cursor: z.string().nullish(),
});

/**
 * An unreadable instant makes `span` NaN, which fails `span > 0`. The number of keys is judged
 * after `pages` has removed duplicates.
 */
function isValidWindow({ subject, keys, from, to }: MetricWindow): boolean {
  const span = Date.parse(to) - Date.parse(from);
  return (
    subject !== '' &&
    span > 0 &&
    span <= METRIC_WINDOW_LIMITS.days * DAY_MS &&
    keys.length > 0 &&
    keys.length <= METRIC_WINDOW_LIMITS.keys &&
    keys.every((key) => key !== '' && key.length <= MAX_KEY_LENGTH && !isHeartRateKey(key))
  );
}

/** These rows don't pass the mirror's admission, so nothing unasked for may come along. */
function parsePage(text: string, window: MetricWindow, company: string) {
  // The ends are compared as instants, not as text, so a reply may write `00:00:00.000Z` for
  // `00:00:00Z`.
  const [from, to] = [Date.parse(window.from), Date.parse(window.to)];
  // A page that fails the schema leaves `page` undefined and so gives the same error as one for
  // another window.
  const { data: page } = pageSchema.safeParse(parseJson(text));
  const isAsked =
    page &&
    Date.parse(page.from) === from &&
    Date.parse(page.to) === to &&
    page.withheld.every((key) => window.keys.includes(key));
  if (!isAsked) throw new Error('Invalid metric window response');

  // A withheld key is no longer accepted in rows, although it was asked for.
  const shared = new Set<unknown>(window.keys.filter((key) => !page.withheld.includes(key)));
  const belongs = (row: MetricEntry) => {
    // NaN fails both comparisons below, so a row whose time can't be read is refused.
    const at = instantMs(row.measured_at) ?? Number.NaN;
    // A row without a company counts as belonging to the context's company.
    const isOurs = row.user_id === window.subject && (row.company_id ?? company) === company;
    return isOurs && shared.has(row.metric_key) && at >= from && at < to;
  };
  const data = page.data.map(
    (row): MetricEntry => ({ ...MetricEntriesRowSchema.parse(row), id: row.id }),
  );
  // One stray row fails the whole page; it isn't filtered out silently.
  if (!data.every(belongs)) throw new Error('Metric window scope mismatch');
  return { ...page, data };
}

/** Reads from the server the raw readings that the mirror omits, within fixed bounds. */
export class MetricWindowReader {
  constructor(
    private readonly context: () => MetricReadContext | null,
    private readonly request: MetricFetch = fetchMetrics,
  ) {}

  /**
   * As a generator, this checks and requests nothing until the first page is pulled. An error on a
   * later page comes after earlier ones were handed out, so a caller that needs the whole window
   * must discard those.
   */
  async *pages(asked: MetricWindow): AsyncGenerator<MetricWindowPage, void> {
    // Duplicates go and the order is fixed, so the same set of keys makes the same query.
    const window = { ...asked, keys: [...new Set(asked.keys)].sort() };
    const context = this.context();
    if (!context || !isValidWindow(window)) throw new Error('Invalid metric detail window');
    // Called on both sides of the request, since the account can change while the reply is awaited
    // or while the consumer works on a page.
    const assertCurrent = () => {
      if (!isSameContext(context, this.context())) throw new Error('Metric window account changed');
    };

    let cursor: string | null = null;
    for (let count = 0; count < METRIC_WINDOW_LIMITS.pages; count += 1) {
      assertCurrent();
      const text = await this.#fetchPage(context, window, cursor);
      assertCurrent();
      const page = parsePage(text, window, context.company);
      const next = page.cursor ?? '';
      // Without a new cursor the next request would fetch the same page again. Only the previous
      // cursor is compared, so a longer cycle such as a, b, a ends at the page limit instead.
      if (page.has_more && (!next || next === cursor || next.length > MAX_CURSOR_LENGTH)) {
        throw new Error('Metric window cursor did not advance');
      }
      yield { data: page.data, withheld: page.withheld };
      if (!page.has_more) return;
      cursor = next;
    }
    // Reached only if the last page allowed still announces more.
    throw new Error('Metric window page budget exceeded');
  }

  async #fetchPage(
    context: MetricReadContext,
    { subject, keys, from, to }: MetricWindow,
    cursor: string | null,
  ): Promise<string> {
    const limit = String(METRIC_WINDOW_LIMITS.rows);
    const query = new URLSearchParams({
      from,
      to,
      keys: keys.join(','),
      limit,
      ...(cursor && { cursor }),
    });
    const url = serverUrl(context, resolveEndpoint(ENDPOINT, { client: subject }));
    // Each page has its own 20 seconds, which also cover reading its body.
    const response = await this.request(`${url}?${query}`, AbortSignal.timeout(TIMEOUT_MS));
    if (!response.ok) throw new Error(`Metric window unavailable (${response.status})`);
    const text = await boundedText(response, METRIC_WINDOW_LIMITS.bytes);
    if (text === null) throw new Error('Metric window exceeds page budget');
    if (text === '') throw new Error('Empty metric window response');
    return text;
  }
}

export const metricWindowReader = new MetricWindowReader(currentMetricReadContext);
