import { groupBy } from '@shared/core/group-by';
import { instantMs } from '@shared/days/client-day';
import { type FormSchema, questionsOf } from '@shared/surveys/form-schema';
import {
  type ChangedCount,
  changedCountBetween,
  type DiffableResponse,
} from '@shared/surveys/survey-diff';
import type { SurveyResponseDetail } from './survey-records';

/** A response's place among the submissions of the same person. */
export interface ResponseTimelineEntry {
  readonly response: DiffableResponse;
  readonly userId: string | null;
  readonly previous: DiffableResponse | null;
  readonly previousId: string | null;
  readonly nextId: string | null;
  /** 1 for the oldest. */
  readonly ordinal: number;
  readonly total: number;
  readonly changedCount: ChangedCount | null;
}

export const toDiffableResponse = (row: SurveyResponseDetail): DiffableResponse => ({
  id: row.id,
  submittedAt: row.submittedAt ?? row.createdAt,
  answers: row.answers,
  metadata: row.metadata,
});

export const oldestFirst = (rows: readonly SurveyResponseDetail[]): SurveyResponseDetail[] =>
  rows
    .map((row) => ({ row, at: instantMs(row.submittedAt ?? row.createdAt) ?? 0 }))
    .sort((a, b) => a.at - b.at || (a.row.id < b.row.id ? -1 : 1))
    .map(({ row }) => row);

export function buildResponseTimeline(
  rows: readonly SurveyResponseDetail[],
): ReadonlyMap<string, ResponseTimelineEntry> {
  const timeline = new Map<string, ResponseTimelineEntry>();
  // What is anonymous, or only begun, is its own key: it has no submission before or after it.
  const personOf = (row: SurveyResponseDetail) => (row.submittedAt && row.userId) || row;
  for (const own of groupBy(oldestFirst(rows), personOf).values()) {
    for (const [index, row] of own.entries()) {
      const response = toDiffableResponse(row);
      const before = own[index - 1];
      const previous = before ? toDiffableResponse(before) : null;
      timeline.set(row.id, {
        response,
        userId: row.userId,
        previous,
        previousId: before?.id ?? null,
        nextId: own[index + 1]?.id ?? null,
        ordinal: index + 1,
        total: own.length,
        // On demand: of a thousand rows only one page is drawn.
        get changedCount() {
          return changedCountBetween(response, previous);
        },
      });
    }
  }
  return timeline;
}

/** Answer key to choice value to label. */
export const choiceLabelsFor = (schema: FormSchema | null) =>
  new Map(
    questionsOf(schema).flatMap(({ name, choices }) =>
      choices
        ? [[name, new Map(choices.map(({ value, text }) => [String(value), text]))] as const]
        : [],
    ),
  );
